#pragma once

#include <string>
#include <vector>

#include "ui/framework/lists/ui_pool.h"
#include "ui/widgets/reward_cells/base_reward.h"
#include "ui/widgets/reward_data/drop_reward_item_data.h"

namespace zr {

// A row or grid of reward cells for a list of reward item strings. With `ensureSibling` the cells also stand in the
// order of the rewards when they were reused.
class BaseUIRewardList : public Component {
 public:
  virtual Ref<BaseUIReward> GetUIReward(int index) const = 0;  // null outside the list
  virtual void RepaintReward(const ItemList& rewards, bool doStack = true, bool ensureSibling = false) = 0;
  // Each counter runs up from what the reward was before. The colour is "#RRGGBB", or empty.
  virtual void RepaintRewardAndAnimateCounter(const ItemList& previous, const ItemList& current,
                                              bool doStack = true, bool ensureSibling = false,
                                              const std::string& hexColor = {}) = 0;
  virtual void Clear() = 0;
};

// A record and the cell that shows it, which is null for a kind without a template.
template <class Record>
struct RewardItemInfo {
  std::shared_ptr<Record> rewardItem;
  Ref<BaseUIReward> uiReward;
};
using UIRewardItemInfo = RewardItemInfo<RewardItemData>;

void AnimateRewardCounters(const std::vector<UIRewardItemInfo>& shown, const RewardItemData::List& previous,
                           const std::string& hexColor);

// The cell template for each kind of reward.
struct BaseUIRewardListProtos {
  Ref<BaseUIReward> currencyProto, carProto, carSkinProto, upgradePartProto, itemLootbox;
  Ref<BaseUIReward> itemClassMaterial, itemTierBlueprint, itemTool;  // null: the one for upgrade parts

  void Init() const;  // hides them
  Ref<BaseUIReward> GetRewardProto(const IRewardItemData* record) const;
  static void Describe(FieldTable& table);
};

// A list whose cells are pooled copies of its templates.
class PooledRewardList : public BaseUIRewardList {
 public:
  static void Describe(FieldTable& table);

 protected:
  virtual const BaseUIRewardListProtos& GetCurrentUiRewardListProtos() const { return _protos; }
  virtual void Init();
  void RebuildLayout();
  // Null for a record without a template. Throws std::bad_cast when the template is another kind of cell.
  template <class Cell>
  Ref<Cell> InstantiateUIReward(const IRewardItemData* record) {
    return _uiFactory.GetItem<Cell>(GetCurrentUiRewardListProtos().GetRewardProto(record), _listTransform);
  }

  UIFactory _uiFactory;

 private:
  BaseUIRewardListProtos _protos;
  Ref<SceneObject> _listTransform, _cacheHolder;  // of the cells that are shown, and of the idle ones
};

template <class Record>
class RewardListOf : public PooledRewardList {
 public:
  const std::vector<RewardItemInfo<Record>>& RewardItemsInfo() const { return _entries; }
  std::vector<Ref<BaseUIReward>> AllUiReward() const {
    std::vector<Ref<BaseUIReward>> cells;
    for (const auto& entry : _entries) cells.push_back(entry.uiReward);
    return cells;
  }
  Ref<BaseUIReward> GetUIReward(int index) const override {
    return size_t(index) < _entries.size() ? _entries[size_t(index)].uiReward : Ref<BaseUIReward>();
  }

  void RepaintReward(const ItemList& rewards, bool doStack = true, bool ensureSibling = false) override {
    RepaintRecords(Record::GetRewardItemsData(rewards, doStack), ensureSibling);
  }
  void RepaintRecords(const typename Record::List& records, bool ensureSibling = false) {
    Init();
    Clear();
    for (const auto& record : records) {
      const int index = int(_entries.size());
      const Ref<BaseUIReward> cell = RepaintOneReward(record.get(), index);
      if (cell && ensureSibling) cell->Object().SetSiblingIndex(index);
      _entries.push_back({record, cell});
    }
    RebuildLayout();
  }
  void Clear() override {
    _entries.clear();
    _uiFactory.Clear();
  }

 protected:
  virtual Ref<BaseUIReward> RepaintOneReward(const Record* record, int index) = 0;

 private:
  std::vector<RewardItemInfo<Record>> _entries;
};

// A list of possible drops. Their counts may be ranges, so they don't count up.
class BaseUIDropRewardList : public RewardListOf<DropRewardItemData> {
 public:
  void RepaintRewardAndAnimateCounter(const ItemList&, const ItemList&, bool, bool,
                                      const std::string&) override {}
};

// A list of granted rewards, on cards that can count up and be replaced.
class BaseUIAnimationRewardList : public RewardListOf<RewardItemData> {
 public:
  void RepaintRewardAndAnimateCounter(const ItemList& previous, const ItemList& current, bool doStack = true,
                                      bool ensureSibling = false, const std::string& hexColor = {}) override;
};

}  // namespace zr
