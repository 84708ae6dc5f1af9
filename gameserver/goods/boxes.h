#pragma once

#include <string>

#include "gameserver/core/player.h"
#include "schema/types/lootboxes.h"

// Where a player's boxes lie, and what is in them.

namespace zr {

// A box with an opening time takes the first free timed slot, or else the auxiliary slot, whose box it replaces. Any
// other waits among the instant boxes. Handlers use Grant.
void AddBoxes(Player& player, const std::string& boxId, int64_t count);
void AddMissingBoxSlots(Player& player);
bool HasFreeBoxSlot(const Player& player);
bool IsTutorialBox(const Player& player, const std::string& boxId);
void ForgetContents(Player& player, const schema::LootboxSlot& box);  // that were drawn for its preview

// Draws the contents of one box. `guaranteed` asks a vehicle box for the car that ten boxes bought together promise.
schema::LootboxInfo RollBox(Player& player, const std::string& boxId, bool guaranteed = false);
Items ItemsOf(const schema::LootboxInfo& contents);

// Rolls and grants a box that never lies in a slot. The lists are parallel: what was rolled, and what it became.
struct OpenedBox {
  schema::TItems rolled, received;
};
OpenedBox OpenShopBox(Player& player, const std::string& boxId, bool guaranteed = false);

// One item of a list whose entries have the form "item%weight".
std::string DrawWeightedItem(const Items& entries, Random& random);

}  // namespace zr
