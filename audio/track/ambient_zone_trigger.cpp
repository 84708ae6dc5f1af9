/*
 * Turns the comings and goings of the local player's car into `Play` and `Stop` calls for a zone's
 * kinds of ambience. Trigger events, the release of the car and the disabling of the zone all end
 * in `SetPlayerInside`. It consults a list, shared by all zones, of those the player is in.
 */
#include "audio/track/ambient_zone_trigger.h"

#include "foundation/containers/lists.h"
#include "platform/core/world_state.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/session/participants/player_context.h"

namespace zr {
namespace {

struct ZonesAroundPlayer : std::vector<Ref<AmbientZoneTrigger>> {};

bool BelongsToLocalPlayer(Ref<CarController> car) {
  return car && car->Player() && PlayerContext::IsPlayer(*car->Player());
}

}  // namespace

void AmbientZoneTrigger::OnStarted() {
  CarController::onRelease.Add(this, &AmbientZoneTrigger::OnCarRelease);
}

void AmbientZoneTrigger::OnTriggerEnter(Collider& other) {
  // The flag makes further enter events without effect until the player has left.
  if (!_isPlayerInside && BelongsToLocalPlayer(other.Object().GetInParents<CarController>()))
    SetPlayerInside(true);
}

void AmbientZoneTrigger::OnTriggerExit(Collider& other) {
  if (_isPlayerInside && BelongsToLocalPlayer(other.Object().GetInParents<CarController>()))
    SetPlayerInside(false);
}

void AmbientZoneTrigger::OnCarRelease(CarController& car) {
  // Also reached in zones the player isn't in; there `Stop` does nothing for a kind without an
  // active source.
  if (BelongsToLocalPlayer(car)) SetPlayerInside(false);
}

// The manager outlives the scene, and would go on playing in the garage.
void AmbientZoneTrigger::OnDisabled() {
  if (_isPlayerInside) SetPlayerInside(false);
}

// Where zones overlap, the player enters the next one before he has left the last. What both have plays on.
void AmbientZoneTrigger::SetPlayerInside(bool inside) {
  _isPlayerInside = inside;
  auto& zones = WorldState<ZonesAroundPlayer>();
  // This zone is taken out before the comparison and added after it, so the loop sees only the
  // other zones. Say A has City and B has City and Park: entering A starts City, entering B starts
  // only Park, leaving A stops nothing, and leaving B stops both.
  std::erase(zones, Ref(this));
  const Ref<AmbientSoundsManager> manager = AmbientSoundsManager::Instance();
  if (manager && manager->IsActiveAndEnabled())
    for (AmbientSoundType type : soundTypes)
      if (std::ranges::none_of(zones, [&](const auto& zone) { return Contains(zone->soundTypes, type); }))
        inside ? manager->Play(type) : manager->Stop(type);
  if (inside) zones.push_back(this);
}

void AmbientZoneTrigger::Describe(FieldTable& table) {
  table.Field("soundTypes", &AmbientZoneTrigger::soundTypes);
}
template struct Registered<AmbientZoneTrigger>;

}  // namespace zr
