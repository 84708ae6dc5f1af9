#pragma once

#include <string>

#include "platform/core/life.h"
#include "race/upward/player_name.h"
#include "schema/enumerations/common.h"

namespace zr {

// Small facts about the player that many screens show. ServicesManager owns it.
class PlayerStatsService : public Living, public PlayerName {
 public:
  bool isRaceRestarted = false;  // the player chose to race again; the garage clears it

  static schema::CarTier GetMaxAvailableTier();  // a tier opens above its trophies, not at them
  std::string PlayerNameForUI() const override;
};

}  // namespace zr
