/*
 * Shows the parts of a car model with their number, and a skin with its name and rarity. A model
 * name is parsed and a drop is unpacked, and both end in the Set that takes car data. Numbers go
 * through the SetCountText that takes an int, which picks the word as well, and then through the
 * text version, which a drop also calls directly with its own wording.
 */
#include "ui/widgets/reward_cells/car_parts.h"

#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/text/enum_parsing.h"
#include "meta/collections/skins_collection.h"
#include "platform/core/log.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/popups/tooltips.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_progress.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_data/drop_reward_item_data.h"

namespace zr {

template struct Registered<UICarParts>;
template struct Registered<UISkinSlot>;

void UICarParts::Set(const std::string& modelName, int count) {
  // Upper and lower case don't matter. A name that doesn't parse is logged, and the display keeps
  // what it showed.
  if (const auto model = TryParseIgnoreCase<schema::CarModel>(modelName))
    Set(*model, count);
  else
    LogError("Car model parse error({0})", modelName);
}

void UICarParts::Set(const CarInfo::DataPtr& car, int count, bool progress) {
  SetCountText(count);
  SetActiveSafe(_progress, progress);
  // Without car data the count and the progress bar have already been updated, but the car, class
  // and tooltip stay as they were.
  if (!car) return;
  _carSlot->Set(car);
  if (_carClass) _carClass->Set(car->carClass);
  SetTooltipSafe(_resourceTooltip, ToText(car->model));
}

void UICarParts::Set(const DropRewardItemData& drop) {
  const auto* parts = dynamic_cast<const DropRewardItemUpgradePartData*>(&drop);
  // Null both for a drop of another kind and for a parts drop without car data; either one hides
  // the cell. A later valid drop shows it again.
  const CarInfo::DataPtr car = parts ? parts->carData : nullptr;
  Object().SetActive(car != nullptr);
  if (!car) return LogInvalidItemData(drop);
  Set(car, drop.maxCount, false);
  // Has to follow Set, which writes the maximum as the count and would overwrite this text. With a
  // maximum of 5 the word stays "parts", while the number becomes the drop's own text, put into
  // the count format only for a guaranteed drop.
  SetCountText(drop.IsProbabilityGuaranty() ? Format(_countText, drop.CountText()) : drop.CountText());
}

void UICarParts::SetCountText(int count, const std::string& hexColor) {
  SetCountText(Format(_countText, AmountText(count)), hexColor);
  // Only exactly 1 is singular: 0 and 3 both give "parts".
  SetTextSafe(_partsLabel, Localize(count == 1 ? "part" : "parts"));
}

void UICarParts::SetCountText(const std::string& text, const std::string& hexColor) {
  SetTextSafe(_partsCountLabel, ColoredIf(text, hexColor));
}

void UICarParts::AnimateCounter(int from, int to, const std::string& hexColor) {
  AnimateCountLabel(_partsCountLabel, from, to,
                    [this, hexColor](int count) { SetCountText(count, hexColor); });
}

void UICarParts::Describe(FieldTable& table) {
  table.Field("carSlot", &UICarParts::_carSlot);
  table.Field("carClass", &UICarParts::_carClass, "none");
  table.Field("partsCountLabel", &UICarParts::_partsCountLabel);
  table.Field("partsLabel", &UICarParts::_partsLabel, "none");
  table.Field("progress", &UICarParts::_progress, "none");
  table.Field("countText", &UICarParts::_countText);
  table.Field("resourceTooltip", &UICarParts::_resourceTooltip, "none");
}

void UISkinSlot::Set(const CarInfo::DataPtr& car) {
  if (!car) return;
  SetTextSafe(_name, car->title);
  // The picture arrives later, so the name can appear before it.
  IconManager::GetCarIconAsync(ToText(car->baseId), IconInto(_carIcon));
  // A hidden rarity label is skipped, not filled in for later. Show it before calling Set, or call
  // Set again afterwards.
  if (!_rarity || !_rarity->Object().IsActive()) return;
  const schema::CarSkinRarity rarity = SkinsCollection::GetRarity(car->baseId);
  _rarity->text = GameplaySettings::CarSkinSettings().GetRarityLocalize(rarity);
  _rarity->color = GameplaySettings::CarSkinSettings().GetColorRarity(rarity);
}

void UISkinSlot::Describe(FieldTable& table) {
  table.Field("name", &UISkinSlot::_name);
  table.Field("rarity", &UISkinSlot::_rarity, "none");
  table.Field("carIcon", &UISkinSlot::_carIcon);
}

}  // namespace zr
