/*
 * Looks up each reward string through RewardItemFacts and merges the results by id.
 */
#include "services/upward/reward_item_facts.h"

#include <algorithm>

namespace zr {

std::vector<RewardItemFacts::Item> StackRewardItems(const std::vector<std::string>& items) {
  std::vector<RewardItemFacts::Item> stacked;
  for (const std::string& text : items) {
    RewardItemFacts::Item item = Upward<RewardItemFacts>::Get().GetOneDropItemInfo(text);
    // Strings worth 2 and 3 of one id become a single entry of 5, at the place and with the name
    // and type of the first. The search is linear, which suits short lists.
    if (const auto same = std::ranges::find(stacked, item.id, &RewardItemFacts::Item::id);
        same != stacked.end())
      same->count += item.count;
    else
      stacked.push_back(std::move(item));
  }
  return stacked;
}

}  // namespace zr
