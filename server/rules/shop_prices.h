#pragma once

#include "server/rules/currencies.h"

namespace zr::schema {
struct ShopItem;
}

namespace zr {

// What the item costs in the game's own currencies. Its price items count when it has any, and one of them that is no
// currency makes the price zero. Otherwise it costs `priceGold` Vaziruru and `priceGear` Glintgold.
Currencies GetShopItemPrice(const schema::ShopItem& item);

}  // namespace zr
