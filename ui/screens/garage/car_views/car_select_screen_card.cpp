/*
 * Paints one car as a card with its tier, class, level and parts, and reports a click to the
 * screen that shows it. Repaint reads everything from the car, the inventory and the upgrade rules
 * at that moment, so it has to be called again after any of them changes. The car and its data
 * must not be null.
 */
#include "ui/screens/garage/car_views/car_select_screen_card.h"

#include "foundation/containers/lists.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/inventory/inventory.h"
#include "meta/upgrades/upgrade_manager.h"
#include "schema/types/cars.h"
#include "server/profile/owned_car.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/car_views/car_select_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/car_badges.h"

namespace zr {

template struct Registered<CarSelectScreenCard>;

void CarSelectScreenCard::Repaint(Ref<CarSelectScreen> screen, std::shared_ptr<OwnedCar> car) {
  const schema::CarTier tier = car->data->tier;
  _tierStick->color = _tierBack->color = At(GameplaySettings::ColorSettings().tierColors, int(tier));
  _nameLabel->text = car->data->title;
  // The rarity picture is optional in the layout, so its icon is requested only where there is an
  // image to take it.
  if (_rarity) IconManager::GetRarityIconAsync(ToText(car->Rarity()), IconInto(_rarity));
  _classWidget->SetView(CarInfo::GetClassByCarModel(car->ModelId()), car->Level());
  const int owned = Inventory::Instance()->upgradeParts.GetCount(ToText(car->ModelId()));
  const auto cost = UpgradeManager::GetCostCarUpgradeByLevel(car->ModelId(), tier, car->Level());
  _partsLabel->text = ColoredIf(std::to_string(owned), owned == 0 ? "" : UIColor::Orange);
  // With 12 parts owned and 20 needed, the label reads "12/20", with the 12 coloured. Without a
  // cost for this level, or with one that takes no parts, only the owned number stays.
  if (cost && cost->levelUpCarParts > 0) _partsLabel->text += Format("/{0}", *cost->levelUpCarParts);
  _carIcon->Repaint(car->BaseId());
  // Tiers count from zero in the code and from one on the card, so value 0 reads "T1".
  _tierLabel->text = Format("T{0}", int(tier) + 1);
  _levelUpArrowHolder->SetActive(UpgradeManager::CanUpgradeLevel(*car, true));
  // The action holds a shared pointer, so the car outlives a change of the profile's list while
  // the card is shown.
  UIHelper::SetAction(_button, screen.Get(), [screen, car] { screen->Select(car); });
}

void CarSelectScreenCard::Describe(FieldTable& table) {
  using T = CarSelectScreenCard;
  table.Field("nameLabel", &T::_nameLabel)
      .Field("tierLabel", &T::_tierLabel)
      .Field("partsLabel", &T::_partsLabel);
  table.Field("tierBack", &T::_tierBack)
      .Field("tierStick", &T::_tierStick)
      .Field("rarity", &T::_rarity, "none");
  table.Field("carIcon", &T::_carIcon).Field("classWidget", &T::_classWidget);
  table.Field("levelUpArrowHolder", &T::_levelUpArrowHolder).Field("button", &T::_button);
}

}  // namespace zr
