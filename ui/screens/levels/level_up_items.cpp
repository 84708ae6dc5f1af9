/*
 * Fills the reward items of one player level. Each item's Repaint takes the level record, finds
 * the amount or the car of its own kind, switches its own object on or off to match and returns
 * what it found, so the caller also learns whether the item shows. The currency items read their
 * amounts from DropItemsInfo, while the car item goes through LevelUpRewardCar. The items share no
 * state, so they can be repainted in any order.
 */
#include "ui/screens/levels/level_up_items.h"

#include <algorithm>

#include "meta/rewards/drop_items_info.h"
#include "schema/enumerations/progress.h"
#include "server/cars/car_info.h"
#include "server/rules/rewards/level_rewards.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_data/car_tiers.h"

namespace zr {

template struct Registered<LevelUpTicketsItem>;
template struct Registered<LevelUpTierItem>;
template struct Registered<LevelUpCarItem>;
template struct Registered<LevelUpGoldItem>;
template struct Registered<LevelUpVaziruruItem>;

namespace {

// An amount of 3 shows the item with "3" and gives true. An amount of 0 hides it and gives false,
// and the label is still written, so no older number stays behind in it.
bool ShowAmount(SceneObject& item, Label& label, int amount) {
  item.SetActive(amount > 0);
  label.text = std::to_string(amount);
  return amount > 0;
}

}  // namespace

bool LevelUnlocksEvents(const schema::PlayerLevel& level) {
  return std::ranges::count(*level.unlocks, schema::TUnlockByLevel::Events) > 0;
}

bool LevelUpTicketsItem::Repaint(const schema::PlayerLevel& level) {
  const int tickets = DropItemsInfo::GetCurrencyDrop(level.awardItemIds).tickets;
  // Only asked for when there are tickets, since the item is hidden otherwise. The count goes
  // along with the request for the icon.
  if (tickets > 0) IconManager::GetCurrencyIconAsync("Ticket", tickets, IconInto(_ticketsIcon));
  return ShowAmount(Object(), *_ticketsCountLabel, tickets);
}

void LevelUpTicketsItem::Describe(FieldTable& table) {
  table.Field("ticketsCountLabel", &LevelUpTicketsItem::_ticketsCountLabel);
  table.Field("ticketsIcon", &LevelUpTicketsItem::_ticketsIcon);
}

bool LevelUpTierItem::Repaint(const schema::PlayerLevel&) {
  Object().SetActive(false);
  return false;
}

void LevelUpTierItem::Describe(FieldTable& table) { table.Field("tierIcon", &LevelUpTierItem::_tierIcon); }

schema::CarBaseId LevelUpCarItem::Repaint(const schema::PlayerLevel& level) {
  // No car becomes an empty text, which the other overload takes as nothing to show.
  const std::optional<schema::CarBaseId> car = LevelUpRewardCar(level);
  return Repaint(car ? ToText(*car) : "");
}

schema::CarBaseId LevelUpCarItem::Repaint(const std::string& reward) {
  Object().SetActive(!reward.empty());
  if (reward.empty()) return schema::CarBaseId::None;

  IconManager::GetCarIconAsync(reward, IconInto(_carIcon));
  // Case is ignored in the match. A text that matches no car id becomes None, which is also what
  // the caller gets.
  const schema::CarBaseId car =
      TryParseIgnoreCase<schema::CarBaseId>(reward).value_or(schema::CarBaseId::None);
  if (const CarInfo::DataPtr data = CarInfo::GetDataById(car)) {
    _carLabel->text = data->title;
    // A tier without a colour of its own leaves the back as it was.
    if (const std::optional<Color> color = TierColor(data->tier)) SetColorSafe(_carTierBack, *color);
    SetTextSafe(_carTierLabel, TierText(data->tier));
  }
  return car;
}

void LevelUpCarItem::Describe(FieldTable& table) {
  using Self = LevelUpCarItem;
  table.Field("carIcon", &Self::_carIcon).Field("carLabel", &Self::_carLabel);
  table.Field("carTierBack", &Self::_carTierBack, "none").Field("carTierLabel", &Self::_carTierLabel, "none");
}

bool LevelUpGoldItem::Repaint(const schema::PlayerLevel& level) {
  return ShowAmount(Object(), *_cointCountLabel, DropItemsInfo::GetCurrencyDrop(level.awardItemIds).vaziruru);
}

void LevelUpGoldItem::Describe(FieldTable& table) {
  table.Field("cointCountLabel", &LevelUpGoldItem::_cointCountLabel);
}

bool LevelUpVaziruruItem::Repaint(const schema::PlayerLevel& level) {
  return ShowAmount(Object(), *_cointCountLabel,
                    DropItemsInfo::GetCurrencyDrop(level.awardItemIds).glintgold);
}

void LevelUpVaziruruItem::Describe(FieldTable& table) {
  table.Field("cointCountLabel", &LevelUpVaziruruItem::_cointCountLabel);
}

}  // namespace zr
