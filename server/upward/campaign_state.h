#pragma once

#include <memory>

#include "foundation/upward.h"

namespace zr::schema {
struct TCampaignProgress;
}

namespace zr {

// What the game server's replies and pushes tell the campaign.
class CampaignState {
 public:
  class Absent;
  virtual ~CampaignState() = default;

  virtual void GetProgressFromServer() = 0;
  virtual void SetProgress(std::shared_ptr<schema::TCampaignProgress> progress) = 0;
};

class CampaignState::Absent : public CampaignState {
  void GetProgressFromServer() override {}
  void SetProgress(std::shared_ptr<schema::TCampaignProgress>) override {}
};

}  // namespace zr
