/*
 * Passes questions about reward items on to the tables and managers that hold the answers, and
 * keeps no state of its own. The searches by id answer with an empty optional or a default range
 * when they find nothing. The names of materials, blueprints and tools come from UpgradeManager's
 * instance, which must exist by then.
 */
#include "meta/upgrades/item_facts.h"

#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/item_handlers.h"
#include "meta/upgrades/upgrade_manager.h"
#include "server/cars/car_info.h"

namespace zr {

ExplicitDropType ItemFacts::GetExplicitDropType(std::string_view item) const {
  return DropItemsInfo::GetExplicitDropType(item);
}

std::optional<std::string> ItemFacts::GetHandlerName(std::string_view id) const {
  // Tested first, so that a handler is asked for only when the item's type is known.
  if (DropItemsInfo::GetDropItemType(id) == DropType::Unknown) return std::nullopt;
  return DropItemsInfo::GetHandler(id).GetName(id);
}

std::string ItemFacts::GetName(schema::ClassMaterial material) const {
  return UpgradeManager::Instance()->classMaterialToLocale.GetLocalize(material);
}

std::string ItemFacts::GetName(schema::TierBlueprint blueprint) const {
  return UpgradeManager::Instance()->tierBlueprintToLocale.GetLocalize(blueprint);
}

std::string ItemFacts::GetName(schema::Tool tool) const {
  return UpgradeManager::Instance()->toolToLocale.GetLocalize(tool);
}

DropItemFacts::LevelRange ItemFacts::FindResourceLevelsRange(std::string_view id) const {
  // The kinds are tried in this order and the first range with a maximum above 0 wins; a maximum
  // of 0 counts as not found.
  for (const EnumInfo* kind :
       {&EnumOf<schema::ClassMaterial>(), &EnumOf<schema::TierBlueprint>(), &EnumOf<schema::Tool>()})
    if (const LevelsRange levels = UpgradeManager::TryFindResourceLevelsRange(*kind, id); levels.max > 0)
      return {levels.min, levels.max};
  return {};
}

std::optional<DropItemFacts::CarFacts> ItemFacts::FindCar(std::string_view baseId) const {
  // Letter case doesn't matter. An id that doesn't parse and a car without data both end as
  // nullopt.
  const auto id = TryParseIgnoreCase<schema::CarBaseId>(baseId);
  const CarInfo::DataPtr car = id ? CarInfo::GetDataById(*id) : nullptr;
  return car ? std::optional(CarFacts{car->title, car->tier, car->carClass}) : std::nullopt;
}

}  // namespace zr
