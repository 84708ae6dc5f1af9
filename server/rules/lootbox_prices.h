#pragma once

#include <string_view>

#include "schema/enumerations/common.h"

// What it costs to open a timed box without waiting. Tutorial boxes open for free.

namespace zr {

namespace schema {
struct Prefabs;
}

struct LootboxOpeningTime {
  double seconds = 0;  // to open; 0 for a box that is unknown or opens at once
  bool isTutorial = false;
};
LootboxOpeningTime GetLootboxTimer(const schema::Prefabs& prefabs, std::string_view boxId);

// For a box in a timed slot. `payWith` is ZODPoint or Coin.
int GetLootboxSpeedUpPrice(const schema::Prefabs& prefabs, LootboxOpeningTime timer, double secondsLeft,
                           schema::TCashType payWith);
// In Coin, for a box that found no free slot.
int GetAuxiliaryLootboxPrice(const schema::Prefabs& prefabs, LootboxOpeningTime timer);

}  // namespace zr
