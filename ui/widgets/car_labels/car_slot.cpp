/*
 * Fills the widgets that name and picture a car, from its data or from a reward. The overloads of
 * a slot's Set end in two that write the parts: one takes a car's data, the other a separate name,
 * id and tier. The level goes its own way, because it may be set before OnCreated runs, and a flag
 * carries it over. A source that yields no car leaves a widget as it was.
 */
#include "ui/widgets/car_labels/car_slot.h"

#include "platform/core/log.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_data/car_tiers.h"
#include "ui/widgets/reward_data/drop_reward_item_data.h"

namespace zr {

template struct Registered<UICarTierLabel>;
template struct Registered<UICarClassIcon>;
template struct Registered<UICarSlot>;
template struct Registered<CarTitleLabel>;

void UICarTierLabel::Set(schema::CarTier tier) {
  // A tier without a colour leaves the plate's colour alone and is logged only if there is a
  // plate; the number is written either way.
  if (const std::optional<Color> color = TierColor(tier))
    SetColorSafe(_bg, *color);
  else if (_bg)
    LogError("Can't find Tier color (i={0}) in GameplaySettings.ColorSettings.TierColors", int(tier));
  // The template is localized before the number goes in: if the text is "T{0}" and the tier's
  // number is 3, the label reads T3.
  SetTextSafe(_tier, Format(Localize(_tierTemplate), TierNumber(tier)));
}

void UICarTierLabel::Describe(FieldTable& table) {
  table.Field("bg", &UICarTierLabel::_bg);
  table.Field("tier", &UICarTierLabel::_tier);
  table.Field("tierTemplate", &UICarTierLabel::_tierTemplate);
}

void UICarClassIcon::Set(schema::CarClass carClass, bool loadingIcon) {
  // The loading icon is in hand at once. The other one reaches the image through a callback, so an
  // earlier picture may stay until then.
  if (loadingIcon)
    ShowIcon(_icon, IconManager::GetCarClassIcon(ToText(carClass), LoadingIcon::Mark));
  else
    IconManager::GetCarClassIconAsync(ToText(carClass), IconInto(_icon), LoadingIcon::Unmark);
}

void UICarClassIcon::Set(const DropRewardItemData* item) {
  if (const CarInfo::DataPtr car = DropRewardItemCarData::ShowFor(item, Object())) Set(car->carClass);
}

void UICarClassIcon::Describe(FieldTable& table) { table.Field("icon", &UICarClassIcon::_icon); }

void UICarSlot::Set(const CarInfo::DataPtr& car, bool loadingIcon, int stars) {
  // A reused slot keeps the former car's name, picture and stars when it is given null.
  if (!car) return;
  SetTextSafe(_name, car->title);
  LoadCarIcon(car->baseId, loadingIcon);
  CommonScreensManager::SetCarRarity(_rarity, car->rarity);
  if (_tier) _tier->Set(car->tier);
  // The count defaults to 0, so setting a car without one also hides stars that were shown before.
  SetStars(stars);
}

void UICarSlot::Set(const RewardItemCarData& reward, int stars) {
  Set(reward.carData, false, stars);
  SetLevel(reward.level);
  // SetLevel has just raised the flag and shown the level, so this has to come after it. Level 1
  // lowers the flag again and is hidden, while level 5 stays. Without a level label the flag was
  // never raised.
  _hasLevel = _hasLevel && reward.level > 1;
  SetActiveSafe(_carLevel, _hasLevel);
}

void UICarSlot::Set(const DropRewardItemData* item) { Set(DropRewardItemCarData::ShowFor(item, Object())); }

void UICarSlot::Set(const std::string& name, schema::CarBaseId baseId, schema::CarTier tier, bool isRare) {
  SetTextSafe(_name, name);
  // Only shows or hides the rarity picture; unlike the overload for a car's data, it doesn't
  // choose one.
  SetActiveSafe(_rarity, isRare);
  LoadCarIcon(baseId);
  if (_tier) _tier->Set(tier);
}

void UICarSlot::Set(const std::string& name, schema::CarBaseId baseId, schema::CarTier tier, bool isRare,
                    int stars) {
  Set(name, baseId, tier, isRare);
  SetStars(stars);
}

void UICarSlot::LoadCarIcon(schema::CarBaseId baseId, bool loadingIcon) {
  if (_carIcon) SetIcon(IconManager::GetCarIcon(ToText(baseId), loadingIcon));
}

void UICarSlot::SetLevel(int level) {
  if (!_levelLabel) return;
  // Without the flag, an OnCreated that runs after this call would hide the level again.
  _hasLevel = true;
  SetActiveSafe(_carLevel, true);
  _levelLabel->text = std::to_string(level);
}

void UICarSlot::SetIcon(std::shared_ptr<Sprite> sprite) { ShowIcon(_carIcon, std::move(sprite)); }

void UICarSlot::SetStars(int stars) {
  SetActiveSafe(_stars, stars > 0);
  FormatSafe(_stars, stars);
}

void UICarSlot::OnCreated() { SetActiveSafe(_carLevel, _hasLevel); }

void UICarSlot::Describe(FieldTable& table) {
  table.Field("name", &UICarSlot::_name, "none");
  table.Field("carIcon", &UICarSlot::_carIcon);
  table.Field("tier", &UICarSlot::_tier, "none");
  table.Field("rarity", &UICarSlot::_rarity, "none");
  table.Field("levelLabel", &UICarSlot::_levelLabel, "none");
  table.Field("carLevel", &UICarSlot::_carLevel, "none");
  table.Field("stars", &UICarSlot::_stars, "none");
}

void CarTitleLabel::OnEnabled() {
  Profile::CarPtr car =
      ScreensByName::IsActive("UpgradeScreen") ? MenuSelection::Current().upgradeCar : nullptr;
  // Also reached when the upgrade screen is active but has no car. Before there is a profile the
  // label keeps its text.
  if (!car && Profile::Instance()) car = Profile::Instance()->GetPlayerSelectedCar();
  if (car) FormatSafe(Get<FormatLabel>(), car->data->title);
}

}  // namespace zr
