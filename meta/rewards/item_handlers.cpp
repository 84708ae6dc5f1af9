/*
 * Implements what each kind of reward item can tell about itself, and what happens on the client
 * when it is handed out. The base class refuses names, descriptions and icons by throwing, and a
 * handler overrides those that its kind has. Names and packs are looked up in the server's
 * configuration, while pictures come from ItemIcons. An unknown id mostly gives null, an empty
 * string or a substitute name; the conversions to a currency or a car throw instead.
 */
#include "meta/rewards/item_handlers.h"

#include <ranges>
#include <stdexcept>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/text/enum_parsing.h"
#include "foundation/text/text.h"
#include "meta/upgrades/upgrade_part_type.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/collections.h"
#include "schema/types/economy.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

namespace {

// By the value of the tier. The last one fits every tier.
const std::vector<std::string> universalPartIds = {"tier1parts", "tier2parts", "tier3parts",
                                                   "tier4parts", "tier5parts", "uvp"};

// It never returns, which is why the functions below need no return statement.
[[noreturn]] void ThrowNotForKind(DropType type, std::string_view what, std::string_view id) {
  throw std::logic_error(Format("Items of the kind {0} have no {1}: {2}", type, what, id));
}

}  // namespace

// The default for kinds without a name of their own. Asking for one is an error in the calling
// code, hence a logic_error and no empty string.
std::string IDropItems::GetName(std::string_view id) const { ThrowNotForKind(Type(), "name", id); }

std::string IDropItems::GetDescription(std::string_view id) const {
  ThrowNotForKind(Type(), "description", id);
}

std::shared_ptr<Sprite> IDropItems::GetIcon(std::string_view id) const {
  ThrowNotForKind(Type(), "icon", id);
}

// --- shop items ---

void ShopItemsHandler::Add(std::string_view id, int, std::string_view) { LogInfo("Add shop item::{0}", id); }

std::shared_ptr<Sprite> ShopItemsHandler::GetIcon(std::string_view id) const {
  return Upward<ItemIcons>::Get().GetShopIcon(id);
}

// --- currencies ---

schema::TCashType CurrencyItemsHandler::CurrencyIdToCashType(std::string_view id) {
  // For callers that cannot go on without a type. LocalizeCurrency makes the same lookup but bears
  // a miss.
  if (std::optional<schema::TCashType> type = CurrencyNameToType::GetTypeByName(id)) return *type;
  throw std::invalid_argument(Format("Cannot convert currencyId '{0}' to TCashType", id));
}

std::string CurrencyItemsHandler::LocalizeCurrency(std::string_view item) {
  const std::optional<schema::TCashType> type =
      CurrencyNameToType::GetTypeByName(ItemRegistry::GetItemId(item));
  // Tries two sources in turn: a known cash type has its own text, and another item of the
  // currency kind is looked up among the additional texts. What is no currency, or has no text,
  // gives an empty string.
  const AdditionalLocalizedIds& texts = GameplaySettings::AdditionalLocalized();
  if (type) return texts.cashTypeLocalization.GetLocalize(*type);
  if (ItemRegistry::GetDropItemType(item) != DropType::Currency) return {};
  const auto ofEvent = texts.GetDropItemNameWithDescription(item);
  return ofEvent ? ofEvent->name : std::string();
}

std::shared_ptr<Sprite> CurrencyItemsHandler::GetIcon(std::string_view id) const {
  return Upward<ItemIcons>::Get().GetShopIcon(id);
}

// --- collection cards ---

std::shared_ptr<schema::CollectionCard> CollectionItemsHandler::GetCard(std::string_view id) {
  return FindLastRecord(RemotePrefabsManager::Prefabs().collectionCards, &schema::CollectionCard::id, id);
}

// A card is named after its car, so there are two lookups, from the card to its car's id and from
// there to the car. If either finds nothing the name is empty.
std::string CollectionItemsHandler::GetName(std::string_view id) const {
  const auto card = GetCard(id);
  const CarInfo::DataPtr car = card ? CarInfo::GetDataById(*card->carId) : nullptr;
  return car ? car->title : std::string();
}

// --- upgrade parts ---

bool UpgradeItemsHandler::IsCarPart(std::string_view name) {
  return GetItemTypeByName(name) == UpgradePartType::CarModel;
}

bool UpgradeItemsHandler::IsClassPart(std::string_view name) {
  return GetItemTypeByName(name) == UpgradePartType::CarClass;
}

// Only the name of a car model is certain to parse as one, so IsCarPart has to be asked before the
// result is dereferenced. Other parts, and models without car data, go by their id.
std::string UpgradeItemsHandler::GetName(std::string_view id) const {
  const CarInfo::DataPtr car =
      IsCarPart(id) ? CarInfo::GetDataByModel(*TryParseIgnoreCase<schema::CarModel>(id)) : nullptr;
  return car ? car->title : std::string(id);
}

// Every part that is not of a class is looked up as a car, whatever its type.
std::shared_ptr<Sprite> UpgradeItemsHandler::GetIcon(std::string_view id) const {
  ItemIcons& icons = Upward<ItemIcons>::Get();
  return IsClassPart(id) ? icons.GetCarClassIcon(id) : icons.GetCarIcon(id);
}

// --- packs ---

std::shared_ptr<schema::TCashPack> CashPackHandler::GetPack(std::string_view id) {
  return FindLastRecord(RemotePrefabsManager::Prefabs().cashPacks, &schema::TCashPack::id, id);
}

// Takes the id of a picture, not of a pack. Whoever has a pack's id calls GetIconByItemId, which
// finds the picture's id in the configuration.
std::shared_ptr<Sprite> CashPackHandler::GetIcon(std::string_view id) const {
  return Upward<ItemIcons>::Get().GetCashPackIcon(id);
}

std::shared_ptr<Sprite> CashPackHandler::GetIconByItemId(std::string_view id) const {
  const auto pack = GetPack(id);
  // An unknown pack has no picture and gives null, so callers have to check.
  return pack ? GetIcon(pack->imageId) : nullptr;
}

std::shared_ptr<schema::CarsPack> CarsPackHandler::GetPack(std::string_view id) {
  return FindLastRecord(RemotePrefabsManager::Prefabs().carPacks, &schema::CarsPack::id, id);
}

// Adds the pack's cars to the local profile, the last one first. The count is ignored and owned
// cars are passed over, so handing out the same pack again adds nothing. An unknown pack does
// nothing.
void CarsPackHandler::Add(std::string_view id, int, std::string_view) {
  const auto pack = GetPack(id);
  if (!pack) return;
  // The server's reply may have brought the cars already.
  for (schema::CarBaseId car : *pack->cars | std::views::reverse)
    if (!Profile::HasCar(car)) Profile::Instance()->AddCar(car);
}

// --- cars ---

schema::CarBaseId CarItemHandler::GetCarBaseId(std::string_view id) {
  // Letter case does not matter. There is no car to fall back on, so an id that names none throws,
  // whereas GetName answers with a substitute.
  if (std::optional<schema::CarBaseId> car = TryParseIgnoreCase<schema::CarBaseId>(id)) return *car;
  throw std::invalid_argument(Format("'{0}' is no car", id));
}

std::string CarItemHandler::GetName(std::string_view id) const {
  const CarInfo::DataPtr car = GetCarData(id);
  return car ? car->title : unknownName;
}

std::shared_ptr<Sprite> CarItemHandler::GetIcon(std::string_view id) const {
  return Upward<ItemIcons>::Get().GetCarIcon(id);
}

// --- universal parts ---

schema::CarTier UniversalPartHandler::UniversalPartsTierToRegular(std::string_view id) {
  // The search stops before the last id, which belongs to no single tier, so "uvp" gives None just
  // as an unknown id does.
  const auto tiersEnd = universalPartIds.end() - 1;
  const auto found = std::find(universalPartIds.begin(), tiersEnd, ToLower(id));
  // The place in the list is the tier's value: "Tier3Parts" is found at 2 and becomes the tier
  // with the value 2. The order of the list and that of the enum therefore have to stay the same.
  return found == tiersEnd ? schema::CarTier::None
                           : static_cast<schema::CarTier>(found - universalPartIds.begin());
}

// The way back, by the same values: 0 gives "tier1parts" and 4 "tier5parts".
std::string UniversalPartHandler::GetIdForTier(schema::CarTier tier) {
  return At(universalPartIds, int(tier));
}

std::shared_ptr<Sprite> UniversalPartHandler::GetIcon(std::string_view id) const {
  return Upward<ItemIcons>::Get().GetSpecialTierIcon(id, true);
}

// Takes the same id as GetIcon, unlike the two for cash packs; only the flag differs.
std::shared_ptr<Sprite> UniversalPartHandler::GetIconByItemId(std::string_view id) const {
  return Upward<ItemIcons>::Get().GetSpecialTierIcon(id, false);
}

// --- game events ---

std::shared_ptr<schema::TGameEventPrefab> EventDropHandler::GetEvent(std::string_view id) {
  // Null for an event that the configuration does not hold, which the name and the description
  // below replace by unknownName.
  return FindRecord(RemotePrefabsManager::Prefabs().gameEventPrefabs, &schema::TGameEventPrefab::id, id);
}

std::string EventDropHandler::GetName(std::string_view id) const {
  const auto event = GetEvent(id);
  // The configuration holds a key and not the text itself, so the name follows the player's
  // language.
  return event ? Localize(event->name) : unknownName;
}

std::string EventDropHandler::GetDescription(std::string_view id) const {
  const auto event = GetEvent(id);
  return event ? Localize(event->description) : unknownName;
}

// Asks for the picture by the event's id without looking the event up, so it does not depend on
// the configuration.
std::shared_ptr<Sprite> EventDropHandler::GetIcon(std::string_view id) const {
  return Upward<ItemIcons>::Get().GetEventIcon(id);
}

}  // namespace zr
