/*
 * Shows drifting on a car's wheels. CarDriftEffect reads the current bonus from the network
 * processor, takes a pair of DriftWheelVfx for the rear wheels and tints them, or puts up a
 * separate failure pair that a routine takes down. The pairs live in the car's VfxData, as
 * driftReleaseVfx and overDriftVfx, so repeated calls find what is already there. Tyre smoke and
 * skidmarks go another way: SetFrictionEffect turns slip angles into requests to the car's
 * CarWheelsFrictionVfx.
 */
#include "graphics/car_fx/driving/car_drift_effect.h"

#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/driving/car_wheels_friction_vfx.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "platform/core/time.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "platform/particles/particle_system.h"
#include "race/car/physics/car_physics.h"
#include "race/car/physics/car_wheel_physics.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "rendering/instancing/instancing_renderer.h"

namespace zr {

template struct Registered<DriftWheelVfx>;
template struct Registered<DriftWheelVfxFail>;

// The pair has fewer than two entries when the pool gives none for a wheel. Index 2, the first of
// rearWheels, is set up as the left one.
std::vector<Ref<DriftWheelVfx>> DriftWheelVfx::Create(const CarPhysics& physics, Ref<DriftWheelVfx> prototype,
                                                      const Vec3& offset) {
  std::vector<Ref<DriftWheelVfx>> pair;
  for (const size_t wheel : rearWheels)
    if (const Ref<DriftWheelVfx> effect = TakeFromPool(prototype)) {
      effect->SetupWheel(*physics.wheels.at(wheel), wheel == rearWheels[0], offset);
      pair.push_back(effect);
    }
  return pair;
}

void DriftWheelVfx::OnCreated() {
  // Both copies have to exist before the lists below are gathered, or SetColor would miss their
  // particle systems and meshes.
  if (trailPrefab) _trailVfx = Copy(trailPrefab, Object());
  if (wheelPrefab) _wheelVfx = Copy(wheelPrefab, Object());
  SetActiveSafe(_trailVfx, _showTrail);
  _particleSystems = Object().GetAllInChildren<ParticleSystem>(true);
  _meshRenderers = Object().GetAllInChildren<MeshRenderer>(true);
  SetEnableComponentInChildrenSafety<InstancingRenderer>(Object(),
                                                         false);  // a batch couldn't show its colour
}

// A left wheel's node faces backwards, so on both sides its right axis points away from the car.
void DriftWheelVfx::SetupWheel(CarWheelPhysics& wheel, bool isLeft, const Vec3& offset) {
  _carWheel = wheel;
  AttachTo(wheel.Object());
  // Half the tyre's width out from the wheel's centre: 0.15 for a width of 0.3.
  const Vec3 outerWall = wheel.Object().Position() + wheel.Object().Right() * (wheel.WheelWidth() / 2);
  if (_wheelVfx) {
    // With the effect turned like its wheel, forward on the left is the car's backward. Plus on
    // the left and minus on the right therefore both lead to the rear edge of the tyre.
    _wheelVfx->SetPosition(outerWall +
                           Object().Forward() * (isLeft ? wheel.WheelRadius() : -wheel.WheelRadius()));
    const Vec3 angles = _wheelVfx->LocalRotation().EulerAngles();
    // Only the yaw is replaced, to cancel the opposite facing of the two nodes. Pitch and roll
    // stay as the prefab has them.
    _wheelVfx->SetLocalRotation(Quat::Euler(angles.x, isLeft ? 0 : 180, angles.z));
  }
  // One radius below the outer wall's middle, which is where the tyre meets the road.
  if (_trailVfx) _trailVfx->SetPosition(outerWall - Object().Up() * wheel.WheelRadius() + offset);
}

void DriftWheelVfx::SetColor(const Color& color) {
  static const ShaderId tintColorId("_TintColor");
  for (const Ref<ParticleSystem>& system : _particleSystems) system->startColor = color;
  // The colour goes to both the main colour and _TintColor, so a shader that uses either one is
  // tinted.
  for (const Ref<MeshRenderer>& renderer : _meshRenderers)
    for (const std::shared_ptr<Material>& material : renderer->OwnMaterials()) {
      material->Set(Shader::MainColorId(), color);
      material->Set(tintColorId, color);
    }
}

void DriftWheelVfx::SetShowTrail(bool show) {
  _showTrail = show;
  SetActiveSafe(_trailVfx, show);
}

void CarDriftEffect::Show(CarController& car, bool fail, bool trail) const {
  Validate(car);
  VfxData& data = VfxData::Of(car);
  const DriftBonusData* bonus = car.NetworkProcessor().Drift_CurrentBonus(car);
  // A failure needs no bonus. Without either, the call leaves what the car already shows.
  if (!fail && !bonus) return;
  DriftWheelVfx::Destroy(data.overDriftVfx);
  if (fail) {
    data.overDriftVfx = DriftWheelVfx::Create(car.Physics(), _driftFailVfxPrototype, {});
    data.Run(KeepFailWheels(car));
    return;
  }

  // A pair that already glows is kept, and just its trail and colour are updated below.
  if (data.driftReleaseVfx.empty())
    data.driftReleaseVfx =
        DriftWheelVfx::Create(car.Physics(), _driftVfxPrototype, bonus->presentationData.wheelVfxOffset);
  const float factor = bonus->effectData.GetFactor(car.NetworkProcessor().Drift_BonusTime());
  const Color& color = bonus->presentationData.wheelColor;
  for (const Ref<DriftWheelVfx>& wheel : data.driftReleaseVfx) {
    wheel->SetShowTrail(trail);
    // The factor dims the colour but not its alpha: at 0.5, (1, 0.6, 0.2, 1) becomes (0.5, 0.3,
    // 0.1, 1).
    wheel->SetColor({color.r * factor, color.g * factor, color.b * factor, color.a});
  }
}

Routine CarDriftEffect::KeepFailWheels(Ref<CarController> car) {
  constexpr double longest = 3;  // seconds
  const double start = Time::Now();
  VfxData& data = VfxData::Of(*car);
  // Looks again each frame, so the wait ends early when the car is spent or a later Show has
  // emptied the list.
  while (!VfxData::IsSpent(*car) && Time::Now() - start < longest && !data.overDriftVfx.empty())
    co_await NextFrame();
  DriftWheelVfx::Destroy(data.overDriftVfx);
}

void CarDriftEffect::Validate(CarController& car) {
  if (VfxData::IsSpent(car)) RemoveVfx(car);
}

// Other cars lose their glow only if they are spent, but this one loses it in any case.
void CarDriftEffect::Hide_Impl(CarController& car) {
  VfxData::ForAllCars(&Validate);
  RemoveVfx(car);
}

// Touches the glow alone. Failure wheels are left to KeepFailWheels or the next Show. A car
// without VfxData has nothing to remove.
void CarDriftEffect::RemoveVfx(CarController& car) {
  if (const Ref<VfxData> data = car.Get<VfxData>()) DriftWheelVfx::Destroy(data->driftReleaseVfx);
}

// RequestEffect lasts for one step, so this has to be called again for every step of a slide. It
// reads four wheels, and at() throws if the car has fewer.
void CarDriftEffect::SetFrictionEffect(CarController& car) const {
  const Ref<CarWheelsFrictionVfx> friction = CarWheelsFrictionVfx::GetByRootGameObject(car.Object());
  if (!friction) return;
  const Vec3 velocity = car.Physics().Rigidbody()->Velocity();
  std::array<float, 4> factors{};
  for (size_t i = 0; i < factors.size(); ++i) {
    const float angle = Angle(car.Physics().wheels.at(i)->Forward(), velocity);
    // Folds the angle into 0 to 90 degrees, so 170 counts as 10. Wheels whose nodes face
    // backwards, and cars rolling in reverse, thus give the same slip as forward ones.
    factors[i] = CarDriftManager::Instance()->effectByAngle.Evaluate(std::min(angle, 180 - angle)) *
                 car.NetworkProcessor().Drift_AngleOverTime();
  }
  friction->RequestEffect(factors);
}

void DriftWheelVfx::Describe(FieldTable& table) {
  using T = DriftWheelVfx;
  table.Field("trailPrefab", &T::trailPrefab);
  table.Field("wheelPrefab", &T::wheelPrefab);
}

void CarDriftEffect::Describe(FieldTable& table) {
  using T = CarDriftEffect;
  table.Field("driftVfxPrototype", &T::_driftVfxPrototype);
  table.Field("driftFailVfxPrototype", &T::_driftFailVfxPrototype);
}

}  // namespace zr
