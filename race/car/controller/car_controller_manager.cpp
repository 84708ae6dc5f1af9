/*
 * Drives all cars from one place, once per physics step and once per drawn frame. A step first
 * brings network, physics poses, effects and balancing up to date, then ticks living cars,
 * abilities, wrecks, jumps and collision prediction, in that order. A frame only adjusts what is
 * shown. Both walk the lists that cars enter and leave by themselves, so a list may change during
 * the walk.
 */
#include "race/car/controller/car_controller_manager.h"

#include "foundation/dev/game_profiler.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/car/ai/opponent_parameters_controller.h"
#include "race/car/controller/car_controller.h"
#include "race/car/jumps/car_jump_volume.h"
#include "race/gameplay/collisions/car_collision_effect_manager.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/pickup_abilities/car_ability_manager.h"
#include "race/gameplay/prediction/collision_prediction_manager.h"
#include "race/net/cars/u_network_cars.h"
#include "race/net/is_race_seen.h"
#include "race/net/resim/network_simulator.h"
#include "race/net/u_network.h"

namespace zr {
namespace {

// Moved objects reach the physics once, before the cars, and not at every query.
class SyncOnce {
 public:
  // Automatic syncing goes off before the one sync by hand. The destructor turns it on again, even
  // if the step ends with an exception.
  explicit SyncOnce(PhysicsWorld& physics) : _physics(physics) {
    _physics.autoSyncPoses = false;
    _physics.SyncPoses();
  }
  ~SyncOnce() { _physics.autoSyncPoses = true; }

 private:
  PhysicsWorld& _physics;
};

// The developers' profiler and the performance reports show the step as a group of its own.
struct MeasuredStep {
  MeasuredStep() { GameProfiler::BeginGroup("CarPhysics", GameProfiler::GroupType::FixedStep); }
  ~MeasuredStep() { GameProfiler::EndGroup(); }
};

// One car's exception must not cost the others their tick, so it ends here. The reference is taken
// beforehand because the tick may destroy the car, and the handler has to know whether it still
// exists. A pure client only logs; elsewhere the failing car is also damaged.
void Tick(CarController& car, float dt) {
  Ref<CarController> there = car;
  try {
    car.UpdateTick(dt);
  } catch (const std::exception& error) {
    LogError("Exception in UpdateTick for {0}", there ? there->Name() : "a destroyed car");
    LogError("{0}", error.what());
    if (there && !UNetwork::IsPureClient()) there->Destructible()->DoDamage(1000);
  }
}

}  // namespace

void CarControllerManager::OnStep() {
  const MeasuredStep measured;
  float dt = Time::Step();
  UNetwork::TickPhysic();
  SyncOnce sync(Object().InScene().Physics());
  if (const Ref<UNetworkCars> networkCars = UNetworkCars::Instance()) networkCars->UpdateTick(dt);
  NetworkSimulator::FixedTick();
  if (const Ref<CarCollisionEffectManager> effects = CarCollisionEffectManager::Instance())
    effects->UpdateTick(dt);
  if (const auto balancing = OpponentParametersController::Instance()) balancing->UpdateTick();

  // A tick may destroy its car, which then leaves the list. The stamp keeps the next car from missing its turn.
  ++_step;
  std::vector<CarController*>& cars = CarController::Instances();
  for (size_t i = 0; i < cars.size(); ++i) {
    CarController& car = *cars[i];
    if (car.lastStep == _step || !car.Destructible()->IsAlive()) continue;
    car.lastStep = _step;
    Tick(car, dt);
    // If the list has shifted, the walk starts over: -1 as size_t wraps to 0 at the next ++i. With
    // cars A, B, C and B removed in its tick, C moves to index 1; the new walk skips A by its
    // stamp and ticks C.
    if (i >= cars.size() || cars[i] != &car) i = static_cast<size_t>(-1);
  }
  if (const Ref<CarAbilityManager> abilities = CarAbilityManager::Instance()) abilities->UpdateTick(cars);
  for (size_t i = 0; i < CarController::DestroyedInstances().size(); ++i)
    CarController::DestroyedInstances()[i]->UpdateTickDestroyed(dt);
  CarJumpCollision::UpdateTick();
  if (UNetwork::IsConnected() && CollisionPredictionManager::Instance())
    CollisionPredictionManager::Instance()->Process();
}

void CarControllerManager::OnFrame() {
  const bool isSeen = IsRaceSeen();
  // The share of a step that has passed since the last one: with steps of 0.02 s, a frame 0.01 s
  // after a step gives 0.5.
  auto factor = static_cast<float>((Time::Now() - Time::StepNow()) / Time::Step());
  for (size_t i = 0; i < CarController::Instances().size(); ++i) {
    // Runs even when the race isn't seen, unlike the wheels, which are only for show.
    CarController::Instances()[i]->ApplyNetworkErrorCompensator();
    if (isSeen) CarController::Instances()[i]->UpdateWheelsVisiblePosition(factor);
  }
  for (CarController* wreck : CarController::DestroyedInstances()) wreck->ApplyNetworkErrorCompensator();
}

void CarControllerManager::Describe(FieldTable&) {}
template struct Registered<CarControllerManager>;

}  // namespace zr
