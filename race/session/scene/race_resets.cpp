/*
 * Moves a participant's current car to a new pose and clears its motion, with ResetCar as the
 * shared path. The debug resets pick a spawn point and go through ResetCarAt, which asks for free
 * space around the car, while ResetClientCar uses the pose it is handed as it is. ResetCarPosition
 * differs from them all: it destroys the car instead of moving it.
 */
#include "foundation/time/slomo_manager.h"
#include "race/car/controller/car_controller.h"
#include "race/car/state/car_state.h"
#include "race/net/u_network.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"

// Putting a car back on the road.

namespace zr {
namespace {

void PutOnRoad(CarController& car, const Vec3& position, const Vec3& forward) {
  car.Object().SetPosition(position);
  car.ResetState(true);
  // Attached after ResetState, so this road position holds whatever the reset does to the state.
  RoadPositionStatic::AttachToRoad(car.State().physics.roadPosition, position, forward);
}

// Goes back along the lane in growing steps for as long as another car is near.
void AvoidOtherCars(CarController& car) {
  constexpr int tries = 5;
  constexpr float clearance = 5, step = 20;  // metres
  // Each trace starts where the previous PutOnRoad left the car, so the steps add up: 20, 40, 60,
  // 80 and 100 m leave it 20, 60, 120, 200 and 300 m behind. After the fifth it stays there, even
  // if a car is near.
  for (int i = 1; i <= tries && Race::IsCarsNear(car, car.Object().Position(), clearance * clearance); ++i) {
    if (!RoadPositionStatic::IsValid(car.RoadState())) return;
    RoadPositionStatic::Sample behind;
    RoadPositionStatic::TraceForwardOnLane(car.RoadState(), -step * static_cast<float>(i), behind);
    PutOnRoad(car, behind.position, behind.forward);
  }
}

void ResetCar(const Participant& participant, const Vec3& position, const Quat& rotation,
              bool avoidOtherCars) {
  const Ref<CarController> car = participant.currentCarController;
  if (!car) return;
  PutOnRoad(*car, position, rotation * Vec3::Forward());
  // Needs the position and road state that PutOnRoad has set, and comes before the physics resets
  // so that they act on the final place.
  if (avoidOtherCars) AvoidOtherCars(*car);
  car->ResetPhysicsState();
  car->ResetPhysicsSuspension();
  car->ResetMutators();
  if (const Ref<SloMoManager> sloMo = SloMoManager::Instance()) sloMo->ResetAll();
}

void ResetCarAt(const Participant& participant, const CarSpawnPoint& point) {
  ResetCar(participant, point.Object().Position(), point.Object().Rotation(), true);
}

bool MayReset(const Participant& participant) {
  return !UNetwork::IsPureClient() && !participant.isRaceEnded;
}

}  // namespace

void Race::ResetCarPosition(Participant& participant) {
  if (!UNetwork::IsPureClient() && participant.currentCarController)
    participant.currentCarController->DestroyCar();
}

void Race::ResetClientCar(Participant& participant, const Vec3& position, const Quat& rotation) {
  if (!participant.isRaceEnded) ResetCar(participant, position, rotation, false);
}

void Race::Debug_ResetPlayerAtNamedPoint(Participant& participant, std::string_view pointName) {
  if (MayReset(participant)) ResetCarAt(participant, CarSpawnManager::GetSpawnPointByName(pointName));
}

void Race::Debug_ResetPlayerAtBase(Participant& participant) {
  if (!MayReset(participant)) return;
  const Ref<CarSpawnPoint> point = CarSpawnManager::GetDebugResetPoint();
  ResetCarAt(participant, point ? *point : CarSpawnManager::GetBasePoint());
}

// Force skips both conditions of MayReset, but not the need for a car, whose position is saved
// before the reset changes it.
void Race::Debug_ResetPlayerAtNearestSpawnPoint(Participant& participant, bool force) {
  if ((!force && !MayReset(participant)) || !participant.currentCarController) return;
  participant.Debug_SaveLastPosition(participant.currentCarController->Object().Position());
  ResetCarAt(participant, CarSpawnManager::GetNearestRespawnPoint(participant));
}

// Takes the squared distance to spare a root: 5 m is passed as 25, and a car exactly that far away
// doesn't count.
bool Race::IsCarsNear(const CarController& ourCar, const Vec3& position, float distanceSquared) {
  return std::ranges::any_of(CarController::Instances(), [&](const CarController* car) {
    return car != &ourCar && LengthSquared(car->Object().Position() - position) < distanceSquared;
  });
}

}  // namespace zr
