/*
 * Fills the cells for cars, car parts, currencies and lootboxes from a record, an item string or
 * ready values. The overloads with a collected flag update the picture and leave the done mark,
 * tooltip and tap action to SetState. The drop overloads of the car and the car part stop at
 * picture and tooltip, and don't touch the mark or the action.
 */
#include "ui/widgets/reward_cells/reward_cells.h"

#include "foundation/text/reward_strings.h"
#include "meta/rewards/rewards_manager.h"
#include "schema/types/lootboxes.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/car_parts.h"
#include "ui/widgets/reward_data/drop_reward_item_data.h"

namespace zr {

template struct Registered<UIRewardCar>;
template struct Registered<UIRewardCarPart>;
template struct Registered<UIRewardCurrency>;
template struct Registered<UIRewardLootbox>;

void UIRewardCar::Set(const DropRewardItemData& drop) {
  if (_carSlot) _carSlot->Set(&drop);
  if (_starsView) _starsView->Set(&drop);
  if (_carClassIcon) _carClassIcon->Set(&drop);
  if (_carRankView) _carRankView->Set(&drop);
  // The tooltip prefers the base id from the car's data; a drop that is no car, or has no data,
  // falls back to its own id.
  const auto* car = dynamic_cast<const DropRewardItemCarData*>(&drop);
  SetTooltipSafe(_resourceTooltip, car && car->carData ? ToText(car->carData->baseId) : drop.id);
}

// An item that yields no car hides the slot but still gets its mark, tooltip and action; the stars
// and the class icon are then not updated.
void UIRewardCar::Set(const std::string& item, bool collected, std::function<void()> onClick) {
  const std::optional<RewardCar> car = RewardsManager::TryGetRewardCar(item, true);
  SetActiveSafe(_carSlot, car.has_value());
  if (car && _carSlot) _carSlot->Set(car->model);
  if (car && _starsView) _starsView->Repaint(car->model);
  if (car && _carClassIcon) _carClassIcon->Set(CarInfo::GetClassByCarModel(car->model));
  SetState(item, collected, std::move(onClick));
}

void UIRewardCar::Describe(FieldTable& table) {
  RewardCell::Describe(table);
  table.Field("carSlot", &UIRewardCar::_carSlot);
  table.Field("starsView", &UIRewardCar::_starsView, "none");
  table.Field("carClassIcon", &UIRewardCar::_carClassIcon, "none");
  table.Field("carRankView", &UIRewardCar::_carRankView, "none");
}

void UIRewardCarPart::Set(const DropRewardItemData& drop) {
  _uiCarParts->Set(drop);
  SetTooltipSafe(_resourceTooltip, drop.id);
}

// The parser takes a list, so the single item goes in as a list of one and the first result is
// used. Without a result the parts on display stay, while the mark and tooltip still change.
void UIRewardCarPart::Set(const std::string& item, bool collected, std::function<void()> onClick) {
  if (const auto parts = RewardsManager::TryGetRewardCarParts({item}); !parts.empty())
    _uiCarParts->Set(parts.front().model, parts.front().count);
  SetState(item, collected, std::move(onClick));
}

void UIRewardCarPart::Set(const std::string& modelName, int count, bool collected,
                          std::function<void()> onClick) {
  // The name is matched to a car model regardless of case; an unknown name leaves the parts
  // display as it was.
  if (const auto model = TryParseIgnoreCase<schema::CarModel>(modelName)) _uiCarParts->Set(*model, count);
  SetState(modelName, collected, std::move(onClick));
}

void UIRewardCarPart::AnimateCounter(int from, int to, const std::string& hexColor) {
  _uiCarParts->AnimateCounter(from, to, hexColor);
}

void UIRewardCarPart::Describe(FieldTable& table) {
  RewardCell::Describe(table);
  table.Field("uiCarParts", &UIRewardCarPart::_uiCarParts);
}

void UIRewardCurrency::Set(const DropRewardItemData& drop) {
  _icon->Set(drop);
  // SetState leaves the button alone when the callback is empty, so a tap action from an earlier
  // reward has to be removed here.
  if (_button) _button->onClick.RemoveAll();
  SetState(drop.id, false, {});
}

void UIRewardCurrency::Set(const std::string& item, bool collected, std::function<void()> onClick) {
  // Text that can't be parsed changes just the tooltip: icon, mark and action stay.
  if (const auto read = TryToParseIdCountString(item))
    Set(read->id, read->count, collected, std::move(onClick));
  // Comes after the inner Set, which has put the bare id into the tooltip; the whole item string
  // replaces it.
  SetTooltipSafe(_resourceTooltip, item);
}

void UIRewardCurrency::Set(const std::string& currency, int count, bool collected,
                           std::function<void()> onClick) {
  // With the default settings a collected currency gets alpha 0.5, and one still to be collected
  // gets 1.
  _icon->Set(currency, count, collected ? _collectedAlpha : _defaultAlpha);
  SetState(currency, collected, std::move(onClick));
}

void UIRewardCurrency::AnimateCounter(int from, int to, const std::string& hexColor) {
  _icon->AnimateCounter(from, to, hexColor);
}

void UIRewardCurrency::Describe(FieldTable& table) {
  RewardCell::Describe(table);
  table.Field("icon", &UIRewardCurrency::_icon);
  table.Field("collectedAlpha", &UIRewardCurrency::_collectedAlpha);
  table.Field("defaultAlpha", &UIRewardCurrency::_defaultAlpha);
}

void UIRewardLootbox::Set(const RewardItemData& reward) {
  const auto* box = dynamic_cast<const RewardItemLootboxData*>(&reward);
  // The cast gives null for a reward of another kind, and the cell then stays as it is. A lootbox
  // record has to carry a boxId, which is dereferenced here.
  if (box && box->lootbox) Set(*box->lootbox->boxId, false);
}

void UIRewardLootbox::Set(const std::string& boxId, bool collected, std::function<void()> onClick) {
  _icon->Set(boxId, collected ? collectedAlpha : 1);
  SetState(boxId, collected, std::move(onClick));
}

void UIRewardLootbox::Describe(FieldTable& table) {
  RewardCell::Describe(table);
  table.Field("icon", &UIRewardLootbox::_icon);
}

}  // namespace zr
