/*
 * Drives the exhaust flames and rear-wheel smoke of a car's launch. Both follow one pattern: an
 * active call takes instances from the pool if the car has none, keeps them in the car's VfxData
 * and reuses them on later calls, while an inactive call gives them up and clears the list.
 * CarCountdownEffect itself holds prototypes and no state of a car. A flame remembers its last
 * intensity and switches its two roots when that changes.
 */
#include "graphics/car_fx/driving/car_countdown_effect.h"

#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/driving/car_drift_effect.h"
#include "graphics/car_fx/registry/car_vfx_locator.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "platform/core/log.h"
#include "race/car/physics/car_physics.h"
#include "race/car/physics/car_wheel_physics.h"
#include "race/gameplay/effects/vfx_particles_controller.h"
#include "race/session/participants/participant.h"
#include "schema/enumerations/common.h"

namespace zr {

template struct Registered<OverrevExhaustEffect>;

void OverrevExhaustEffect::SetIntensity(Intensity intensity) {
  if (intensity != _prevIntensity) Show(intensity);
}

// Doesn't compare with the last intensity, which OnCreated relies on: _prevIntensity starts as
// None, so SetIntensity(None) would return early and leave both roots as the prefab has them.
void OverrevExhaustEffect::Show(Intensity intensity) {
  SetActiveSafe(lowFxRoot, intensity == Intensity::Low);
  SetActiveSafe(highFxRoot, intensity == Intensity::High);
  _prevIntensity = intensity;
}

void CarCountdownEffect::SetWheelSmokeActive(CarController& car, bool active) const {
  std::vector<Ref<VFXParticlesController>>& smokes = VfxData::Of(car).wheelSmoke;
  if (!active) {
    for (const Ref<VFXParticlesController>& smoke : smokes)
      if (smoke) smoke->Stop();
    return DeactivateAndClear(smokes);
  }
  // A pool that gives nothing leaves that wheel out, so the list may hold fewer than two.
  if (smokes.empty())
    for (const size_t wheel : rearWheels)
      if (const Ref<VFXParticlesController> smoke = TakeFromPool(_smokeVfxPrototype)) {
        smoke->AttachTo(car.Physics().wheels.at(wheel)->Object());
        smokes.push_back(smoke);
      }
  for (const Ref<VFXParticlesController>& smoke : smokes) smoke->Activate();
}

void CarCountdownEffect::SetExhaustActive(CarController& car, bool active,
                                          OverrevExhaustEffect::Intensity intensity) const {
  std::vector<Ref<OverrevExhaustEffect>>& flames = VfxData::Of(car).overrevExhaust;
  if (!active) {
    // Going to None first turns both roots off and resets _prevIntensity, so a flame that is used
    // again starts dark.
    for (const Ref<OverrevExhaustEffect>& flame : flames)
      if (flame) flame->SetIntensity(OverrevExhaustEffect::Intensity::None);
    return DeactivateAndClear(flames);
  }
  // Stands after the inactive branch, so flames can be taken off a car whether or not it is the
  // player's.
  if (!car.IsPlayer()) return;
  if (flames.empty()) CreateExhaust(car);
  for (const Ref<OverrevExhaustEffect>& flame : flames) {
    flame->Activate();
    flame->SetIntensity(intensity);
  }
}

void CarCountdownEffect::CreateExhaust(CarController& car) const {
  const auto attach = [&car](Ref<OverrevExhaustEffect> prototype, SceneObject& carrier) {
    const Ref<OverrevExhaustEffect> flame = TakeFromPool(prototype);
    if (!flame) return;
    flame->AttachTo(carrier);
    VfxData::Of(car).overrevExhaust.push_back(flame);
  };
  // This model gets a single flame on the car's own object, and its locators aren't looked up.
  if (CarInfo::TryGetModelByBaseId(car.carBaseId) == schema::CarModel::Gillrider)
    return attach(_exhaustVfxElectricPrototype, car.Object());
  const auto locators = CarVfxLocator::GetLocators(car, CarVfxLocator::Type::Boost);
  // Without locators the loop below does nothing and the list stays empty, so the next active call
  // tries, and logs, again.
  if (locators.empty())
    LogError("Can't find locators 'CarVfxLocator.Type.Boost' for car: {0}!", ToText(car.carBaseId));
  for (const Ref<SceneObject>& locator : locators) attach(_exhaustVfxPrototype, *locator);
}

void OverrevExhaustEffect::Describe(FieldTable& table) {
  using T = OverrevExhaustEffect;
  table.Field("lowFxRoot", &T::lowFxRoot);
  table.Field("highFxRoot", &T::highFxRoot);
}

void CarCountdownEffect::Describe(FieldTable& table) {
  using T = CarCountdownEffect;
  table.Field("exhaustVfxPrototype", &T::_exhaustVfxPrototype);
  table.Field("exhaustVfxElectricPrototype", &T::_exhaustVfxElectricPrototype);
  table.Field("smokeVfxPrototype", &T::_smokeVfxPrototype);
}

}  // namespace zr
