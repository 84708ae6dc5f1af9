/*
 * Builds the texts behind the drop rate screen, from configuration and, for some values, from the
 * player's own state. For the list, ItemsOf turns a unified box or a slot template into rows, and
 * both ways use RowOf, which finds an icon and a name for an id. For the car page, UpdateModel
 * resets the model, fills it step by step and tells by its result whether the page can be used.
 */
#include "ui/screens/boxes/info/drop_rate_view_models.h"

#include <ranges>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/bonuses/bonus_manager.h"
#include "meta/lootboxes/lootbox_contents.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/lootboxes/possible_drop_list.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/lootbox_item_handler.h"
#include "platform/core/log.h"
#include "schema/types/cars.h"
#include "schema/types/collections.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/rules/rewards/vehicle_box.h"
#include "ui/framework/rewards/rich_text.h"

namespace zr {

namespace {

using DropRow = DropRateScreenViewModel::DropItemViewModel;

DropRow RowOf(const std::string& id, int count, std::string percent, int maxCount = 0) {
  // The row starts with the raw id as its name, so an id that can't be resolved further down still
  // shows as something.
  DropRow row{"", id, count, std::move(percent), maxCount};
  // A card is recognised by a look-up and not by `type`, so its branch has to come before the one
  // that logs an error for types other than Car.
  const DropType type = DropItemsInfo::GetDropItemType(id);
  if (type == DropType::Currency || type == DropType::UpgradePart) {
    row.icon = type == DropType::Currency ? UIFontSprite::GetCurrencySpriteTag(id)
                                          : UIFontSprite::GetResourceSpriteTag(id);
    if (const auto texts = GameplaySettings::AdditionalLocalized().GetDropItemNameWithDescription(id))
      row.desc = Localize(texts->name);
  } else if (const auto card = CollectionItemsHandler::GetCard(id)) {
    row.icon = UIFontSprite::GetSpriteTag(UIFontSprite::Star);
    row.desc = Localize("Collection card");
    if (const auto car = CarInfo::GetDataById(card->carId)) row.desc += ": " + Localize(car->title);
  } else if (type != DropType::Car) {
    LogError("Unsupported drop type::{0}", type);
  } else if (const auto car = CarInfo::GetDataById(
                 TryParseIgnoreCase<schema::CarBaseId>(id).value_or(schema::CarBaseId::None))) {
    row.icon = UIFontSprite::GetSpriteTag(UIFontSprite::GetTierIcon(car->tier));
    row.desc = Localize(car->title);
  }
  return row;
}

std::vector<DropRow> RowsOf(const schema::LootboxWithUnifiedDrop& box) {
  std::vector<DropRow> rows;
  if (const auto items = PossibleDropList::CreateSortedListForDropPreview(box))
    for (const PossibleDropList::Item& item : *items)
      rows.push_back(RowOf(item.itemId, item.count, item.dropProbabilityStringInPercent));
  return rows;
}

// Of a template's items, those without a weight are certain, and one of the others is drawn.
std::vector<DropRow> RowsOf(const schema::TLootbox& box) {
  // Scales a share to the integer units of wholeProbability: 0.25 becomes a quarter of it, and 1
  // the whole.
  const auto percent = [](double chance) {
    return PossibleDropList::GetDropProbabilityString(
        RoundToInt(float(chance) * PossibleDropList::wholeProbability));
  };
  std::vector<DropRow> rows;
  // The extra is added after the check, so a bonus can't create a row by itself: 10 to 20 with an
  // extra of 5 shows 15 to 25, but a maximum of 0 shows nothing.
  const auto addCash = [&](schema::TCashType cash, int min, int max, double chance, int extra = 0) {
    if (max > 0 && chance > 0) rows.push_back(RowOf(ToText(cash), min + extra, percent(chance), max + extra));
  };
  const int collectorExtra =
      ToInt(BonusManager::Instance().GetBonus(schema::TCollectionBonusType::ExtraCurrency));
  if (box.totalModelParts > 0)
    rows.push_back({UIFontSprite::GetSpriteTag(UIFontSprite::TierRandom), Localize("Car parts"),
                    box.totalModelParts, percent(1)});
  addCash(schema::TCashType::Gear, box.minSoft, box.maxSoft, 1, collectorExtra);
  addCash(schema::TCashType::Coin, box.minHard, box.maxHard, 1, collectorExtra);
  addCash(schema::TCashType::Ticket, box.minTickets, box.maxTickets, box.probabilityTickets);

  // Weighted items go into a temporary unified box, so the overload above works out their shares
  // in the same way as for a real one.
  schema::LootboxWithUnifiedDrop weighted{.type = schema::LootboxType::LeagueBox};
  for (const std::string& item : box.items) {
    // A '%' in the text is what marks an item as weighted.
    if (item.find('%') != std::string::npos)
      weighted.dropItems.Edit().push_back(item);
    else if (const auto certain = DropItemsInfo::GetOneDropItemInfo(item))
      rows.push_back(RowOf(DropItemsInfo::GetItemId(item), certain->count, percent(1)));
  }
  if (!weighted.dropItems.empty()) std::ranges::move(RowsOf(weighted), std::back_inserter(rows));
  return rows;
}

// Turns 0.125 into 12.5 as a localized number; the percent sign is left to the caller.
std::string RateText(double probability) { return LocalizeNumber(Format("{0:F1}", probability * 100)); }

}  // namespace

std::vector<DropRow> DropRateScreenViewModel::ItemsOf(const std::string& lootboxId) {
  // The unified box has priority; the template is looked up if there is none, and an unknown id
  // gives an empty list.
  if (const auto box = LootboxItemHandler::GetUnifiedBox(lootboxId)) return RowsOf(*box);
  const auto box = LootboxStatus::ConfigFor(lootboxId);
  return box ? RowsOf(*box) : std::vector<DropRow>();
}

std::string DropRateVehicleViewModelHelper::TMPTierTag(int tier) {
  // Tiers count from 0 in the code and from 1 in the icons, so tier 0 gives the tag of icn_T1.
  return UIFontSprite::GetSpriteTag(Format("icn_T{0}", tier + 1));
}

bool DropRateVehicleViewModelHelper::UpdateModel(DropRateVehicleViewModel& model,
                                                 const std::string& lootboxId, const std::string& title) {
  // Clears the lists first, because the code below appends to them.
  model = {};
  model.title = title;
  const auto drop = LootboxItemHandler::GetUnifiedBox(lootboxId);
  if (!drop) return false;
  const VehicleBoxRates rates = VehicleBoxRates::Of(*drop);

  std::vector<std::string> promo;
  for (const std::string& name : drop->uniqueItems)
    if (const auto car = CarInfo::GetDataById(name)) promo.push_back(TMPTierTag(int(car->tier)) + car->title);
  model.promoCars = Join(promo, ", ");
  for (const auto& tier : *RemotePrefabsManager::Prefabs().carTierSettings | std::views::reverse)
    model.vehiclePartsByDuplicate.push_back(std::to_string(*tier->partsForDuplicate));
  for (double probability : rates.config->baseProbabilityByTier)
    model.dropRateByTier.push_back(RateText(probability));
  model.dropRateForPromo = RateText(rates.featuredCar);
  for (int count : rates.config->guaranteedOpensCountByTier)
    model.boxCountByTier.push_back(std::to_string(count));
  FillNewCarByTier(model, *drop);
  FillDropRateBox10(model, *rates.config);

  std::vector<CarInfo::DataPtr> all;
  // An id without car data may add a null entry here, which CollectAllCars skips.
  for (schema::CarBaseId id : drop->cars) all.push_back(CarInfo::GetDataById(id));
  CollectAllCars(model, all);
  // Without base rates the page isn't used either, although the rest of the model has been filled
  // by now.
  return !model.dropRateByTier.empty();
}

void DropRateVehicleViewModelHelper::FillNewCarByTier(DropRateVehicleViewModel& model,
                                                      const schema::LootboxWithUnifiedDrop& box) {
  model.newCarByTier.clear();
  for (int tier = 0; tier <= int(schema::CarTier::Tier5); tier++)
    model.newCarByTier.push_back(RateText(
        GetVehicleBoxPick(RemotePrefabsManager::Prefabs(), Profile::Server(), box, schema::CarTier(tier))
            .ChanceOfNewCar()));
}

void DropRateVehicleViewModelHelper::FillDropRateBox10(DropRateVehicleViewModel& model,
                                                       const schema::TVehicleBoxConfig& config) {
  const std::vector<double>& rates = *config.guaranteedProbabilityByTier;
  std::vector<std::string> head;
  std::string last, lines;
  // With rates 0, 0, 0.7, 0.25 and 0.05 the first two tiers are skipped, head gets the tags of T3
  // and T4, last ends as that of T5, and lines holds 70.0, 25.0 and 5.0 in that order.
  for (size_t tier = 0; tier < rates.size(); tier++) {
    if (rates[tier] <= 0) continue;
    last = TMPTierTag(int(tier));
    if (tier + 1 < rates.size()) head.push_back(last);
    lines += Format("{0} - {1}\n", last, Format(Localize("{0}%"), RateText(rates[tier])));
  }
  model.dropRateByBox10 = {Join(head, ", "), last, lines};
}

void DropRateVehicleViewModelHelper::CollectAllCars(DropRateVehicleViewModel& model,
                                                    const std::vector<CarInfo::DataPtr>& cars) {
  model.allCars.clear();
  for (int tier = 0; tier <= int(schema::CarTier::Tier5); tier++) {
    // A tier without cars gets an entry too, so its label is set to an empty text and can't keep
    // an old one.
    DropRateVehicleViewModel::CarsByTier& entry = model.allCars.emplace_back();
    entry.tier = tier;
    for (const CarInfo::DataPtr& car : cars) {
      if (!car || int(car->tier) != tier) continue;
      // The comma depends on entry.cars being non-empty, so the text has to be extended before the
      // title is added below.
      entry.text += (entry.cars.empty() ? "" : ", ") + TMPTierTag(tier) + car->title;
      entry.cars.push_back(car->title);
    }
  }
}

}  // namespace zr
