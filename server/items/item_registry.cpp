/*
 * Tells what kind of item a reward string stands for, by looking its id up in one of two tables.
 * The table for DropType is filled by the Register methods, from enumerations and the remote
 * configuration, and knows nothing until they have run. The one for ExplicitDropType fills itself
 * at the first lookup. Both are kept in WorldState under lower-case ids, and an id that isn't
 * found counts as Unknown.
 */
#include "server/items/item_registry.h"

#include <unordered_map>

#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "platform/core/world_state.h"
#include "schema/enumerations/common.h"
#include "schema/types/cars.h"
#include "schema/types/events.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

namespace {

// The keys are in lower case.
struct ItemTables {
  std::unordered_map<std::string, DropType> typeById;
  std::unordered_map<std::string, ExplicitDropType> explicitTypeById;
};

// Drops the count and the case before the lookup: "Gear#250" is searched for as "gear".
template <class Type>
Type FindItemType(const std::unordered_map<std::string, Type>& table, std::string_view item) {
  auto found = table.find(ToLower(ItemRegistry::GetItemId(item)));
  return item.empty() || found == table.end() ? Type::Unknown : found->second;
}

void RegisterMembers(const EnumInfo& members, DropType type) {
  for (const EnumInfo::Member& member : members.Members()) ItemRegistry::RegisterItem(member.name, type);
}

}  // namespace

// Without replace the first registration of an id wins, so the order of the calls matters where
// names coincide. With it the last one wins, as for the ids from the configuration.
void ItemRegistry::RegisterItem(std::string_view id, DropType type, bool replace) {
  auto [entry, isNew] = WorldState<ItemTables>().typeById.emplace(ToLower(id), type);
  if (replace) entry->second = type;
}

void ItemRegistry::RegisterUniversalParts() {
  RegisterMembers(EnumOf<UniversalParts>(), DropType::UniversalPart);
}

void ItemRegistry::RegisterCurrencies() {
  RegisterCurrencies(CurrencyNameToType::GetAllCurrencyNames());
  RegisterCurrencies({halloweenCurrency.begin(), halloweenCurrency.end()});
}

void ItemRegistry::RegisterCurrencies(const std::vector<std::string>& names) {
  for (const std::string& name : names) RegisterItem(name, DropType::Currency);
}

void ItemRegistry::RegisterUpgradeParts() {
  // All five end up as UpgradePart. Which of them an id belongs to has to be asked elsewhere, as
  // with Item::Is.
  for (const EnumInfo* members :
       {&EnumOf<schema::CarModel>(), &EnumOf<schema::CarClass>(), &EnumOf<schema::ClassMaterial>(),
        &EnumOf<schema::TierBlueprint>(), &EnumOf<schema::Tool>()})
    RegisterMembers(*members, DropType::UpgradePart);
}

void ItemRegistry::RegisterLootboxes() {
  for (const std::string& id : GetAllLootboxesIds()) RegisterItem(id, DropType::Lootbox, true);
}

void ItemRegistry::RegisterBoosters() {
  for (const auto& booster : RemotePrefabsManager::Prefabs().boosters)
    RegisterItem(booster->id, DropType::Booster, true);
}

void ItemRegistry::RegisterEvents() {
  for (const auto& event : RemotePrefabsManager::Prefabs().gameEventPrefabs)
    RegisterItem(event->id, DropType::Event, true);
}

// Entries made with emplace keep the first type given to a name, so cash types take precedence
// over the members added after them. The lootboxes and boosters at the end are assigned and
// override whatever was there.
void ItemRegistry::RegisterExplicitDropItems() {
  using enum ExplicitDropType;
  auto& table = WorldState<ItemTables>().explicitTypeById;
  auto add = [&](auto id, ExplicitDropType type) { table.emplace(ToLower(ToText(id)), type); };
  auto addMembers = [&](const EnumInfo& members, ExplicitDropType type) {
    for (const EnumInfo::Member& member : members.Members()) table.emplace(ToLower(member.name), type);
  };
  add(schema::TCashType::Coin, Vaziruru);
  add(schema::TCashType::Gear, Glintgold);
  add(schema::TCashType::Ticket, Tickets);
  add(schema::TCashType::TarnelToken, TarnelTokens);
  add(schema::TCashType::SteelToken, SteelTokens);
  add(schema::TCashType::SeasonExp, SeasonExp);
  add(schema::TCashType::AutoraceTicket, AutoraceTicket);
  addMembers(EnumOf<schema::ClassMaterial>(), ClassMaterials);
  addMembers(EnumOf<schema::TierBlueprint>(), Blueprints);
  addMembers(EnumOf<schema::Tool>(), Tool);
  addMembers(EnumOf<schema::CarModel>(), CarParts);
  addMembers(EnumOf<schema::CarBaseId>(), Car);
  // These types are items under their own names, so Tier1Parts is found as "tier1parts".
  for (ExplicitDropType parts : {Tier1Parts, Tier2Parts, Tier3Parts, Tier4Parts, Tier5Parts, UVP})
    add(parts, parts);
  for (const std::string& id : GetAllLootboxesIds()) table[ToLower(id)] = Lootbox;
  for (const auto& booster : RemotePrefabsManager::Prefabs().boosters) table[ToLower(booster->id)] = Booster;
}

std::string ItemRegistry::GetItemId(std::string_view item) {
  // A string that can't be parsed gives the id of a default RewardItem, not an error.
  return TryToParseIdCountString(item).value_or(RewardItem()).id;
}

DropType ItemRegistry::GetDropItemType(std::string_view item) {
  return FindItemType(WorldState<ItemTables>().typeById, item);
}

ExplicitDropType ItemRegistry::GetExplicitDropType(std::string_view item) {
  // Happens only while the table is empty, so the configuration should be loaded before the first
  // lookup. Lootboxes and boosters that arrive later stay unknown here until
  // RegisterExplicitDropItems runs again.
  if (WorldState<ItemTables>().explicitTypeById.empty()) RegisterExplicitDropItems();
  return FindItemType(WorldState<ItemTables>().explicitTypeById, item);
}

// An id that occurs in several of the lists is returned several times. The callers here don't
// mind, as they assign the same type again.
std::vector<std::string> ItemRegistry::GetAllLootboxesIds() {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  std::vector<std::string> ids;
  for (const auto& box : prefabs.lootboxProfiles) ids.push_back(box->id);
  for (const auto& box : prefabs.lootboxTemplates) ids.push_back(box->boxId);
  for (const auto& box : prefabs.lootboxesWithUnifiedDrop) ids.push_back(box->boxId);
  return ids;
}

std::vector<ExplicitDropType> ItemRegistry::CurrencyExplicitDropTypes() {
  using enum ExplicitDropType;
  // SeasonExp is left out, although it is registered from TCashType like the others.
  return {Vaziruru, Glintgold, Tickets, TarnelTokens, SteelTokens, AutoraceTicket};
}

}  // namespace zr
