/*
 * Turns reward item strings and mail attachments into the records that reward cells show.
 * GetRewardItem picks the record class from the drop type of a string, and the constructor of that
 * class parses the string again to fill in its fields. GetRewardItemsData runs this for a whole
 * list and can merge equal rewards. For a mail, items, car parts and cash come from separate
 * fields, so cash is taken out of the items first and then added back as one sum per type. Failed
 * parsing is not an exception here: a record keeps its defaults and still goes into the list.
 */
#include "ui/widgets/reward_data/reward_item_data.h"

#include <algorithm>

#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "meta/rewards/item_handlers.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/core/log.h"
#include "schema/types/economy.h"
#include "schema/types/mail.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/widgets/reward_data/car_tiers.h"

namespace zr {

namespace {

// An event's own currency has no cash type, so it stays among the items.
ItemList AttachedItemsButCash(const schema::Mail& mail) {
  // This is a copy, so the erasing below leaves the attachment as it was. GetRewardItemsCurrency
  // reads the same itemIds later and needs the cash entries that are dropped here.
  ItemList items = *mail.attachment->itemIds;
  std::erase_if(items, [](const std::string& item) { return Currencies::ParseItem(item, false); });
  return items;
}

}  // namespace

void IRewardItemData::LogUnsupported(DropType type, std::string_view item) {
  LogError("DropType::{0} not supported, id::{1}", type, item);
}

void LogInvalidItemData(const IRewardItemData& record) {
  LogError("Invalid '{0}' item data!", record.TypeName());
}

// Cars and upgrade parts share one class, so the type is passed on to its constructor and
// rewardType is what tells them apart afterwards. The other classes set their own type.
RewardItemData::Ptr RewardItemData::GetRewardItem(const std::string& item) {
  switch (const DropType type = DropItemsInfo::GetDropItemType(item)) {
    case DropType::Currency: return std::make_shared<RewardItemCurrencyData>(item);
    case DropType::UpgradePart:
    case DropType::Car: return std::make_shared<RewardItemCarData>(type, item);
    case DropType::Lootbox: return std::make_shared<RewardItemLootboxData>(item);
    case DropType::UniversalPart: return std::make_shared<RewardItemUVPData>(item);
    default: LogUnsupported(type, item); return nullptr;
  }
}

RewardItemData::List RewardItemData::GetRewardItemsData(const ItemList& items, bool doStack) {
  List list;
  for (const std::string& item : items) AddRewardItemDataTo(list, GetRewardItem(item), doStack);
  return list;
}

// A null record, which GetRewardItem gives for an unsupported kind, is skipped, so the lists built
// here hold no null from it. When stacking, ids "Abc" with 3 and "abc" with 4 leave one record
// "Abc" with 7. The record already in the list is changed in place, so other holders of that
// pointer see the new count too.
void RewardItemData::AddRewardItemDataTo(List& list, const Ptr& record, bool doStack) {
  if (!record) return;
  const auto equal =
      std::ranges::find(list, ToLower(record->id), [](const Ptr& known) { return ToLower(known->id); });
  // The sum is made in 64 bits, because two large int counts could overflow before CapAmount gets
  // to see it.
  if (doStack && equal != list.end())
    (*equal)->count = CapAmount(int64_t((*equal)->count) + record->count);
  else
    list.push_back(record);
}

// Nothing is stacked here, so two equal items in the attachment stay two records. Cash is the
// exception, since GetRewardItemsCurrency has already summed it.
RewardItemData::List RewardItemData::GetRewardItemsFromMail(const schema::Mail& mail) {
  List list = GetRewardItemsData(AttachedItemsButCash(mail), false);
  for (const auto& [model, parts] : mail.attachment->upgradeModelParts)
    list.push_back(std::make_shared<RewardItemCarData>(model, parts));
  for (const auto& currency : RewardItemCurrencyData::GetRewardItemsCurrency(mail)) list.push_back(currency);
  return list;
}

// Gives the same rewards in the same order as GetRewardItemsFromMail, but as item strings. A
// currency record with the id "Gear" and the count 50 becomes "Gear#50".
ItemList RewardItemData::GetRewardsFromMail(const schema::Mail& mail) {
  ItemList items = AttachedItemsButCash(mail);
  for (const auto& [model, parts] : mail.attachment->upgradeModelParts)
    items.push_back(Format("{0}#{1}", model, parts));
  for (const auto& currency : RewardItemCurrencyData::GetRewardItemsCurrency(mail))
    items.push_back(Format("{0}#{1}", currency->id, currency->count));
  return items;
}

// A string that yields exactly one cash type is tried first, and its id is then rewritten as the
// name of that type. The second branch checks the drop type as well, because an id with a count
// can be parsed from strings of other kinds too. If both fail, the id stays empty.
RewardItemCurrencyData::RewardItemCurrencyData(const std::string& item) : RewardItemData(DropType::Currency) {
  if (const auto cash = DropItemsInfo::GetOneCurrencyDrop(item).TryExtractSingleCurrency()) {
    id = ToText(cash->type);
    count = cash->amount;
  } else if (const auto token = TryToParseIdCountString(item);
             token && DropItemsInfo::GetDropItemType(item) == DropType::Currency) {
    id = token->id;  // an event's own currency, which Currencies doesn't hold
    count = token->count;
  }
}

RewardItemCurrencyData::RewardItemCurrencyData(std::string currency, int amount)
    : RewardItemData(DropType::Currency) {
  id = std::move(currency);
  count = amount;
}

// Adds the attachment's fund to the cash found among its items, so 100 coins in the fund and an
// item of 50 coins give one record of 150. The list of types below fixes both which cash can
// appear and in what order; amounts of zero or less get no record.
std::vector<std::shared_ptr<RewardItemCurrencyData>> RewardItemCurrencyData::GetRewardItemsCurrency(
    const schema::Mail& mail) {
  using enum schema::TCashType;
  const Currencies sum = Currencies::LoadFromFunds(*mail.attachment->fund) +
                         DropItemsInfo::GetCurrencyDrop(*mail.attachment->itemIds);
  std::vector<std::shared_ptr<RewardItemCurrencyData>> records;
  for (const auto type :
       {Coin, Gear, Ticket, SteelToken, TarnelToken, SeasonExp, AutoraceTicket, LeagueTrophies})
    if (const int amount = sum.GetByCashType(type); amount > 0)
      records.push_back(std::make_shared<RewardItemCurrencyData>(ToText(type), amount));
  return records;
}

// The string is tried as a car first and as an upgrade part second, whatever type was passed in. A
// level below 1 is raised to 1. Parts get a carBaseId just when they belong to a car model whose
// name can be parsed; for other parts it keeps its default.
RewardItemCarData::RewardItemCarData(DropType type, const std::string& item) : RewardItemData(type) {
  if (const auto cars = RewardsManager::TryGetRewardCarBaseIds({item}); !cars.empty()) {
    const RewardItem read = *TryToParseIdCountString(item);
    id = read.id;
    count = read.count;
    level = std::max(1, read.level);
    carBaseId = cars.front();
  } else if (const auto parts = RewardsManager::TryGetRewardUpgradeParts({item}); !parts.empty()) {
    id = parts.front().id;
    count = parts.front().count;
    partType = parts.front().type;
    const auto model = TryParseIgnoreCase<schema::CarModel>(id);
    isParts = partType == UpgradePartType::CarModel && model;
    if (isParts) carBaseId = CarInfo::GetCarBaseId(*model);
  }
  ReadCatalogue();
}

// The id is rebuilt from the base id that was found, so it can differ from modelId in spelling.
// When no car is found, the record keeps an empty id and the count 0, but isParts is already true.
RewardItemCarData::RewardItemCarData(const std::string& modelId, int parts)
    : RewardItemData(DropType::UpgradePart), isParts(true) {
  const auto cars = RewardsManager::TryGetRewardCarBaseIds({modelId});
  if (cars.empty()) {
    LogError("Car parts reward parse error");
    return;
  }
  carBaseId = cars.front();
  id = ToText(carBaseId);
  count = parts;
  ReadCatalogue();
  // ReadCatalogue sets isSkin from the base id, and parts must not count as a skin, so this has to
  // come after it.
  isSkin = false;
}

// Needs carBaseId to be set beforehand. Without a catalogue entry, the tier name stays empty and
// isSkin stays false.
void RewardItemCarData::ReadCatalogue() {
  carData = CarInfo::GetDataById(carBaseId);
  if (!carData) return;
  tierName = TierText(carData->tier);
  tierColor = TierColor(carData->tier).value_or(Color{});
  isSkin = !CarInfo::IsBaseSkin(carBaseId);
}

std::string RewardItemCarData::CountText() const { return AmountText(count); }

std::string RewardItemCarData::ClassLetter() const {
  return carData ? std::string(CarInfo::GetClassName(carData->carClass)) : "";
}

// The lookup must give exactly one box; with none or several the record stays empty. The string
// carries no amount that is read here, hence the fixed count.
RewardItemLootboxData::RewardItemLootboxData(const std::string& item) : RewardItemData(DropType::Lootbox) {
  const auto boxes = RewardsManager::TryGetRewardLootboxes({item});
  if (boxes.size() != 1) {
    LogError("Incorrect lootbox reward item id");
    return;
  }
  id = item;
  count = 1;
  lootbox = boxes.front();
}

// An unreadable string falls back to a default DropItem, and the tier is then derived from that
// item's id in the same way.
RewardItemUVPData::RewardItemUVPData(const std::string& item) : RewardItemData(DropType::UniversalPart) {
  const DropItem read = DropItemsInfo::GetOneDropItemInfo(item).value_or(DropItem{});
  id = read.id;
  count = read.count;
  tier = UniversalPartHandler::UniversalPartsTierToRegular(id);
}

}  // namespace zr
