#pragma once

#include <optional>

#include "schema/types/progress.h"

namespace zr {

// The milestones of the trophy road. Their rewards are claimed with server::GetTrophyRoadReward.
struct TrophyRoad {
  static bool IsRewardCollected(const schema::TTrophyRoadMilestone& milestone);
  static bool CanCollectAnyReward();  // a milestone that the player has reached still has its reward
  // Its first award, if that is a car.
  static std::optional<schema::CarBaseId> GetAwardCar(const schema::TTrophyRoadMilestone& milestone);
};

}  // namespace zr
