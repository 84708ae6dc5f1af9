/*
 * Turns a power into a burst or a stream of sparks and ends each effect when its game time is up.
 * Activate gives an instance the deadline of a burst; StartContinuous then makes it a stream,
 * which OnFrame measures from its start instead. Deactivate clears this state for the next use.
 * The rest picks the stream for a wall and hangs timed sparks under a wheel.
 */
#include "graphics/car_fx/hits/car_sparks_particles.h"

#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "race/car/physics/car_physics.h"
#include "race/car/physics/car_wheel_physics.h"

namespace zr {

template struct Registered<CarSparksParticles>;
template struct Registered<CarDestroyedSparksParticles>;
template struct Registered<WallCollisionEffectSettings>;

namespace {

constexpr std::string_view sparksStopTrigger = "Stop";

}  // namespace

void CarSparksParticles::OnCreated() {
  _particleSystemMain = Get<ParticleSystem>();
  _animator = Get<Animator>();
}

void CarSparksParticles::Start(float power, bool debris) {
  if (_debris) _debris->emissionEnabled = debris;
  if (_animator) {
    // Both ways of stopping set this trigger, and instances are reused, so one still pending must
    // not end the new sparks.
    _animator->ResetTrigger(sparksStopTrigger);
    // The start point is the reverse of the power: 1 gives 0, the beginning, and 0.25 gives 0.75.
    // The speed of 0 then holds that pose.
    _animator->Play("idle", 1 - Clamp01(power));
    _animator->speed = 0;
    _animator->Apply();
  }
  _particleSystemMain->Play();
}

void CarSparksParticles::Play(float power, bool debris, bool flash) {
  SetActiveSafe(_flash, flash);
  Start(power, debris);
}

void CarSparksParticles::Play(float power, const Gradient& debrisColors, int debrisCount) {
  // Set before the particles start, so that this burst has the new count. A system without bursts
  // keeps its own emission.
  if (_debris && !_debris->bursts.empty()) _debris->bursts.front().count = debrisCount;
  Play(power, true, true);
  if (_debris) _debris->startColor = debrisColors;
}

void CarSparksParticles::StartContinuous(float power, bool debris) {
  _isContinous = true;
  _isDeadContinuous = false;
  Start(power, debris);
  _startTime = Time::Now();
}

void CarSparksParticles::StopContinuous() {
  if (_animator) _animator->SetTrigger(sparksStopTrigger);
  _isDeadContinuous = true;
  _deadTime = Time::Now() + _lifeTime;
}

void CarSparksParticles::StopImmediate() {
  if (_animator) _animator->SetTrigger(sparksStopTrigger);
  _particleSystemMain->Stop();
}

void CarSparksParticles::StopAndDestroy() {
  StopImmediate();
  SceneObjectPool::Destroy(this);
}

void CarSparksParticles::Activate() {
  _isContinous = false;
  _deadTime = Time::Now() + _lifeTime;
  Object().SetActive(true);
}

void CarSparksParticles::Deactivate() {
  // Leases compare their stored number with this one, so an owner from before can't steer the
  // instance in its next use.
  ++_uses;
  _deadTime = 0;
  _isContinous = _isDeadContinuous = false;
  SetActiveSafe(_flash, false);
  HideUnderPool();  // which stops the particles
}

bool CarSparksParticles::IsActive() const {
  // A stopped stream still counts for its life time: stopped at 3 with 2 seconds to live, it is
  // active until 5.
  return (_isContinous && !_isDeadContinuous) || _deadTime > Time::Now();
}

void CarSparksParticles::OnFrame() {
  if (Time::Now() > (_isContinous ? _startTime + MaxLifeTime : _deadTime)) StopAndDestroy();
}

void CarDestroyedSparksParticles::Activate() {
  _deadTime = Time::Now() + _lifeTime;
  PooledEffect::Activate();
}

void CarDestroyedSparksParticles::Deactivate() {
  _deadTime = 0;
  PooledEffect::Deactivate();
}

void CarDestroyedSparksParticles::OnFrame() {
  if (Time::Now() > _deadTime) SceneObjectPool::Destroy(this);
}

Ref<CarSparksParticles> WallCollisionEffectSettings::operator[](Wall::SurfaceType surface) const {
  // Any surface but these two, None included, gives no prototype, so callers must check.
  if (surface == Wall::SurfaceType::Metal) return _metalParticles;
  return surface == Wall::SurfaceType::Concrete ? _concreteParticles : nullptr;
}

void CarBottomSparkEffect::Activate(CarController& car, int wheelIndex, bool large) const {
  constexpr float seconds = 1;
  const Ref<CarPoolVfxWithTimer> sparks = TakeFromPool(large ? _bottomSparkVfxLarge : _bottomSparkVfxSmall);
  if (!sparks) return;
  const CarWheelPhysics& wheel = *car.Physics().wheels.at(static_cast<size_t>(wheelIndex));
  sparks->AttachTo(wheel.Object(), {0, -wheel.WheelRadius(), 0});
  // Undoes the turn the wheel has at this moment, so that the sparks start out level with the
  // wheel's parent.
  sparks->Object().SetLocalRotation(Inverse(wheel.Object().LocalRotation()));
  sparks->Setup(car, seconds);
  VfxData& data = VfxData::Of(car);
  data.bottomSparkEffect.emplace_back(sparks);
  // The list must not keep sparks that have run out. Deactivate drops this listener, so sparks
  // handed back early don't come through here, and whoever does that has to empty the list.
  sparks->OnTimerDeactivate.Add(&data, [&data](CarPoolVfxWithTimer& ended, CarController&) {
    std::erase(data.bottomSparkEffect, Ref<CarPoolVfx>(ended));
  });
}

void CarSparksParticles::Describe(FieldTable& table) {
  using T = CarSparksParticles;
  table.Field("lifeTime", &T::_lifeTime);
  table.Field("debris", &T::_debris);
  table.Field("flash", &T::_flash);
}

void CarDestroyedSparksParticles::Describe(FieldTable& table) {
  table.Field("lifeTime", &CarDestroyedSparksParticles::_lifeTime);
}

void WallCollisionEffectSettings::Describe(FieldTable& table) {
  using T = WallCollisionEffectSettings;
  table.Field("concreteParticles", &T::_concreteParticles);
  table.Field("metalParticles", &T::_metalParticles);
}

void CarBottomSparkEffect::Describe(FieldTable& table) {
  using T = CarBottomSparkEffect;
  table.Field("bottomSparkVfxLarge", &T::_bottomSparkVfxLarge);
  table.Field("bottomSparkVfxSmall", &T::_bottomSparkVfxSmall);
}

}  // namespace zr
