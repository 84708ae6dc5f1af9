/*
 * Takes cars that have ended their race through a short closing sequence and moves the camera
 * meanwhile. Cars enter _finishingCars through AddFinishingCar, or through AddRespawnedCars if
 * their racer got a new car after the end. ProcessFinish then advances the entries in each physics
 * step: Animate rolls and brakes a car, and Complete freezes it, drops its entry and raises
 * onParticipantFinished. The same step drives the camera through _currentCar and, once the
 * player's race has ended, lets CutShort schedule the result. _finishedParticipants keeps
 * AddRespawnedCars from starting a completed racer again.
 */
#include "race/session/flow/race_end_effect_processor.h"

#include "foundation/containers/lists.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_controller_utils.h"
#include "race/car/controller/car_layers.h"
#include "race/car/input/car_player_input.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/state/car_units.h"
#include "race/gameplay/collidables/wall.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "race/upward/car_plates.h"
#include "race/upward/looks/race_cameras.h"

namespace zr {
namespace {

// Braking starts at half of a sequence, so a bot rolls for 2.5 s and brakes for 2.5 s.
constexpr float botFinishAnimDuration = 5;       // seconds
constexpr float outOfSightDistance = 100;        // metres from the player's car
constexpr double cameraOrientationInterval = 5;  // seconds

// The car caps the request at its own limit.
void StopAccelerating(CarController& car) {
  car.NetworkProcessor().CarPhysics_DisableForwardAcceleration(std::numeric_limits<float>::max());
}

// Slows the car evenly, so that it stands after these seconds.
void Brake(CarController& car, float secondsLeft) {
  // Worked out anew in each step from what is left: 10 m/s with 0.5 s to go gives -20, and 5 m/s
  // with 0.25 s to go gives -20 again. The divisor is at least one step, so the last push takes
  // away no more than the remaining speed.
  const float speed = car.CurrentSpeedMs();
  if (speed > 0)
    car.NetworkProcessor().CarPhysics_AddForwardAccel(-speed / std::max(secondsLeft, Time::Step()));
}

// The local player's car while it leads those that still race and is on the road.
Ref<CarController> LeaderCar() {
  const Ref<Participant> leader = RaceLeaderBoard::Current()->GetNotFinishedLeader();
  // An opponent in the lead gives null, not its car. FollowLeader then clears _currentCar, and the
  // next step turns to StartFinishCamera.
  const Ref<CarController> car =
      leader && PlayerContext::IsPlayer(*leader) ? leader->currentCarController : nullptr;
  return car && RoadPositionStatic::IsValid(car->RoadState()) ? car : nullptr;
}

// Metres to the wall on that side.
float RoomBeside(const CarController& car, const Vec3& side) {
  constexpr float farEnough = 30;
  RayHit hit;
  const Ray ray{car.Object().Position() + Vec3::Up(), side};
  // No wall within reach counts as 30 m, so two open sides compare as equal.
  return PhysicsWorld::Main().RayCast(ray, farEnough, Wall::LayerMask(), hit) ? hit.distance : farEnough;
}

bool IsLivingCar(Ref<CarController> car) {
  return car && car->IsActiveAndEnabled() && car->Destructible()->IsAlive();
}

}  // namespace

void RaceEndEffectProcessor::AddFinishingCar(CarController& car) {
  Participant& participant = *car.Player();
  const bool hasPlayerEnded = PlayerContext::Player().isRaceEnded;
  // No sequence starts after the cut, nor, except on a pure client, when the player's race has
  // ended and the camera holds no car.
  if (_finished || (!UNetwork::IsPureClient() && !_currentCar && hasPlayerEnded)) {
    const Ref<CarController> playerCar = PlayerContext::Car();
    const bool isOutOfSight =
        playerCar && Distance(playerCar->Object().Position(), car.Object().Position()) > outOfSightDistance;
    // Without an entry Complete won't report this bot, so it is reported here, provided the player
    // is through or the bot is more than 100 m away.
    if (participant.isBot && (hasPlayerEnded || isOutOfSight))
      onParticipantFinished.SafetyInvoke(participant);
    return;
  }

  // What still runs on the line counts. The race server holds the car there, and its score is settled in this step.
  car.NetworkProcessor().Drift_PayOut(car);
  participant.FinishJump();
  car.NetworkProcessor().Drift_ActivateDriftOnFinish();
  car.Object().layer = CarLayers::Phantom();
  if (!RaceEndController::IsMultiplayer()) Upward<CarPlates>::Get().ShowHUD(car, false);
  // The start is taken from the physics clock, because NormalizedTime measures against the same
  // one.
  _finishingCars.push_back({car, participant, Time::StepNow()});
  if (!car.IsPlayer()) return;
  if (const Ref<CarPlayerInput> input = CarController::PlayerInput()) input->SetEnabled(false);
  _currentCar = car;
  const Vec3 right = car.GetRoadSample().right;
  // The camera takes the roomier side: with a wall 4 m to the left and none to the right, 4 < 30
  // gives -1. Equal room gives 1.
  _swing = RoomBeside(car, -right) < RoomBeside(car, right) ? -1 : 1;
  // A car that has just respawned waits for the race server's first correction to be shown, and none comes any more.
  CarControllerUtils::ShowCarVisualOnRespawn(car);
}

void RaceEndEffectProcessor::ProcessFinish() {
  // Comes before the sort, so that the new entries are put in order within this step.
  AddRespawnedCars();
  // Clients give out the places in the order in which the race server completes the sequences.
  const int direction = LastStandingModeManager::IsSelected() ? -1 : 1;
  // Places normally complete in the order 1, 2, 3. In last standing mode the keys are -3, -2, -1,
  // so place 3 completes before place 2. Equal keys keep their order of arrival.
  std::ranges::stable_sort(_finishingCars, {}, [direction](const CarData& data) {
    return data.participant ? direction * data.participant->positionOnFinish : 0;
  });
  for (const CarData& data : std::vector(_finishingCars)) {  // completing a sequence removes its entry
    if (UNetwork::IsServer())
      Complete(data);
    else
      Animate(data);
  }
  if (UNetwork::IsServer()) return;

  if (_currentCar)
    AnimateCamera();
  else
    StartFinishCamera();
  // In a race cup the places of the others count, too, so their race goes on.
  const bool isRaceCup = RaceEndController::GetRaceType() == schema::TRaceGoalType::RaceCup_MP;
  // Testing _finished makes the cut happen once; otherwise every further step would schedule the
  // result again.
  if (!_finished && PlayerContext::Player().isRaceEnded && !isRaceCup) CutShort();
}

void RaceEndEffectProcessor::AddRespawnedCars() {
  for (CarController* car : CarController::Instances()) {
    const Ref<Participant> participant = car->Player();
    if (!participant || !participant->isRaceEnded || participant->isNotPlayable) continue;
    // Searched by participant and not by car, since a respawned racer may drive another one. The
    // second list covers racers whose entry is already gone; without it their cars would start a
    // new sequence in the next step.
    if (FindEntry(_finishingCars, &CarData::participant, participant) ||
        Contains(_finishedParticipants, participant))
      continue;
    // The new car gets a full sequence of its own, counted from now.
    _finishingCars.push_back({car, participant, Time::StepNow()});
    car->SetSpeedAfterRespawn();
  }
}

bool RaceEndEffectProcessor::CarData::HasCar() const {
  return participant && car == participant->currentCarController && IsLivingCar(car);
}

// A car that is destroyed during its sequence has nothing left to show, so the sequence completes.
void RaceEndEffectProcessor::Animate(const CarData& data) {
  if (!data.HasCar()) return Complete(data);
  // A flying car neither brakes nor completes, so its sequence can outlast its duration. If it
  // lands too late, it completes in that step.
  if (data.car->IsInTheAir()) return;
  // 1.5 s into the player's 2 s this is 0.75, which leaves (1 - 0.75) * 2 = 0.5 s for braking.
  const float time = NormalizedTime(*data.car);
  if (time >= 1)
    Complete(data);
  else if (time > 0.5f)
    Brake(*data.car, (1 - time) * AnimDuration(*data.car));
}

// The data must not refer to an element of _finishingCars: the erase below shifts those, and the
// participant is still read afterwards. ProcessFinish therefore passes entries of its copy.
void RaceEndEffectProcessor::Complete(const CarData& data) {
  if (data.HasCar()) {
    data.car->NetworkProcessor().Drift_Stop();
    StopAccelerating(*data.car);
    data.car->Freeze(true);
  }
  std::erase_if(_finishingCars, [&](const CarData& other) { return other.participant == data.participant; });
  // An entry whose participant is gone is dropped without a report, as there is nobody to name.
  if (!data.participant) return;
  // Recorded before the notification, so that handlers already find the racer listed as finished.
  AddOnce(_finishedParticipants, data.participant);
  onParticipantFinished.SafetyInvoke(*data.participant);
}

// Only the player's sequence goes on, with its camera.
void RaceEndEffectProcessor::CutShort() {
  _finished = true;
  // The list is emptied first and the loop runs over the old content, so the player's entry can be
  // put back while looping.
  for (const CarData& data : std::exchange(_finishingCars, {})) {
    if (!data.participant) continue;
    AddOnce(_finishedParticipants, data.participant);
    if (PlayerContext::IsPlayer(*data.participant)) {
      // The player isn't reported here; Complete does that when the sequence ends.
      _finishingCars.push_back(data);
      continue;
    }
    // The other cars lose their drive but aren't frozen, so they roll out.
    if (data.HasCar()) StopAccelerating(*data.car);
    onParticipantFinished.SafetyInvoke(*data.participant);
  }
  // The result waits for its own delay, 1 s by default, and not for the end of the player's
  // sequence.
  CoroutineStarter::InvokeAfterDelay(RaceEndController::Instance().Get(), resultScreenDelay,
                                     [] { RaceEndController::ShowResult(false); });
}

float RaceEndEffectProcessor::NormalizedTime(const CarController& car) const {
  const auto data =
      std::ranges::find_if(_finishingCars, [&](const CarData& data) { return data.car.Get() == &car; });
  if (data == _finishingCars.end()) return 0;
  return static_cast<float>(Time::StepNow() - data->finishTime) / AnimDuration(car);
}

float RaceEndEffectProcessor::AnimDuration(const CarController& car) const {
  return car.IsHumanPlayer() ? finishAnimDuration : botFinishAnimDuration;
}

// --- the camera ---

void RaceEndEffectProcessor::AnimateCamera() {
  if (!IsLivingCar(_currentCar)) return FollowLeader();
  // A car without an entry also gives 0, like one that has just begun, so isFinishing has to tell
  // them apart. A car without a human driver is left after a quarter of its sequence, 1.25 of 5 s.
  const float time = NormalizedTime(*_currentCar);
  const bool isFinishing = FindEntry(_finishingCars, &CarData::car, _currentCar);
  // Tested before the branch that calls FollowLeader, which would choose the same car and turn the
  // camera in every step instead of every 5 s.
  if (!isFinishing && LeaderCar() == _currentCar) {
    if (Time::Now() - _lastTimeCameraOrientation > cameraOrientationInterval) SetupCamera(*_currentCar);
  } else if (!isFinishing || time >= 1 || (!_currentCar->IsHumanPlayer() && time >= 0.25f)) {
    FollowLeader();
  } else if (RaceCameras& cameras = Upward<RaceCameras>::Get(); cameras.IsMainCamera()) {
    cameras.SetMainCameraAdditives(_swing * horizontalRotationOverTimeNormalized.Evaluate(time),
                                   offsetOverTimeNormalized.Evaluate(time),
                                   verticalRotationOverTimeNormalized.Evaluate(time));
  }
}

void RaceEndEffectProcessor::FollowLeader() {
  _currentCar = LeaderCar();
  if (_currentCar) SetupCamera(*_currentCar);
}

void RaceEndEffectProcessor::SetupCamera(CarController& car) {
  RaceCameras& cameras = Upward<RaceCameras>::Get();
  // With another camera active the time isn't stamped either, so AnimateCamera tries again in the
  // next step.
  if (!cameras.IsMainCamera()) return;
  const int horizontal = Random::Shared().Range(-180, 180), vertical = Random::Shared().Range(0, 15);
  cameras.SetMainCameraAdditives(static_cast<float>(horizontal), 0, static_cast<float>(vertical));
  Race::Instance()->SetupCamera(car, false);
  _lastTimeCameraOrientation = Time::Now();
}

void RaceEndEffectProcessor::StartFinishCamera() {
  Participant& player = PlayerContext::Player();
  // Place 0 means that the player has no place yet, so during the race this returns at once. The
  // camera type stops it from running again after the switch.
  if (player.positionOnFinish == 0 ||
      Upward<RaceCameras>::Get().CurrentCameraType() == TypeCarCamera::FinishRace)
    return;
  // The finish camera needs a car to show, so a wrecked or missing one is replaced before the
  // switch.
  if (!IsLivingCar(player.currentCarController)) _currentCar = CarSpawnManager::RespawnOurPlayerAtFinish();
  Race::Instance()->SelectCamera(TypeCarCamera::FinishRace, false);
}

void RaceEndEffectProcessor::Describe(FieldTable& table) {
  using Own = RaceEndEffectProcessor;
  table.Field("horizontalRotationOverTimeNormalized", &Own::horizontalRotationOverTimeNormalized);
  table.Field("verticalRotationOverTimeNormalized", &Own::verticalRotationOverTimeNormalized);
  table.Field("offsetOverTimeNormalized", &Own::offsetOverTimeNormalized);
  table.Field("finishAnimDuration", &Own::finishAnimDuration)
      .Field("resultScreenDelay", &Own::resultScreenDelay);
}

}  // namespace zr
