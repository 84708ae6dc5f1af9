/*
 * Runs the dirt trail of a car: particles at its own wheels, and volumes behind it that spatter
 * the screen of a player who drives through. In each step the trail reads the surface under its
 * car, refreshes the matching wheel effect and drops a volume that carries the surface as a
 * number. The volumes' shared table hands that number to Affect, which turns it back into a
 * surface for the camera effect. Wheel and camera effects both fade out by time when nobody
 * refreshes them.
 */
#include "race/gameplay/trails/sport_dirt_effect.h"

#include <algorithm>

#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/particles/particle_system.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/surface_override_effect.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/damage/gameplay_destructible.h"

namespace zr {

namespace {

// Keeps the dirt volumes' table apart from those of other trails, as the type selects the state.
struct SportDirtTable : TrailVolume::Table {};

const auto dirtEndsWithTheScene =
    LoadingSceneManager::onClearStaticResources.AddForever(&SportDirtEffectVolume::ClearStaticResources);

}  // namespace

// --- on the screen ---

void CameraVfxAbilitySportDirt::Apply(RoadSurfaceType surface) {
  _updateTime = Time::Now();
  const auto found = std::ranges::find(vfxOverSurface, surface, &SurfaceParticles::surface);
  // A surface without particles of its own clears the screen instead of leaving the last dirt on
  // it.
  Show(found == vfxOverSurface.end() ? nullptr : found->particles);
}

void CameraVfxAbilitySportDirt::Show(Ref<ParticleSystem> particles) {
  // Apply comes again and again while the player is in the trail; without this check each call
  // would start the particles anew.
  if (particles == _shown) return;
  if (particles) particles->Play();
  if (_shown) _shown->Stop();
  _shown = particles;
}

void CameraVfxAbilitySportDirt::OnFrame() {
  constexpr float outlastSeconds = 0.1f;
  // Nothing announces that the player has left, so the dirt goes when calls cease: after a last
  // one at 5.0 s it is cleared in the first frame past 5.1.
  if (Time::Now() > _updateTime + outlastSeconds) Show({});
}

void CameraVfxAbilitySportDirt::OnDisabled() {
  SingletonWhileEnabled::OnDisabled();
  Show({});
}

void CameraVfxAbilitySportDirt::Describe(FieldTable& table) {
  table.Field("vfxOverSurface", &CameraVfxAbilitySportDirt::vfxOverSurface);
}
template struct Registered<CameraVfxAbilitySportDirt>;

// --- at the wheels ---

void SportDirtWheelEffect::Apply(CarController& car, Ref<SportDirtWheelEffect> prefab) {
  constexpr float minDuration = 0.25f;  // seconds
  if (!car.Destructible()->IsAlive()) return;
  Ref<SportDirtWheelEffect> shown = car.Object().GetInChildren<SportDirtWheelEffect>();
  // An effect is tied to one surface, so a car that goes from one surface to another has its old
  // effect deactivated and replaced, never two at a time.
  if (!shown || shown->surface != prefab->surface) {
    if (shown) shown->Deactivate();
    shown = SceneObjectPool::Create(prefab);
    shown->_owner = car;
    shown->AttachToFrontEdge(car);
  }
  shown->SwitchEffects(true);
  // Pushes the end to a quarter of a second from now, so an effect refreshed in each step does not
  // lapse between steps.
  shown->_endTime = Time::Now() + minDuration;
}

void SportDirtWheelEffect::SwitchEffects(bool on) {
  for (const Ref<ParticleSystem>& wheel : effect) on ? wheel->Play() : wheel->Stop();
}

void SportDirtWheelEffect::OnFrame() {
  if (!_owner) return;
  if (!_owner->Destructible()->IsAlive() || Time::Now() >= _endTime) {
    SwitchEffects(false);
  } else {
    // Effects and wheels are paired by index, so there may be no more effects than wheels: at()
    // throws beyond the last. Each emitter follows its wheel's contact point and pauses while that
    // wheel is off the ground.
    for (size_t i = 0; i < effect.size(); ++i) {
      const CarWheelPhysics& wheel = *_owner->Physics().wheels.at(i);
      effect[i]->Object().SetPosition(wheel.GroundInfoShared().point);
      wheel.IsOnGround() ? effect[i]->Play() : effect[i]->Stop();
    }
  }
  // The first wheel's particles decide for the whole effect, so the list must not be empty.
  if (!effect.at(0)->IsPlaying()) Deactivate();
}

void SportDirtWheelEffect::Describe(FieldTable& table) {
  table.Field("effect", &SportDirtWheelEffect::effect).Field("surface", &SportDirtWheelEffect::surface);
}
template struct Registered<SportDirtWheelEffect>;

// --- the volumes ---

TrailVolume::Table& SportDirtEffectVolume::SharedTable() const { return WorldState<SportDirtTable>(); }
void SportDirtEffectVolume::ClearStaticResources() { WorldState<SportDirtTable>() = {}; }
// Cars that are not a player's never enter the table, since the effect is on a screen and not on
// the car.
bool SportDirtEffectVolume::IsTarget(const CarController& car) const { return car.IsPlayer(); }

void SportDirtEffectVolume::Affect(CarController&, float value) const {
  // There may be no camera effect at the moment, and then the dirt goes unseen. Where volumes
  // overlap, the table passes the highest value, so between surfaces 2 and 5 the screen shows 5.
  if (const Ref<CameraVfxAbilitySportDirt> screen = CameraVfxAbilitySportDirt::Instance())
    screen->Apply(static_cast<RoadSurfaceType>(ToInt(value)));
}

template struct Registered<SportDirtEffectVolume>;

// --- the trail ---

void SportDirtEffect::Setup(CarController& car) {
  _owner = car;
  AttachTo(car.Object());
  Play();
}

void SportDirtEffect::Play() {
  if (vfx) vfx->Play();
  // A repeated Play leaves a sound that is already running alone.
  if (!_soundEvent.IsPlaying()) _soundEvent.Play(*_owner);
  _isRunning = true;
}

void SportDirtEffect::Stop() {
  if (vfx) vfx->Stop();
  if (_soundEvent.IsPlaying()) _soundEvent.Stop();
  _isRunning = false;
}

void SportDirtEffect::OnStep() {
  if (!_isRunning) return;
  const RoadSurfaceType surface = _owner->OverrideSurfaceEffect().GetActual();
  // Entries may be empty, hence the check before the surface is read. If no template fits, the
  // wheels get no new dirt, but the volume below is dropped all the same.
  const auto dirt = std::ranges::find_if(
      wheelSurfaceEffects, [&](const auto& prefab) { return prefab && prefab->surface == surface; });
  if (dirt != wheelSurfaceEffects.end()) SportDirtWheelEffect::Apply(*_owner, *dirt);
  // The surface travels as a float because volumes carry one; whole numbers this small survive the
  // trip exactly.
  DropVolumeWhenDue(static_cast<float>(surface));
}

void SportDirtEffect::Describe(FieldTable& table) {
  VolumeTrail::Describe(table);
  table.Field("wheelSurfaceEffects", &SportDirtEffect::wheelSurfaceEffects)
      .Field("vfx", &SportDirtEffect::vfx);
}
template struct Registered<SportDirtEffect>;

}  // namespace zr
