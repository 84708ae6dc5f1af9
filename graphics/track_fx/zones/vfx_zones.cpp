/*
 * Turns zone and obstacle events into effects that are shown and hidden. A zone trigger passes on
 * cars without asking whose they are; the zone effect filters for the local player's car in
 * EntryFor, shows the matching object at once and hides it after a delay. The rain effect works
 * apart from these, on the break and respawn events of its obstacles.
 */
#include "graphics/track_fx/zones/vfx_zones.h"

#include <utility>

#include "foundation/objects/object_extensions.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/participants/player_context.h"

namespace zr {

template struct Registered<VFXZoneTrigger>;
template struct Registered<VFXZoneEffect>;
template struct Registered<VFXRain>;

void VFXZoneTrigger::OnTriggerEnter(Collider& other) {
  if (const Ref<CarController> car = other.Get<CarController>())
    VFXZoneEvents::onEnter.SafetyInvoke(*car, _type);
}

void VFXZoneTrigger::OnTriggerExit(Collider& other) {
  if (const Ref<CarController> car = other.Get<CarController>())
    VFXZoneEvents::onExit.SafetyInvoke(*car, _type);
}

void VFXZoneEffect::OnStarted() {
  if (const Ref<RaceEventsMediator> bus = RaceEventsMediator::Instance()) {
    bus->onCarEnterVFXZone.Add(this, &VFXZoneEffect::OnCarEnterVFXZone);
    bus->onCarExitVFXZone.Add(this, &VFXZoneEffect::OnCarExitVFXZone);
  }
  HideAll();
}

// Takes the first entry of the kind. The pointer leads into _vfxList, so it holds only as long as
// the list isn't resized.
VFXZoneEffect::VFXObjectsByZoneType* VFXZoneEffect::EntryFor(const CarController& car, VFXZoneType type) {
  const auto entry = std::ranges::find(_vfxList, type, &VFXObjectsByZoneType::zoneType);
  return IsActiveAndEnabled() && &car == PlayerContext::Car().Get() && entry != _vfxList.end() ? &*entry
                                                                                               : nullptr;
}

void VFXZoneEffect::ProcessZone(CarController& car, VFXZoneType type, bool state) {
  VFXObjectsByZoneType* entry = EntryFor(car, type);
  if (!entry) return;
  // A hide left over from the last exit would otherwise strike with the car back in the zone: with
  // a delay of 3 s, leaving at 10 s and returning at 12 s, the object would vanish at 13 s.
  entry->pendingHide.Stop();
  SetActiveSafe(entry->vfx, state);
}

void VFXZoneEffect::OnCarExitVFXZone(CarController& car, VFXZoneType type) {
  VFXObjectsByZoneType* entry = EntryFor(car, type);
  if (!entry) return;
  entry->pendingHide.Stop();
  entry->pendingHide = StartRoutine(HideLater(entry->vfx));
}

// The object is taken by value because the routine outlives the call that started it and needs a
// reference of its own.
Routine VFXZoneEffect::HideLater(Ref<SceneObject> vfx) const {
  co_await Seconds(_zoneExitDelaySec);
  SetActiveSafe(vfx, false);
}

void VFXZoneEffect::HideAll() const {
  for (const VFXObjectsByZoneType& entry : _vfxList) SetActiveSafe(entry.vfx, false);
}

void VFXRain::OnStarted() {
  for (const Ref<DestructibleObstacle>& obstacle : _causeObstacles) {
    if (!obstacle) continue;
    obstacle->onBreak.Add(this, &VFXRain::OnObstacleBreak);
    obstacle->onRespawn.Add(this, &VFXRain::OnObstacleRespawn);
  }
}

void VFXRain::OnObstacleBreak() {
  // Further breaks while the rain is on change nothing.
  if (!std::exchange(_isRainActive, true)) SetActiveSafe(_vfxObjects, true);
}

void VFXRain::OnObstacleRespawn() {
  const auto isBroken = [](const Ref<DestructibleObstacle>& obstacle) {
    return obstacle && !obstacle->IsAlive();
  };
  // With two obstacles broken, the first to respawn finds the other still down and the rain goes
  // on; the second ends it. An obstacle must already count as alive when it reports its respawn,
  // or it would itself keep the rain going.
  if (!_isRainActive || std::ranges::any_of(_causeObstacles, isBroken)) return;
  _isRainActive = false;
  SetActiveSafe(_vfxObjects, false);
}

void VFXZoneTrigger::Describe(FieldTable& table) { table.Field("type", &VFXZoneTrigger::_type); }

void VFXZoneEffect::VFXObjectsByZoneType::Describe(FieldTable& table) {
  using T = VFXObjectsByZoneType;
  table.Field("vfx", &T::vfx);
  table.Field("zoneType", &T::zoneType);
}

void VFXZoneEffect::Describe(FieldTable& table) {
  using T = VFXZoneEffect;
  table.Field("zoneExitDelaySec", &T::_zoneExitDelaySec);
  table.Field("vfxList", &T::_vfxList);
}

void VFXRain::Describe(FieldTable& table) {
  using T = VFXRain;
  table.Field("causeObstacles", &T::_causeObstacles);
  table.Field("vfxObjects", &T::_vfxObjects);
}

}  // namespace zr
