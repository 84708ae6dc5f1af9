/*
 * Chooses a cell template for each reward record and drives the pooled lists that show them. A
 * repaint prepares the pool and hides the templates, clears the old cells, makes one cell per
 * record and then rebuilds the layout. The animated variant repaints with the current rewards
 * first and then lets each counter run from its earlier count. Records and cells stay paired in
 * the list's entries, and a pair may have a null cell when its kind has no template.
 */
#include "ui/widgets/reward_lists/base_reward_list.h"

#include "meta/rewards/rewards_manager.h"
#include "platform/canvas/layout.h"
#include "platform/core/log.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

// Records are matched by id with exact letter case. With 10 before and 30 now, the counter runs
// from 10 to 30; a reward that is missing from the previous list starts at its own target, so it
// stands at 30 from the start.
void AnimateRewardCounters(const std::vector<UIRewardItemInfo>& shown, const RewardItemData::List& previous,
                           const std::string& hexColor) {
  for (const auto& [record, cell] : shown) {
    if (!cell) continue;
    const std::string& id = record->id;
    // This search can't fail, because the entry being handled is itself in the shown list; that is
    // why the result is used without a check.
    const int target = std::ranges::find_if(shown, [&](const auto& entry) {
                         return entry.rewardItem->id == id;
                       })->rewardItem->count;
    const auto before = std::ranges::find_if(previous, [&](const auto& old) { return old->id == id; });
    cell->AnimateCounter(before != previous.end() ? (*before)->count : target, target, hexColor);
  }
}

void BaseUIRewardListProtos::Init() const {
  SetActiveSafe(std::vector{currencyProto, carProto, carSkinProto, upgradePartProto, itemClassMaterial,
                            itemTierBlueprint, itemTool, itemLootbox},
                false);
}

// The record's type decides first, and its id refines the choice for parts and cars. An empty
// result is a valid answer for the remaining kinds: the list then stores a null cell, which the
// counters skip.
Ref<BaseUIReward> BaseUIRewardListProtos::GetRewardProto(const IRewardItemData* record) const {
  if (!record) {
    LogError("Empty reward data!");
    return {};
  }
  switch (record->rewardType) {
    case DropType::Currency:
    case DropType::UniversalPart: return currencyProto;  // parts for any car: an icon and a number as well
    case DropType::UpgradePart: {
      // A material template that isn't assigned comes back null as well, so such a part falls
      // through to the general upgrade part cell.
      const auto material =
          ByMaterialKind(GetItemTypeByName(record->id), itemClassMaterial, itemTierBlueprint, itemTool);
      return material ? material : upgradePartProto;
    }
    case DropType::Lootbox: return itemLootbox;
    case DropType::Car: return RewardsManager::IsSkin(record->id) ? carSkinProto : carProto;
    default: return {};
  }
}

void BaseUIRewardListProtos::Describe(FieldTable& table) {
  table.Field("currencyProto", &BaseUIRewardListProtos::currencyProto, "none");
  table.Field("carProto", &BaseUIRewardListProtos::carProto, "none");
  table.Field("carSkinProto", &BaseUIRewardListProtos::carSkinProto, "none");
  table.Field("upgradePartProto", &BaseUIRewardListProtos::upgradePartProto, "none");
  table.Field("itemClassMaterial", &BaseUIRewardListProtos::itemClassMaterial, "none");
  table.Field("itemTierBlueprint", &BaseUIRewardListProtos::itemTierBlueprint, "none");
  table.Field("itemTool", &BaseUIRewardListProtos::itemTool, "none");
  table.Field("itemLootbox", &BaseUIRewardListProtos::itemLootbox, "none");
}

// Runs at the start of each repaint. The pool is set up the first time, while the templates are
// hidden again every time, through the virtual getter, so a subclass can supply another set.
void PooledRewardList::Init() {
  if (!_uiFactory.IsInitialized()) _uiFactory.Init(_cacheHolder);
  GetCurrentUiRewardListProtos().Init();
}

// Twice, so that layouts inside the cells settle in the same frame.
void PooledRewardList::RebuildLayout() {
  if (_listTransform->ChildCount() == 0) return;
  for (int pass = 0; pass < 2; ++pass) LayoutGroup::Rebuild(*_listTransform->Get<AnchoredRect>());
}

void PooledRewardList::Describe(FieldTable& table) {
  table.Field("protos", &PooledRewardList::_protos);
  table.Field("listTransform", &PooledRewardList::_listTransform);
  table.Field("cacheHolder", &PooledRewardList::_cacheHolder);
}

// Both lists are built with the same doStack, so that their counts can be compared: stacked, 10
// and 5 of one id before count as 15. The repaint must come before the animation, which reads the
// entries that the repaint has just filled.
void BaseUIAnimationRewardList::RepaintRewardAndAnimateCounter(const ItemList& previous,
                                                               const ItemList& current, bool doStack,
                                                               bool ensureSibling,
                                                               const std::string& hexColor) {
  const RewardItemData::List before = RewardItemData::GetRewardItemsData(previous, doStack);
  RepaintReward(current, doStack, ensureSibling);
  AnimateRewardCounters(RewardItemsInfo(), before, hexColor);
}

}  // namespace zr
