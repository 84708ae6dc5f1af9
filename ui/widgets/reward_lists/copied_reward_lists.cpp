/*
 * Two reward lists that make their cells by copying prefabs under a content object. Both go
 * through AddCell, which picks a prefab by the kind of reward, fills the copy and returns it, or
 * returns null when no prefab fits. A repaint first destroys the old cells, then adds new ones and
 * stores each beside its reward, which is how a counter later finds its cell. RewardListView keeps
 * records in order and hands out cells by index, while UIRewardList works on counts by item id and
 * has an empty state.
 */
#include "ui/widgets/reward_lists/copied_reward_lists.h"

#include "meta/lootboxes/lootbox_contents.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/core/log.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "ui/widgets/reward_cells/card_holders.h"
#include "ui/widgets/reward_cells/reward_cells.h"
#include "ui/widgets/reward_views/currency_reward.h"
#include "ui/widgets/reward_views/upgrade_part_rewards.h"

namespace zr {

template struct Registered<RewardListView>;
template struct Registered<UIRewardList>;

template <class Cell>
Ref<Cell> CopiedRewardList::Add(Ref<Cell> prefab) {
  const Ref<Cell> cell = Copy(prefab, _content);
  // Switched on by hand, so that a template may be kept inactive in the scene.
  cell->Object().SetActive(true);
  return cell;
}

Ref<BaseUIReward> CopiedRewardList::AddCell(DropType type, const std::string& id, int count) {
  // The name is looked up for upgrade parts alone; other drops carry Unknown through the tests
  // below. No entry of _carUpgradePartPrefabs may therefore keep its default type Unknown, or it
  // would take cars before their own branch is reached.
  const UpgradePartType partType =
      type == DropType::UpgradePart ? GetItemTypeByName(id) : UpgradePartType::Unknown;
  if (type == DropType::Currency) {
    const auto cell = Add(_currencyPrefab);
    cell->Set(id, count, false);
    return cell;
  }
  if (type == DropType::Lootbox) {
    const auto cell = Add(_lootboxPrefab);
    // The count is not passed on, so several equal boxes in one entry look the same as a single
    // one.
    cell->Set(DropItemsInfo::GetItemId(id), false);
    return cell;
  }
  if (partType == UpgradePartType::CarModel) {
    const auto cell = Add(_carPartPrefab);
    cell->Set(id, count, false);
    return cell;
  }
  // The first entry of the part's type wins; a type without an entry falls through to the error.
  if (const auto entry = std::ranges::find(_carUpgradePartPrefabs, partType, &PartPrefab::upgradePartType);
      entry != _carUpgradePartPrefabs.end()) {
    const auto cell = Add(entry->prefab);
    cell->Set(id, count);
    return cell;
  }
  // Without a car card the list takes no cars at all, even if a skin card is set. Without a skin
  // card, skins are shown on the car card.
  if (type == DropType::Car && _carPrefab) {
    const auto cell = Add(_skinPrefab && RewardsManager::IsSkin(id) ? _skinPrefab : _carPrefab);
    cell->SetReward(RewardItemCarData(type, id));
    return cell;
  }
  LogError("Unsupported drop item::{0}", id);
  return {};
}

// Hidden at once, because they would take room in the layout until the end of the frame.
void CopiedRewardList::DestroyCells() {
  // Goes over a copy of the child list, so that changes to the cells can't disturb the loop. It
  // takes whatever stands under the content, so a template placed there would be lost at the first
  // repaint.
  for (SceneObject* cell : std::vector(_content->Children())) {
    cell->SetActive(false);
    Destroy(Ref<SceneObject>(cell));
  }
}

void CopiedRewardList::PartPrefab::Describe(FieldTable& table) {
  table.Field("upgradePartType", &PartPrefab::upgradePartType);
  table.Field("prefab", &PartPrefab::prefab);
}

void CopiedRewardList::Describe(FieldTable& table) {
  table.Field("content", &CopiedRewardList::_content);
  table.Field("currencyPrefab", &CopiedRewardList::_currencyPrefab);
  table.Field("lootboxPrefab", &CopiedRewardList::_lootboxPrefab);
  table.Field("carPartPrefab", &CopiedRewardList::_carPartPrefab);
  table.Field("carUpgradePartPrefabs", &CopiedRewardList::_carUpgradePartPrefabs);
  // The two cards may be missing, since AddCell tests them first; the other prefabs are copied
  // without a test.
  table.Field("carPrefab", &CopiedRewardList::_carPrefab, "none");
  table.Field("skinPrefab", &CopiedRewardList::_skinPrefab, "none");
}

void RewardListView::Setup(const RewardItemData::List& records) {
  Clear();
  // A record without a cell is left out, so indexes count cells and not records: if the second of
  // three records is unsupported, index 1 gives the cell of the third.
  for (const RewardItemData::Ptr& record : records)
    if (const auto cell = AddCell(record->rewardType, record->id, record->count))
      _rewardItemsInfo.push_back({record, cell});
}

Ref<BaseUIReward> RewardListView::GetUIReward(int index) const {
  // The cast turns a negative index into a huge number, so one comparison guards both ends.
  return size_t(index) < _rewardItemsInfo.size() ? _rewardItemsInfo[size_t(index)].uiReward
                                                 : Ref<BaseUIReward>();
}

void RewardListView::RepaintReward(const ItemList& rewards, bool doStack, bool) {
  Setup(RewardItemData::GetRewardItemsData(rewards, doStack));
}

void RewardListView::RepaintRewardAndAnimateCounter(const ItemList& previous, const ItemList& current,
                                                    bool doStack, bool, const std::string& hexColor) {
  // Both lists are grouped with the same doStack, so that their records can be compared. The
  // repaint has to come before the animation, because it replaces the cells in _rewardItemsInfo.
  const RewardItemData::List before = RewardItemData::GetRewardItemsData(previous, doStack);
  RepaintReward(current, doStack);
  AnimateRewardCounters(_rewardItemsInfo, before, hexColor);
}

void RewardListView::Clear() {
  // Cells and their records go together, or GetUIReward would hand out destroyed cells.
  DestroyCells();
  _rewardItemsInfo.clear();
}

void UIRewardList::RepaintItems(const DropItemsInfo::Counts& items) {
  Clear();
  for (const auto& [id, count] : items) {
    const DropType type = DropItemsInfo::GetDropItemType(id);
    // A currency that can't be drawn is passed over without an error, while other kinds without a
    // cell are logged by AddCell. The empty state is hidden only once a cell has been made.
    if (type == DropType::Currency && !UICurrencyReward::CanDraw(id)) continue;
    const Ref<BaseUIReward> cell = AddCell(type, id, count);
    if (!cell) continue;
    _itemIdToUIReward.emplace_back(id, cell);
    SetActiveSafe(_emptyState, false);
  }
}

void UIRewardList::RepaintLootbox(const schema::LootboxInfo* content) {
  content ? RepaintReward(GetItemsFromLootbox(*content)) : RepaintEmpty();
}

void UIRewardList::RepaintMissionReward(const std::string& missionId) {
  const auto rewards = UIRewardCard::FirstTimeRewardOf(missionId);
  // Shows nothing but the upgrade parts of the first-time reward; its other drops are filtered
  // out.
  rewards ? RepaintItems(DropItemsInfo::GetItemsFromDropByType(*rewards, DropType::UpgradePart))
          : RepaintEmpty();
}

void UIRewardList::RepaintEmpty() {
  Clear();
  SetActiveSafe(_emptyState, true);
}

ItemList UIRewardList::GetItemsFromLootbox(const schema::LootboxInfo& content) {
  ItemList items;
  FillItemsFromLootbox(items, content);
  return items;
}

void UIRewardList::FillItemsFromLootbox(ItemList& items, const schema::LootboxInfo& content,
                                        bool withTickets) {
  // Appends to what the caller has already gathered. The flag is negated on its way, as
  // GetLootboxRewards takes the opposite one.
  const ItemList rewards = GetLootboxRewards(content, !withTickets);
  items.insert(items.end(), rewards.begin(), rewards.end());
}

Ref<BaseUIReward> UIRewardList::GetUIReward(int) const {
  LogError("GetUIReward not supported!");
  return {};
}

void UIRewardList::RepaintReward(const ItemList& rewards, bool doStack, bool) {
  // The counts are keyed by item id, so a request not to stack is logged and the rewards are still
  // painted stacked.
  if (!doStack) LogError("doStack=false not supported!");
  RepaintItems(DropItemsInfo::GetItemsFromDrop(rewards));
}

void UIRewardList::RepaintRewardAndAnimateCounter(const ItemList& previous, const ItemList& current, bool,
                                                  bool, const std::string& hexColor) {
  DropItemsInfo::Counts before = DropItemsInfo::GetItemsFromDrop(previous),
                        now = DropItemsInfo::GetItemsFromDrop(current);
  RepaintItems(now);
  // An item that is new starts at its present amount and so stands still. With 5 of A before, and
  // 8 of A and 2 of B now, A runs from 5 to 8 and B from 2 to 2.
  for (const auto& [id, cell] : _itemIdToUIReward)
    cell->AnimateCounter(before.contains(id) ? before[id] : now[id], now[id], hexColor);
}

void UIRewardList::Clear() {
  _itemIdToUIReward.clear();
  DestroyCells();
}

void UIRewardList::Describe(FieldTable& table) {
  // This static method hides the one of the base, whose fields are described only through this
  // call.
  CopiedRewardList::Describe(table);
  table.Field("emptyState", &UIRewardList::_emptyState, "none");
}

}  // namespace zr
