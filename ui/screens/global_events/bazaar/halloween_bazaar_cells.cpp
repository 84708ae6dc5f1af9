/*
 * Fills the two kinds of cell in the seasonal bazaar, one for cars and skins and one for packs.
 * Each Set first hands the offer to SetOffer, because the price text and the later repainting read
 * the stored offer. After that the cells differ: a car turns grey by ownership and a pack by
 * stock. The price colour depends on the balance alone.
 */
#include "ui/screens/global_events/bazaar/halloween_bazaar_cells.h"

#include "foundation/containers/lists.h"
#include "foundation/text/reward_strings.h"
#include "meta/global_events/bazaar/halloween_bazaar.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "server/items/item_registry.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<HalloweenCarItem>;
template struct Registered<HalloweenBazaarItem>;

void HalloweenBazaarCell::SetOffer(OfferPtr offer, OnClick onClick) {
  _item = std::move(offer);
  // A cell can be set again; without this, one tap would also run the handlers of earlier offers.
  // An empty onClick leaves the button without a handler.
  _button->onClick.RemoveAll();
  // The handler keeps its own copy of the offer, so a tap always reports the one it was wired for.
  if (onClick) _button->onClick.Add(this, [offer = _item, onClick] { onClick(offer); });
}

// Needs _item, so SetOffer must have run.
std::string HalloweenBazaarCell::CostText() const {
  const bool canAfford = GlobalEventManager::Halloween().Bazaar().CanAfford(*_item);
  return HalloweenEvent::GetHalloweenCurrencyCost(_item->currency, _item->cost,
                                                  canAfford ? "#ffffff" : "#ff0000");
}

void HalloweenBazaarCell::Describe(FieldTable& table) {
  using T = HalloweenBazaarCell;
  table.Field("grayscale", &T::_grayscale).Field("cost", &T::_cost).Field("button", &T::_button);
}

void HalloweenCarItem::Set(OfferPtr offer, const std::string& carId, bool isFromHere, OnClick onClick) {
  SetOffer(std::move(offer), std::move(onClick));
  _haveCar = Profile::GetCarById(carId) != nullptr;
  _car->Set(carId);
  // Owned cars show a text in place of the price. isFromHere only chooses between the two texts
  // and has no effect on a car that isn't owned.
  _cost->text = _haveCar ? Localize(isFromHere ? _purchasedFormat : _ownedText) : CostText();
  _grayscale->SetGrayscale(_haveCar ? 1.0f : 0.0f);
}

// The label is optional, hence the safe setter.
void HalloweenCarItem::SetDescription(const std::string& text) { SetTextSafe(_description, text); }

void HalloweenCarItem::Describe(FieldTable& table) {
  using T = HalloweenCarItem;
  HalloweenBazaarCell::Describe(table);
  table.Field("car", &T::_car).Field("description", &T::_description, "none");
  table.Field("purchasedFormat", &T::_purchasedFormat).Field("ownedText", &T::_ownedText);
}

void HalloweenBazaarItem::Set(OfferPtr offer, OnClick onClick) {
  SetOffer(std::move(offer), std::move(onClick));
  // Only the first item of the offer is shown.
  const std::string text = At(*_item->items, 0);
  const std::optional<RewardItem> parsed = TryToParseIdCountString(text);
  if (!parsed) LogError("Can't parse halloween bazaar drop item: {0}!", text);
  // After a failed parse the cell is still filled, with a count of 0 and the offer's real price.
  const RewardItem item = parsed.value_or(RewardItem{.count = 0});

  const DropType type = ItemRegistry::GetDropItemType(item.id);
  // Only universal parts have their icon at once. For currency the image gets null here and is
  // filled when the asynchronous load ends.
  ShowIcon(_icon,
           type == DropType::UniversalPart ? IconManager::GetSpecialTierIcon(item.id, false) : nullptr);
  if (type == DropType::Currency) IconManager::GetCurrencyIconAsync(item.id, item.count, IconInto(_icon));
  _count->text = AmountText(item.count);
  RePaint();
  Object().SetActive(true);
}

// Can be called alone after a purchase or a change of balance, as it reads only the stored offer
// and current stock.
void HalloweenBazaarItem::RePaint() {
  int left = 0;
  const bool isAvailable = GlobalEventManager::Halloween().Bazaar().GetAvailableItems(_item->id, left);
  // An available offer with 0 left shows no count. With the default text, 3 left reads "Left
  // today: 3" and a sold out offer with 0 left reads "Left today: 0".
  _available->text = isAvailable && left == 0 ? "" : Format(Localize(_availableText), left);
  _cost->text = CostText();
  _grayscale->SetGrayscale(isAvailable ? 0.0f : 1.0f);
}

void HalloweenBazaarItem::Describe(FieldTable& table) {
  using T = HalloweenBazaarItem;
  // The shared fields are listed by the base class, so leaving out this call would lose the price,
  // button and grey effect.
  HalloweenBazaarCell::Describe(table);
  table.Field("icon", &T::_icon).Field("count", &T::_count).Field("available", &T::_available);
  table.Field("availableText", &T::_availableText);
}

}  // namespace zr
