/*
 * Directs the unboxing scene from the closed box to the car the player can turn. SetBox or SetCar
 * prepares the gift, and the box's onDestoyCube, or SetCar itself for a skin, starts the show: a
 * skin's change of cars, flights around the car, then the camera's return to the player. SetState
 * decides in each phase which component may move the camera or take input. The current instance
 * and a pending action live in the world state, where callers reach them without a reference to
 * the scene.
 */
#include "ui/screens/unpack/gift/gift_manager.h"

#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/shaders/car_disolve.h"
#include "graphics/car_look/car_visual.h"
#include "graphics/car_look/paint/car_paint.h"
#include "graphics/car_look/shadow/car_projected_shadow.h"
#include "graphics/car_look/wheels/car_wheels.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "race/car/controller/car_controller.h"
#include "race/session/spawning/car_pool_temp.h"
#include "race/upward/looks/car_vfx.h"
#include "server/cars/car_info.h"
#include "ui/screens/garage/platforms/garage_car_platform.h"
#include "ui/screens/unpack/camera/camera_moves.h"
#include "ui/screens/unpack/camera/gift_camera_controller.h"
#include "ui/screens/unpack/gift/gift_cube.h"

namespace zr {

template struct Registered<GiftManager>;
template struct Registered<GiftUI>;

namespace {

struct LiveGift {
  Ref<GiftManager> instance;
  std::function<void()> onActivate;
};

// By value, because the callback may end the scene that holds it.
void RunGiftCallback(std::function<void()> callback) {
  if (callback) callback();
}

CarDisolve& AddDissolve(SceneObject& car, std::shared_ptr<DissolveSettings> settings) {
  const Ref<CarDisolve> own = car.Get<CarDisolve>();
  CarDisolve& dissolve = own ? *own : car.Add<CarDisolve>();
  // Kept off while its settings are exchanged; the caller starts it with EnableEffect.
  dissolve.SetEnabled(false);
  dissolve.settings = std::move(settings);
  return dissolve;
}

}  // namespace

// Empty until a manager has been created, and again after Clear.
Ref<GiftManager> GiftManager::Instance() { return WorldState<LiveGift>().instance; }

void GiftManager::SetOnActivate(std::function<void()> action) {
  // Kept for the next enabling, so it can be set before the scene exists. A second call replaces
  // the first action.
  WorldState<LiveGift>().onActivate = std::move(action);
}

// These notifications are reached through the class, not an instance, so subscribers would
// otherwise outlast the scene. The instance and a pending action are dropped too.
void GiftManager::Clear() {
  for (Notification<>* notification :
       {&onOpenGift, &onFindTreasure, &onFinishCameraResettingAfterBoxOpen, &onCarRotationFirstTime})
    notification->RemoveAll();
  onFinishCameraLastMove.RemoveAll();
  WorldState<LiveGift>() = {};
}

void GiftManager::OnCreated() {
  SetActiveSafe(_giftCube, true);
  SetFlying(false);
  SetState(State::PREVIEW);
  GiftCube::onBoxClick.Add(this, [this] {
    // onBoxClick is shared by all boxes, so a manager that is inactive has to ignore it.
    if (IsActiveAndEnabled()) RunGiftCallback(_callbacks.onTapCube);
  });
  _giftCube->onDestoyCube.Add(this, &GiftManager::OnDestoyCube);
  _giftCameraController->onStartCarRotation.Add(this, [] { onCarRotationFirstTime.SafetyInvoke(); });
  WorldState<LiveGift>().instance = this;
}

// Taken out before it runs, so it runs once, and an action that sets a new one isn't overwritten.
void GiftManager::OnEnabled() { RunGiftCallback(std::exchange(WorldState<LiveGift>().onActivate, {})); }

void GiftManager::OnDisabled() { SetActiveSafe(_confettiForSkin, false); }

// Spells a state out as switches without storing it. The player's input works only in CAR and
// ALL_UNLOCKED, and the box takes taps only in BOX. In CINEMATIC_MOVE the mover and the free
// controller are off, because the flight's proxy then places the camera and they would overwrite
// it.
void GiftManager::SetState(State state) {
  _freeCameraController->SetInputEnabled(state == State::CAR || state == State::ALL_UNLOCKED);
  _giftCameraController->SetEnabled(state != State::CAMERA_MOVE_AFTER_LAST_UNLOCK);
  _giftCube->SetEnabled(state == State::BOX);
  SetActiveSafe(_tapMeArrow, state == State::BOX && !_isSkin);
  _cameraMover->SetEnabled(state != State::CINEMATIC_MOVE);
  _freeCameraController->SetEnabled(state != State::CINEMATIC_MOVE);
}

void GiftManager::SetBox(Callbacks callbacks) {
  _giftCube->SetOneClickOpen(true);
  _callbacks = std::move(callbacks);
  _boxHolder->SetActive(true);
}

void GiftManager::SetCar(schema::CarBaseId carBaseId, bool isSkin, Callbacks callbacks) {
  _giftCube->SetOneClickOpen(false);
  _callbacks = std::move(callbacks);
  _boxHolder->SetActive(!isSkin);
  // The same id again renews only the callbacks and the box's visibility. Without this a repeated
  // call would put a second car into the slot.
  if (std::exchange(_carBaseId, carBaseId) == carBaseId) return;
  _isSkin = isSkin;
  // A skin first shows its base car, which SkinUnpacking later exchanges for the car of
  // _carBaseId.
  SetCarInternal(isSkin ? CarInfo::GetBaseIdBySkin(carBaseId) : carBaseId);
  // A skin has no box to tap, so its show starts here. _isSkin and the car have to be set by now,
  // since the show uses both.
  if (isSkin) OnDestoyCube();
}

void GiftManager::TapBox() {
  // The box is enabled only in BOX, so outside that state the call does nothing; OnClick still
  // applies its own checks.
  if (_giftCube->IsActiveAndEnabled()) _giftCube->OnClick();
}

// The car never returns to the pool: it is destroyed with the scene.
void GiftManager::SetCarInternal(schema::CarBaseId carBaseId) {
  CarController& car = CarPoolTemp::Instance()->GetCar(carBaseId);
  _currentCar = car.Object();
  Upward<CarVfx>::Get().SetDissolveActive(car, false);
  // Some cars have no visual, and a visual may lack wheels, so both are tested.
  if (const Ref<CarVisual> visual = car.Get<CarVisual>()) {
    visual->carPaint->Validate();
    if (visual->carWheels) visual->carWheels->SetWheelsOrientation(WheelsOrientation::Right);
  }
  // False keeps the local pose instead of the world one; scale and pose are then set to fit the
  // slot whatever the pool left in them.
  _currentCar->SetParent(_carSlot, false);
  _currentCar->SetLocalScale(Vec3::One());
  SetEnableComponentInChildrenSafety<CarProjectedShadow>(*_currentCar, true);
  // Here the car is only for show, so the components for driving are switched off by the garage's
  // own helper.
  GarageCarPlatform::SetCarPrefabComponentsEnable(*_currentCar, false);
  _currentCar->SetLocalPose({}, {});
}

void GiftManager::OnDestoyCube() {
  onOpenGift.SafetyInvoke();
  StartRoutine(FocusOnAsync());
  // Last, since the callback may end the scene. It marks the start of the show; onCompleteShow
  // marks its end.
  RunGiftCallback(_callbacks.onDestroyBox);
}

Routine GiftManager::FocusOnAsync() {
  // The change of cars comes before CINEMATIC_MOVE, so the flight circles the final car.
  if (_isSkin) co_await SkinUnpacking();
  SetState(State::CINEMATIC_MOVE);
  co_await Seconds(_delayBeforeFlyAround);
  co_await FlyAround();
  co_await ResetCameraParamsAsync();
  RunGiftCallback(_callbacks.onCompleteShow);
}

// A car that isn't drawn has nothing to dissolve.
Routine GiftManager::SkinUnpacking() {
  constexpr float pause = 0.5f;  // seconds
  const bool isDrawn = _currentCar->Get<CarVisual>() != nullptr;
  co_await NextFrame();
  if (isDrawn) {
    CarDisolve& fadeOut = AddDissolve(*_currentCar, _disolveFadeOut);
    fadeOut.EnableEffect(0);
    co_await Seconds(
        fadeOut.TimeDuration());  // by the clock, since an effect that can't start never calls back
  }
  // Hidden first, so the old car can't be seen beside the new one should its destruction take
  // effect later. Both steps precede SetCarInternal, which overwrites _currentCar.
  _currentCar->SetActive(false);
  Destroy(_currentCar);

  SetCarInternal(_carBaseId);
  // Not awaited: the show goes on after the pause of 0.5 s even if the fade lasts longer.
  if (isDrawn) AddDissolve(*_currentCar, _disolveFadeIn).EnableEffect(0);
  SetActiveSafe(_confettiForSkin, true);
  co_await Seconds(pause);
}

// Plays random flights without repeating one until all have had their turn. With two clips and
// three flights, the first two differ and the third comes from a refilled list. An empty list
// means no flight, and any touch ends the whole series, not just the current clip.
Routine GiftManager::FlyAround() {
  std::vector<std::string> unplayed;
  for (int i = 0; i < _numAnimations && !_randomAnimations.empty(); i++) {
    if (unplayed.empty()) unplayed = _randomAnimations;
    const auto chosen = unplayed.begin() + Random::Shared().Range(0, int(unplayed.size()));
    SetFlying(true);
    _animator->Play(*chosen);
    // Measured in real time, and worked out before the erase below, which invalidates the chosen
    // entry.
    const double end = Time::RealNow() + _animator->ClipLength(*chosen) + _delayBetweenFlyArounds;
    unplayed.erase(chosen);
    for (; Time::RealNow() < end; co_await NextFrame())
      if (!Input::Touches().empty()) co_return SetFlying(false);
  }
  SetFlying(false);
}

void GiftManager::SetFlying(bool flying) {
  // The two go together: the animator moves the proxy object and CameraProxy copies its pose to
  // the camera. Left on, they would fight the mover.
  _animator->SetEnabled(flying);
  SetEnableComponentSafety<CameraProxy>(_animator->Object(), flying);
}

Routine GiftManager::ResetCameraParamsAsync() {
  // Turns the mover and the free controller back on but leaves input off, so the camera can settle
  // undisturbed.
  SetState(State::CAMERA_RESETTING);
  co_await _giftCameraController->ResetAfterOpenAsync();
  SetState(State::CAR);
  // Raised after CAR is set, so listeners find the player's input already working.
  onFinishCameraResettingAfterBoxOpen.SafetyInvoke();
}

void GiftManager::MoveCameraForBoxPreview() {
  // Init sets the current orbit too, so the preview starts in place without a fade.
  _cameraMover->Init(_freeCameraController->pointOfInterest->Position(),
                     {_previewCameraDistance, _previewCameraPolar, _previewCameraAzimuth});
}

void GiftManager::MoveCameraTowardBox() {
  constexpr float seconds = 1;
  // Needs the player's input to be off, as in PREVIEW and BOX; otherwise the free controller would
  // set its own orbit in every frame and override the tween.
  _cameraMover->TweenTo(_freeCameraController->pointOfInterest->Position(),
                        {.distance = 5, .polar = 18.4f, .azimuth = _finishCameraAzimuth}, seconds);
}

void GiftManager::Describe(FieldTable& table) {
  using T = GiftManager;
  table.Field("giftCameraController", &T::_giftCameraController)
      .Field("freeCameraController", &T::_freeCameraController);
  table.Field("cinematicCameraController", &T::_cinematicCameraController)
      .Field("cameraMover", &T::_cameraMover);
  table.Field("inputClick", &T::_inputClick).Field("giftCube", &T::_giftCube).Field("carSlot", &T::_carSlot);
  table.Field("boxHolder", &T::_boxHolder).Field("confettiForSkin", &T::_confettiForSkin);
  table.Field("tapMeArrow", &T::_tapMeArrow).Field("disolveFadeOut", &T::_disolveFadeOut);
  table.Field("disolveFadeIn", &T::_disolveFadeIn).Field("animator", &T::_animator);
  table.Field("randomAnimations", &T::_randomAnimations).Field("numAnimations", &T::_numAnimations);
  table.Field("delayBetweenFlyArounds", &T::_delayBetweenFlyArounds)
      .Field("delayBeforeFlyAround", &T::_delayBeforeFlyAround);
  table.Field("finishCameraDistance", &T::_finishCameraDistance)
      .Field("finishCameraPolar", &T::_finishCameraPolar);
  table.Field("finishCameraAzimuth", &T::_finishCameraAzimuth)
      .Field("previewCameraDistance", &T::_previewCameraDistance);
  table.Field("previewCameraPolar", &T::_previewCameraPolar)
      .Field("previewCameraAzimuth", &T::_previewCameraAzimuth);
}

void GiftUI::OnStarted() {
  // Moves the two parts under this object when the gift opens. Either may be left unset.
  // GiftManager::Clear drops this subscription as well.
  GiftManager::onOpenGift.Add(this, [this] {
    for (const Ref<SceneObject>& part : {_carPerformanceScene, _progressScene})
      if (part) part->SetParent(Object());
  });
}

void GiftUI::Describe(FieldTable& table) {
  table.Field("carPerformanceScene", &GiftUI::_carPerformanceScene)
      .Field("progressScene", &GiftUI::_progressScene);
}

}  // namespace zr
