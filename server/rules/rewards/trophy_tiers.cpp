/*
 * Both lookups take the first entry that fits, so the tier settings must be sorted by rising
 * requiredTrophies.
 */
#include "server/rules/rewards/trophy_tiers.h"

#include "schema/types/prefabs.h"
#include "schema/types/progress.h"

namespace zr {

schema::CarTier GetCarTierByTrophy(const schema::Prefabs& prefabs, int64_t trophies) {
  if (prefabs.trophiesTierSettings.empty()) return schema::CarTier::Tier1;
  // With needs of 100 and 300, 99 trophies give the first entry's tier and 100 the second's.
  for (const auto& entry : prefabs.trophiesTierSettings)
    if (entry->requiredTrophies > trophies) return entry->tier;
  return prefabs.trophiesTierSettings->back()->tier;
}

schema::CarTier GetUnlockCarTierByTrophy(const schema::Prefabs& prefabs, int64_t trophies) {
  // Skips the first entry, and a need that is met exactly still matches.
  for (size_t i = 1; i < prefabs.trophiesTierSettings.size(); i++)
    if (prefabs.trophiesTierSettings[i]->requiredTrophies >= trophies)
      return prefabs.trophiesTierSettings[i]->tier;
  return schema::CarTier::None;
}

}  // namespace zr
