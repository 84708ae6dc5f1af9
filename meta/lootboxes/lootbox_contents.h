#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "schema/types/lootboxes.h"
#include "server/rules/currencies.h"

namespace zr {

// What the configuration promises about a box, for the screens that describe it. The game server rolls what it gives.

enum class DropChance { Never, Possible, Certain };

struct DropRange {
  DropChance chance = DropChance::Never;
  int min = 0, max = 0;

  std::string Text() const;  // "5", or "5-10"
  bool operator==(const DropRange&) const = default;
};

// Of a box template.
struct LootboxContents {
  static constexpr size_t tiers = 5;

  DropRange vaziruru, glintgold, tickets;
  // By the value of the tier. Tier 1 has what the largest counts of the others leave.
  std::array<DropRange, tiers> parts;

  static LootboxContents Of(const schema::TLootbox& box);
};

// The rewards of a box with fixed contents, or of a previewed one. The compact list has no tickets.
ItemList GetLootboxRewards(const schema::LootboxInfo& box, bool isCompact = false);

// The rates of a vehicle box, as fractions. Those that the configuration lacks are 0.
struct VehicleBoxRates {
  std::shared_ptr<schema::TVehicleBoxConfig> config;  // never null
  double featuredCar = 0;
  std::array<double, LootboxContents::tiers> newCarByTier = {};

  static VehicleBoxRates Of(const schema::LootboxWithUnifiedDrop& box);
};

}  // namespace zr
