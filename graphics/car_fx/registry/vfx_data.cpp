/*
 * Keeps the record of what a car shows, and clears it when the car leaves the race. The record is
 * made on first use by Of, which looks up the car's effect components once and keeps them.
 * ReleaseAll first stops the timers, then gives the instances back, and last forgets them, so that
 * no timer or later start meets an instance that now serves another car.
 */
#include "graphics/car_fx/registry/vfx_data.h"

#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/driving/car_countdown_effect.h"
#include "graphics/car_fx/driving/car_drift_effect.h"
#include "graphics/car_fx/hits/car_explosion_effect.h"
#include "graphics/car_fx/hits/car_sparks_particles.h"
#include "graphics/car_fx/shaders/car_disolve.h"
#include "graphics/car_fx/shaders/car_ghost.h"
#include "graphics/car_fx/shaders/car_shield.h"
#include "graphics/car_look/shadow/car_projected_shadow.h"
#include "platform/particles/particle_system.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/effects/vfx_particles_controller.h"

namespace zr {

VfxData& VfxData::Create(CarController& car) {
  VfxData& data = car.Object().Add<VfxData>();
  data.disolveEffect = car.Get<CarDisolve>();
  data.ghostEffect = car.Get<CarGhost>();
  data.shadowEffect = car.Object().GetInChildren<CarProjectedShadow>(true);
  // Unlike the other components, the shield is made if the car lacks one.
  data.shield = GetOrCreate<CarShield>(Ref(car));
  data.splineShading = car.Get<SplineShadingController>();
  return data;
}

VfxData& VfxData::Of(CarController& car) {
  const Ref<VfxData> data = car.Get<VfxData>();
  return data ? *data : Create(car);
}

// A car without a Destructible can't count as wrecked, but the other two conditions still hold for
// it.
bool VfxData::IsSpent(const CarController& car) {
  return !car.Object().IsActiveInHierarchy() || (car.Destructible() && !car.Destructible()->IsAlive()) ||
         HasFadedOut(car);
}

bool VfxData::HasFadedOut(const CarController& car) {
  const Ref<CarDisolve> disolve = car.Get<CarDisolve>();
  return disolve && disolve->HasFadedOut();
}

Routine VfxData::Run(Routine routine) {
  return Object().IsActiveInHierarchy() ? StartRoutine(std::move(routine)) : Routine();
}

void VfxData::ReleaseAll() {
  StopAllRoutines();
  for (const Ref<VFXParticlesController>& effect : Object().GetAllInChildren<VFXParticlesController>()) {
    // Looping systems would never end by themselves; the others may play out.
    for (const Ref<ParticleSystem>& system : effect->ParticleSystems())
      if (system->looping) system->Stop(ParticleSystem::Children::Excluded);
    // Detached first, so that the particles no longer move with the car or go off with it.
    effect->Object().SetParent({});
    SceneObjectPool::Destroy(effect);
  }
  for (const Ref<CarSparksParticles>& sparks : Object().GetAllInChildren<CarSparksParticles>())
    SceneObjectPool::Destroy(sparks);
  for (const Ref<ExplodeCarParts>& parts : Object().GetAllInChildren<ExplodeCarParts>())
    parts->Object().SetParent({});

  // Timed effects would stand still in the pool, and come back with the car's next driver.
  for (const Ref<CarPoolVfx>& effect : Object().GetAllInChildren<CarPoolVfx>(true)) effect->Deactivate();
  boostVfx.clear();
  overrevExhaust.clear();
  wheelSmoke.clear();
  nitroCollect = nitroMinigame = {};
  bottomSparkEffect.clear();
  abilities = Abilities::Create();
  driftReleaseVfx.clear();
  overDriftVfx.clear();
  customVfx.clear();
  speedUpZoneVfx = {};
  // The dissolve is left alone here, so a car that has faded out stays hidden until ResetMesh.
  if (shield) shield->SetEnabled(false);
  if (ghostEffect) ghostEffect->SetEnabled(false);
}

}  // namespace zr
