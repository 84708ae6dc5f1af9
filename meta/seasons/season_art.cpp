/*
 * Looks up what a season puts in place of the ordinary scenes, sounds and unboxing presentations.
 * The tables come from content through the Describe methods, and the lookups only read them. A
 * missing sound variant gives back the name asked for, while a missing visual gives null.
 */
#include "meta/seasons/season_art.h"

#include "foundation/containers/lists.h"
#include "meta/seasons/seasons_manager.h"
#include "race/session/scene/race.h"

namespace zr {

template struct Registered<SeasonsResourcesSwitchAsset>;
template struct Registered<SeasonsCustomVisual>;

void SeasonsResourcesSwitchAsset::SwitchScenePair::Describe(FieldTable& table) {
  table.Field("seasonId", &SwitchScenePair::seasonId);
  table.Field("prevScene", &SwitchScenePair::prevScene);
  table.Field("newScene", &SwitchScenePair::newScene);
}

void SeasonsResourcesSwitchAsset::Describe(FieldTable& table) {
  table.Field("switchScenePairs", &SeasonsResourcesSwitchAsset::switchScenePairs);
  // The base's Describe is hidden by this one, so it has to be called for its three lists to be
  // read as well.
  ResourceVariants::Describe(table);
}

std::shared_ptr<SeasonsResourcesSwitchAsset> SeasonsResourcesSwitchAsset::Load() {
  return Resources::Load<SeasonsResourcesSwitchAsset>("settings/SeasonsResourcesSwitchAsset");
}

std::string SeasonsResourcesSwitchAsset::GetSwitchSoundName(const std::string& seasonId,
                                                            const std::string& name) const {
  // GetSwitchResourceName returns the name itself when it finds no variant, so a race sound counts
  // only if it differs from the name. Otherwise the general list decides.
  if (Race::Instance() && SeasonsManager::IsSeasonActiveAndUnlocked())
    if (std::string variant = GetSwitchResourceName(soundsByRace, seasonId, name); variant != name)
      return variant;
  return GetSwitchResourceName(sounds, seasonId, name);
}

void SeasonsCustomVisual::LootboxVisual::Describe(FieldTable& table) {
  table.Field("lootboxId", &LootboxVisual::lootboxId);
  table.Field("visual", &LootboxVisual::visual);
}

void SeasonsCustomVisual::CarVisual::Describe(FieldTable& table) {
  table.Field("car", &CarVisual::car);
  table.Field("visual", &CarVisual::visual);
}

void SeasonsCustomVisual::Describe(FieldTable& table) {
  table.Field("lootboxes", &SeasonsCustomVisual::lootboxes);
  table.Field("cars", &SeasonsCustomVisual::cars);
}

std::optional<std::string> SeasonsCustomVisual::FindVisual(std::string_view lootboxId) const {
  const LootboxVisual* entry = FindEntry(lootboxes, &LootboxVisual::lootboxId, lootboxId);
  // Null means that there is no entry. An entry whose visual is empty still gives a value, and
  // CheckIfLootboxHasSeasonsVisual then says true.
  return entry ? std::optional(entry->visual) : std::nullopt;
}

std::optional<std::string> SeasonsCustomVisual::FindVisual(schema::CarBaseId car) const {
  const CarVisual* entry = FindEntry(cars, &CarVisual::car, car);
  return entry ? std::optional(entry->visual) : std::nullopt;
}

}  // namespace zr
