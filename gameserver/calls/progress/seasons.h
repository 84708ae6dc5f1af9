#pragma once

#include "gameserver/core/player.h"
#include "schema/types/seasons.h"

// The season and its pass.

namespace zr {

// Both are null between seasons.
std::shared_ptr<const schema::TSeasonConfig> FindRunningSeason(const Player& player);
std::shared_ptr<schema::TSeasonProgress> FindSeasonProgress(const Player& player);
int32_t SeasonEnd(const Player& player);  // Unix seconds; between seasons the end of the week

// Handlers use Grant. Between seasons these do nothing.
void AddSeasonExp(Player& player, int64_t exp);
void AddSeasonLevels(Player& player, int64_t levels);

// Applies the purchase of a shop item that is a pass. False when the player can't use that pass; true for other items.
bool ApplySeasonPass(Player& player, const std::string& shopItemId);

void RenewSeason(Player& player);

}  // namespace zr
