#pragma once

#include <memory>
#include <string>

#include "schema/types/lootboxes.h"
#include "server/rules/currencies.h"

namespace zr {

// The rewards of a box with fixed contents, or of a previewed one. The compact list has no tickets.
ItemList GetLootboxRewards(const schema::LootboxInfo& box, bool isCompact = false);

// The rates of a vehicle box, as fractions.
struct VehicleBoxRates {
  std::shared_ptr<schema::TVehicleBoxConfig> config;  // never null
  double featuredCar = 0;                             // 0 when the configuration has none

  static VehicleBoxRates Of(const schema::LootboxWithUnifiedDrop& box);
};

}  // namespace zr
