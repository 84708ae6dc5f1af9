#pragma once

#include "foundation/upward.h"

namespace zr {

// What decides whether the campaign race that is being played has a hidden object.
class CampaignHiddenObject {
 public:
  class Absent;
  virtual ~CampaignHiddenObject() = default;

  virtual bool HasCurrentRace() const = 0;
  virtual bool IsMainRace() const = 0;
  virtual bool IsHiddenObjecGoalAlreadyCompleted() const = 0;
};

class CampaignHiddenObject::Absent : public CampaignHiddenObject {
  bool HasCurrentRace() const override { return false; }
  bool IsMainRace() const override { return false; }
  bool IsHiddenObjecGoalAlreadyCompleted() const override { return false; }
};

}  // namespace zr
