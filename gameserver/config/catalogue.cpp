/*
 * Loads the configuration of one day and answers questions about it by item text, car and tier.
 * The constructor reads the clients' prefabs and the server's rules, drops the global events where
 * they are off, takes the fingerprint, indexes the items and has everything checked last, so a
 * catalogue that got through construction has passed the check. The lookups then read `prefabs`
 * and the index `_items` and change neither.
 */
#include "gameserver/config/catalogue.h"

#include <openssl/sha.h>

#include <cstring>

#include "foundation/text/reward_strings.h"
#include "gameserver/config/config_check.h"
#include "gameserver/config/rows.h"
#include "platform/core/json.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/global_events.h"
#include "schema/enumerations/seasonal_event.h"
#include "schema/records.h"
#include "schema/types/cars.h"
#include "schema/types/collections.h"
#include "schema/types/economy.h"
#include "schema/types/events.h"
#include "schema/types/lootboxes.h"
#include "server/config/config_text.h"

namespace zr {
namespace {

// Takes the first eight bytes of the SHA-256 of the encoded prefabs as a number. The mask clears
// the sign and the last bit is always set, so the result is positive and differs from the initial
// 0 of the field: 6 and 7 both give 7.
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
  // std::tolower is undefined for negative values, which a plain char may have, hence the cast.
  for (char& letter : key) letter = char(std::tolower(static_cast<unsigned char>(letter)));
  return key;
}

}  // namespace

Catalogue::Catalogue(const std::string& contentFolder, DateTime now, bool hasLimitedTimeEvents) {
  std::vector<ConfigFile> files;
  auto keep = [&](const std::string& file, const Json& fields) { files.push_back({file, fields}); };
  prefabs = ReadPrefabs(contentFolder, now, keep);
  ReadConfigFolder(contentFolder + "/prefabs/server", now, TypeOf<schema::ServerRules>(), &rules, keep);
  // This has to come before the fingerprint and the index, so that neither counts the removed
  // events. `files` keeps the rows as they were read, so the check still covers them.
  if (!hasLimitedTimeEvents) {
    prefabs.globalEvents.Edit().clear();
    std::erase_if(prefabs.gameEventPrefabs.Edit(),
                  [](const auto& event) { return event->globalEvent != schema::UniqueEvent::None; });
  }
  fingerprint = Fingerprint(prefabs);
  IndexItems();
  CheckConfiguration(files, *this);
}

void Catalogue::AddItem(DropType type, std::string_view id) {
  // The first item under a key stays and later ones are dropped silently, so the order of calls in
  // IndexItems decides which type an id has when two tables share it.
  _items.try_emplace(ItemKey(id), Item{type, std::string(id)});
}

template <class Enumeration>
void Catalogue::AddItem(DropType type, std::string_view id, Enumeration member) {
  _items.try_emplace(ItemKey(id), Item{type, std::string(id), &EnumOf<Enumeration>(), int32_t(member)});
}

template <class Enumeration>
void Catalogue::AddMembers(DropType type) {
  for (const EnumInfo::Member& member : EnumOf<Enumeration>().Members())
    if (member.value >= 0) AddItem(type, member.name, Enumeration(member.value));
}

void Catalogue::IndexItems() {
  AddMembers<schema::TCashType>(DropType::Currency);
  AddMembers<schema::TGECurrency>(DropType::Currency);
  AddMembers<schema::THalloweenCurrency>(DropType::Currency);
  AddMembers<schema::CarClass>(DropType::UpgradePart);
  AddMembers<schema::ClassMaterial>(DropType::UpgradePart);
  AddMembers<schema::TierBlueprint>(DropType::UpgradePart);
  AddMembers<schema::Tool>(DropType::UpgradePart);
  AddItem(DropType::ShopItem, seasonLevelItem);
  // Negative tiers count here, unlike in AddMembers: they become the universal part "UVP", and any
  // other tier its name with "Parts" added.
  for (const EnumInfo::Member& tier : EnumOf<schema::CarTier>().Members())
    AddItem(DropType::UniversalPart, tier.value < 0 ? "UVP" : std::string(tier.name) + "Parts",
            schema::CarTier(tier.value));
  for (const auto& car : prefabs.carInfoList) {
    AddItem(DropType::Car, ToText(car->carBaseId), *car->carBaseId);
    AddItem(DropType::UpgradePart, ToText(car->carModel), *car->carModel);
  }
  for (const auto& card : prefabs.collectionCards) AddItem(DropType::CollectionCard, card->id);
  for (const auto& pack : prefabs.cashPacks) AddItem(DropType::CashPack, pack->id);
  for (const auto& pack : prefabs.carPacks) AddItem(DropType::CarsPack, pack->id);
  for (const auto& box : prefabs.lootboxProfiles) AddItem(DropType::Lootbox, box->id);
  for (const auto& box : prefabs.lootboxTemplates) AddItem(DropType::Lootbox, box->boxId);
  for (const auto& box : prefabs.lootboxesWithUnifiedDrop) AddItem(DropType::Lootbox, box->boxId);
  for (const auto& booster : prefabs.boosters) AddItem(DropType::Booster, booster->id);
  for (const auto& event : prefabs.gameEventPrefabs) AddItem(DropType::Event, event->id);
}

// For "gear#250" the key "gear" leads to the currency, and the copy gets the count 250. Its id
// keeps the spelling it was indexed with, not that of the text.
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

// The record belongs to `prefabs`, and the pointer is null for an unknown id.
const schema::TCarInfo* Catalogue::FindCar(schema::CarBaseId id) const {
  return FindRecord(prefabs.carInfoList, &schema::TCarInfo::carBaseId, id).get();
}

const schema::TCarInfo* Catalogue::FindBaseCar(schema::CarModel model) const {
  auto car = FindRecord(prefabs.carsDefault, &schema::TDefaultCar::carModel, model);
  return car ? FindCar(car->carBaseId) : nullptr;
}

std::vector<schema::CarModel> Catalogue::ModelsOf(schema::CarTier tier) const {
  std::vector<schema::CarModel> models;
  // FindCar isn't tested for null here, because the constructor's check refuses a default car
  // whose carBaseId names no row of carInfoList.
  for (const auto& car : prefabs.carsDefault)
    if (tier == schema::CarTier::None || FindCar(car->carBaseId)->carTier == tier)
      models.push_back(car->carModel);
  return models;
}

}  // namespace zr
