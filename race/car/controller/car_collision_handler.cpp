#include "race/car/controller/car_collision_handler.h"

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/net/car_network_link.h"
#include "race/session/participants/participant.h"
#include "race/session/race_session.h"
#include "race/upward/car_effects.h"

namespace zr {
namespace {

// Real seconds, or until the participant's race has ended.
Wait RaceDelay(Ref<Participant> participant, float seconds) {
  double end = Time::RealNow() + seconds;
  return While([=] { return Time::RealNow() < end && participant && !participant->isRaceEnded; });
}

// Outlives the car.
Routine Respawn(Ref<Participant> participant, float corpseTime, float delay) {
  corpseTime = std::fmin(corpseTime, delay);
  if (UNetwork::IsServer() && participant->IsHuman()) NetworkLink().OnRespawnBegin(*participant);
  co_await RaceDelay(participant, corpseTime);
  if (participant) participant->DestroyCar();
  co_await RaceDelay(participant, delay - corpseTime);
  if (!participant) co_return;
  if (!participant->isRaceEnded) Session().RespawnCar(*participant);
  if (participant == PlayerContext::player) Effects().EndCrash();
}

}  // namespace

float CarCollisionHandler::RespawnDelay() const {
  return std::fmax(0, GameplaySettings::Respawn().respawnDelay -
                          Get<CarController>()->PersistentState().bonuses.respawnTime);
}

void CarCollisionHandler::OnDestruct(Collidable&, DestructReason reason, Ref<DamageDealer> dealer) {
  if (std::exchange(_isRespawnInProgress, true)) return;
  CarController& car = *Get<CarController>();
  Ref<Participant> participant = car.Player();
  if (!participant || participant->isRaceEnded) return;
  participant->destructTick = UNetwork::ServerTick();
  if (participant->isNotPlayable) return participant->DestroyCar();
  bool isBitten = reason == DestructReason::TrapGator;
  if (car.IsPlayer() && !isBitten) {
    Ref<Collidable> collidable = dealer ? dealer->GetCollidable() : Ref<Collidable>();
    Ref<CarController> other = collidable ? collidable->GetCarController() : Ref<CarController>();
    Effects().PlayCrash(car, other.Get());
  }
  if (UNetwork::IsPureClient()) return;  // the server brings the car back
  CoroutineStarter::StartCoroutine(
      Respawn(participant, isBitten ? 0 : GameplaySettings::Respawn().corpseLifeTime, RespawnDelay()));
}
template struct Registered<CarCollisionHandler>;

}  // namespace zr
