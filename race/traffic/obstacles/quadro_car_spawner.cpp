/*
 * Keeps up to a desired number of quadro cars on the track and switches on the spawner that suits
 * the race's goal. In a frame with a car missing and the delay over, a spawn point is drawn,
 * checked for room and used for a car from the pool. The outcome decides how long the next attempt
 * waits. On a pure client none of this runs, and SpawnClientQuadro makes a car with a reward that
 * the caller chooses.
 */
#include "race/traffic/obstacles/quadro_car_spawner.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/traffic/obstacles/quadro_car_controller.h"

namespace zr {

template struct Registered<QuadroCarSpawner>;
template struct Registered<QuadroCarSpawnersController>;

void QuadroCarSpawner::Init() {
  SingletonDestructible::Init();
  if (UNetwork::IsPureClient()) SetEnabled(false);
}

bool QuadroCarSpawner::IsSegmentAllowed(const RoadSegment& segment) const {
  // An empty list allows all segments.
  return !Contains(disabledSegments, segment.name);
}

void QuadroCarSpawner::OnFrame() {
  constexpr float retrySeconds = 1;
  if (std::ssize(QuadroCarController::Instances()) >= countDesired || Time::Now() < _nextSpawnTime) return;
  const Ref<SceneObject> point = SelectSpawnPoint();
  // A success waits for spawnDelay. A point that is taken or has no road is followed by another
  // attempt after one second.
  _nextSpawnTime = Time::Now() + (point && SpawnQuadro(*point) ? spawnDelay : retrySeconds);
}

Ref<SceneObject> QuadroCarSpawner::SelectSpawnPoint() {
  if (spawnPoints.empty()) return {};
  const int count = int(spawnPoints.size()), drawn = Random::Shared().Range(0, count);
  // The same point isn't used twice in a row if there is another. With three points, drawing 2
  // after 2 gives 0, and a single point gives itself again. The index is kept even if the point
  // turns out to be taken, so the next attempt tries elsewhere.
  _previousSpawnPoint = drawn == _previousSpawnPoint ? (drawn + 1) % count : drawn;
  const Ref<SceneObject> point = spawnPoints[_previousSpawnPoint];
  return IsSpawnPointFree(point->Position()) ? point : nullptr;
}

bool QuadroCarSpawner::IsSpawnPointFree(const Vec3& position) {
  constexpr float space = 10, spaceToHumans = 20;  // metres
  return std::ranges::none_of(CarController::Instances(),
                              [&](const CarController* car) {
                                // Humans need twice the room of bots, so a car doesn't appear
                                // right beside them. Cars without a player don't block a point.
                                return car->Player() && Distance(car->Object().Position(), position) <
                                                            (car->Player()->isBot ? space : spaceToHumans);
                              }) &&
         std::ranges::none_of(QuadroCarController::Instances(), [&](const Ref<QuadroCarController>& other) {
           return Distance(other->Object().Position(), position) < space;
         });
}

bool QuadroCarSpawner::SpawnQuadro(const SceneObject& point) const {
  QuadroCarController& car = *SceneObjectPool::Create(quadroCar);
  if (car.SetUp(point.Position(), point.Rotation())) return true;
  // A car that finds no road goes back to the pool, or it would go on counting towards
  // countDesired without ever flying.
  car.Deactivate();
  return false;
}

QuadroCarController& QuadroCarSpawner::SpawnClientQuadro(int rewardIndex) const {
  QuadroCarController& car = *SceneObjectPool::Create(quadroCar);
  // This replaces the reward that the car drew for itself. SetUp isn't called, so the car isn't
  // sent flying here.
  car.SetupReward(rewardIndex);
  return car;
}

void QuadroCarSpawnersController::OnStarted() {
  using enum schema::TRaceGoalType;
  const schema::TRaceGoalType goal = RaceEndController::GetRaceType();
  // For any other goal the spawners are left as the scene has them.
  if (goal == DriftTrial) SetActiveSafe(spawnerDrift, true);
  if (goal == TakedownCompetition) SetActiveSafe(spawnerDestructions, true);
  if (goal == ScoreCompetition) SetActiveSafe(spawnerPoints, true);
}

void QuadroCarSpawner::Describe(FieldTable& table) {
  using Own = QuadroCarSpawner;
  table.Field("quadroCar", &Own::quadroCar)
      .Field("countDesired", &Own::countDesired)
      .Field("spawnDelay", &Own::spawnDelay);
  table.Field("spawnPoints", &Own::spawnPoints).Field("disabledSegments", &Own::disabledSegments);
  table.Field("landingDistance", &Own::landingDistance);
}

void QuadroCarSpawnersController::Describe(FieldTable& table) {
  using Own = QuadroCarSpawnersController;
  table.Field("spawnerTokens", &Own::spawnerTokens).Field("spawnerDestructions", &Own::spawnerDestructions);
  table.Field("spawnerPoints", &Own::spawnerPoints).Field("spawnerDrift", &Own::spawnerDrift);
}

}  // namespace zr
