#pragma once

#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "schema/enumerations/collections.h"
#include "schema/enumerations/common.h"

namespace zr {

class OwnedCar;

// What the cars of one fleet gain by racing together. The game grants nothing for that, so every answer is empty;
// the synergies that it does grant belong to sets of car models, see SynergyManager.
class SynergyProcessor {
 public:
  struct DetailedData {
    schema::SynergyType type = {};
    std::vector<std::pair<schema::CarTier, float>> baseValuesOverTiers;
    int level = 0;                                 // that gives the level bonus
    schema::CarTier tier = schema::CarTier::None;  // that gives the tier bonus
    float levelBonus = 0, tierBonus = 0;
  };

  void SetFleetCars(const std::vector<std::shared_ptr<OwnedCar>>& cars) { _fleetCars = cars; }
  void Reset() { _fleetCars.clear(); }

  std::vector<std::pair<schema::SynergyType, float>> GetFleetSynergy() const { return {}; }
  float GetTypeSynergy(schema::SynergyType) const { return 0; }
  std::optional<DetailedData> GetDetailedSynergyData(schema::SynergyType) const { return std::nullopt; }
  float GetTierComboBonus(schema::SynergyType, schema::CarTier) const { return 0; }
  float GetLevelBonus(schema::SynergyType, int /*level*/) const { return 0; }

 private:
  std::vector<std::shared_ptr<OwnedCar>> _fleetCars;
};

}  // namespace zr
