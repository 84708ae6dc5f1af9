#pragma once

#include <memory>
#include <string>
#include <vector>

#include "meta/upgrades/upgrade_part_type.h"
#include "server/cars/car_info.h"
#include "server/items/item_registry.h"

namespace zr {

namespace schema {
struct Mail;
struct TLootbox;
}  // namespace schema

// What a reward list needs to know of a record to choose its cell.
struct IRewardItemData {
  explicit IRewardItemData(DropType type) : rewardType(type) {}
  virtual ~IRewardItemData() = default;

  const DropType rewardType;
  std::string id;

  virtual std::string_view TypeName() const = 0;  // for the log

 protected:
  static void LogUnsupported(DropType type, std::string_view item);
};

// One reward as a cell shows it, made from a reward item string. A string that can't be read gives a record with an
// empty id and the count 0. Lists keep the order in which each reward first appears.
struct RewardItemData : IRewardItemData {
  using IRewardItemData::IRewardItemData;
  using Ptr = std::shared_ptr<RewardItemData>;
  using List = std::vector<Ptr>;

  int count = 0;

  static Ptr GetRewardItem(const std::string& item);  // null, with an error, for kinds that have no record
  static List GetRewardItemsData(const ItemList& items, bool doStack);
  // Stacking adds the count to the first record with that id, in any letter case.
  static void AddRewardItemDataTo(List& list, const Ptr& record, bool doStack);
  // The attachment's items, then its car parts, then its cash, summed.
  static List GetRewardItemsFromMail(const schema::Mail& mail);
  static ItemList GetRewardsFromMail(const schema::Mail& mail);
};

// Its id is the name of the cash type.
struct RewardItemCurrencyData : RewardItemData {
  explicit RewardItemCurrencyData(const std::string& item);
  RewardItemCurrencyData(std::string currency, int amount);

  static std::vector<std::shared_ptr<RewardItemCurrencyData>> GetRewardItemsCurrency(
      const schema::Mail& mail);
  std::string_view TypeName() const override { return "RewardItemCurrencyData"; }
};

// A car, or an upgrade part of any type.
struct RewardItemCarData : RewardItemData {
  RewardItemCarData(DropType type, const std::string& item);
  RewardItemCarData(const std::string& modelId, int parts);  // as a mail's attachment names them

  schema::CarBaseId carBaseId = {};
  CarInfo::DataPtr carData;  // null when the catalogue lacks it
  std::string tierName;      // "T1"
  Color tierColor;
  bool isParts = false;  // of a car model
  bool isSkin = false;
  int level = 1;
  UpgradePartType partType = UpgradePartType::Unknown;

  std::string CountText() const;
  std::string ClassLetter() const;
  std::string_view TypeName() const override { return "RewardItemCarData"; }

 private:
  void ReadCatalogue();
};

// Its id is the whole string, and its count is 1 until it is stacked.
struct RewardItemLootboxData : RewardItemData {
  explicit RewardItemLootboxData(const std::string& item);

  std::shared_ptr<schema::TLootbox> lootbox;
  std::string_view TypeName() const override { return "RewardItemLootboxData"; }
};

// Parts that fit any car, or any car of one tier.
struct RewardItemUVPData : RewardItemData {
  explicit RewardItemUVPData(const std::string& item);

  schema::CarTier tier = schema::CarTier::None;
  std::string_view TypeName() const override { return "RewardItemUVPData"; }
};

void LogInvalidItemData(const IRewardItemData& record);  // a cell was given a kind that it can't show

}  // namespace zr
