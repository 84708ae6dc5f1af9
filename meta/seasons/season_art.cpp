#include "meta/seasons/season_art.h"

#include <algorithm>
#include <ranges>

#include "foundation/containers/lists.h"

namespace zr {

template struct Registered<SeasonsResourcesSwitchAsset>;
template struct Registered<SeasonsCustomVisual>;

void SeasonsResourcesSwitchAsset::SwitchScenePair::Describe(FieldTable& table) {
  table.Field("seasonId", &SwitchScenePair::seasonId);
  table.Field("prevScene", &SwitchScenePair::prevScene);
  table.Field("newScene", &SwitchScenePair::newScene);
}

void SeasonsResourcesSwitchAsset::SwitchResourceName::Describe(FieldTable& table) {
  table.Field("resourceName", &SwitchResourceName::resourceName);
  table.Field("newResourceName", &SwitchResourceName::newResourceName);
}

void SeasonsResourcesSwitchAsset::SwitchResources::Describe(FieldTable& table) {
  table.Field("seasonId", &SwitchResources::seasonId);
  table.Field("resources", &SwitchResources::resources);
}

void SeasonsResourcesSwitchAsset::Describe(FieldTable& table) {
  table.Field("switchScenePairs", &SeasonsResourcesSwitchAsset::switchScenePairs);
  table.Field("switchResource", &SeasonsResourcesSwitchAsset::switchResource);
  table.Field("sounds", &SeasonsResourcesSwitchAsset::sounds);
  table.Field("soundsByRace", &SeasonsResourcesSwitchAsset::soundsByRace);
}

std::shared_ptr<SeasonsResourcesSwitchAsset> SeasonsResourcesSwitchAsset::Load() {
  return Resources::Load<SeasonsResourcesSwitchAsset>("settings/SeasonsResourcesSwitchAsset");
}

std::string SeasonsResourcesSwitchAsset::GetSwitchResourceName(const std::vector<SwitchResources>& list,
                                                               std::string_view seasonId,
                                                               std::string_view name) {
  const auto season = std::ranges::find(list.rbegin(), list.rend(), seasonId, &SwitchResources::seasonId);
  if (season == list.rend()) return std::string(name);
  for (const SwitchResourceName& pair : season->resources | std::views::reverse)
    if (pair.resourceName == name && !pair.newResourceName.empty()) return pair.newResourceName;
  return std::string(name);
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
  return entry ? std::optional(entry->visual) : std::nullopt;
}

std::optional<std::string> SeasonsCustomVisual::FindVisual(schema::CarBaseId car) const {
  const CarVisual* entry = FindEntry(cars, &CarVisual::car, car);
  return entry ? std::optional(entry->visual) : std::nullopt;
}

}  // namespace zr
