/*
 * Runs a screen that shows one car on the garage platform while a camera orbits it, with an
 * optional purchase of its skin. The static openers fill the screen's fields before it is shown,
 * and every repaint reads them from there. A repaint puts the car on the platform first, then
 * decides what the purchase block shows, then starts the camera around the platform. The price
 * comes either from a shop cost or from a ready text, and the shop cost wins when both are
 * present.
 */
#include "ui/screens/garage/car_views/car_view_3d_screen.h"

#include "graphics/cameras/menu/camera_mover.h"
#include "server/cars/car_info.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/popups/warning_popup.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/garage/skins/car_skin_switch.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/prices/cost_labels.h"

namespace zr {

template struct Registered<CarView3DScreen>;

Ref<CarView3DScreen> CarView3DScreen::Open(CarPtr car, std::function<void()> onBuySkin,
                                           std::optional<ShopItemCost> cost) {
  const Ref<CarView3DScreen> screen = ScreenController::Instance().GetScreen<CarView3DScreen>();
  screen->_car = std::move(car);
  screen->_onBuySkin = std::move(onBuySkin);
  screen->_skinCost = std::move(cost);
  // A text left by an earlier OpenForCustomCost would otherwise count as the price here when no
  // cost is given.
  screen->_textCost->text.clear();
  return SimpleScreen::Open();
}

Ref<CarView3DScreen> CarView3DScreen::OpenForCustomCost(CarPtr car, std::function<void()> onBuySkin,
                                                        const std::string& costText) {
  // Open clears the price text, so the text can be set only after it returns. The label is
  // switched on by hand because a repaint that has already run found the text empty and hid the
  // label.
  const Ref<CarView3DScreen> screen = Open(std::move(car), std::move(onBuySkin));
  SetActiveSafe(screen->_textCost, true);
  screen->_textCost->text = costText;
  return screen;
}

void CarView3DScreen::OnShow(bool) { StartRepaintAsync(); }

Routine CarView3DScreen::RepaintAsync() {
  GarageMainPlatform::Current()->SetCar(_car);
  UIHelper::SetAction(_btnBack, this, [] { Hide(); });
  RepaintPurchase();
  StartCamera();
  co_return;
}

void CarView3DScreen::RepaintPurchase() {
  // The shop may have sold the skin meanwhile. An event's bazaar, whose price is a text, sells a car together with it.
  const bool isOnSale = _onBuySkin && !(_skinCost && Profile::HasCar(_car->BaseId()));
  SetActiveSafe(_skinPurchaseText, isOnSale);
  SetActiveSafe(_btnBuy, isOnSale);
  if (!isOnSale) return;
  _skinPurchaseText->SetText(_car->data->title);
  SetActiveSafe(_costLabel, _skinCost.has_value());
  SetActiveSafe(_textCost, !_skinCost && !_textCost->text.empty());
  if (_skinCost) _costLabel->Set(*_skinCost, 1, UICost::PriceFormat::OneVlue);
  UIHelper::SetAction(_btnBuy, this, [this] {
    // With too little currency the tap leads to the shop's gold section, and the purchase callback
    // isn't called.
    if (_skinCost && !_skinCost->CanSpend(1)) return ShopScreenWithTabs::Open(ShopScreens::CenteredOn::Gold);
    const auto buy = _onBuySkin;  // It may open this screen anew.
    const bool hasCar = CarInfo::IsBaseSkin(_car->BaseId()) || Profile::HasBaseSkin(_car->ModelId());
    // The warning concerns a skin sold for a shop cost to a player without the car. A base skin
    // counts as the car itself, and an offer priced by text goes straight through.
    if (!_skinCost || hasCar) return buy();
    WarningPopup::Open(
        WarningPopup::Desc{"Buy only the skin?", "You don't have this car yet, only its skin would be yours.",
                           "Buy anyway", "Cancel"}
            .Localized(),
        buy);
  });
}

// The camera follows its orbit more and more tightly, so it swings in from where it stood.
void CarView3DScreen::StartCamera() {
  constexpr float tightest = 15, settleSeconds = 3;
  const Vec3 platform = GarageMainPlatform::Current()->CurrentCarPlatform()->Object().Position();
  _cameraMover->center = {platform.x, _poiHeight, platform.z};
  // Both speeds start at zero and the tween raises them together to 15 within three seconds,
  // slowly at both ends.
  _cameraMover->smoothSpeed = _cameraMover->smoothRotation = 0;
  // A tween still running from an earlier repaint would go on writing the same two speeds.
  _settling.Kill();
  _settling = Tween::Run(this, 0.0f, tightest, settleSeconds, [this](float tightness) {
                _cameraMover->smoothSpeed = _cameraMover->smoothRotation = tightness;
                _cameraMover->UpdateCameraPivot();
              }).SetEase(Ease::InOutQuad);
}

void CarView3DScreen::Describe(FieldTable& table) {
  using T = CarView3DScreen;
  BaseScreen::Describe(table);
  table.Field("btnBack", &T::_btnBack).Field("btnAr", &T::_btnAr, "none").Field("btnBuy", &T::_btnBuy);
  table.Field("carSkinSwitch", &T::_carSkinSwitch, "none").Field("cameraMover", &T::_cameraMover);
  table.Field("poiHeight", &T::_poiHeight)
      .Field("textCost", &T::_textCost)
      .Field("costLabel", &T::_costLabel);
  table.Field("skinPurchaseText", &T::_skinPurchaseText);
}

}  // namespace zr
