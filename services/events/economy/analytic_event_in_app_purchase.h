#pragma once

#include <string>

#include "services/analytics/base_analytic_event.h"
#include "services/events/economy/shop_section.h"

namespace zr {

// Sends "in_app_purchase" when a purchase inside the game has succeeded or failed. OnBuyBefore is optional; with it the
// event tells the balances from before the purchase, and what was spent.
class AnalyticEventInAppPurchase : public BaseAnalyticEvent<AnalyticEventInAppPurchase> {
 public:
  using ShopSection = zr::ShopSection;

  static void OnBuyBefore();
  static void OnBuyComplete(const std::string& itemName, const std::string& price,
                            const std::string& currency, ShopSection section, bool isSpecialEvent);
  static void OnBuyFailed(const std::string& itemName, const std::string& price, const std::string& currency,
                          ShopSection section, bool isSpecialEvent);

 private:
  static void Finish(std::string_view status, const std::string& itemName, const std::string& price,
                     const std::string& currency, ShopSection section, bool isSpecialEvent);
};

}  // namespace zr
