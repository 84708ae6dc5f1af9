#pragma once

#include <string>
#include <vector>

#include "schema/enumerations/common.h"
#include "schema/types/economy.h"
#include "schema/types/shop.h"

namespace zr {

// The deals of the day as the shop shows them.
struct ShopDailyPackModel {
  struct DailyItem {
    std::string rewardId;  // a reward item string
    schema::TFund price;
    bool purchased = false;
    bool isFree = false;  // it is taken by watching an ad
    int cost = 0;         // the first amount of the price
    int index = -1;       // its place in the profile's list, by which it is bought

    bool IsStillOffered() const;  // the profile has this deal at that place
    std::string PurchaseId() const { return "daily_deal_" + std::to_string(index); }
  };
  // Car parts for a player who has taken all other deals.
  struct SpecialItem {
    bool purchased = false;
    int countParts = 0;
    schema::CarTier carTier = {};
    std::string textTier;         // "T1"
    int maxCountItems = 0;        // the other deals
    int countPurchesedItems = 0;  // itself included
    bool readyToCollect = false;
  };

  SpecialItem special;
  std::vector<DailyItem> items;

  static DailyItem CreateFromGeneratedItem(const std::shared_ptr<schema::TGeneratedDailyItem>& item);
  void Update();  // from the profile
};

}  // namespace zr
