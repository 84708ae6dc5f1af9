/*
 * Runs the power-drive trail: it drops volumes behind its car, and these change the flotation of
 * other cars that drive into them. The trail's step drops a volume when one is due and matches the
 * particles to the surface under the car. The volumes report through a table they share, and
 * Affect passes the result to the car's network processor and refreshes an effect on its nose.
 * That effect ends by itself once the refreshing stops.
 */
#include "race/gameplay/trails/power_drive_ground_effect.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/particles/particle_system.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/surface_override_effect.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"

namespace zr {

namespace {

// A type of its own, so that these volumes do not share a table with another kind of trail.
struct PowerDriveTable : TrailVolume::Table {};

// Registered once for the whole program; emptying the table with the scene keeps references to its
// cars and volumes out of the next one.
const auto powerDriveEndsWithTheScene = LoadingSceneManager::onClearStaticResources.AddForever(
    &PowerDriveGroundEffectVolume::ClearStaticResources);

}  // namespace

// --- on the victim ---

void PowerDriveGroundVictimEffect::Apply(CarController& car, Ref<PowerDriveGroundVictimEffect> prefab) {
  constexpr float minDuration = 0.25f;  // seconds
  if (!car.Destructible()->IsAlive()) return;
  // Looks for the effect among the car's children first, so that repeated calls extend the one
  // already there and do not stack new ones.
  Ref<PowerDriveGroundVictimEffect> shown = car.Object().GetInChildren<PowerDriveGroundVictimEffect>();
  if (!shown) {
    shown = SceneObjectPool::Create(prefab);
    shown->_owner = car;
    shown->AttachToFrontEdge(car);
  }
  shown->effect->Play();
  // Each call moves the end: one at 10.0 s lasts to 10.25, and another at 10.02 makes that 10.27.
  // The margin bridges the time between two physics steps.
  shown->_endTime = Time::Now() + minDuration;
}

void PowerDriveGroundVictimEffect::OnFrame() {
  if (!_owner) return;
  // Ending takes two stages: the particles are told to stop here, and the object is given up only
  // when they report that they no longer play.
  if (!_owner->Destructible()->IsAlive() || Time::Now() >= _endTime) effect->Stop();
  if (!effect->IsPlaying()) Deactivate();
}

void PowerDriveGroundVictimEffect::Describe(FieldTable& table) {
  table.Field("effect", &PowerDriveGroundVictimEffect::effect);
}
template struct Registered<PowerDriveGroundVictimEffect>;

// --- the volumes ---

TrailVolume::Table& PowerDriveGroundEffectVolume::SharedTable() const {
  return WorldState<PowerDriveTable>();
}
void PowerDriveGroundEffectVolume::ClearStaticResources() { WorldState<PowerDriveTable>() = {}; }

void PowerDriveGroundEffectVolume::Affect(CarController& car, float value) const {
  // Also runs with 0 once a car has left its last volume, which takes the offset back to 0 and
  // refreshes the nose effect one last time.
  car.NetworkProcessor().SurfaceFlotation_SetOffset(value);
  PowerDriveGroundVictimEffect::Apply(car, victimEffectPrefab);
}

void PowerDriveGroundEffectVolume::Describe(FieldTable& table) {
  table.Field("victimEffectPrefab", &PowerDriveGroundEffectVolume::victimEffectPrefab);
}
template struct Registered<PowerDriveGroundEffectVolume>;

// --- the trail ---

void PowerDriveGroundEffect::Setup(CarController& car, float effectValue) {
  constexpr float belowBody = 0.1f;  // metres
  // The owner must be set before Play, which starts the sound on it.
  _owner = car;
  _effectValue = effectValue;
  // Half the body's height and a little more below the car's origin: a body 1.2 m high puts the
  // trail 0.7 m down.
  AttachTo(car.Object(), Vec3::Up() * -(car.Physics().BodySize().y / 2 + belowBody));
  Play();
}

void PowerDriveGroundEffect::Play() {
  _isRunning = true;
  _sound.Play(*_owner);
}

void PowerDriveGroundEffect::Stop() {
  // A second call does nothing, which matters because deactivating the trail calls Stop again.
  if (!std::exchange(_isRunning, false)) return;
  for (const SurfaceParticles& vfx : vfxOverSurface) vfx.particles->Stop();
  _sound.Stop();
}

void PowerDriveGroundEffect::OnStep() {
  if (!_isRunning) return;
  // In the air no volumes drop and all the particles stop, but the trail still counts as running
  // and its sound goes on, so it resumes on landing without another Setup.
  const bool isOnRoad = !_owner->IsInTheAir();
  if (isOnRoad) DropVolumeWhenDue(_effectValue);
  for (const SurfaceParticles& vfx : vfxOverSurface) {
    if (isOnRoad && vfx.surface == _owner->OverrideSurfaceEffect().GetActual())
      vfx.particles->Play();
    else
      vfx.particles->Stop();
  }
}

void PowerDriveGroundEffect::Describe(FieldTable& table) {
  // The base lists the prefab, spacing and lifetime of the volumes; without this call they would
  // be missing from the table.
  VolumeTrail::Describe(table);
  table.Field("vfxOverSurface", &PowerDriveGroundEffect::vfxOverSurface);
}
template struct Registered<PowerDriveGroundEffect>;

}  // namespace zr
