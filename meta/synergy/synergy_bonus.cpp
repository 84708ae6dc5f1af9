/*
 * Builds a set's stages from its level rows and works out which stage the cars reach and which the
 * profile holds. Create fills two parallel lists, the stage levels and the running totals, which
 * the lookups then read. Summed car levels are turned into a stage by binary search.
 */
#include "meta/synergy/synergy_bonus.h"

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "schema/rows.h"
#include "schema/types/collections.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"
#include "server/profile/owned_car.h"

namespace zr {

SynergyCars::SynergyCars(const std::vector<std::shared_ptr<OwnedCar>>& cars) {
  for (const auto& car : cars) entries.push_back({car->ModelId(), car->Level()});
}

std::optional<SynergyBonus> SynergyBonus::Create(const schema::SynergyCarInfo& set,
                                                 const schema::Prefabs& prefabs) {
  constexpr float smallestGain = 0.00001f;
  SynergyBonus bonus;
  bonus.id = set.id;
  bonus.name = set.name;
  bonus.models = set.cars;

  int lastLevel = 0;
  for (const auto& row : prefabs.synergyLevelInfo) {
    if (row->id != set.id) continue;
    // The first row must be level 1 and later ones must rise: 1, 3, 3 is refused. The search by
    // level relies on this order.
    if (lastLevel == 0 ? row->level != 1 : row->level <= lastLevel) {
      LogError("Incorrect level data order in remote prefabs for synergy id {0}", set.id);
      return std::nullopt;
    }
    lastLevel = row->level;

    // Starts from a copy of the previous stage, or zeros for the first, so that the values add up.
    SynergyLevelBonusData next = bonus.DataAt(int(bonus._stages.size()));
    bool isStage = false;
    for (size_t kind = 0; kind < next.bonusDelta.size(); kind++) {
      next.bonusDelta[kind] = float(At(*row->bonusDelta, int(kind)));
      next.bonusValue[kind] += next.bonusDelta[kind];
      if (std::abs(next.bonusDelta[kind]) <= smallestGain) continue;
      next.bonusLevel[kind]++;
      isStage = true;
    }
    // A row that raises nothing makes no stage, but its level still counts for the order check.
    if (!isStage) continue;
    next.stage++;
    bonus._stages.push_back(next);
    bonus._stageLevels.push_back(row->level);
  }
  if (lastLevel > 0) return bonus;
  LogError("Cannot find level data for synergy id {0}", set.id);
  return std::nullopt;
}

bool SynergyBonus::IsStageLevel(int level) const { return Contains(_stageLevels, level); }

int SynergyBonus::GetStageByLevel(int level) const {
  // With stage levels 3, 5, 9 a level of 6 gives 2, and a level of 2 gives -1.
  const int reached = int(std::ranges::upper_bound(_stageLevels, level) - _stageLevels.begin());
  return reached > 0 ? reached : -1;
}

int SynergyBonus::GetAvailableLevel(const SynergyCars& cars) const {
  int sum = 0;
  bool hasAny = false;
  for (schema::CarModel model : models) {
    // Duplicates of a model don't add up: levels 4 and 7 count as 7.
    int best = 0;
    for (const SynergyCars::Entry& car : cars.entries) {
      if (car.model != model) continue;
      best = std::max(best, car.level);
      hasAny = true;
    }
    sum += best;
  }
  return hasAny ? sum : -1;
}

bool SynergyBonus::IsActivatedInProfile(const schema::ClientProfile& profile) const {
  return FindRow(profile.synergyStages, &schema::SynergyProfileData::id, id) != nullptr;
}

int SynergyBonus::GetStageInProfile(const schema::ClientProfile& profile) const {
  auto stored = FindRow(profile.synergyStages, &schema::SynergyProfileData::id, id);
  return stored ? *stored->collectedStage : -1;
}

SynergyLevelBonusData SynergyBonus::DataAt(int stage) const { return At(_stages, stage - 1); }

}  // namespace zr
