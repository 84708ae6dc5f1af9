#pragma once

#include <functional>
#include <optional>

#include "foundation/upward.h"

namespace zr {

// The campaign race that is being played.
class CampaignRaces {
 public:
  class Absent;
  virtual ~CampaignRaces() = default;

  virtual bool IsKeyGoalReached() const = 0;
  virtual std::optional<int> RecommendedRank() const = 0;          // of the race that is being played
  virtual void EndCampaignRace(std::function<void()> onDone) = 0;  // reports it to the game server
};

class CampaignRaces::Absent : public CampaignRaces {
  bool IsKeyGoalReached() const override { return false; }
  std::optional<int> RecommendedRank() const override { return {}; }
  void EndCampaignRace(std::function<void()> onDone) override { onDone(); }
};

}  // namespace zr
