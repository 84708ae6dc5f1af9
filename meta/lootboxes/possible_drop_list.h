#pragma once

#include <optional>
#include <string>
#include <vector>

#include "server/rules/currencies.h"

namespace zr::schema {
struct LootboxWithUnifiedDrop;
}

namespace zr {

// The chances of everything that a box with a unified drop can give, for the drop-rate screen. They add up to exactly
// 100 percent.
class PossibleDropList {
 public:
  struct Item {
    std::string itemId;
    int count = 1;
    float dropWeight = 0;
    std::string dropProbabilityStringInPercent;  // "12.05"
    int dropProbabilityFixedPoint = 0;           // hundredths of a percent
  };
  static constexpr int wholeProbability = 10'000;

  // The heaviest entry first. Null, with an error, when an entry is not "id#count%weight" or nothing has any weight.
  static std::optional<std::vector<Item>> CreateSortedListForDropPreview(
      const schema::LootboxWithUnifiedDrop& box);

  // A new player's first material boxes and vehicle boxes have settings of their own.
  static ItemList GetPossibleDropForLootbox(const schema::LootboxWithUnifiedDrop& box);
  static ItemList GetPossibleDropForMaterialBox(const schema::LootboxWithUnifiedDrop& box);
  static double GetNewCarModelProbabilityForVehicleBox(const schema::LootboxWithUnifiedDrop& box);

  // The cars that the player lacks share the probability, the owned ones the rest.
  static void PatchDropWeightForVehicles(std::vector<Item>& items, double newCarProbability);
  static void PrepareDropProbability(std::vector<Item>& items);
  // Hands what rounding has left over to the entries in turn, from the first.
  static void DistributeDropProbabilityError(std::vector<Item>& items);
  static std::string GetDropProbabilityString(int fixedPoint);
  static int GetMissingDigitsCount(int fixedPointTotal) { return wholeProbability - fixedPointTotal; }
};

}  // namespace zr
