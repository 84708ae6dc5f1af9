#pragma once

#include <functional>
#include <string>

#include "platform/scene/object.h"

namespace zr {

class GlobalEventBingo;

// Asks the game server for a bingo reward. `onEnd` hears whether it was granted, unless its owner has gone.
void ClaimBingoReward(const GlobalEventBingo& board, const std::string& type, const Living* owner,
                      std::function<void(bool granted)> onEnd);
void ClaimSeasonalBingoReward(const std::string& type, const Living* owner,
                              std::function<void(bool granted)> onEnd);

}  // namespace zr
