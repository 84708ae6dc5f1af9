#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/startup/singletons.h"
#include "meta/synergy/synergy_bonus.h"

namespace zr {

// The synergy sets of the configuration, by id. They are built once, at the start; a set that can't be built keeps
// its id in CollectionIds but is otherwise unknown.
class SynergyManager : public SingletonDontdestroy<SynergyManager> {
 public:
  using Client = schema::ClientProfile;

  const std::vector<std::string>& CollectionIds() const { return _collectionIds; }
  // With its name, models and stage levels; may be none.
  const SynergyBonus* GetBonusById(std::string_view id) const;
  std::vector<std::string> AvailableIds(const SynergyCars& cars) const;
  std::vector<std::string> ActiveIds(const SynergyCars& cars, const Client& profile) const;

  // --- stages; the first three are -1 for an unknown id ---
  int GetStageByLevel(std::string_view id, int level) const;
  int GetAvailableLevel(const SynergyCars& cars, std::string_view id) const;
  int GetAvailableStage(const SynergyCars& cars, std::string_view id) const;
  // At least 0.
  int GetCurrentStage(const SynergyCars& cars, const Client& profile, std::string_view id) const;

  // --- effects; none for an unknown id ---
  std::optional<SynergyEffects> GetDeltaEffectAtStage(std::string_view id, int stage) const;
  std::optional<SynergyEffects> GetEffectInternal(std::string_view id, int stage) const;
  // Also none while no stage is both reached and collected.
  std::optional<SynergyEffects> GetCurrentEffect(const SynergyCars& cars, const Client& profile,
                                                 std::string_view id) const;
  SynergyEffects GetAllCurrentEffects(const SynergyCars& cars, const Client& profile) const;
  int GetCurrentEffectLevel(const SynergyCars& cars, const Client& profile, std::string_view id,
                            schema::SynergyType type) const;
  int GetAllEffectsLevel(const SynergyCars& cars, const Client& profile, schema::SynergyType type) const;
  float GetDelta(schema::SynergyType type) const { return _deltas.Of(type); }  // the usual gain of one stage

  // --- collecting, one stage at a time ---
  bool HaveAnyBonusNotYetCollected() const;
  bool CollectNextAvailableStage(const SynergyCars& cars, Client& profile, std::string_view id) const;
  static void CollectStageToProfile(Client& profile, int stage, std::string_view id);

  void LateInit() override;

 private:
  std::vector<SynergyBonus> _bonusData;
  std::vector<std::string> _collectionIds;
  SynergyEffects _deltas{};
};

}  // namespace zr
