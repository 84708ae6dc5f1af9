/*
 * Leads a driver from a wreck to the next car. OnDestruct filters out repeats, ended races and
 * participants who cannot play, starts the crash cameras for the player, and leaves the rest to
 * the Respawn coroutine unless this is a pure client. Respawn removes the wreck, waits out the
 * delay, creates the car and turns the player's cameras off. Since a participant or race can
 * vanish during any wait, both are tested again before they are used.
 */
#include "race/car/controller/car_collision_handler.h"

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/state/car_persistent_state.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/net/cars/u_network_cars.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/upward/looks/crash_cameras.h"
#include "race/upward/network/race_network.h"
#include "server/profile/owned_car.h"

namespace zr {
namespace {

// Real seconds without those of a pause, or until the participant's race has ended.
Wait RaceDelay(Ref<Participant> participant, float seconds) {
  // While the game is paused the end moves along with real time: a delay of 3 s with a pause of 2
  // s in it takes about 5 s. The lambda is mutable because it keeps that moving end itself.
  return While([=, end = Time::RealNow() + seconds]() mutable {
    if (Time::Scale() == 0) end += Time::RealDelta();
    return Time::RealNow() < end && participant && !participant->isRaceEnded;
  });
}

bool IsPlaceOfReturnTaken(const Participant& participant) {
  constexpr float clearance = 5;  // metres
  const CarSpawnPoint& place = CarSpawnManager::GetNearestRespawnPoint(participant);
  return CarSpawnManager::DistanceToNearestCar(place.Object().Position()) < clearance;
}

// Outlives the car, and ends with its participant.
Routine Respawn(Ref<Participant> participant, std::shared_ptr<OwnedCar> profileCar, float corpseTime,
                float delay) {
  // Keeps the second wait from becoming negative: with a corpse time of 3 and a delay of 2 the
  // wreck goes after 2 s and the new car follows at once.
  corpseTime = std::fmin(corpseTime, delay);
  if (UNetwork::IsServer() && !participant->isBot)
    UNetworkCars::ServerSendRespawnBegin(*participant, UNetwork::ServerTick());
  co_await RaceDelay(participant, corpseTime);
  // The end of the race may have replaced the wreck meanwhile.
  if (participant && participant->currentCarController && participant->currentCarController->IsDestroy())
    participant->DestroyCar();
  co_await RaceDelay(participant, delay - corpseTime);
  // Of those that were wrecked together, each would stand on the one before it. A player never waits.
  constexpr double longestWait = 1.5;  // seconds of the game, enough for two to drive off
  // Counted in game time, unlike RaceDelay. When it is over the bot returns even if the place is
  // still taken.
  const double end = Time::Now() + longestWait;
  while (participant && participant->isBot && Race::Instance() && Time::Now() < end &&
         IsPlaceOfReturnTaken(*participant))
    co_await NextFrame();
  if (!participant || !Race::Instance()) co_return;
  // A race that ended during the waits brings no new car, but the cameras below are still turned
  // off.
  if (!participant->isRaceEnded && profileCar) {
    CarSpawnManager::ReSpawnCar(CarSpawnPoint::Type::Respawn, *participant, profileCar, true);
    if (UNetwork::IsServer()) Upward<RaceNetwork>::Get().ServerUpdateCarRespawn(*participant);
  }
  if (PlayerContext::IsPlayer(*participant)) Upward<CrashCameras>::Get().Deactivate();
}

void ActivateCrashCameras(CarController& victim, Ref<CarController> dealer) {
  CrashCameras& cameras = Upward<CrashCameras>::Get();
  // The first call wins. If a trap has already started the cameras through PlayCrashAnimation, the
  // destruction that follows does not restart them.
  if (!cameras.IsActive()) cameras.Activate(victim, dealer);
}

Routine CrashAnimation(Ref<CarController> victim, Ref<CarController> dealer, float delay) {
  // The victim is read here without a test, so it must exist at the start. After the wait it may
  // be gone or disabled, hence the test below.
  co_await RaceDelay(victim->Player(), delay);
  if (victim && victim->IsActiveAndEnabled()) ActivateCrashCameras(*victim, dealer);
}

}  // namespace

void CarCollisionHandler::PlayCrashAnimation(CarController& victim, Ref<CarController> dealer, float delay) {
  CoroutineStarter::StartCoroutine(CrashAnimation(victim, dealer, delay));
}

float CarCollisionHandler::RespawnDelay() const {
  // A bonus larger than the delay gives 0, not a negative time: a delay of 3 with a bonus of 5
  // means no wait.
  return std::fmax(0, GameplaySettings::Respawn().respawnDelay -
                          Get<CarController>()->PersistentState().bonuses.respawnTime);
}

void CarCollisionHandler::OnDestruct(Collidable&, DestructReason reason, Ref<DamageDealer> dealer) {
  // Sets the flag and reads its old value in one go, so a second destruction does nothing until
  // OnEnabled clears it.
  if (std::exchange(_isRespawnInProgress, true)) return;
  CarController& car = *Get<CarController>();
  Ref<Participant> participant = car.Player();
  if (!participant || participant->isRaceEnded) return;
  if (participant->isBot)
    for (const Ref<IOnCarDestructListener>& listener : Object().GetAll<IOnCarDestructListener>())
      if (listener) listener->OnCarDestruct(Object());
  // Stamped before the next exit, so participants who are not playable get their tick too.
  participant->destructTick = UNetwork::ServerTick();
  if (participant->isNotPlayable) return participant->DestroyCar();
  // After this trap there are no crash cameras from here, and the corpse time of 0 removes the
  // wreck without lying about.
  bool isBitten = reason == DestructReason::TrapGator;
  if (car.IsPlayer() && !isBitten) {
    // Not every dealer belongs to a car. The links may be empty, and then the cameras start
    // without another car.
    Ref<Collidable> collidable = dealer ? dealer->GetCollidable() : Ref<Collidable>();
    Ref<CarController> other = collidable ? collidable->GetCarController() : Ref<CarController>();
    ActivateCrashCameras(car, other);
  }
  // Stands after the cameras, which a client still has to show for its own player.
  if (UNetwork::IsPureClient()) return;  // the server brings the car back
  // The tutorial lends a car other figures, so the catalogue entry says what respawns.
  std::shared_ptr<OwnedCar> profileCar = car.CarProfile();
  if (profileCar && participant->carData && profileCar->BaseId() != participant->currentCarName)
    profileCar = CarSpawnManager::NewProfileCar(participant->currentCarName, participant->carLevel);
  // The delay is worked out now and passed by value, since it needs the bonus of the wrecked car.
  _respawn = CoroutineStarter::StartCoroutine(Respawn(
      participant, profileCar, isBitten ? 0 : GameplaySettings::Respawn().corpseLifeTime, RespawnDelay()));
}
template struct Registered<CarCollisionHandler>;

}  // namespace zr
