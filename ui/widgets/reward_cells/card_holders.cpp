/*
 * Fits rewards given as item strings, plain rewards or drops to the widget inside each card: a
 * car, its parts, a skin, a currency, a lootbox or an upgrade material. The Set overloads unpack
 * their input and pass it to that widget, which is used without a null check and so must be
 * assigned. For a record that they refuse, the parts and resource cards log it and hide
 * themselves, while the car, skin, currency and lootbox cards keep their last content.
 */
#include "ui/widgets/reward_cells/card_holders.h"

#include "foundation/text/enum_parsing.h"
#include "foundation/text/reward_strings.h"
#include "platform/core/log.h"
#include "schema/types/lootboxes.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/popups/tooltips.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/car_parts.h"
#include "ui/widgets/reward_data/drop_reward_item_data.h"

namespace zr {

template struct Registered<UICarCardHolder>;
template struct Registered<UICarPartsHolder>;
template struct Registered<UICarSkinHolder>;
template struct Registered<UICurrencyCardHolder>;
template struct Registered<UILootboxCardHolder>;
template struct Registered<UIResourcesHolder>;
template struct Registered<RewardCardHolder>;

void UICarCardHolder::Set(const std::string& item) {
  // The cast and its use share one expression, so the object behind the returned smart pointer
  // lives until the inner Set is done. The raw pointer must not be kept beyond that.
  Set(dynamic_cast<const RewardItemCarData*>(RewardItemData::GetRewardItem(item).get()), false);
}

void UICarCardHolder::Set(const RewardItemData& reward) {
  Set(dynamic_cast<const RewardItemCarData*>(&reward), false);
}

// Both shorter overloads pass false for the mark, so filling the card also clears it; a caller
// that wants it on calls MarkDone after Set. A null car leaves the picture alone, but the mark is
// still updated.
void UICarCardHolder::Set(const RewardItemCarData* car, bool doneMark, bool hideStars) {
  if (car && car->carData) {
    const int stars = OwnedCar::GetBaseStars(car->carData->tier);
    // Hiding affects only the stars of the slot: with 3 base stars the slot gets 0, while the
    // separate stars view and text still get 3.
    _carSlot->Set(*car, hideStars ? 0 : stars);
    if (_carClassIcon) _carClassIcon->Set(car->carData->carClass);
    if (_carStarsView) _carStarsView->Repaint(stars);
    FormatSafe(_carStarsText, stars);
    SetActiveSafe(_carNew, Profile::IsNewCar(car->carBaseId));
    SetTooltipSafe(_resourceTooltip, ToText(car->carBaseId));
  }
  MarkDone(doneMark);
}

void UICarCardHolder::Describe(FieldTable& table) {
  // The fields of the base are bound first; without this call they would not be bound for this
  // card.
  RewardCard::Describe(table);
  table.Field("carSlot", &UICarCardHolder::_carSlot);
  table.Field("carClassIcon", &UICarCardHolder::_carClassIcon, "none");
  table.Field("carStarsView", &UICarCardHolder::_carStarsView, "none");
  table.Field("carStarsText", &UICarCardHolder::_carStarsText, "none");
  table.Field("carNew", &UICarCardHolder::_carNew, "none");
  table.Field("resourceTooltip", &UICarCardHolder::_resourceTooltip, "none");
}

void UICarPartsHolder::Set(const std::string& item) {
  // An unreadable string turns into a default item, so it is judged by the same model parse as any
  // other id and needs no branch of its own.
  const RewardItem read = TryToParseIdCountString(item).value_or(RewardItem{});
  if (const auto model = TryParseIgnoreCase<schema::CarModel>(read.id))
    _carParts->Set(*model, read.count);
  else
    LogError("Reward car model parse error({0})", read.id);
}

void UICarPartsHolder::Set(const RewardItemData& reward) {
  const auto* parts = dynamic_cast<const RewardItemCarData*>(&reward);
  // Set both ways, so a card hidden by a refused record comes back with the next good one.
  Object().SetActive(parts != nullptr);
  if (!parts) return LogInvalidItemData(reward);
  _carParts->Set(parts->carData, parts->count, false);
}

void UICarPartsHolder::AnimateCounter(int from, int to, const std::string& hexColor) {
  _carParts->AnimateCounter(from, to, hexColor);
}

void UICarPartsHolder::Describe(FieldTable& table) {
  RewardCard::Describe(table);
  table.Field("carParts", &UICarPartsHolder::_carParts);
}

// Only the id of the item matters here; any count in the string is dropped.
void UICarSkinHolder::Set(const std::string& item) { _skinSlot->Set(ItemRegistry::GetItemId(item)); }

void UICarSkinHolder::Set(const RewardItemData& reward) {
  if (const auto* skin = dynamic_cast<const RewardItemCarData*>(&reward)) _skinSlot->Set(skin->carData);
}

void UICarSkinHolder::Describe(FieldTable& table) {
  RewardCard::Describe(table);
  table.Field("skinSlot", &UICarSkinHolder::_skinSlot);
}

void UICurrencyCardHolder::Set(const std::string& item) { _iconCurrency->Set(item); }

void UICurrencyCardHolder::Set(const RewardItemData& reward) {
  // Currencies are recognised by their type tag and the other kind by its class. The two tests are
  // independent, so a record that passed both would end up showing the second.
  if (reward.rewardType == DropType::Currency) _iconCurrency->Set(reward.id, reward.count);
  if (const auto* parts = dynamic_cast<const RewardItemUVPData*>(&reward)) _iconCurrency->Set(*parts);
}

void UICurrencyCardHolder::AnimateCounter(int from, int to, const std::string& hexColor) {
  _iconCurrency->AnimateCounter(from, to, hexColor);
}

void UICurrencyCardHolder::Describe(FieldTable& table) {
  RewardCard::Describe(table);
  table.Field("iconCurrency", &UICurrencyCardHolder::_iconCurrency);
}

// The overload for plain rewards comes through here as well, so its box id also passes through
// GetItemId.
void UILootboxCardHolder::Set(const std::string& boxId) { _iconLootbox->Set(ItemRegistry::GetItemId(boxId)); }

void UILootboxCardHolder::Set(const RewardItemData& reward) {
  const auto* box = dynamic_cast<const RewardItemLootboxData*>(&reward);
  if (box && box->lootbox) Set(*box->lootbox->boxId);
}

void UILootboxCardHolder::Describe(FieldTable& table) {
  RewardCard::Describe(table);
  table.Field("iconLootbox", &UILootboxCardHolder::_iconLootbox);
}

// Without a value for done the mark stays as it is, so the overloads that pass only an id and a
// count don't touch it. The car card differs: filling that one resets its mark.
void UIResourcesHolder::Set(const std::string& partId, int count, std::optional<bool> done) {
  if (done) MarkDone(*done);
  _icon->Repaint(partId, count);
  SetTooltipSafe(_resourceTooltip, partId);
}

void UIResourcesHolder::Set(const std::string& item) {
  if (const auto read = TryToParseIdCountString(item))
    Set(read->id, read->count);
  else
    LogError("Can't read the reward '{0}'", item);
}

void UIResourcesHolder::Set(const RewardItemData& reward) {
  if (ShowIf(dynamic_cast<const RewardItemCarData*>(&reward), reward)) Set(reward.id, reward.count);
}

void UIResourcesHolder::Set(const DropRewardItemData& drop) {
  if (!ShowIf(drop.rewardType == DropType::UpgradePart, drop)) return;
  Set(drop.id, drop.maxCount);
  // Has to come after Set, which paints the maximum as a plain number: a drop with a maximum of 5
  // is first given 5, and this puts the drop's own count text in its place.
  _icon->SetCountText(drop.CountText());
}

// Shows or hides the card and returns the verdict, so a caller can stop in the same statement. It
// takes the type that plain rewards and drops share, which lets both overloads use it and log the
// refused record.
bool UIResourcesHolder::ShowIf(bool isValid, const IRewardItemData& record) {
  Object().SetActive(isValid);
  if (!isValid) LogInvalidItemData(record);
  return isValid;
}

void UIResourcesHolder::AnimateCounter(int from, int to, const std::string& hexColor) {
  _icon->AnimateCounter(from, to, hexColor);
}

void UIResourcesHolder::Describe(FieldTable& table) {
  RewardCard::Describe(table);
  table.Field("icon", &UIResourcesHolder::_icon);
  table.Field("resourceTooltip", &UIResourcesHolder::_resourceTooltip, "none");
}

void RewardCardHolder::Describe(FieldTable& table) {
  // Binds just its own two fields, without the RewardCard fields that the cards above bind first.
  table.Field("currency", &RewardCardHolder::currency);
  table.Field("lootbox", &RewardCardHolder::lootbox);
}

}  // namespace zr
