/*
 * Shows the price of a car's next level or parameter step against what the player owns, and offers
 * either the upgrade or the way to the shop. Repaint has to come first: it stores the car that the
 * other steps read, looks up the cost and branches on the configured type. Both branches hand the
 * prices to ShowCosts. An upgrade goes to the server, and its reply hides the popup and then
 * notifies the listeners of the static onUpgrade, which all popups of this class share.
 */
#include "ui/widgets/shared/widget_upgrade_popup.h"

#include <algorithm>

#include "meta/upgrades/upgrade_manager.h"
#include "meta/upward/shop_screens.h"
#include "platform/core/log.h"
#include "schema/types/cars.h"
#include "schema/types/cars_calls.h"
#include "server/calls/car_calls.h"
#include "server/facade/behind_wait_popup.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_views/upgrade_part_rewards.h"

namespace zr {

template struct Registered<WidgetUpgradePopup>;

void WidgetUpgradePopup::Repaint(std::shared_ptr<OwnedCar> car, schema::UpgradeParameter parameter) {
  _car = std::move(car);
  _upgradeParameter = parameter;
  const auto row = UpgradeManager::GetCostCarUpgradeByLevel(_car->ModelId(), _car->data->tier, _car->Level());
  // Without a row for this model, tier and level, the costs fall back to the default values of the
  // schema type.
  const schema::CarUpgradeLevels cost = row ? *row : schema::CarUpgradeLevels{};
  if (_upgradeType == UpgradeTypes::Level)
    RepaintLevel(cost.levelUpSoftCurrency, cost.levelUpCarParts);
  else
    RepaintParameter(cost.upgradeSoftCurrency, cost.upgradeClassParts);
}

void WidgetUpgradePopup::RepaintLevel(int gears, int parts) {
  for (const Ref<Image>& image : {_icon, _elementsIcon})
    IconManager::GetCarIconAsync(_car->id, IconInto(image));
  // At level 7 this reads as the localized text followed by "7 to 8".
  SetTextSafe(_upgradeInfo,
              Format("{0}{1} to {2}", Localize(_levelUpText), _car->Level(), _car->Level() + 1));
  ShowCosts(gears, parts, OwnedUpgradeParts(ToText(_car->ModelId())));
  // Three outcomes: an owned model that can be upgraded gets the upgrade button, an owned one that
  // can't gets the way to the shop, and a model that isn't owned gets neither. The manager decides
  // here, so the result of ShowCosts isn't used.
  const bool isOwned = Profile::HasBaseSkin(_car->ModelId()),
             canUpgrade = isOwned && UpgradeManager::CanUpgradeLevel(*_car, true);
  SetActiveSafe(_upgradeBtn, canUpgrade);
  SetActiveSafe(_whereGetBtn, isOwned && !canUpgrade);
}

void WidgetUpgradePopup::RepaintParameter(int gears, int parts) {
  // Parameter steps are paid with parts of the car's class, so the class name serves as the key
  // for both the icons and the owned amount. A level is paid with parts of the model instead.
  const std::string carClass = ToText(_car->data->carClass);
  for (const Ref<Image>& image : {_icon, _elementsIcon}) ShowIcon(image, _upgradeParameterSprite);
  for (const Ref<Image>& image : _classIcons) IconManager::GetCarClassIconAsync(carClass, IconInto(image));
  // A parameter without an entry in the settings leaves both labels as they were.
  if (const auto texts =
          std::ranges::find(_upgradeParameterTexts, _upgradeParameter, &UpgradeParameterText::upgradeType);
      texts != _upgradeParameterTexts.end()) {
    SetTextSafe(_upgradeParameterName, Localize(texts->upgradeName));
    SetTextSafe(_upgradeInfo, Localize(texts->upgradeInfo));
  }
  const bool canPay = ShowCosts(gears, parts, OwnedUpgradeParts(carClass));
  // Unlike for a level, one of the two buttons is always offered, and ownership of the model plays
  // no part.
  SetActiveSafe(_upgradeBtn, canPay);
  SetActiveSafe(_whereGetBtn, !canPay);
}

// Fills the price labels and tells whether both prices can be paid; owning exactly the price is
// enough.
bool WidgetUpgradePopup::ShowCosts(int gears, int parts, int ownedParts) {
  const bool hasGears = Profile::Gears() >= gears, hasParts = ownedParts >= parts;
  SetTextSafe(_count, std::to_string(ownedParts));
  _coinsCount->text = std::to_string(gears);
  _coinsCount->color = hasGears ? _greenColor : _redColor;
  // The tags colour the price alone and turn the owned amount white: a price of 30 with 12 owned
  // reads "30(12)", with the 30 in red.
  _elementsCount->text =
      Format("<color={0}>{1}<color=#FFFFFF>({2})", hasParts ? "#00FF03" : "#E21F1B", parts, ownedParts);
  _elementsCount->color = hasParts ? _greenColor : _redColor;
  return hasGears && hasParts;
}

void WidgetUpgradePopup::Upgrade() {
  _upgradeBtn->interactable = false;  // a double tap pays once
  // The request names the model's base car, not the skin that is shown.
  BehindWaitPopup(server::LevelUpCar({.carId = CarInfo::GetCarBaseId(_car->ModelId())}))
      .OnResult(this,
                [this](const schema::TCarLevelUpResponse& reply) {
                  LogInfo("response::{0}", reply.code);
                  // The popup is hidden before the listeners run, so a listener that opens it
                  // again isn't undone by this call.
                  UpdateUi();
                  onUpgrade.SafetyInvoke();
                })
      .OnError([](const std::exception& error) { LogError("{0}", error.what()); })
      .OnComplete(this, [this] { _upgradeBtn->interactable = true; });
}

void WidgetUpgradePopup::WhereGet() {
  // The popup goes first, so that it doesn't stay open when the shop comes up.
  UpdateUi();
  Upward<ShopScreens>::Get().Open(ShopScreens::CenteredOn::MaterialLootbox);
}

void WidgetUpgradePopup::UpdateUi() {
  // Before the first Repaint there is no car, and the popup stays as it is.
  if (_car) Object().SetActive(false);
}

void WidgetUpgradePopup::OnCreated() {
  _upgradeBtn->onClick.Add(this, &WidgetUpgradePopup::Upgrade);
  _whereGetBtn->onClick.Add(this, &WidgetUpgradePopup::WhereGet);
  _exitBtn->onClick.Add(this, &WidgetUpgradePopup::Exit);
}

// The exit button is switched together with the popup, which also works where it lies outside the
// popup's own object.
void WidgetUpgradePopup::OnEnabled() { SetActiveSafe(_exitBtn, true); }

// It doesn't come back with the screen that it was hidden with.
void WidgetUpgradePopup::OnDisabled() {
  SetActiveSafe(_exitBtn, false);
  Object().SetActive(false);
}

// The strings are the names the fields are registered under; renaming a member doesn't change
// them.
void WidgetUpgradePopup::UpgradeParameterText::Describe(FieldTable& table) {
  table.Field("upgradeType", &UpgradeParameterText::upgradeType);
  table.Field("upgradeInfo", &UpgradeParameterText::upgradeInfo);
  table.Field("upgradeName", &UpgradeParameterText::upgradeName);
}

void WidgetUpgradePopup::Describe(FieldTable& table) {
  table.Field("upgradeType", &WidgetUpgradePopup::_upgradeType);
  table.Field("upgradeBtn", &WidgetUpgradePopup::_upgradeBtn);
  table.Field("whereGetBtn", &WidgetUpgradePopup::_whereGetBtn);
  table.Field("exitBtn", &WidgetUpgradePopup::_exitBtn);
  table.Field("icon", &WidgetUpgradePopup::_icon, "none");
  table.Field("count", &WidgetUpgradePopup::_count, "none");
  table.Field("upgradeInfo", &WidgetUpgradePopup::_upgradeInfo);
  table.Field("upgradeParameterName", &WidgetUpgradePopup::_upgradeParameterName, "none");
  table.Field("coinsCount", &WidgetUpgradePopup::_coinsCount);
  table.Field("elementsIcon", &WidgetUpgradePopup::_elementsIcon, "none");
  table.Field("elementsCount", &WidgetUpgradePopup::_elementsCount);
  table.Field("classIcons", &WidgetUpgradePopup::_classIcons, "none");
  table.Field("levelUpText", &WidgetUpgradePopup::_levelUpText);
  table.Field("upgradeParameterSprite", &WidgetUpgradePopup::_upgradeParameterSprite);
  table.Field("upgradeParameterTexts", &WidgetUpgradePopup::_upgradeParameterTexts);
  table.Field("greenColor", &WidgetUpgradePopup::_greenColor);
  table.Field("redColor", &WidgetUpgradePopup::_redColor);
}

}  // namespace zr
