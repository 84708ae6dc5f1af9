/*
 * Derives the player's car tier from the trophies of the league, and the name to show from the
 * profile.
 */
#include "meta/registry/player_stats_service.h"

#include "schema/types/leagues.h"
#include "schema/types/prefabs.h"
#include "schema/types/progress.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

schema::CarTier PlayerStatsService::GetMaxAvailableTier() {
  schema::CarTier tier = schema::CarTier::Tier1;
  // The last row that passes wins, so the rows have to come in rising order of tier.
  for (const auto& row : RemotePrefabsManager::Prefabs().trophiesTierSettings)
    if (row->requiredTrophies < Profile::Server().league->maxStageTrophies) tier = row->tier;
  return tier;
}

std::string PlayerStatsService::PlayerNameForUI() const {
  return Profile::Server().name.empty() ? Profile::GeneratedName() : *Profile::Server().name;
}

}  // namespace zr
