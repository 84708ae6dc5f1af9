#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "gameserver/core/player.h"
#include "schema/enumerations/collections.h"
#include "schema/enumerations/common.h"

// The only two ways in which a player's goods change: Grant and Charge. Both also advance the tasks that count them.

namespace zr {

// What a player got for a list of items, in its order.
struct Grants {
  struct Entry {
    std::string item;
    Items instead;  // empty when the item was given as it is
  };
  std::vector<Entry> entries;

  Items Received() const;            // with what was given instead
  std::string ReceivedText() const;  // the same, joined by commas
};

// Gives any reward items. Cars that the player has become parts, and parts that a car can't use become Gear. Universal
// parts go to `carForParts` if they fit it, else to one of the player's cars that can use them.
Grants Grant(Player& player, const Items& items, schema::CarModel carForParts = schema::CarModel::None);

// What comes in place of a car that the player has.
std::string PartsForDuplicate(const Player& player, const schema::TCarInfo& car);

// Takes the price `times` over. False, with nothing taken, when the player lacks any of it or a count is negative.
[[nodiscard]] bool Charge(Player& player, const Items& price, int64_t times = 1);

// How many the player has of a currency, of tickets, parts or cards.
int64_t Held(const Player& player, std::string_view itemId);
int64_t Held(const Player& player, schema::TCashType cash);

// What the player's claims in the collections add outside races.
int CollectorBonusOf(const Player& player, schema::TCollectionBonusType type);

// Whether every universal part among the items fits the model.
bool PartsFit(const Catalogue& catalogue, const Items& items, schema::CarModel model);

// The item string for an amount of a currency, a material or a model's parts.
template <class Enumeration>
std::string Amount(Enumeration what, int64_t count) {
  return ToText(what) + "#" + std::to_string(count);
}

inline std::string PartsOfTier(schema::CarTier tier, int64_t count) {
  return ToText(tier) + "Parts#" + std::to_string(count);
}

}  // namespace zr
