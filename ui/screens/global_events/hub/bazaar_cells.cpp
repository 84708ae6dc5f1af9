/*
 * Fills the cells of the event's bazaar: packs that can be bought several times, and cars that are
 * owned or not. In both, Set stores the item, paints the cell and hands the click to the caller's
 * callback, so the cells themselves buy nothing. A pack's RePaint renews its stock, price and
 * greyness without a new item; it reads the stored item, so Set has to come first.
 */
#include "ui/screens/global_events/hub/bazaar_cells.h"

#include "foundation/text/reward_strings.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "schema/types/global_events.h"
#include "server/items/item_registry.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<UIGlobalEventItem>;
template struct Registered<UIGlobalEventCarItem>;

namespace {

// The item is captured by value, so the handler shares its ownership and stays valid when the
// caller's reference is gone. The old handler is removed even if the new callback is empty, which
// leaves the button without an action.
void SetBazaarCellAction(Button& button, const GlobalEventShopItem& item, OnGlobalEventItemClick onClick) {
  button.onClick.RemoveAll();
  if (onClick) button.onClick.Add(&button, [item, onClick = std::move(onClick)] { onClick(item); });
}

}  // namespace

void UIGlobalEventItem::Set(GlobalEventShopItem item, OnGlobalEventItemClick onClick) {
  _item = std::move(item);
  // The cell shows the first reward alone, in the form "Gear#150": an id and a count.
  const std::string text = _item->rewards.empty() ? std::string() : _item->rewards[0];
  const std::optional<RewardItem> parsed = TryToParseIdCountString(text);
  if (!parsed) LogError("Can't parse halloween bazaar drop item: {0}!", text);
  // Text that can't be parsed is logged, and the cell is still filled, with a count of 0.
  const RewardItem reward = parsed.value_or(RewardItem{.count = 0});
  if (_icon) LoadIcon(reward.id, reward.count);
  _count->text = AmountText(reward.count);
  RePaint();
  SetBazaarCellAction(*_button, _item, std::move(onClick));
  // A pack's cell shows itself once it is filled. The car's cell leaves that to its caller.
  Object().SetActive(true);
}

void UIGlobalEventItem::LoadIcon(const std::string& id, int count) {
  const DropType type = ItemRegistry::GetDropItemType(id);
  // Universal parts get their picture at once. For the rest null is set first, so a reused cell
  // doesn't keep its former picture while a currency's is loading; other types get none.
  ShowIcon(_icon, type == DropType::UniversalPart ? IconManager::GetSpecialTierIcon(id, false) : nullptr);
  if (type == DropType::Currency) IconManager::GetCurrencyIconAsync(id, count, IconInto(_icon));
}

void UIGlobalEventItem::RePaint() {
  int count = 0;
  // Fills `count` through the reference as well as giving the answer.
  const bool isAvailable = GlobalEventManager::GetAvailableItems(*_item, count);
  // An available item with a count of 0 shows no stock line. With 3 it reads "Left today: 3", and
  // a sold-out one with 0 reads "Left today: 0".
  _available->text = isAvailable && count == 0 ? std::string() : Format(Localize(_availableText), count);
  _cost->text = GlobalEventManager::GeCurrencyCost(*_item);
  _grayscale->SetGrayscale(isAvailable ? 0.0f : 1.0f);
}

void UIGlobalEventItem::Describe(FieldTable& table) {
  table.Field("grayscale", &UIGlobalEventItem::_grayscale);
  table.Field("icon", &UIGlobalEventItem::_icon, "none");
  table.Field("count", &UIGlobalEventItem::_count);
  table.Field("available", &UIGlobalEventItem::_available);
  table.Field("cost", &UIGlobalEventItem::_cost);
  table.Field("button", &UIGlobalEventItem::_button);
  table.Field("availableText", &UIGlobalEventItem::_availableText);
}

void UIGlobalEventCarItem::Set(GlobalEventShopItem item, const std::string& carId, bool isFromHere,
                               OnGlobalEventItemClick onClick) {
  _item = std::move(item);
  const CarInfo::DataPtr car = CarInfo::GetDataById(carId);
  // Ownership goes by the car's baseId, not by the id passed in. An id without data counts as not
  // owned, so the price is shown.
  _haveCar = car && Profile::HasCar(car->baseId);
  _car->Set(car);
  // The price label doubles as the state: "Purchased" for an owned car from this bazaar, "Owned"
  // for one from elsewhere.
  _cost->text = _haveCar ? Localize(isFromHere ? _purchasedFormat : _ownedText)
                         : GlobalEventManager::GeCurrencyCost(*_item);
  _grayscale->SetGrayscale(_haveCar ? 1.0f : 0.0f);
  // Set for an owned car too, so the callback must expect that case.
  SetBazaarCellAction(*_button, _item, std::move(onClick));
}

// Uses the safe setter because the layout may lack this label.
void UIGlobalEventCarItem::SetDescription(const std::string& text) { SetTextSafe(_description, text); }

void UIGlobalEventCarItem::Describe(FieldTable& table) {
  table.Field("grayscale", &UIGlobalEventCarItem::_grayscale);
  table.Field("car", &UIGlobalEventCarItem::_car);
  table.Field("cost", &UIGlobalEventCarItem::_cost);
  table.Field("description", &UIGlobalEventCarItem::_description, "none");
  table.Field("button", &UIGlobalEventCarItem::_button);
  table.Field("purchasedFormat", &UIGlobalEventCarItem::_purchasedFormat);
  table.Field("ownedText", &UIGlobalEventCarItem::_ownedText);
}

}  // namespace zr
