#pragma once

#include "meta/rewards/drop_items_info.h"
#include "ui/widgets/reward_lists/base_reward_list.h"

namespace zr {

namespace schema {
struct LootboxInfo;
}
class UIResourcesHolder;
class UIRewardCarPart;
class UIRewardCurrency;
class UIRewardLootbox;

// A list that copies its cells anew for every repaint. Its templates stand outside its content.
class CopiedRewardList : public BaseUIRewardList {
 public:
  struct PartPrefab {
    UpgradePartType upgradePartType = UpgradePartType::Unknown;
    Ref<UIResourcesHolder> prefab;
    static void Describe(FieldTable& table);
  };

  static void Describe(FieldTable& table);

 protected:
  // Null, with an error, for a kind of reward that the list has no cell for.
  Ref<BaseUIReward> AddCell(DropType type, const std::string& id, int count);
  void DestroyCells();

 private:
  template <class Cell>
  Ref<Cell> Add(Ref<Cell> prefab);

  Ref<SceneObject> _content;
  Ref<UIRewardCurrency> _currencyPrefab;
  Ref<UIRewardLootbox> _lootboxPrefab;
  Ref<UIRewardCarPart> _carPartPrefab;
  std::vector<PartPrefab> _carUpgradePartPrefabs;  // of materials, blueprints and tools
  Ref<BaseUIReward> _carPrefab, _skinPrefab;       // cards; only in lists that show cars
};

// The list of the rewards screen.
class RewardListView : public CopiedRewardList {
 public:
  void Setup(const RewardItemData::List& records);
  const std::vector<UIRewardItemInfo>& RewardItemsInfo() const { return _rewardItemsInfo; }

  Ref<BaseUIReward> GetUIReward(int index) const override;
  void RepaintReward(const ItemList& rewards, bool doStack = true, bool ensureSibling = false) override;
  void RepaintRewardAndAnimateCounter(const ItemList& previous, const ItemList& current, bool doStack = true,
                                      bool ensureSibling = false, const std::string& hexColor = {}) override;
  void Clear() override;

 private:
  std::vector<UIRewardItemInfo> _rewardItemsInfo;
};

// The contents of a box, or the rewards of a mission. It always stacks, and its cells can't be had by index.
class UIRewardList : public CopiedRewardList {
 public:
  void RepaintItems(const DropItemsInfo::Counts& items);
  void RepaintLootbox(const schema::LootboxInfo* content);  // null: the empty state
  void RepaintMissionReward(const std::string& missionId);
  void RepaintEmpty();
  static ItemList GetItemsFromLootbox(const schema::LootboxInfo& content);
  static void FillItemsFromLootbox(ItemList& items, const schema::LootboxInfo& content,
                                   bool withTickets = true);

  Ref<BaseUIReward> GetUIReward(int index) const override;
  void RepaintReward(const ItemList& rewards, bool doStack = true, bool ensureSibling = false) override;
  void RepaintRewardAndAnimateCounter(const ItemList& previous, const ItemList& current, bool doStack = true,
                                      bool ensureSibling = false, const std::string& hexColor = {}) override;
  void Clear() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _emptyState;
  std::vector<std::pair<std::string, Ref<BaseUIReward>>> _itemIdToUIReward;
};

}  // namespace zr
