#pragma once

#include <vector>

#include "schema/enumerations/common.h"

namespace zr {

namespace schema {
struct LootboxWithUnifiedDrop;
struct Prefabs;
struct ServerProfile;
}  // namespace schema

// How a player's next vehicle box picks a car once its tier is drawn: a featured one with the featured rate, and
// otherwise a new one with the rate for new cars. Rates are fractions, and leave no car to a list that is empty.
struct VehicleBoxPick {
  std::vector<schema::CarBaseId> featured;      // each of them is in `fresh` or `owned`, too
  std::vector<schema::CarBaseId> fresh, owned;  // that the player lacks, and has
  double featuredRate = 0, newCarRate = 0;

  double ChanceOfNewCar() const;
};

VehicleBoxPick GetVehicleBoxPick(const schema::Prefabs& prefabs, const schema::ServerProfile& player,
                                 const schema::LootboxWithUnifiedDrop& box, schema::CarTier tier);

}  // namespace zr
