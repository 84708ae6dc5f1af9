/*
 * Mounts a car on the platform's slot as a still display model. Reset borrows it from the pool and
 * ResetByGameObject copies a template; both end in Show, which notes the car's layer and switches
 * its driving parts off. ReleaseCar undoes this before the pool gets the object. MoveTo and
 * ReturnCarToGarage are a pair that lends the car to another point and brings it back. Turning
 * acts on the platform's own object, not on the car.
 */
#include "ui/screens/garage/platforms/garage_car_platform.h"

#include "audio/cars/car_sound_manager.h"
#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/hits/car_sparks_controller.h"
#include "graphics/car_look/car_visual.h"
#include "graphics/car_look/paint/car_paint.h"
#include "graphics/car_look/wheels/car_wheels.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/spawning/car_pool_temp.h"
#include "race/upward/car_plates.h"
#include "race/upward/looks/car_vfx.h"
#include "rendering/baking/baking_markers.h"
#include "server/profile/owned_car.h"

namespace zr {

template struct Registered<GarageCarPlatform>;
template struct Registered<GaragePlatformHolder>;

void GarageCarPlatform::Reset(CarPtr car, bool dissolveEffect, WheelsOrientation wheels) {
  // Compares pointers, so asking for the car that is already shown does nothing, even with another
  // effect or wheel direction.
  if (car == _car) return;
  ReleaseCar();
  const Ref<CarPoolTemp> pool = CarPoolTemp::Instance();
  // The former car is gone by now, so null leaves an empty platform.
  if (!car || !pool) return;
  CarController& shown = pool->GetCar(car->BaseId());
  if (const Ref<CarVisual> visual = shown.Object().Get<CarVisual>()) visual->carPaint->Validate();
  if (_camera) Upward<CarPlates>::Get().SetCamera(shown, *_camera);
  Show(shown.Object(), car, dissolveEffect, wheels);
}

Ref<SceneObject> GarageCarPlatform::ResetByGameObject(Ref<SceneObject> carTemplate, bool dissolveEffect,
                                                      WheelsOrientation wheels) {
  ReleaseCarNoPool();
  const Ref<SceneObject> copy = Copy(carTemplate);
  if (const Ref<CarVisual> visual = copy->Get<CarVisual>()) visual->ApplySettings();
  // The template needs a CarController, whose id leads to the base car that Car() then returns.
  Show(*copy, CarInfo::GetBaseCarBySkin(copy->Get<CarController>()->carBaseId), dissolveEffect, wheels);
  return copy;
}

void GarageCarPlatform::Show(SceneObject& object, CarPtr car, bool dissolveEffect, WheelsOrientation wheels) {
  // Set first, because the calls at the end of this method all work on this field.
  _carPrefab = object;
  _car = std::move(car);
  Upward<CarVfx>::Get().SetDissolveActive(*object.Get<CarController>(), dissolveEffect);
  if (const Ref<CarVisual> visual = object.Get<CarVisual>(); visual && visual->carWheels)
    visual->carWheels->SetWheelsOrientation(wheels);
  // Has to be read before ResetLayer overwrites it; ReleaseCar puts it back.
  _dafaultLayer = object.layer;
  object.SetParent(_carSlot, false);
  object.SetLocalScale(Vec3::One());
  SetComponentEnable(false);
  ResetLayer();
  ResetCarTransform();
}

void GarageCarPlatform::ReleaseCar() {
  // Cleared even when there is no object, or a later Reset with the same car would take it for
  // shown.
  _car = nullptr;
  if (!_carPrefab) return;
  _carPrefab->SetActive(false);  // Its driving parts must not wake up on the way to the pool.
  SetComponentEnable(true);
  ResetLayer(_dafaultLayer);
  const Ref<SceneObject> object = std::exchange(_carPrefab, {});
  object->SetParent({});
  // Without a pool the car is merely detached and stays inactive.
  if (const Ref<CarPoolTemp> pool = CarPoolTemp::Instance()) pool->ReleaseCar(*object);
}

void GarageCarPlatform::ReleaseCarNoPool() {
  _car = nullptr;
  SetActiveSafe(_carPrefab, false);
  if (_carPrefab) Destroy(std::exchange(_carPrefab, {}));
}

// Needs a car on the platform, as ReturnCarToGarage does.
void GarageCarPlatform::MoveTo(SceneObject& point, std::string_view layerName) {
  ResetLayer(Layers::Find(layerName));
  // Kept before the rotation is cleared below; ReturnCarToGarage restores it.
  _garageRotation = _carPrefab->Rotation();
  _carPrefab->SetParent(point, false);
  _carPrefab->SetLocalPosition({});
  _carPrefab->SetRotation({});
  _carPrefab->SetLocalScale(Vec3::One());
}

void GarageCarPlatform::ReturnCarToGarage() {
  _carPrefab->SetParent(_carSlot, false);
  _carPrefab->SetLocalPosition({});
  _carPrefab->SetRotation(_garageRotation);
  _carPrefab->SetLocalScale(Vec3::One());
  ResetLayer();
}

void GarageCarPlatform::ResetLayer() { ResetLayer(Layers::Find(displayLayer)); }

void GarageCarPlatform::ResetLayer(int layer) {
  // The car is handled apart from the platform, because after MoveTo it hangs under another point,
  // where the walk from the platform does not reach it.
  if (_carPrefab) SetLayerRecursively(*_carPrefab, layer);
  SetLayerRecursively(Object(), layer);
}

void GarageCarPlatform::ResetCarTransform() { _carPrefab->SetLocalPose({}, {}); }

void GarageCarPlatform::SetComponentEnable(bool on) {
  if (_carPrefab) SetCarPrefabComponentsEnable(*_carPrefab, on);
}

void GarageCarPlatform::SetCarPrefabComponentsEnable(SceneObject& car, bool on) {
  if (const Ref<Body> body = car.Get<Body>()) {
    // A kinematic body is not moved by forces or gravity, so the car stays where the slot holds
    // it.
    body->SetKinematic(!on);
    body->interpolate = on;
  }
  SetEnableComponentSafety<CarController>(car, on);
  SetEnableComponentSafety<CarPhysics>(car, on);
  SetEnableComponentSafety<LowHighRemover>(car, on);
  SetEnableComponentSafety<GameplayDestructible>(car, on);
  SetEnableComponentSafety<CarSparksController>(car, on);
  for (const Ref<CarSoundManager>& sound : car.GetAllInChildren<CarSoundManager>(true)) sound->SetEnabled(on);
}

void GarageCarPlatform::SetAngle(float degrees) {
  // A turn still running would overwrite the angle at its next step.
  StopRotation();
  Object().SetRotation(Quat::Euler(0, degrees, 0));
}

void GarageCarPlatform::RotateToAngle(float degrees) {
  StopRotation();
  // Starts from the present rotation, so a new call can take over in the middle of a turn. The
  // duration does not depend on the distance: by default 10 degrees take 0.8 seconds, just as 90
  // do.
  _rotateTween = Tween::Run(this, Object().Rotation(), Quat::Euler(0, degrees, 0), rotationBackDuration,
                            [this](const Quat& rotation) { Object().SetRotation(rotation); })
                     .SetEase(rotationEase);
}

void GarageCarPlatform::Describe(FieldTable& table) {
  using T = GarageCarPlatform;
  table.Field("camera", &T::_camera).Field("carSlot", &T::_carSlot);
  table.Field("garageAngle", &T::garageAngle).Field("upgradeAngle", &T::upgradeAngle);
  table.Field("rotationBackDuration", &T::rotationBackDuration).Field("rotationEase", &T::rotationEase);
}

}  // namespace zr
