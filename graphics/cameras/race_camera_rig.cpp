#include "graphics/cameras/race_camera_rig.h"

#include "graphics/cameras/car_camera_main.h"
#include "graphics/cameras/car_cameras_asset.h"
#include "race/car/controller/car_controller.h"
#include "race/upward/race_hud.h"

namespace zr {

template struct Registered<RaceCameraRig>;

static CarCameraMain* CurrentMainCamera() {
  return dynamic_cast<CarCameraMain*>(CarCamerasAsset::CurrentCamera().Get());
}

void RaceCameraRig::Init() {
  SingletonDestructible::Init();
  Upward<RaceCameras>::Offer(this);
}

// The type outlives its camera. Without this test a race would get no camera when the last one ended with the type that
// it starts with.
std::optional<TypeCarCamera> RaceCameraRig::CurrentCameraType() const {
  return CarCamerasAsset::CurrentCamera() ? std::optional(CarCamerasAsset::currentCameraType())
                                          : std::nullopt;
}

void RaceCameraRig::SelectCamera(TypeCarCamera type, bool fadeIn) { cameras->SelectCamera(type, fadeIn); }

Ref<SceneObject> RaceCameraRig::CurrentCameraObject() const {
  const Ref<CarCamera> camera = CarCamerasAsset::CurrentCamera();
  return camera ? &camera->Object() : nullptr;
}

void RaceCameraRig::AttachToCar(CarController& car) {
  const Ref<CarCamera> camera = CarCamerasAsset::CurrentCamera();
  if (!camera) return;
  camera->DetachFromCar();
  camera->AttachToCar(car);
  if (CurrentCameraType() != TypeCarCamera::CountDown || !car.IsPlayer()) return;
  Upward<RaceHud>::Get().ActivateRpmMinigame();
  Upward<RaceHud>::Get().ActivateRace();
}

bool RaceCameraRig::IsMainCamera() const { return CurrentMainCamera() != nullptr; }

void RaceCameraRig::SetMainCameraAdditives(float horizontalDegrees, float distance, float verticalDegrees) {
  CarCameraMain* camera = CurrentMainCamera();
  if (!camera) return;
  camera->HorizontalRotationAdditive = horizontalDegrees;
  camera->DistanceAdditive = distance;
  camera->VerticalRotationAdditive = verticalDegrees;
}

void RaceCameraRig::FreezeMainCamera(bool freeze) { CarCameraMain::Freeze(freeze); }

void RaceCameraRig::Describe(FieldTable& table) { table.Field("cameras", &RaceCameraRig::cameras); }

}  // namespace zr
