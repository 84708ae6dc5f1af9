#pragma once

#include <memory>
#include <optional>

#include "schema/types/progress.h"

namespace zr {

// The milestones of the trophy road. Their rewards are claimed with server::GetTrophyRoadReward.
struct TrophyRoad {
  static bool IsRewardCollected(const schema::TTrophyRoadMilestone& milestone);
  // The first that the player has reached and that still has its reward; null without one.
  static std::shared_ptr<schema::TTrophyRoadMilestone> FirstWaiting();
  static bool CanCollectAnyReward() { return FirstWaiting() != nullptr; }
  // Its first award, if that is a car.
  static std::optional<schema::CarBaseId> GetAwardCar(const schema::TTrophyRoadMilestone& milestone);
};

}  // namespace zr
