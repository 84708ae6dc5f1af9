#pragma once

#include "gameserver/core/player.h"
#include "server/rules/generated_name.h"

namespace zr {

// Two of the configuration's words and a number, which no other player has.
void GiveRandomName(Player& player);

}  // namespace zr
