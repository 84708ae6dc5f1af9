#include "gameserver/config/catalogue.h"

#include <openssl/sha.h>

#include <cstring>

#include "foundation/text/reward_strings.h"
#include "gameserver/config/config_check.h"
#include "gameserver/config/rows.h"
#include "platform/core/json.h"
#include "schema/records.h"
#include "schema/types/cars.h"
#include "schema/types/collections.h"
#include "schema/types/economy.h"
#include "schema/types/events.h"
#include "schema/types/lootboxes.h"
#include "server/config/config_text.h"

namespace zr {
namespace {

int64_t Fingerprint(const schema::Prefabs& prefabs) {
  std::string bytes = schema::Encode(prefabs);
  unsigned char hash[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), hash);
  int64_t number;
  std::memcpy(&number, hash, sizeof number);
  return (number & INT64_MAX) | 1;
}

std::string ItemKey(std::string_view id) {
  std::string key(id);
  for (char& letter : key) letter = char(std::tolower(static_cast<unsigned char>(letter)));
  return key;
}

}  // namespace

Catalogue::Catalogue(const std::string& contentFolder, DateTime now, bool hasLimitedTimeEvents) {
  std::vector<ConfigFile> files;
  auto keep = [&](const std::string& file, const Json& fields) { files.push_back({file, fields}); };
  prefabs = ReadPrefabs(contentFolder, now, keep);
  ReadConfigFolder(contentFolder + "/prefabs/server", now, TypeOf<schema::ServerRules>(), &rules, keep);
  if (!hasLimitedTimeEvents) {
    prefabs.globalEvents.Edit().clear();
    std::erase_if(prefabs.gameEventPrefabs.Edit(),
                  [](const auto& event) { return event->globalEvent != schema::UniqueEvent::None; });
  }
  fingerprint = Fingerprint(prefabs);
  IndexItems();
  CheckConfiguration(files, *this);
}

void Catalogue::AddItem(ItemKind kind, std::string_view id, int32_t value) {
  _items.try_emplace(ItemKey(id), Item{kind, std::string(id), value});
}

template <class Enumeration>
void Catalogue::AddMembers(ItemKind kind) {
  for (const EnumInfo::Member& member : EnumOf<Enumeration>().Members())
    if (member.value >= 0) AddItem(kind, member.name, member.value);
}

void Catalogue::IndexItems() {
  AddMembers<schema::TCashType>(ItemKind::Cash);
  AddMembers<schema::TGECurrency>(ItemKind::EventCash);
  AddMembers<schema::THalloweenCurrency>(ItemKind::SeasonalCash);
  AddMembers<schema::CarClass>(ItemKind::ClassParts);
  AddMembers<schema::ClassMaterial>(ItemKind::Material);
  AddMembers<schema::TierBlueprint>(ItemKind::Blueprint);
  AddMembers<schema::Tool>(ItemKind::Tool);
  AddItem(ItemKind::SeasonLevel, "SeasonLevel");
  for (const EnumInfo::Member& tier : EnumOf<schema::CarTier>().Members())
    AddItem(ItemKind::UniversalParts, tier.value < 0 ? "UVP" : std::string(tier.name) + "Parts", tier.value);
  for (const auto& car : prefabs.carInfoList) {
    AddItem(ItemKind::Car, ToText(car->carBaseId), int32_t(*car->carBaseId));
    AddItem(ItemKind::ModelParts, ToText(car->carModel), int32_t(*car->carModel));
  }
  for (const auto& card : prefabs.collectionCards) AddItem(ItemKind::Card, card->id);
  for (const auto& pack : prefabs.cashPacks) AddItem(ItemKind::CashPack, pack->id);
  for (const auto& pack : prefabs.carPacks) AddItem(ItemKind::CarPack, pack->id);
  for (const auto& box : prefabs.lootboxProfiles) AddItem(ItemKind::Box, box->id);
  for (const auto& box : prefabs.lootboxTemplates) AddItem(ItemKind::Box, box->boxId);
  for (const auto& box : prefabs.lootboxesWithUnifiedDrop) AddItem(ItemKind::Box, box->boxId);
  for (const auto& booster : prefabs.boosters) AddItem(ItemKind::Booster, booster->id);
  for (const auto& event : prefabs.gameEventPrefabs) AddItem(ItemKind::GameEvent, event->id);
}

std::optional<Item> Catalogue::FindItem(std::string_view text) const {
  std::optional<RewardItem> parsed = TryToParseIdCountString(text);
  auto found = parsed ? _items.find(ItemKey(parsed->id)) : _items.end();
  if (found == _items.end()) return std::nullopt;
  Item item = found->second;
  item.count = parsed->count;
  return item;
}

Item Catalogue::ItemOf(std::string_view text) const {
  if (std::optional<Item> item = FindItem(text)) return *item;
  throw std::runtime_error("Unknown item: " + std::string(text));
}

const schema::TCarInfo* Catalogue::FindCar(schema::CarBaseId id) const {
  return FindRecord(prefabs.carInfoList, &schema::TCarInfo::carBaseId, id).get();
}

const schema::TCarInfo* Catalogue::FindBaseCar(schema::CarModel model) const {
  auto car = FindRecord(prefabs.carsDefault, &schema::TDefaultCar::carModel, model);
  return car ? FindCar(car->carBaseId) : nullptr;
}

std::vector<schema::CarModel> Catalogue::ModelsOf(schema::CarTier tier) const {
  std::vector<schema::CarModel> models;
  for (const auto& car : prefabs.carsDefault)
    if (tier == schema::CarTier::None || FindCar(car->carBaseId)->carTier == tier)
      models.push_back(car->carModel);
  return models;
}

}  // namespace zr
