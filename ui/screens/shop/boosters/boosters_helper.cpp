/*
 * Decides whether boosters run or can be bought, and writes the texts that describe them. Whether
 * one runs comes from the profile, while what exists and on which days it sells comes from the
 * server's configuration. Shop items are resolved to booster records through their drops, and the
 * day and activity rules then work on those lists. The component at the end shows or hides objects
 * by the same rule, repainting when the profile changes.
 */
#include "ui/screens/shop/boosters/boosters_helper.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/rewards/drop_items_info.h"
#include "schema/find_record.h"
#include "schema/types/cars.h"
#include "schema/types/common.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "ui/framework/rewards/rich_text.h"

namespace zr {

template struct Registered<BoostersHelper>;
template struct Registered<ShowIfBoosterActive>;

namespace {

// Reads the pointer without a check, so the lists given to the rules must hold no null.
// GetBoostersFromShopItem keeps to this by leaving out ids without a record.
bool IsBoosterRunning(const BoosterPtr& booster) {
  return BoostersHelper::BoosterManager::IsBoosterActivated(booster->type);
}

std::string PurpleText(const std::string& key) {
  return UIColor::GetColoredString(Localize(key), UIColor::Purple);
}

}  // namespace

// --- the rules ---

bool BoostersHelper::BoosterManager::IsBoosterActivated(schema::BoosterType type) {
  return Profile::HasActiveBooster(type);
}

bool BoostersHelper::BoosterManager::IsBoosterCanBePurchased(schema::BoosterType type) {
  // Looks the items up again first, since the stored pointers are null until this has run and may
  // be out of date later.
  ShopItems().UpdateBoosters();
  return std::ranges::any_of(ShopItems().GetItems(), [type](const ShopItemPtr& item) {
    const std::vector<BoosterPtr> boosters = GetBoostersFromShopItem(item);
    // Both conditions apply to the same item. A pack that contains the type doesn't count on a day
    // when another of its boosters isn't sold. A missing item gives an empty list, which the day
    // rule refuses.
    return CanBuyBoostersByDay(boosters) && FindRecord(boosters, &schema::BoosterPrefab::type, type);
  });
}

std::vector<BoosterPtr> BoostersHelper::BoosterManager::GetBoostersFromShopItem(const ShopItemPtr& item) {
  std::vector<BoosterPtr> boosters;
  if (!item) return boosters;
  // The count is not used: a drop of three of one booster adds a single entry. Ids that the
  // configuration doesn't know are skipped, so the result can be shorter than the drop, or empty.
  for (const auto& [id, count] : DropItemsInfo::GetItemsFromDropByType(item->dropItemsIds, DropType::Booster))
    if (BoosterPtr booster = GetBoosterPrefabById(id)) boosters.push_back(booster);
  return boosters;
}

BoosterPtr BoostersHelper::BoosterManager::GetBoosterPrefabById(std::string_view id) {
  return FindRecord(RemotePrefabsManager::Prefabs().boosters, &schema::BoosterPrefab::id, id);
}

bool BoostersHelper::BoosterManager::CanBuyBoostersByDay(const std::vector<BoosterPtr>& boosters) {
  // Days are numbered from 0 for Sunday to 6 for Saturday, so Wednesday is 3. The lists in
  // daysOfWeek are compared with this number.
  const auto today =
      int(std::chrono::weekday(std::chrono::floor<std::chrono::days>(UnbiasedTime::Now())).c_encoding());
  // A booster without a list of days sells every day, and one with the list 0 and 6 only at
  // weekends. All of them must be on sale today. The check for an empty list is needed because
  // all_of is true when there is nothing to test.
  return !boosters.empty() && std::ranges::all_of(boosters, [today](const BoosterPtr& booster) {
    return !booster->daysOfWeek.IsSet() || Contains(*booster->daysOfWeek, today);
  });
}

bool BoostersHelper::BoosterManager::AnyBoostersActive(const std::vector<BoosterPtr>& boosters) {
  return std::ranges::any_of(boosters, IsBoosterRunning);
}

// Without the first condition an item that has no boosters would count as fully active, since
// all_of accepts an empty list.
bool BoostersHelper::BoosterManager::AllBoostersActive(const std::vector<BoosterPtr>& boosters) {
  return !boosters.empty() && std::ranges::all_of(boosters, IsBoosterRunning);
}

// --- the shop items ---

void BoostersHelper::ShopItemsManager::UpdateBoosters() {
  _allBoostersBox = GetShopItem(_allBoostersBoxId);
  _vaziruru = GetShopItem(_vaziruruId);
  _ticket = GetShopItem(_ticketId);
}

void BoostersHelper::ShopItemsManager::Describe(FieldTable& table) {
  table.Field("shopItemId_allBoostersBox", &ShopItemsManager::_allBoostersBoxId);
  table.Field("shopItemId_vaziruru", &ShopItemsManager::_vaziruruId);
  table.Field("shopItemId_ticket", &ShopItemsManager::_ticketId);
}

// --- the texts ---

std::string BoostersHelper::TextGenerator::GetBoostersText(schema::BoosterType boosterType,
                                                           BoosterRaceTypes boosterRaceType, bool forceState,
                                                           bool isActivated, bool avaliable) const {
  // With forceState true and isActivated false, the caller gets the offer to activate even while
  // the booster runs, which suits a preview.
  const bool isActive = forceState ? isActivated : BoosterManager::IsBoosterActivated(boosterType);
  // Tickets are answered before the configuration is searched, so their text needs no booster
  // record.
  if (boosterType == schema::BoosterType::Ticket) return TicketText(isActive);

  const BoosterPtr booster =
      FindRecord(RemotePrefabsManager::Prefabs().boosters, &schema::BoosterPrefab::type, boosterType);
  if (!booster) return {};
  const int extra =
      boosterRaceType == BoosterRaceTypes::Events ? *booster->vaziruruForEvent : *booster->vaziruruForLeague;
  const std::string icon = UIFontSprite::GetSpriteTag(UIFontSprite::VaziruruSmth);
  const std::string amount = UIFontSprite::GetSpriteTag(UIFontSprite::VaziruruCurrency) +
                             UIColor::GetColoredOswaldString(UIColor::White, extra);
  // The races left are added only to the text of an active booster. The offer below ignores that
  // argument.
  if (isActive)
    return icon + PurpleText(_victoryBonusText) + " " + amount + (avaliable ? RacesLeftText(*booster) : "");
  return Localize(_activateText) + " " + icon + " " + PurpleText(_vaziruruBoostText) + " " +
         Localize(_additionalyGetText) + " " + amount;
}

// With 3 races left of a limit of 5 this adds " (3/5 ...)", ending in the localized word. The
// number left comes from the profile's Vaziruru entry and counts as 0 when there is none, while
// the limit comes from the given record.
std::string BoostersHelper::TextGenerator::RacesLeftText(const schema::BoosterPrefab& booster) const {
  const auto* owned = Profile::Server().boosters->Find(schema::BoosterType::Vaziruru);
  return Format(" ({0}/{1} {2})", owned ? *(*owned)->leftLeagueRacesPerDay->value : 0,
                *booster.leagueRacesPerDayLimit, Localize(_avaliableText));
}

std::string BoostersHelper::TextGenerator::TicketText(bool isActive) const {
  const std::string icon = UIFontSprite::GetSpriteTag(UIFontSprite::TicketsBooster);
  if (isActive)
    return icon + PurpleText(_ticketsBoostText) + " " + Localize(_isActiveText) + " " +
           Localize(_ticketsRecoveryTimeDecreased);
  return Localize(_activateText) + " " + icon + " " + PurpleText(_ticketsBoostText) + " " +
         Localize(_tooSpeedupTicketsRecoveryText);
}

void BoostersHelper::TextGenerator::Describe(FieldTable& table) {
  using Self = TextGenerator;
  table.Field("victoryBonusText", &Self::_victoryBonusText).Field("avaliableText", &Self::_avaliableText);
  table.Field("vaziruruBoostText", &Self::_vaziruruBoostText);
  table.Field("ticketsBoostText", &Self::_ticketsBoostText).Field("activateText", &Self::_activateText);
  table.Field("additionalyGetText", &Self::_additionalyGetText);
  table.Field("tooSpeedupTicketsRecoveryText", &Self::_tooSpeedupTicketsRecoveryText);
  table.Field("isActiveText", &Self::_isActiveText);
  table.Field("ticketsRecoveryTimeDecreased", &Self::_ticketsRecoveryTimeDecreased);
}

void BoostersHelper::Describe(FieldTable& table) {
  table.Field("textGenerator", &BoostersHelper::_textGenerator)
      .Field("shopItems", &BoostersHelper::_shopItems);
}

// --- the switch ---

void ShowIfBoosterActive::Repaint() {
  SetActiveSafe(_objects, BoostersHelper::BoosterManager::IsBoosterActivated(_type));
}

// Paints before it subscribes, because profile updates that came while the component was disabled
// have not reached it.
void ShowIfBoosterActive::OnEnabled() {
  Repaint();
  Profile::onProfileUpdate.Add(this, &ShowIfBoosterActive::Repaint);
}

// Has to undo exactly what OnEnabled added, or a disabled component would go on switching its
// objects, and enabling it again would subscribe it twice.
void ShowIfBoosterActive::OnDisabled() {
  Profile::onProfileUpdate.Remove(this, &ShowIfBoosterActive::Repaint);
}

void ShowIfBoosterActive::Describe(FieldTable& table) {
  table.Field("type", &ShowIfBoosterActive::_type).Field("objects", &ShowIfBoosterActive::_objects);
}

}  // namespace zr
