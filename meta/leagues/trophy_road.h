#pragma once

#include <memory>
#include <optional>

#include "schema/enumerations/common.h"
#include "schema/types/progress.h"

namespace zr {

// The milestones of the trophy road. Their rewards are claimed with server::GetTrophyRoadReward.
struct TrophyRoad {
  // What the player's record lacks of a milestone, and 0 from then on. Lost trophies take nothing back.
  static int TrophiesLeftTo(int trophies);
  static bool WasReached(int trophies) { return TrophiesLeftTo(trophies) == 0; }
  static bool IsRewardCollected(const schema::TTrophyRoadMilestone& milestone);
  // The first that the player has reached and that still has its reward, with at least so much Coin; null without one.
  static std::shared_ptr<schema::TTrophyRoadMilestone> FirstWaiting(int leastCoins = 0);
  static bool CanCollectAnyReward() { return FirstWaiting() != nullptr; }
  // Its first award, if that is a car.
  static std::optional<schema::CarBaseId> GetAwardCar(const schema::TTrophyRoadMilestone& milestone);
};

}  // namespace zr
