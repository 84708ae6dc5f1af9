#pragma once

#include <memory>
#include <string_view>

#include "platform/core/notification.h"
#include "schema/types/offers.h"
#include "schema/types/shop.h"

namespace zr {

// The shop's discounts: those that the game server names, and else the monthly card's on prices in Coin.
class ShopDiscountData {
 public:
  static inline Notification<> onChange;  // the server has sent its list

  static void Update();  // asks the server
  // Null for an item that the server doesn't name and that costs no Coin. The discount may be 0 percent.
  static std::shared_ptr<schema::DiscountItem> GetDiscount(std::string_view shopItemId);
  static std::shared_ptr<schema::TShopInfo> ShopInfo();  // of the last reply; may be null
};

}  // namespace zr
