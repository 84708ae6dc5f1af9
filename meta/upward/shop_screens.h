#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/upward.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/offers.h"

namespace zr {

// Opens the shop at one of its tabs.
class ShopScreens {
 public:
  class Absent;
  enum class CenteredOn {
    Special = 0,
    Booster = 1,
    DailyReward = 3,
    MaterialLootbox = 4,
    Gold = 5,
    Gears = 6,
    Tickets = 7,
    Offers = 8,
    Tokens = 9,
    VehicleLootbox = 10,
    Skins = 11,
    OfferWall = 12,
  };

  // What a deep link to the shop carries.
  struct ContextData {
    CenteredOn centeredOn = {};
    std::optional<schema::TOfferType> centeredOnOfferType;
    std::vector<std::string> backScreens;  // class names, laid below the shop in this order
  };

  virtual ~ShopScreens() = default;

  virtual void Open(CenteredOn tab) = 0;
  virtual void OpenAtCurrency(schema::TCashType type) = 0;  // where that currency is sold
  virtual void OpenAtOffer(schema::TOfferType type) = 0;    // the first current offer of that type
  virtual void OpenFromTopInfo() = 0;  // at the daily offer while that can be claimed, else at the offers
};

class ShopScreens::Absent : public ShopScreens {
  void Open(CenteredOn) override {}
  void OpenAtCurrency(schema::TCashType) override {}
  void OpenAtOffer(schema::TOfferType) override {}
  void OpenFromTopInfo() override {}
};

}  // namespace zr
