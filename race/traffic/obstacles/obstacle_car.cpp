/*
 * Moves breakable cars along the road lane by lane and keeps up to a set number of them ahead of
 * the racers. The spawner checks once a frame whether a car is due, draws a racer by place, traces
 * the road ahead of that racer and creates a car there if there is room. The two classes meet in
 * the world's list of cars. Init adds a car to it, and breaking or disabling takes the car out,
 * which lets the spawner replace it.
 */
#include "race/traffic/obstacles/obstacle_car.h"

#include <algorithm>

#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/car/state/car_units.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/scene/race.h"
#include "race/session/standings/race_leader_board.h"

namespace zr {

template struct Registered<ObstacleCar>;
template struct Registered<ObstacleCarSpawner>;

using ObstacleCars = std::vector<Ref<ObstacleCar>>;

// --- ObstacleCar ---

const ObstacleCars& ObstacleCar::Instances() { return WorldState<ObstacleCars>(); }
// This may follow OnBeforeBroken, which has already erased the car. Erasing it again finds nothing
// and does no harm.
void ObstacleCar::OnDisabled() {
  MovingObstacleAbstract::OnDisabled();
  std::erase(WorldState<ObstacleCars>(), Ref(this));
}

void ObstacleCar::Init(const Vec3& position, const Quat& rotation) {
  constexpr float hoverHeight = 0.7f;  // metres
  // The speed is converted here once per Init, so a later change of movementSpeedMph has no effect
  // until the car is placed again. The default of 50 mph gives about 22.4 metres per second.
  _movementSettings = {.keepDistanceAboveGroundFactor = 1,
                       .followSpringDamperFactor = 1,
                       .speed = movementSpeedMph * mpsPerMph,
                       .desiredHeight = hoverHeight};
  Destructible().Respawn();
  MovingObstacleAbstract::Init(position, rotation);
  const RoadSegment* segment = RoadPositionStatic::GetSegment(_roadState);
  // A car without a segment, or on an impassable one, is destroyed before it is listed, so it
  // doesn't use up one of the spawner's places.
  if (!segment || !IsSegmentAllowed(*segment)) return DestroySelf();
  WorldState<ObstacleCars>().push_back(this);
}

void ObstacleCar::ProcessMovement(float seconds) {
  constexpr float deadEndDistance = 10;  // metres
  const RoadLane& lane = RoadPositionStatic::GetCurrentLane(_roadState);
  // Where no road follows, the car goes before it reaches the end. On a lane of 200 metres that
  // happens past 190.
  if (!lane.segment->RightEdge().crossRoad && lane.Length() - _roadState.splineParameter < deadEndDistance)
    return DestroySelf();
  UpdateStrafe();
  ProcessMovementInternal(seconds, _movementSettings);
}

// Now and then it picks a lane; in between it keeps away from lanes that can't be driven.
void ObstacleCar::UpdateStrafe() {
  const std::vector<RoadLane>& lanes = RoadPositionStatic::GetSegment(_roadState)->Lanes();
  const int count = int(lanes.size()), own = RoundToInt(_roadState.LanePosition());
  int& desired = _roadState.laneIndexDesired;
  if (Time::StepNow() > _nextStrafeUpdateTime) {
    // The timer is set before the candidate is checked, so a lane that is turned down costs a
    // whole period. The strafe speed then stays as it was for this step.
    _nextStrafeUpdateTime = Time::StepNow() + Random::Shared().Range(strafePeriodMin, strafePeriodMax);
    const int candidate = own == 0 ? 1 : own == count - 1 ? count - 2 : Random::Shared().Range(0, count);
    if (!lanes[candidate].IsUseful()) return;
    desired = candidate;
  } else if (!lanes[own].IsUseful()) {
    // The car is on a lane that can't be driven, so it draws again in each step until it is off
    // that lane or the timer's branch takes over.
    desired = Random::Shared().Range(0, count);
  } else if (own >= 1 && !lanes[own - 1].IsUseful()) {
    desired = own + 1;
  } else if (own < count - 1 && !lanes[own + 1].IsUseful()) {
    desired = own - 1;
  }
  // The speed is proportional to the distance left, and its sign gives the side. At lane position
  // 1.5 with lane 2 desired, 5 mph times 0.5 makes about 1.1 metres per second, which fades as the
  // car arrives.
  _movementSettings.strafeSpeed = strafeSpeedMph * mpsPerMph * (float(desired) - _roadState.LanePosition());
}

void ObstacleCar::OnBeforeBroken(CarController& author) {
  if (const Ref<PowerUpReceiver> receiver = author.GetPowerUpReceiver()) receiver->CollectPowerUp(powerUp);
  std::erase(WorldState<ObstacleCars>(), Ref(this));
}

// --- ObstacleCarSpawner ---

void ObstacleCarSpawner::OnCreated() {
  constexpr double firstDelay = 5;  // seconds
  _nextSpawnTime = Time::Now() + firstDelay;
}

int ObstacleCarSpawner::GetActiveParticipantsCount() {
  return int(std::ranges::count_if(CarController::Instances(), [](const CarController* car) {
    return car->Player() && !car->Player()->isNotPlayable;
  }));
}

void ObstacleCarSpawner::SpawnIfNeeded() {
  if (!Race::Instance()) return;  // the search for the next race has removed it, but its scene still runs
  if (UNetwork::IsConnected() || !RaceEndController::IsGameStarted() || Time::Now() < _nextSpawnTime ||
      std::ssize(ObstacleCar::Instances()) >= countDesired)
    return;
  // The delay starts before the checks below, so an attempt that finds no racer, no road or no
  // room also waits for the next turn.
  _nextSpawnTime = Time::Now() + Random::Shared().Range(spawnDelayMin, spawnDelayMax);
  const Ref<Participant> racer =
      RaceLeaderBoard::Current()->GetParticipant(DrawPlace(GetActiveParticipantsCount()));
  if (!racer || !RoadPositionStatic::IsValid(racer->currentCarController->RoadState())) return;

  const RoadPositionStatic::Sample place =
      RoadPositionStatic::Trace(racer->currentCarController->RoadState(), spawnForwardOffset, 0);
  // The distance is measured in a straight line from the new place, not along the road.
  const auto isInTheWay = [&](const auto& other) {
    return Distance(other->Object().Position(), place.position) < spawnSpaceRequired;
  };
  if (std::ranges::none_of(CarController::Instances(), isInTheWay) &&
      std::ranges::none_of(ObstacleCar::Instances(), isInTheWay))
    SceneObjectPool::Create(obstacleCar)->Init(place.position, Quat::LookAlong(place.forward, place.up));
}

// The weights rise in a straight line from the first place to the last.
int ObstacleCarSpawner::DrawPlace(int racers) const {
  // This scales the draw to the sum of all weights, which for evenly rising weights is their count
  // times the mean of the first and last. Four racers weigh 0.1, 0.33, 0.57 and 0.8, in all 1.8. A
  // random value of 0.5 gives 0.9, which is used up at the third weight, so place 2 is returned,
  // counted from 0.
  float draw = Random::Shared().Value() * float(racers) * (spawnRateFirst + spawnRateLast) / 2;
  // The loop stops before the last place, which takes whatever is left, rounding errors included.
  // With one racer it doesn't run, so racers - 1 is never a divisor of zero.
  for (int place = 0; place + 1 < racers; ++place)
    if ((draw -= Lerp(spawnRateFirst, spawnRateLast, float(place) / float(racers - 1))) <= 0) return place;
  // Without racers this gives place 0 instead of -1.
  return std::max(racers - 1, 0);
}

void ObstacleCar::Describe(FieldTable& table) {
  MovingObstacleAbstract::Describe(table);
  table.Field("powerUp", &ObstacleCar::powerUp).Field("movementSpeedMph", &ObstacleCar::movementSpeedMph);
  table.Field("strafeSpeedMph", &ObstacleCar::strafeSpeedMph)
      .Field("strafePeriodMin", &ObstacleCar::strafePeriodMin);
  table.Field("strafePeriodMax", &ObstacleCar::strafePeriodMax);
}

void ObstacleCarSpawner::Describe(FieldTable& table) {
  using Own = ObstacleCarSpawner;
  table.Field("obstacleCar", &Own::obstacleCar).Field("countDesired", &Own::countDesired);
  table.Field("spawnDelayMin", &Own::spawnDelayMin).Field("spawnDelayMax", &Own::spawnDelayMax);
  table.Field("spawnForwardOffset", &Own::spawnForwardOffset)
      .Field("spawnSpaceRequired", &Own::spawnSpaceRequired);
  table.Field("spawnRateFirst", &Own::spawnRateFirst).Field("spawnRateLast", &Own::spawnRateLast);
}

}  // namespace zr
