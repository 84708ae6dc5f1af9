/*
 * Runs three separate screens that each present a car with the help of a scene object or widget.
 * The first puts a stored car id on the stage when shown and clears the stage when hidden. The
 * second follows the opening of a gift through GiftManager's notifications, which it hears only
 * between OnShow and OnHide. The third passes one car to a parameter widget and a skin switch, and
 * opens the 3D view for it.
 */
#include "ui/screens/garage/car_views/car_stage_screens.h"

#include "foundation/objects/object_extensions.h"
#include "graphics/cameras/menu/camera_state.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/slider.h"
#include "platform/drawing/camera.h"
#include "server/cars/car_info.h"
#include "ui/screens/garage/car_views/car_view_3d_screen.h"
#include "ui/screens/garage/platforms/car_stages.h"
#include "ui/screens/garage/scene/race_garage_manager.h"
#include "ui/screens/garage/skins/car_skin_switch.h"
#include "ui/screens/unpack/camera/gift_camera_controller.h"
#include "ui/screens/unpack/gift/gift_manager.h"
#include "ui/widgets/shared/widget_car_parameters.h"

namespace zr {

template struct Registered<CarViewScreen>;
template struct Registered<CarGiftScreen>;
template struct Registered<CarHistoryScreen>;

// The id is stored before opening, because OnShow builds the car from it.
void CarViewScreen::Show(std::string carId) {
  ScreenController::Instance().GetScreen<CarViewScreen>()->_carId = std::move(carId);
  Open();
}

void CarViewScreen::OnShow() {
  RaceGarageManager::Instance()->SetState(GarageState::UI);
  CreateCarView();
}

void CarViewScreen::OnHide() {
  // The stage may already be gone when the screen hides, so it is checked here, while
  // CreateCarView needs it to exist.
  if (const Ref<CarViewController> stage = CarViewController::Instance()) stage->ResetCar();
}

Routine CarViewScreen::RepaintAsync() { co_return CreateCarView(); }

void CarViewScreen::CreateCarView() const {
  // The stage is cleared first, so showing and repainting both start from an empty one.
  CarViewController::Instance()->ResetCar();
  CarViewController::Instance()->SetCar(_carId);
}

// Does nothing if the name matches no car or there is no GiftManager.
void CarGiftScreen::SetCar(const std::string& name, bool isSkin) {
  const CarInfo::DataPtr car = CarInfo::GetDataById(name);
  if (car && GiftManager::Instance()) GiftManager::Instance()->SetCar(car->baseId, isSkin, {});
}

void CarGiftScreen::OnCreate() {
  SimpleScreen::OnCreate();
  _backButton->onClick.Add(this, [] { Hide(); });
}

// Starts with everything hidden and the progress at zero. The slider appears when the gift opens,
// and the car's name and the back button only after the camera's last move.
void CarGiftScreen::OnShow() {
  RaceGarageManager::Instance()->SetState(GarageState::Unpacking);
  SetActiveSafe(std::vector<Ref<Component>>{_slider, _unlockLabel, _backButton}, false);
  _instruction->SetActive(false);
  SetSliderValue(0);

  // Owns all the subscriptions below. It must exist before the first Add, and a fresh one replaces
  // any left from an earlier showing.
  _listener = std::make_unique<Living>();
  GiftManager::onOpenGift.Add(_listener.get(), [this] {
    SetActiveSafe(_slider, true);
    // With no treasures, no find would ever move the slider, so it is filled at once, which also
    // hides it.
    if (GiftManager::Instance()->TreasuresAllCount() == 0) SetSliderValue(1);
  });
  GiftManager::onFindTreasure.Add(_listener.get(), [this] {
    const GiftManager& gift = *GiftManager::Instance();
    // One of four treasures gives 0.25, and four of four gives 1, which hides the slider. The
    // lower bound of 1 avoids dividing by zero.
    SetSliderValue(float(gift.TreasuresOpenedCount()) / float(std::max(gift.TreasuresAllCount(), 1)));
  });
  GiftManager::onFinishCameraLastMove.Add(_listener.get(), [this](const std::string& carName) {
    _unlockLabel->text = carName;
    SetActiveSafe(std::vector<Ref<Component>>{_unlockLabel, _backButton}, true);
  });
  for (Notification<>* done :
       {&GiftManager::onFinishCameraResettingAfterBoxOpen, &GiftManager::onCarRotationFirstTime})
    done->Add(_listener.get(), [this] { _instruction->SetActive(false); });
}

void CarGiftScreen::OnHide() {
  // The listener taken out here is destroyed as soon as the condition is evaluated, so the
  // subscriptions end before the camera input is switched off. Hiding a screen that was never
  // shown does nothing.
  if (std::exchange(_listener, nullptr) && GiftManager::Instance())
    GiftManager::Instance()->GetGiftCameraController()->SetInputEnabled(false);
}

void CarGiftScreen::SetSliderValue(float value) {
  _slider->SetValue(value);
  if (value >= 1) SetActiveSafe(_slider, false);
}

void CarGiftScreen::Describe(FieldTable& table) {
  using T = CarGiftScreen;
  BaseScreen::Describe(table);
  table.Field("slider", &T::_slider).Field("unlockLabel", &T::_unlockLabel);
  table.Field("backButton", &T::_backButton).Field("instruction", &T::_instruction);
}

void CarHistoryScreen::Repaint(std::shared_ptr<OwnedCar> car) {
  _car = std::move(car);
  // Looked up again on each repaint and allowed to be absent. The skin switch gets the car either
  // way.
  _carParamController = TryGetWidget<WidgetCarParamController>();
  if (_carParamController) _carParamController->Repaint(_car, false);
  _carSkinSwitch->SetCar(_car);
}

void CarHistoryScreen::OnCreate() {
  SimpleScreen::OnCreate();
  // Reads _car at the click, so the button opens the car of the latest Repaint.
  _btnViewCar->onClick.Add(this, [this] { CarView3DScreen::Open(_car); });
}

void CarHistoryScreen::OnShow() { Get<CameraState>()->MoveToState(Camera::Main()); }

void CarHistoryScreen::Describe(FieldTable& table) {
  using T = CarHistoryScreen;
  BaseScreen::Describe(table);
  table.Field("btnAr", &T::_btnAr, "none").Field("btnViewCar", &T::_btnViewCar);
  table.Field("carSkinSwitch", &T::_carSkinSwitch);
}

}  // namespace zr
