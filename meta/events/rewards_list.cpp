/*
 * Turns reward strings into packs of id and count and adds up the Gear among them.
 */
#include "meta/events/rewards_list.h"

#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/item_handlers.h"
#include "schema/types/economy.h"

namespace zr {
namespace {

bool RewardIsCash(std::string_view rewardId, schema::TCashType cash) {
  const DropType type = DropItemsInfo::GetDropItemType(rewardId);
  if (type == DropType::Currency) return TryParseIgnoreCase<schema::TCashType>(rewardId) == cash;
  // A pack id without a record gives null here and so counts as neither currency.
  const auto pack = type == DropType::CashPack ? CashPackHandler::GetPack(rewardId) : nullptr;
  return pack && pack->cashType == cash;
}

}  // namespace

RewardsList::RewardsList(const std::vector<std::string>& rewards, bool countOnlyVaziruru) {
  for (const auto& [id, count] : DropItemsInfo::GetItemsFromDrop(rewards)) {
    const bool isGear = RewardIsGear(id);
    // From "gear#5", "coin#3" and "gear#2" the flag leaves only gear with 7; without it coin with
    // 3 follows. The total is 7 either way.
    if (isGear || !countOnlyVaziruru) _internalRewards.push_back({id, count});
    if (isGear) _totalVaziruru += count;
  }
}

bool RewardsList::RewardIsGear(std::string_view rewardId) {
  return RewardIsCash(rewardId, schema::TCashType::Gear);
}
bool RewardsList::RewardIsCoin(std::string_view rewardId) {
  return RewardIsCash(rewardId, schema::TCashType::Coin);
}

}  // namespace zr
