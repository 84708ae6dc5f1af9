#include "audio/track/ambient_zone_trigger.h"

#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/session/participants/player_context.h"

namespace zr {
namespace {

bool BelongsToLocalPlayer(Ref<CarController> car) {
  return car && car->Player() && PlayerContext::IsPlayer(*car->Player());
}

}  // namespace

void AmbientZoneTrigger::OnStarted() {
  CarController::onRelease.Add(this, &AmbientZoneTrigger::OnCarRelease);
}

void AmbientZoneTrigger::OnTriggerEnter(Collider& other) {
  if (!_isPlayerInside && BelongsToLocalPlayer(other.Object().GetInParents<CarController>()))
    SetPlayerInside(true);
}

void AmbientZoneTrigger::OnTriggerExit(Collider& other) {
  if (_isPlayerInside && BelongsToLocalPlayer(other.Object().GetInParents<CarController>()))
    SetPlayerInside(false);
}

void AmbientZoneTrigger::OnCarRelease(CarController& car) {
  if (BelongsToLocalPlayer(car)) SetPlayerInside(false);
}

// The manager outlives the scene, and would go on playing in the garage.
void AmbientZoneTrigger::OnDisabled() {
  if (_isPlayerInside) SetPlayerInside(false);
}

void AmbientZoneTrigger::SetPlayerInside(bool inside) {
  _isPlayerInside = inside;
  const Ref<AmbientSoundsManager> manager = AmbientSoundsManager::Instance();
  if (!manager || !manager->IsActiveAndEnabled()) return;
  for (AmbientSoundType type : soundTypes) inside ? manager->Play(type) : manager->Stop(type);
}

void AmbientZoneTrigger::Describe(FieldTable& table) {
  table.Field("soundTypes", &AmbientZoneTrigger::soundTypes);
}
template struct Registered<AmbientZoneTrigger>;

}  // namespace zr
