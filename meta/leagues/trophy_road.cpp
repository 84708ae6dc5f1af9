#include "meta/leagues/trophy_road.h"

#include "foundation/containers/lists.h"
#include "meta/leagues/league_manager.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

bool TrophyRoad::IsRewardCollected(const schema::TTrophyRoadMilestone& milestone) {
  return Profile::HasOneTimeReward(Format("get_{0}_milestone", *milestone.trophy));
}

std::shared_ptr<schema::TTrophyRoadMilestone> TrophyRoad::FirstWaiting() {
  for (const auto& milestone : *RemotePrefabsManager::Prefabs().trophyRoad)
    if (milestone->trophy <= LeagueManager::Cups() && !IsRewardCollected(*milestone)) return milestone;
  return nullptr;
}

std::optional<schema::CarBaseId> TrophyRoad::GetAwardCar(const schema::TTrophyRoadMilestone& milestone) {
  return ParseEnum<schema::CarBaseId>(At(*milestone.awardItemIds, 0));
}

}  // namespace zr
