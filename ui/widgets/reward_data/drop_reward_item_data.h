#pragma once

#include "ui/widgets/reward_data/reward_item_data.h"

namespace zr {

// One entry of a table of drops as a cell shows it: what may come, how likely that is, and how many. A string that
// can't be read gives a record with an empty id and zeros.
struct DropRewardItemData : IRewardItemData {
  using IRewardItemData::IRewardItemData;
  using Ptr = std::shared_ptr<DropRewardItemData>;
  using List = std::vector<Ptr>;

  float probability = 0;  // percent
  int minCount = 0, maxCount = 0;

  bool IsProbabilityGuaranty() const { return probability == 100; }
  bool IsProbabilistic() const { return minCount != maxCount || !IsProbabilityGuaranty(); }
  std::string CountText() const;  // "5", "2-5", or "?" when it may not come at all

  static Ptr GetRewardItem(const std::string& item);  // null, with an error, for kinds that have no record
  // Only fixed amounts with exactly the same id are stacked.
  static List GetRewardItemsData(const ItemList& items, bool doStack);
};

struct DropRewardItemCurrencyData : DropRewardItemData {
  explicit DropRewardItemCurrencyData(const std::string& item);
  std::string_view TypeName() const override { return "DropRewardItemCurrencyData"; }
};

struct DropRewardItemUpgradePartData : DropRewardItemData {
  explicit DropRewardItemUpgradePartData(const std::string& item);

  CarInfo::DataPtr carData;  // only for the parts of a car model
  std::string_view TypeName() const override { return "DropRewardItemUpgradePartData"; }
};

// Its id is the name of the model.
struct DropRewardItemCarData : DropRewardItemData {
  explicit DropRewardItemCarData(const std::string& item);

  CarInfo::DataPtr carData;  // of the base skin
  std::string_view TypeName() const override { return "DropRewardItemCarData"; }

  // For the views that show something of a dropped car. Shows the view and gives the car, or hides it and gives null.
  static CarInfo::DataPtr ShowFor(const DropRewardItemData* item, SceneObject& view);
};

struct DropRewardItemUVPData : DropRewardItemData {
  explicit DropRewardItemUVPData(const std::string& item);

  schema::CarTier tier = schema::CarTier::None;
  std::string_view TypeName() const override { return "DropRewardItemUVPData"; }
};

}  // namespace zr
