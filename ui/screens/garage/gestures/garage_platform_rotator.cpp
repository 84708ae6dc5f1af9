/*
 * Turns the garage's car platform and opens a car on a tap. While no finger drags, OnFrame turns
 * the platform by a spin kept in WorldState, which the rotators share. OnDrag turns it directly,
 * and OnEndDrag stores the fling in that spin, which OnFrame then eases back to the start speed.
 */
#include "ui/screens/garage/gestures/garage_platform_rotator.h"

#include "graphics/cameras/menu/screen_coefficient.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "server/profile/owned_car.h"
#include "ui/screens/garage/car_views/car_view_3d_screen.h"
#include "ui/screens/garage/gestures/garage_ui_platform_mover.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"

namespace zr {

template struct Registered<GaragePlatformRotator>;

namespace {

// A fling keeps its size in speed and its sign in dir, so the speed can ease off while the
// platform goes on the way it was flung.
struct PlatformSpin {
  float speed = 0;  // degrees per second
  float dir = 1;
  Ref<GaragePlatformRotator> lastRotator;
};

}  // namespace

// With _rotateOnlyCurrentCar the platform is looked up on each call, so a change of the current
// one is followed.
Ref<GarageCarPlatform> GaragePlatformRotator::Platform() const {
  const Ref<GarageMainPlatform> main = GarageMainPlatform::Current();
  return _rotateOnlyCurrentCar && main ? main->CurrentCarPlatform() : _platform;
}

void GaragePlatformRotator::OnStarted() {
  if (const Ref<GarageMainPlatform> main = GarageMainPlatform::Current())
    _platform = main->CurrentCarPlatform();
  if (!_platform) Object().SetActive(false);
}

void GaragePlatformRotator::OnEnabled() {
  PlatformSpin& spin = WorldState<PlatformSpin>();
  // Only a rotator of the same kind takes the spin over as it stands.
  if (!spin.lastRotator || spin.lastRotator->_rotateOnlyCurrentCar != _rotateOnlyCurrentCar)
    spin = {.speed = _startSpeed, .dir = 1, .lastRotator = {}};
  spin.lastRotator = this;
}

void GaragePlatformRotator::OnDisabled() {
  WorldState<PlatformSpin>().speed = 0;
  // A drag cut off here may get no OnEndDrag, and with the flag left set OnFrame would stay idle.
  _isDrag = false;
}

void GaragePlatformRotator::OnFrame() {
  if (_isDrag) return;
  PlatformSpin& spin = WorldState<PlatformSpin>();
  // At 2 per second a frame of 0.02 s closes 4% of the gap: with a start speed of 0, 200 falls to
  // 192.
  spin.speed = Lerp(spin.speed, _startSpeed, Time::Delta() * _decelerationSpeed);
  Turn(spin.dir * Time::Delta() * spin.speed);
}

void GaragePlatformRotator::Turn(float degrees) const {
  // Normalizing keeps rounding errors from piling up over many small turns.
  if (const Ref<GarageCarPlatform> platform = Platform())
    platform->Object().SetRotation(Normalized(Quat::Euler(0, degrees, 0) * platform->Object().Rotation()));
}

void GaragePlatformRotator::OnBeginDrag(PointerEvent& event) {
  _isDrag = true;
  _dragStartTime = Time::Now();
  _prevPos = event.pressPosition;
  if (Platform()) Platform()->StopRotation();  // The finger wins over a turn to the screen's angle.
}

void GaragePlatformRotator::OnDrag(PointerEvent& event) {
  // _prevPos moves on even if the movement is too steep to count, so the platform doesn't jump
  // once the drag goes sideways.
  const Vec2 movement = event.position - std::exchange(_prevPos, event.position);
  if (DegreesOffHorizontal(movement) <= _angleRange)
    Turn(-movement.x / float(Screen::Width()) * _dragSpeed / ScreenCoefficient());
}

void GaragePlatformRotator::OnEndDrag(PointerEvent& event) {
  constexpr float degreesPerScreenWidth = 100;
  _isDrag = false;
  // Half a width to the left in 0.25 s is a speed of 2: 200 degrees per second with dir 1, the way
  // OnDrag turned it.
  const float speed = Swipe::Of(event, _dragStartTime).speed;
  WorldState<PlatformSpin>().speed = std::fabs(degreesPerScreenWidth * speed);
  WorldState<PlatformSpin>().dir = Sign(speed);
  RotateSound().Play(Object());
}

void GaragePlatformRotator::OnPointerClick(PointerEvent& event) {
  const GarageMainPlatform::CarPtr car = GarageMainPlatform::Current()->CurrentCar();
  if (_isDrag || event.dragging || !car) return;
  if (_openCar3DView)
    CarView3DScreen::Open(car);
  else if (ScreenController::Instance().IsTop<GarageScreen>() && IsCarAt(event.position))
    UpgradeScreen::Open(car->BaseId());
}

bool GaragePlatformRotator::IsCarAt(Vec2 pixel) const {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) {
    LogError("ERROR:: main camera not found");
    return false;
  }
  RayHit hit;
  if (!PhysicsWorld::Main().RayCast(camera->ScreenToRay(pixel), camera->farPlane, Layers::Mask({_carsLayer}),
                                    hit))
    return false;
  // The search for a car starts one object above the collider; a collider without a parent counts
  // as no car.
  const Ref<SceneObject> parent = hit.collider->Object().Parent();
  return parent && parent->GetInChildren<CarController>();
}

void GaragePlatformRotator::Describe(FieldTable& table) {
  using T = GaragePlatformRotator;
  table.Field("startSpeed", &T::_startSpeed).Field("dragSpeed", &T::_dragSpeed);
  table.Field("decelerationSpeed", &T::_decelerationSpeed).Field("angleRange", &T::_angleRange);
  table.Field("rotateOnlyCurrentCar", &T::_rotateOnlyCurrentCar).Field("openCar3DView", &T::_openCar3DView);
  table.Field("carsLayer", &T::_carsLayer).Field("rotateSoundGeneral", &T::_rotateSoundGeneral);
  table.Field("rotateSoundIndividual", &T::_rotateSoundIndividual);
}

}  // namespace zr
