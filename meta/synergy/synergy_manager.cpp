/*
 * Keeps the sets built from the configuration and answers by set id which stages are reached,
 * collected and in force. LateInit has to run first; the lookups find no set before it. Car levels
 * give the reached stage, which is then capped by the collected one, and the current effects and
 * their levels are read at that result. Collecting raises the stored stage by one and saves the
 * profile.
 */
#include "meta/synergy/synergy_manager.h"

#include "foundation/containers/lists.h"
#include "schema/rows.h"
#include "schema/types/collections.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "services/events/progress/analytic_event_objective.h"

namespace zr {

template struct Registered<SynergyManager>;

// Clears the lists first, so that another run rebuilds them instead of adding to them.
void SynergyManager::LateInit() {
  _bonusData.clear();
  _collectionIds.clear();
  _deltas = {};
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  for (const auto& set : prefabs.synergyCarInfo) {
    if (auto bonus = SynergyBonus::Create(*set, prefabs)) _bonusData.push_back(std::move(*bonus));
    // Sets whose rows were refused are listed too; they have no bonus, so later they count as
    // nothing to collect.
    _collectionIds.push_back(set->id);
  }
  // For each kind this keeps the first delta that isn't 0, in the order of sets and then of
  // stages.
  for (const SynergyBonus& bonus : _bonusData)
    for (int stage = 1; stage <= int(bonus.StageLevels().size()); stage++)
      for (size_t kind = 0; kind < _deltas.size(); kind++)
        if (_deltas[kind] == 0) _deltas[kind] = bonus.GetDelta(stage)[kind];
}

const SynergyBonus* SynergyManager::GetBonusById(std::string_view id) const {
  // The pointer leads into _bonusData and is void once LateInit runs again.
  return FindEntry(_bonusData, &SynergyBonus::id, id);
}

std::vector<std::string> SynergyManager::AvailableIds(const SynergyCars& cars) const {
  std::vector<std::string> ids;
  for (const SynergyBonus& bonus : _bonusData)
    if (bonus.IsAvailable(cars)) ids.push_back(bonus.id);
  return ids;
}

std::vector<std::string> SynergyManager::ActiveIds(const SynergyCars& cars, const Client& profile) const {
  std::vector<std::string> ids = AvailableIds(cars);
  // The ids come from _bonusData itself, so the lookup can't give null here.
  std::erase_if(ids, [&](const std::string& id) { return !GetBonusById(id)->IsActivatedInProfile(profile); });
  return ids;
}

// --- stages ---

int SynergyManager::GetStageByLevel(std::string_view id, int level) const {
  const SynergyBonus* bonus = GetBonusById(id);
  return bonus ? bonus->GetStageByLevel(level) : -1;
}

int SynergyManager::GetAvailableLevel(const SynergyCars& cars, std::string_view id) const {
  const SynergyBonus* bonus = GetBonusById(id);
  return bonus ? bonus->GetAvailableLevel(cars) : -1;
}

int SynergyManager::GetAvailableStage(const SynergyCars& cars, std::string_view id) const {
  // A level of -1, for an unknown set or no cars of it, lies below the first stage and so gives -1
  // again.
  return GetStageByLevel(id, GetAvailableLevel(cars, id));
}

int SynergyManager::GetCurrentStage(const SynergyCars& cars, const Client& profile,
                                    std::string_view id) const {
  const SynergyBonus* bonus = GetBonusById(id);
  // Reached 4 and collected 2 gives 2, and so does the reverse. Nothing collected is -1, raised to
  // 0.
  return bonus ? std::max(0, bonus->GetCurrentStage(cars, profile)) : 0;
}

// --- effects ---

std::optional<SynergyEffects> SynergyManager::GetDeltaEffectAtStage(std::string_view id, int stage) const {
  const SynergyBonus* bonus = GetBonusById(id);
  return bonus ? std::optional(bonus->GetDelta(stage)) : std::nullopt;
}

std::optional<SynergyEffects> SynergyManager::GetEffectInternal(std::string_view id, int stage) const {
  const SynergyBonus* bonus = GetBonusById(id);
  return bonus ? std::optional(bonus->GetEffect(stage)) : std::nullopt;
}

std::optional<SynergyEffects> SynergyManager::GetCurrentEffect(const SynergyCars& cars, const Client& profile,
                                                               std::string_view id) const {
  const int stage = GetCurrentStage(cars, profile, id);
  return stage > 0 ? GetEffectInternal(id, stage) : std::nullopt;
}

SynergyEffects SynergyManager::GetAllCurrentEffects(const SynergyCars& cars, const Client& profile) const {
  SynergyEffects sum{};
  // Sets that the configuration doesn't know give no effects and are passed over.
  for (const auto& collected : profile.synergyStages)
    if (auto effects = GetCurrentEffect(cars, profile, collected->id))
      std::ranges::transform(sum, *effects, sum.begin(), std::plus());
  return sum;
}

int SynergyManager::GetCurrentEffectLevel(const SynergyCars& cars, const Client& profile, std::string_view id,
                                          schema::SynergyType type) const {
  const int stage = GetCurrentStage(cars, profile, id);
  // A stage above 0 proves that the set exists, so the pointer needs no test.
  return stage > 0 ? GetBonusById(id)->GetLevel(stage).Of(type) : 0;
}

int SynergyManager::GetAllEffectsLevel(const SynergyCars& cars, const Client& profile,
                                       schema::SynergyType type) const {
  int sum = 0;
  for (const auto& collected : profile.synergyStages)
    sum += GetCurrentEffectLevel(cars, profile, collected->id, type);
  return sum;
}

// --- collecting ---

bool SynergyManager::HaveAnyBonusNotYetCollected() const {
  const SynergyCars cars(Profile::Instance()->CarList());
  return std::ranges::any_of(_collectionIds, [&](const std::string& id) {
    // A set without a bonus compares 0 with -1 and so isn't pending.
    return GetCurrentStage(cars, Profile::Client(), id) < GetAvailableStage(cars, id);
  });
}

bool SynergyManager::CollectNextAvailableStage(const SynergyCars& cars, Client& profile,
                                               std::string_view id) const {
  const int current = GetCurrentStage(cars, profile, id);
  // Collected 1 and reached 3 stores 2 and returns true; the next stage takes another call.
  if (current >= GetAvailableStage(cars, id)) return false;
  CollectStageToProfile(profile, current + 1, id);
  return true;
}

void SynergyManager::CollectStageToProfile(Client& profile, int stage, std::string_view id) {
  AnalyticEventObjective::CompleteBefore(AnalyticEventObjective::ObjectiveType::Synergy);
  auto stored = FindRow(profile.synergyStages, &schema::SynergyProfileData::id, std::string(id));
  // Worked out before the entry is created and written, since afterwards the stages would be
  // equal.
  const bool isChange = !stored || stored->collectedStage != stage;
  if (!stored) {
    stored = profile.synergyStages.Edit().emplace_back(std::make_shared<schema::SynergyProfileData>());
    stored->id = std::string(id);
  }
  // The pointer shares the profile's entry, so writing through it changes the profile.
  stored->collectedStage = stage;
  Profile::Instance()->ForceSaveProfile();
  if (isChange) AnalyticEventObjective::Complete(AnalyticEventObjective::ObjectiveType::Synergy);
}

}  // namespace zr
