/*
 * Answers questions about milestones straight from the server's profile and the configured road,
 * and keeps no state of its own. FirstWaiting joins the other checks: it walks the road and
 * returns the first milestone that is reached, uncollected and rich enough.
 */
#include "meta/leagues/trophy_road.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "meta/rewards/drop_items_info.h"
#include "schema/types/leagues.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/rules/currencies.h"

namespace zr {

// By the server's count, because the server pays.
int TrophyRoad::TrophiesLeftTo(int trophies) {
  // With a best of 450 trophies, a milestone at 500 gives 50. One at 400 gives 0 instead of -50,
  // and WasReached needs that, because it compares with exactly 0.
  return std::max(trophies - CapAmount(Profile::Server().league->maxStageTrophies), 0);
}

bool TrophyRoad::IsRewardCollected(const schema::TTrophyRoadMilestone& milestone) {
  // The trophy count is the key: a milestone at 500 is looked up as get_500_milestone. Moving a
  // milestone to another count therefore looks up a different record.
  return Profile::HasOneTimeReward(Format("get_{0}_milestone", *milestone.trophy));
}

std::shared_ptr<schema::TTrophyRoadMilestone> TrophyRoad::FirstWaiting(int leastCoins) {
  // The order of the configuration decides which milestone is first; the trophy counts aren't
  // compared with each other.
  for (const auto& milestone : *RemotePrefabsManager::Prefabs().trophyRoad)
    if (WasReached(milestone->trophy) && !IsRewardCollected(*milestone) &&
        DropItemsInfo::GetCurrencyDrop(milestone->awardItemIds).GetByCashType(schema::TCashType::Coin) >=
            leastCoins)
      return milestone;
  return nullptr;
}

std::optional<schema::CarBaseId> TrophyRoad::GetAwardCar(const schema::TTrophyRoadMilestone& milestone) {
  return ParseEnum<schema::CarBaseId>(At(*milestone.awardItemIds, 0));
}

}  // namespace zr
