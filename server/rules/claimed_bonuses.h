#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "schema/enumerations/collections.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct CollectionBonus;
struct Prefabs;
struct TCollectionProgress;
}  // namespace zr::schema

// What a player's claims in the collections add to one car model. The player's own game keeps a running account of this
// in BonusManager. The servers take nobody's word for it, and work it out from the profile.
namespace zr {

struct ClaimedBonus {
  std::string id;  // the name of a TCollectionBonusType
  float value = 0;
  std::string scene;  // the only one in which it holds; empty: everywhere
};

// One entry for each bonus and scene.
std::vector<ClaimedBonus> ClaimedBonusesFor(const schema::Prefabs& prefabs,
                                            const schema::TCollectionProgress& claims,
                                            schema::CarModel model);

// Held to the bonus's maximum; 0 for one that is undefined or disabled.
float SumOfBonus(const schema::Prefabs& prefabs, std::span<const ClaimedBonus> bonuses, std::string_view id,
                 std::string_view scene);

// A sum in the form that the simulation uses: a factor for the percentages that scale something, else the sum itself.
float BonusProduct(schema::TCollectionBonusType type, float sum);

int BonusRankGain(const schema::CollectionBonus& definition, float sum);
int BonusRankGain(const schema::Prefabs& prefabs, std::span<const ClaimedBonus> bonuses);  // in any scene

}  // namespace zr
