#pragma once

#include <string_view>

#include "server/rules/currencies.h"

namespace zr::schema {
struct ShopItem;
}

namespace zr {

// The item under which the shop sells its material box.
inline constexpr std::string_view materialBoxShopItem = "materialbox_test";

// What the item costs in the game's own currencies. Its price items count when it has any, and one of them that is no
// currency makes the price zero. Otherwise it costs `priceGold` Coin and `priceGear` Gear.
Currencies GetShopItemPrice(const schema::ShopItem& item);

}  // namespace zr
