#include "meta/leagues/trophy_road.h"

#include "foundation/containers/lists.h"
#include "server/profile/profile.h"

namespace zr {

bool TrophyRoad::IsRewardCollected(const schema::TTrophyRoadMilestone& milestone) {
  return Profile::HasOneTimeReward(Format("get_{0}_milestone", *milestone.trophy));
}

std::optional<schema::CarBaseId> TrophyRoad::GetAwardCar(const schema::TTrophyRoadMilestone& milestone) {
  return ParseEnum<schema::CarBaseId>(At(*milestone.awardItemIds, 0));
}

}  // namespace zr
