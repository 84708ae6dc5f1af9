#pragma once

#include "gameserver/core/player.h"

namespace zr {

// Two of the configuration's words and a number, which no other player has.
void GiveRandomName(Player& player);

std::string NameText(const schema::GeneratedName& name);

}  // namespace zr
