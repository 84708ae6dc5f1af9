#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "schema/enumerations/collections.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct ClientProfile;
struct Prefabs;
struct SynergyCarInfo;
}  // namespace zr::schema

namespace zr {

class OwnedCar;

// One number for each SynergyType.
template <class T>
struct BySynergyType : std::array<T, 3> {
  T Of(schema::SynergyType type) const { return this->at(size_t(type)); }
};
using SynergyEffects = BySynergyType<float>;

// The cars that count towards synergies: the player's own, or those that another player is known to have.
struct SynergyCars {
  struct Entry {
    schema::CarModel model;
    int level;
  };
  std::vector<Entry> entries;

  SynergyCars(std::vector<Entry> entries) : entries(std::move(entries)) {}
  SynergyCars(const std::vector<std::shared_ptr<OwnedCar>>& cars);
};

// What a set gives from one of its stages on.
struct SynergyLevelBonusData {
  int stage = 0;
  SynergyEffects bonusValue{};      // all stages up to this one
  SynergyEffects bonusDelta{};      // this stage alone
  BySynergyType<int> bonusLevel{};  // how many of those stages raised each kind
};

// A set of car models whose summed levels reach stages, counted from 1, each of which adds small effects. The player
// collects a stage that was reached, and the profile remembers it. Stages and levels are -1 where there is none.
class SynergyBonus {
 public:
  // None, with an error, when the set's level rows are missing or don't rise from 1.
  static std::optional<SynergyBonus> Create(const schema::SynergyCarInfo& set,
                                            const schema::Prefabs& prefabs);

  std::string id, name;
  std::vector<schema::CarModel> models;

  const std::vector<int>& StageLevels() const { return _stageLevels; }              // rising
  int MaxStage() const { return _stageLevels.empty() ? -1 : _stageLevels.back(); }  // the last stage's level
  bool IsStageLevel(int level) const;
  int GetStageByLevel(int level) const;

  bool IsAvailable(const SynergyCars& cars) const { return GetAvailableLevel(cars) >= 0; }
  int GetAvailableLevel(const SynergyCars& cars) const;  // the sum of each model's best level
  int GetAvailableStage(const SynergyCars& cars) const { return GetStageByLevel(GetAvailableLevel(cars)); }

  bool IsActivatedInProfile(const schema::ClientProfile& profile) const;
  bool IsActive(const SynergyCars& cars, const schema::ClientProfile& profile) const {
    return IsAvailable(cars) && IsActivatedInProfile(profile);
  }
  int GetStageInProfile(const schema::ClientProfile& profile) const;
  int GetCurrentStage(const SynergyCars& cars, const schema::ClientProfile& profile) const {
    return std::min(GetAvailableStage(cars), GetStageInProfile(profile));
  }

  // Zeros for a stage that the set doesn't have.
  SynergyEffects GetDelta(int stage) const { return DataAt(stage).bonusDelta; }
  SynergyEffects GetEffect(int stage) const { return DataAt(stage).bonusValue; }
  BySynergyType<int> GetLevel(int stage) const { return DataAt(stage).bonusLevel; }

 private:
  SynergyLevelBonusData DataAt(int stage) const;

  std::vector<int> _stageLevels;
  std::vector<SynergyLevelBonusData> _stages;  // in the same order
};

}  // namespace zr
