/*
 * Lends particle objects from pools to the wheels of cars, by the ground under each wheel. Prewarm
 * fills a pool for each surface, a spawned car gets an entry in _wheelsByCar, and OnFrame watches
 * for wheels whose ground has changed. OnWheelChangeSurface then gives the old object back and
 * borrows another. An object is either in its pool's free list or held by one wheel, so both lists
 * have to change together.
 */
#include "graphics/track_fx/zones/vfx_road_surface_manager.h"

#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "graphics/spline_shading/spline_shading_controller.h"
#include "platform/core/log.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/particles/particle_system.h"
#include "race/car/physics/car_physics.h"
#include "race/car/physics/car_wheel_physics.h"
#include "race/net/u_network.h"

namespace zr {

template struct Registered<VFXRoadSurfaceManager>;

namespace {

// A system of a template that names no renderer gets one when it is copied.
Ref<ParticleSystem> FirstShownSystem(const SceneObject& effect) {
  // Callers read or tint the colour of this one system; the result is null when each renderer in
  // the effect is switched off.
  for (const Ref<ParticleSystem>& system : effect.GetAllInChildren<ParticleSystem>(true))
    if (const Ref<Renderer> renderer = system->Get<Renderer>(); !renderer || renderer->IsEnabled())
      return system;
  return {};
}

}  // namespace

void VFXRoadSurfaceManager::Init() {
  SingletonDestructible::Init();
  Prewarm();
}

// A prototype needs a shown system, because its colour is read here as the base for tinting. An
// entry without a prototype makes no pool, and GetVFXObj then quietly returns nothing for its
// surface.
void VFXRoadSurfaceManager::Prewarm() {
  for (const Settings& entry : _settings)
    if (entry.vfxPrototype)
      _pools[entry.surfaceType] = {
          InstantiateGroup(entry.vfxPrototype, entry.countToPrewarm, Object(), false),
          FirstShownSystem(*entry.vfxPrototype)->startColor.color};
}

void VFXRoadSurfaceManager::OnEnabled() {
  CarController::onAttachParticipant.Add(this, &VFXRoadSurfaceManager::OnCarSpawn);
  CarController::onRelease.Add(this, &VFXRoadSurfaceManager::OnCarRelease);
}

void VFXRoadSurfaceManager::OnDisabled() {
  CarController::onAttachParticipant.Remove(this, &VFXRoadSurfaceManager::OnCarSpawn);
  CarController::onRelease.Remove(this, &VFXRoadSurfaceManager::OnCarRelease);
}

// The pointer leads into the vector, so it holds only until a car is added or removed.
VFXRoadSurfaceManager::CarWheelsInfo* VFXRoadSurfaceManager::Find(const CarController& car) {
  const auto found =
      std::ranges::find_if(_wheelsByCar, [&](const CarWheelsInfo& entry) { return entry.car.Get() == &car; });
  return found == _wheelsByCar.end() ? nullptr : &*found;
}

void VFXRoadSurfaceManager::OnCarSpawn(CarController& car, bool) {
  if (UNetwork::IsSimulation()) return;
  OnCarRelease(car);  // it may be spawned again without a release
  CarWheelsInfo& entry = _wheelsByCar.emplace_back();
  entry.car = car;
  for (const Ref<CarWheelPhysics>& wheel : car.Physics().wheels) entry.wheels.emplace_back().wheel = wheel;
  SetEnabled(true);
}

void VFXRoadSurfaceManager::OnCarRelease(CarController& car) {
  CarWheelsInfo* entry = UNetwork::IsSimulation() ? nullptr : Find(car);
  if (!entry) return;
  // The objects hang on the car, so they go back to their pools before its entry is erased.
  for (WheelInfo& info : entry->wheels) ReleaseVFXObj(info);
  entry->car = {};
  // Clearing the car marks the entry for removal, and any other entry whose car reference is empty
  // goes with it.
  std::erase_if(_wheelsByCar, [](const CarWheelsInfo& each) { return !each.car; });
}

void VFXRoadSurfaceManager::OnFrame() {
  if (UNetwork::IsSimulation()) return;
  for (CarController* car : CarController::Instances()) {
    CarWheelsInfo* entry = Find(*car);
    // A car without an entry is skipped by the loop's condition.
    for (size_t i = 0; entry && i < entry->wheels.size(); ++i) {
      WheelInfo& info = entry->wheels[i];
      // A ground without an effect isn't recorded in the wheel's info, so it is looked up again in
      // the next frame.
      if (car->State().physics.wheels.at(i).roadSurfaceType != info.surface)
        OnWheelChangeSurface(i, *info.wheel, *car);
      if (!info.particleSystem) continue;
      const Ref<SplineShadingController> shading = VfxData::Of(*car).splineShading;
      // The tint starts from the pool's base colour, since tinting the present colour would apply
      // it again in each frame.
      info.particleSystem->startColor =
          Tinted(_pools.at(info.surface).baseColor, shading ? shading->roadFxColor : Color());
    }
  }
}

// The car must have an entry already. The result is None when the new ground has no effect to
// show.
RoadSurfaceType VFXRoadSurfaceManager::OnWheelChangeSurface(size_t wheelNumber, CarWheelPhysics& wheel,
                                                            CarController& car) {
  WheelInfo& info = Find(car)->wheels.at(wheelNumber);
  // The release has to come first, because info still names the surface whose pool the old object
  // belongs to.
  ReleaseVFXObj(info);
  const RoadSurfaceType surface = car.State().physics.wheels.at(wheelNumber).roadSurfaceType;
  const Ref<SceneObject> effect = surface == RoadSurfaceType::None ? nullptr : GetVFXObj(surface);
  if (!effect) return RoadSurfaceType::None;
  info = {wheel, effect, FirstShownSystem(*effect), surface};
  const Vec3 up = car.Object().Up();
  effect->SetParent(car.Object());
  // One radius below the wheel's centre is where the tyre meets the ground, and the effect faces
  // backwards. It hangs on the car, so it doesn't spin with the wheel.
  effect->SetPose(wheel.Object().Position() - up * wheel.WheelRadius(),
                  Quat::LookAlong(-car.Object().Forward(), up));
  return surface;
}

Ref<SceneObject> VFXRoadSurfaceManager::GetVFXObj(RoadSurfaceType surface) {
  const auto pool = _pools.find(surface);
  if (pool == _pools.end()) return {};
  std::vector<Ref<SceneObject>>& free = pool->second.free;
  if (free.empty()) {
    const Settings* settings = FindSettingsNoAlloc(surface);
    if (!settings || !settings->vfxPrototype) {
      LogError("VFXRoadSurfaceManage settings are incorrect");
      return {};
    }
    // The copy passes through the free list like any other object. It returns there on release, so
    // the pool grows to the largest number in use at once.
    free.push_back(Copy(settings->vfxPrototype, Object()));
    LogWarning("Too few objects in pin pool. Instantiating happend.");
  }
  const Ref<SceneObject> effect = free.back();
  free.pop_back();
  effect->SetActive(true);
  return effect;
}

// Works on a wheel without an object too, so releasing twice does no harm. info.surface must still
// be the one the object was borrowed for, as it picks the pool.
void VFXRoadSurfaceManager::ReleaseVFXObj(WheelInfo& info) {
  if (info.vfxObj) {
    info.vfxObj->SetParent(Object());
    info.vfxObj->SetActive(false);
    _pools.at(info.surface).free.push_back(info.vfxObj);
  }
  // Only the wheel itself is kept; the surface falls back to its default, so the next comparison
  // starts anew.
  info = {info.wheel, {}, {}};
}

const VFXRoadSurfaceManager::Settings* VFXRoadSurfaceManager::FindSettingsNoAlloc(
    RoadSurfaceType surface) const {
  // If two entries name the same surface, the first one counts here.
  const auto found = std::ranges::find(_settings, surface, &Settings::surfaceType);
  return found == _settings.end() ? nullptr : &*found;
}

void VFXRoadSurfaceManager::ParticleSettings::Describe(FieldTable& table) {
  using T = ParticleSettings;
  table.Field("curve", &T::curve);
  table.Field("maxSpeed", &T::maxSpeed);
  table.Field("maxValue", &T::maxValue);
}

void VFXRoadSurfaceManager::Settings::Describe(FieldTable& table) {
  using T = Settings;
  table.Field("surfaceType", &T::surfaceType);
  table.Field("vfxPrototype", &T::vfxPrototype);
  table.Field("countToPrewarm", &T::countToPrewarm);
  table.Field("dependsOnWheelSpeed", &T::dependsOnWheelSpeed);
  table.Field("vfxRateMultiplier", &T::vfxRateMultiplier);
  table.Field("vfxLifetimeMultiplier", &T::vfxLifetimeMultiplier);
  table.Field("vfxStartSizeMultiplier", &T::vfxStartSizeMultiplier);
}

void VFXRoadSurfaceManager::Describe(FieldTable& table) {
  table.Field("settings", &VFXRoadSurfaceManager::_settings);
}

}  // namespace zr
