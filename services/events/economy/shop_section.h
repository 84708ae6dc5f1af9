#pragma once

#include <string>

namespace zr {

// The parts of the shop, as prices and analytics tell them apart.
enum class ShopSection {
  None,
  DailyDeals,
  Boxes,
  Tickets,
  GlintGold,
  Vaziruru,
  Offer,
  Subscription,
  Tokens,
  SeasonPass,
  SeasonPassLevels,
  Skins,
};

}  // namespace zr
