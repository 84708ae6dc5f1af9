/*
 * Turns a profile car into a car on the track that belongs to a participant and, where needed, has
 * an AI driver. The respawn methods settle the place, let the participant make its car there,
 * complete that car and then attach the participant to it. SpawnCar is the layer below: it takes a
 * car object, sets it on the road and initialises it without knowing any participant. The scene's
 * manager holds what outlives a call, namely the visual presets still free for each template and
 * the participants made for non-playable cars.
 */
#include "race/session/spawning/car_spawn_manager.h"

#include "foundation/time/slomo_manager.h"
#include "platform/core/format.h"
#include "platform/physics/physics.h"
#include "race/car/ai/car_ai.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "race/session/spawning/car_pool_temp.h"
#include "race/upward/looks/car_visuals.h"
#include "race/upward/network/race_network.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"

// Putting cars on the track. Where they are put: spawn_point_selection.cpp.

namespace zr {
namespace {

// Without a manager in the scene the answer is true, the same as the setting's default.
bool AttachesCarsToSpline() {
  return !CarSpawnManager::Instance() || CarSpawnManager::Instance()->attachCarsToSpline;
}

// Instance() gives none between the end of a pool and AllowCreatingInstance, so even a caller that
// wants the pool can get a new car here. CreateNewCar hands it over switched off, whereas GetCar
// has already switched its car on.
CarController& TakeCar(schema::CarBaseId baseId, bool usePool) {
  if (const Ref<CarPoolTemp> pool = usePool ? CarPoolTemp::Instance() : nullptr) return pool->GetCar(baseId);
  CarController& car = CarPoolTemp::CreateNewCar(baseId);
  car.Object().SetActive(true);
  return car;
}

// Just above the road and along it. Without a wish for a side the car keeps the one that it is on.
void PlaceOnRoad(CarController& car, const RoadPosition& road, bool hasDesiredSide) {
  const RoadPositionStatic::Sample sample = RoadPositionStatic::SampleState(road);
  // Only the sideways part of the car's offset from the sample is kept. A car 2 m to the right, 5
  // m ahead and 1 m above ends up 2 m to the right, level with the sample and raised by the height
  // below.
  const Vec3 aside =
      hasDesiredSide ? Vec3() : sample.right * Dot(car.Object().Position() - sample.position, sample.right);
  const float height = car.Get<BoxCollider>()->center.y;
  car.Object().SetPose(sample.position + aside + sample.up * height,
                       Quat::LookAlong(sample.forward, sample.up));
}

void GiveDriver(CarController& car, RaceType type) {
  const Race& race = *Race::Instance();
  // TryAddAI may give no driver, and the car is then left without one. Main stands for whatever
  // type the current race has; any other type is passed on as it is.
  if (const Ref<CarAI> driver = CarAIManager::TryAddAI(car))
    driver->Init(race.CarAI(), type == RaceType::Main ? race.raceType : type);
}

}  // namespace

template struct Registered<CarSpawnManager>;

// The car is made with 0 stars and gets its base stars only after the level has been set. The
// check comes first because a base id that the catalogue lacks gives a null car.
CarSpawnManager::ProfileCar CarSpawnManager::NewProfileCar(schema::CarBaseId baseId, int level) {
  const ProfileCar car = OwnedCar::CreateClientCar(baseId, level, 0);
  if (!car) throw std::invalid_argument(Format("The car catalogue has no {0}", baseId));
  car->SetLevel(level);
  car->SetStars(car->BaseStars());
  return car;
}

CarController& CarSpawnManager::SpawnCar(const CarInfo::Data& data, const Vec3& position,
                                         const Quat& rotation, bool usePool, CarPlacement placement) {
  CarController& car = TakeCar(data.baseId, usePool);
  SceneObject& object = car.Object();
  object.SetPose(position, rotation);
  RoadPosition road;
  if (placement.attachToSpline) {
    // A side from 0 to 1 counts as a wish, both ends included: 0.5 is used as it is, while -1 lets
    // the car keep its sideways offset. If no road is found, the car stays at the pose that the
    // caller gave.
    const float side = placement.desiredInterpolation;
    RoadPositionStatic::AttachToRoad(road, position, object.Forward(), false, side);
    if (RoadPositionStatic::IsValid(road)) PlaceOnRoad(car, road, side >= 0 && side <= 1);
  }
  // PlaceOnRoad may have moved the object since the first SetPose, so the body takes its pose from
  // the object and not from the arguments. Init gets a default road position if the car was not to
  // be attached.
  car.Get<Body>()->SetPose(object.Position(), object.Rotation());
  car.Init(road);
  car.OnSpawn();
  return car;
}

// Both overloads rely on the participant's SpawnCar to set currentCarController, which FinishCar
// reads. They leave OnAttachParticipant to the caller, as ReSpawnCar, InitOpponent and
// SpawnNotPlayabe show.
CarController& CarSpawnManager::RespawnPlayer(Participant& player, CarSpawnPoint& point,
                                              const ProfileCar& car, RaceType type) {
  player.SpawnCar(car->data, point, car->Level(), {AttachesCarsToSpline()});
  return FinishCar(player, car, type);
}

CarController& CarSpawnManager::RespawnPlayer(Participant& player, const Vec3& position, const Quat& rotation,
                                              const ProfileCar& car, RaceType type) {
  player.SpawnCar(car->data, position, rotation, car->Level(), AttachesCarsToSpline());
  return FinishCar(player, car, type);
}

CarController& CarSpawnManager::FinishCar(Participant& player, const ProfileCar& profileCar, RaceType type) {
  CarController& car = *player.currentCarController;
  car.CompleteInitialization(player, profileCar);
  Instance()->SetupVisualPreset(player, car);
  onRespawnCar.SafetyInvoke(player);

  // On a server nobody counts as the local player, so participants there go on to GiveDriver
  // whether or not they are human, and isBot stays as it was. Elsewhere a pure client and a
  // simulated track add no driver, and the local player gets one only with the autopilot on.
  const bool isLocalPlayer = !UNetwork::IsServer() && PlayerContext::IsPlayer(player);
  if (UNetwork::IsPureClient() || RaceRole::Current().isSimulatingTrack ||
      (isLocalPlayer && !player.hasAutopilot))
    return car;
  GiveDriver(car, type);
  if (!UNetwork::IsServer() && !isLocalPlayer) player.isBot = true;
  return car;
}

// FinishCar raises onRespawnCar before the participant is attached. The second notification, at
// the end, finds the car attached and, for the local player, input and camera set up.
CarController& CarSpawnManager::ReSpawnCar(Type type, Participant& participant, const ProfileCar& profileCar,
                                           bool resetHP) {
  CarSpawnPoint& point = type == Type::Respawn ? GetNearestRespawnPoint(participant) : SelectSpawnPoint(type);
  CarController& car = RespawnPlayer(participant, point, profileCar, RaceType::Main);
  car.OnAttachParticipant(resetHP, type == Type::PitStopGarage);
  if (participant.id == PlayerContext::PlayerId()) SetupOurPlayer();
  onRespawnCar.SafetyInvoke(participant);
  return car;
}

// The fleet's current car is preferred. Failing that, a car is built from the participant's car
// name and level, which are read after DestroyCar and so must outlive the wreck.
CarController& CarSpawnManager::RespawnOurPlayerAtFinish() {
  Participant& player = PlayerContext::Player();
  const ProfileCar owned = player.fleet->CurrentCar();
  player.DestroyCar();
  return ReSpawnCar(Type::Respawn, player,
                    owned ? owned : NewProfileCar(player.currentCarName, player.carLevel), true);
}

void CarSpawnManager::InitOpponent(Participant& opponent, const CarInfo::DataPtr& car, CarSpawnPoint& point,
                                   bool isPitStop, RaceType type) {
  // Clients build the car from the level and the stars of the line-up, so the race server has to drive that one.
  const auto row =
      UNetwork::IsServer() ? TeamCompetitionManager::Instance()->GetTeamPlayerById(opponent.id) : nullptr;
  // Without a row, which is the case off the server or for an opponent missing from the line-up,
  // the car gets the opponent's level and its own base stars.
  const ProfileCar profileCar =
      row ? OwnedCar::CreateClientCar(car->baseId, row->car->Level(), row->car->Stars())
          : NewProfileCar(car->baseId, opponent.carLevel);
  RespawnPlayer(opponent, point, profileCar, type).OnAttachParticipant(true, isPitStop);
  // The server announces the opponent only once its car is complete and attached.
  if (UNetwork::IsServer()) Upward<RaceNetwork>::Get().ServerOpponentRespawn(opponent);
}

CarController& CarSpawnManager::SpawnNotPlayabe(const CarInfo::DataPtr& data, CarSpawnPoint& point,
                                                RaceType type, int level, int stars) {
  const ProfileCar profileCar = NewProfileCar(data->baseId, level);
  if (stars != 0) profileCar->SetStars(stars);
  const auto participant = std::make_shared<NotPlayableParticipant>();
  CarController& car = RespawnPlayer(*participant, point, profileCar, type);
  car.OnAttachParticipant(true, false);

  // The list shares ownership, so the participant lives on after this method returns. Entries
  // whose car is gone are dropped only here, so they stay until the next such spawn.
  std::vector<ParticipantPtr>& kept = Instance()->_notPlayables;
  std::erase_if(kept, [](const ParticipantPtr& other) { return !other->currentCarController; });
  kept.push_back(participant);
  return car;
}

// The camera and the game speed are reset even if the player has no car at the moment; only the
// input needs one.
void CarSpawnManager::SetupOurPlayer() {
  if (const Ref<CarController> car = PlayerContext::Car()) car->SetupInput();
  Race::Instance()->SetupCamera();
  if (const Ref<SloMoManager> sloMo = SloMoManager::Instance()) sloMo->ResetAll();
}

// The cars of one template take its presets from the last to the first, so that they look different. The last
// is the skin's own paint: a human always wears it, and no bot wears the local player's.
void CarSpawnManager::SetupVisualPreset(Participant& player, CarController& car) {
  CarVisuals& visuals = Upward<CarVisuals>::Get();
  // The choice is made once and kept for later spawns. If there are no preset ids for the car, the
  // id stays -1 and the next spawn tries again.
  if (player.visualPresetId == -1) {
    std::optional<std::vector<int>> presets = visuals.PresetIds(car);
    if (!presets) return;
    const int ofSkin = presets->empty() ? 0 : presets->back();
    const ProfileCar playersCar = RaceStarter::PlayersCar();
    if (playersCar && playersCar->data == player.carData) std::erase(*presets, ofSkin);
    std::vector<int>& free = _carVisualPresetIds[player.carData->prefab];
    // The list is refilled only when it has run out. With presets 4, 5 and 6, bots get 6, 5, 4 and
    // then 6 again; if the local player's car is of this template, 6 is taken out first and they
    // get 5, 4, 5. When nothing remains after that removal, a bot falls back to ofSkin as well.
    if (free.empty()) free = std::move(*presets);
    player.visualPresetId = !player.isBot || free.empty() ? ofSkin : free.back();
    std::erase(free, player.visualPresetId);
  }
  visuals.ApplyPreset(car, player.visualPresetId);
}

// Unlike ReSpawnCar, this sends Type::Respawn through SelectSpawnPoint too, so the point is chosen
// by its distance from other cars and not by the player's progress.
CarController& CarSpawnManager::Network::ServerRespawnCar(Type type, Participant& player,
                                                          const ProfileCar& profileCar, bool resetHP) {
  if (type == Type::OneBlob) throw std::logic_error("Spawning in the blob is not implemented");
  CarController& car = RespawnPlayer(player, SelectSpawnPoint(type), profileCar, RaceType::Main);
  car.OnAttachParticipant(resetHP, type == Type::PitStopGarage);
  // Read after OnAttachParticipant, which is given resetHP, so that the profile car records the
  // state in which the car really starts.
  profileCar->SetAlive(car.Destructible()->IsAlive());
  onRespawnCar.SafetyInvoke(player);
  return car;
}

// Bypasses FinishCar: the bonuses go into CompleteInitialization, no driver is added, isBot is
// left alone, and onRespawnCar is raised once, after the attachment.
CarController& CarSpawnManager::Network::ClientRespawnPlayer(Participant& player, const Vec3& position,
                                                             const Quat& rotation,
                                                             const ProfileCar& profileCar,
                                                             std::span<const float> bonuses) {
  CarController& car =
      player.SpawnCar(profileCar->data, position, rotation, profileCar->Level(), AttachesCarsToSpline());
  car.CompleteInitialization(player, profileCar, bonuses);
  Instance()->SetupVisualPreset(player, car);
  car.OnAttachParticipant(true, false);
  onRespawnCar.SafetyInvoke(player);
  return car;
}

void CarSpawnManager::Describe(FieldTable& table) {
  table.Field("attachCarsToSpline", &CarSpawnManager::attachCarsToSpline);
}

}  // namespace zr
