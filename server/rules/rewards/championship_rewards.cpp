/*
 * Picks a championship's reward by place, or by percentage for places behind the last place
 * bracket. Both lists must rise, with rewards in the same order.
 */
#include "server/rules/rewards/championship_rewards.h"

#include "foundation/containers/lists.h"
#include "schema/types/events.h"

namespace zr {

std::string GetChampionshipReward(const schema::TGameEventPrefab& event, int place, int percent) {
  auto rewardOfBracket = [](const std::vector<int32_t>& brackets, const std::vector<std::string>& rewards,
                            int standing) {
    // The bracket before the first one that starts beyond the standing applies: with 1, 4 and 11,
    // place 5 gets the second reward.
    const auto beyond = std::ranges::find_if(brackets, [&](int32_t best) { return best > standing; });
    return At(rewards, int(beyond - brackets.begin()) - 1);
  };
  if (event.placeAbs.empty()) return {};
  return place > std::ranges::max(*event.placeAbs)
             ? rewardOfBracket(event.placePercent, event.placeReward, percent)
             : rewardOfBracket(event.placeAbs, event.placeAbsReward, place);
}

}  // namespace zr
