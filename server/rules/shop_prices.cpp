/*
 * Turns a shop item's price into currencies, letting a non-empty item list override both numeric
 * fields.
 */
#include "server/rules/shop_prices.h"

#include "schema/types/economy.h"

namespace zr {

Currencies GetShopItemPrice(const schema::ShopItem& item) {
  if (!item.priceItems.empty()) return Currencies::FromItemsList(item.priceItems, false);
  return {.vaziruru = item.priceGold, .glintgold = item.priceGear};
}

}  // namespace zr
