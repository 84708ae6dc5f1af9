#pragma once

#include <memory>
#include <string>

#include "schema/types/enumerations.h"

namespace zr {

class ShopItemCost;

// One slot of the shop's section of skins.
struct SkinShopItem {
  schema::CarBaseId carId = schema::CarBaseId::None;
  int slotIndex = 0;
  std::string priceItem;  // a reward item
  bool isBought = false;  // or the player owns the skin anyway
  std::shared_ptr<ShopItemCost> itemCost;

  std::string Id() const { return "Skin_" + ToText(carId); }
};

}  // namespace zr
