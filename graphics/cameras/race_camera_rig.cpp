/*
 * Passes the race's camera requests on to the camera that is current in CarCamerasAsset. Init
 * offers the rig under three interfaces, so race code can reach it through Upward without knowing
 * the camera classes. Selecting goes to the set of cameras in `cameras`, while most other calls
 * look up the current camera anew. Requests meant for one kind of camera cast to that kind and are
 * dropped when another is current, so callers needn't check first.
 */
#include "graphics/cameras/race_camera_rig.h"

#include "graphics/cameras/car_camera_main.h"
#include "graphics/cameras/car_cameras_asset.h"
#include "graphics/cameras/cinematics/car_camera_fly_around_team_static.h"
#include "graphics/cameras/start/car_camera_countdown.h"
#include "graphics/cameras/start/car_camera_fly_around.h"

namespace zr {

template struct Registered<RaceCameraRig>;

// Null while a camera of another kind is current, which is what makes the calls for the main
// camera do nothing then.
static CarCameraMain* CurrentMainCamera() {
  return dynamic_cast<CarCameraMain*>(CarCamerasAsset::CurrentCamera().Get());
}

// Until this has run, the three interfaces don't lead to this rig.
void RaceCameraRig::Init() {
  SingletonDestructible::Init();
  Upward<RaceCameras>::Offer(this);
  Upward<StartCameras>::Offer(this);
  Upward<CameraShakes>::Offer(this);
}

// The type outlives its camera. Without this test a race would get no camera when the last one ended with the type that
// it starts with.
std::optional<TypeCarCamera> RaceCameraRig::CurrentCameraType() const {
  return CarCamerasAsset::CurrentCamera() ? std::optional(CarCamerasAsset::currentCameraType())
                                          : std::nullopt;
}

// The countdown may cut an intro short, whose banners must not stay.
void RaceCameraRig::SelectCamera(TypeCarCamera type, bool fadeIn) {
  // Finish has to come before the selection, while the intro is still the current camera.
  // Selecting the type that already runs doesn't finish it.
  auto* intro = dynamic_cast<IntroCarCamera*>(CarCamerasAsset::CurrentCamera().Get());
  if (intro && CurrentCameraType() != type) intro->Finish();
  cameras->SelectCamera(type, fadeIn);
}

// The result is empty without a current camera, so callers have to test it.
Ref<SceneObject> RaceCameraRig::CurrentCameraObject() const {
  const Ref<CarCamera> camera = CarCamerasAsset::CurrentCamera();
  return camera ? &camera->Object() : nullptr;
}

// Detaches first even when the car is the same, so the camera goes through a full detach and
// attach. A camera selected later isn't affected.
void RaceCameraRig::AttachToCar(CarController& car) {
  const Ref<CarCamera> camera = CarCamerasAsset::CurrentCamera();
  if (!camera) return;
  camera->DetachFromCar();
  camera->AttachToCar(car);
}

bool RaceCameraRig::IsMainCamera() const { return CurrentMainCamera() != nullptr; }

// The values replace the earlier ones and don't add up over calls. They aren't stored in the rig,
// so a call made while another camera is current is lost.
void RaceCameraRig::SetMainCameraAdditives(float horizontalDegrees, float distance, float verticalDegrees) {
  CarCameraMain* camera = CurrentMainCamera();
  if (!camera) return;
  camera->HorizontalRotationAdditive = horizontalDegrees;
  camera->DistanceAdditive = distance;
  camera->VerticalRotationAdditive = verticalDegrees;
}

// Goes to a static function of the class, so unlike the additives it doesn't depend on which
// camera is current.
void RaceCameraRig::FreezeMainCamera(bool freeze) { CarCameraMain::Freeze(freeze); }

// The fly-around has to be selected before it is placed, since a position given earlier is
// dropped.
void RaceCameraRig::SetFlyAroundPosition(const Vec3& position) {
  if (auto* camera = dynamic_cast<CarCameraFlyAround*>(CarCamerasAsset::CurrentCamera().Get()))
    camera->SetPosition(position);
}

void RaceCameraRig::SkipStaticTeamFlyAround() { CarCameraFlyAroundTeamStatic::Skip(); }

// Tests the class of the current camera, not the type last selected, so it is false when there is
// no camera.
bool RaceCameraRig::IsCountdownCamera() const {
  return dynamic_cast<CarCameraCountdown*>(CarCamerasAsset::CurrentCamera().Get()) != nullptr;
}

// Shakes are for the main camera alone. One that arrives during an intro or the countdown is
// dropped and not played later; the same holds for the other shakes below.
void RaceCameraRig::AddShake(const PlayerCameraShake& shake) {
  if (CarCameraMain* camera = CurrentMainCamera()) camera->AddShake(shake);
}

void RaceCameraRig::AddJumpFailLandingShake(float direction, float carSpeedKmh) {
  if (CarCameraMain* camera = CurrentMainCamera()) camera->AddJumpFailLandingShake(direction, carSpeedKmh);
}

void RaceCameraRig::AddLandingShake(const PlayerCameraShake& shake) {
  if (CarCameraMain* camera = CurrentMainCamera()) camera->AddLandingShake(shake);
}

void RaceCameraRig::AddCameraShakeCollision(const Vec3& offset) {
  if (CarCameraMain* camera = CurrentMainCamera()) camera->AddCameraShakeCollision(offset);
}

void RaceCameraRig::AddCameraCarShakeCollision(float direction) {
  if (CarCameraMain* camera = CurrentMainCamera()) camera->AddCameraCarShakeCollision(direction);
}

void RaceCameraRig::AddCameraShakeWallCollision(float direction) {
  if (CarCameraMain* camera = CurrentMainCamera()) camera->AddCameraShakeWallCollision(direction);
}

void RaceCameraRig::Describe(FieldTable& table) { table.Field("cameras", &RaceCameraRig::cameras); }

}  // namespace zr
