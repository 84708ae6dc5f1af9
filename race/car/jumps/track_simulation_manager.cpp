/*
 * Drives a car over a copied track in a separate physics scene, in a plain loop that finishes
 * before the call returns. SimulateForCar builds the copy when there is none, repeats the run,
 * sorts the runs by final time and keeps the samples of one from the middle of that order. In a
 * run the power-ups are copied afresh, a car is spawned and given its start state, and then input,
 * car tick and physics step alternate until the finish, a failure or the time limit. The roots of
 * the copy are active only while a run lasts.
 */
#include "race/car/jumps/track_simulation_manager.h"

#include <algorithm>

#include "foundation/objects/bare_copy.h"
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/gameplay/collidables/wall.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/session/flow/race_end_collider.h"
#include "race/session/participants/participant.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "race/track/road.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

// Marks the race role as simulating for the length of a scope, whichever way it is left. The end
// clears the flag rather than restoring it, so two of these must not be nested.
class SimulationFlag {
 public:
  SimulationFlag() { RaceRole::Current().isSimulatingTrack = true; }
  ~SimulationFlag() { RaceRole::Current().isSimulatingTrack = false; }
};

}  // namespace

float TrackSimulationManager::SimulateForPlayer() {
  return SimulateForCar(*Profile::Instance()->Fleets().CurrentFleet().CurrentCar());
}

float TrackSimulationManager::SimulateForCar(const OwnedCar& car, int runs, int timeLimit) {
  const SimulationFlag flag;
  if (!_scene) CreateScene();
  std::vector<Run> results;
  // Zero or less for runs or time limit means the setting is used.
  for (int i = runs > 0 ? runs : simulationIterations; i > 0; --i)
    results.push_back(Simulate(car, timeLimit > 0 ? timeLimit : simulationTimeMax));
  // The old samples move to the previous result before validity and deviation are cleared. With no
  // runs at all, SimulationTime then returns -1.
  _simulationDataPrevious = std::exchange(_simulationData, {});
  _isSimulationValid = false;
  _simulationDeviation = 0;
  if (results.empty()) return SimulationTime();

  // Calling back() needs at least one sample, which Simulate ensures by recording the start at
  // time 0.
  auto finalTime = [](const Run& run) { return run.data.back().time; };
  std::ranges::stable_sort(results, {}, finalTime);
  _simulationDeviation = finalTime(results.back()) - finalTime(results.front());
  // Four runs give index 2, the third fastest. With one run only index 0 exists, so this relies on
  // 0.5 being rounded to 0.
  Run& median = results[static_cast<size_t>(RoundToInt(static_cast<float>(results.size()) * 0.5f))];
  _simulationData = std::move(median.data);
  _isSimulationValid = median.isValid;
  return SimulationTime();
}

float TrackSimulationManager::AccelTime(float goalSpeed) const {
  // The first sample at or above the goal counts, even if the car slows down again later. The
  // result is therefore a multiple of the time step.
  const auto reached =
      std::ranges::find_if(_simulationData, [&](const Data& sample) { return sample.speed >= goalSpeed; });
  return reached == _simulationData.end() ? -1 : reached->time;
}

// --- the copy of the track ---

SceneObject& TrackSimulationManager::CreateRoot(std::string name) {
  SceneObject& root = SceneObject::Create(std::move(name));
  // Switched off before it enters the scene. Simulate activates the track and the power-ups for
  // each run and switches them off again afterwards.
  root.SetActive(false);
  _scene->MoveHere(root);
  return root;
}

// Jumps need no copy: cars ask the race's own ones by their position.
void TrackSimulationManager::CreateScene() {
  _scene = Scene::CreateSeparate("TrackSimulation");
  SceneObject& track = CreateRoot("Track");
  for (const Ref<Collider>& collider : World::Current().FindAll<Collider>()) {
    // A wall's copy keeps its id. Columns are left out: the scripted driver doesn't steer round them.
    const Ref<Wall> wall = collider->Get<Wall>();
    // A collider with a Wall is chosen by isSideWall alone. The layer matters only for those
    // without one.
    if (wall ? wall->isSideWall : collider->Object().layer == Road::Layer())
      CopyBare(collider->Object(), track);
  }
  // OnFinish is attached to the copies and not to the race's own colliders, so a real car that
  // crosses the line can't end a run.
  for (const Ref<RaceEndCollider>& finish : RaceEndCollidersCollection::Colliders())
    CopyBare(finish->Object(), track)
        .Get<RaceEndCollider>()
        ->onFinishColliderEnter.Add(this, &TrackSimulationManager::OnFinish);
  _track = track;
}

// Collected ones are back for each run. Their size makes up for a driver who doesn't aim at them.
void TrackSimulationManager::CreatePowerups() {
  // The roots of an earlier run go first, or each run would leave another set behind.
  if (_powerups) DestroyNow(_powerups);
  SceneObject& powerups = CreateRoot("Powerups");
  for (PowerUp* original : PowerUp::ActiveInstances()) {
    SceneObject& copy = CopyBare(original->Object(), powerups);
    copy.SetLocalScale(copy.LocalScale() * 3);
  }
  _powerups = powerups;
}

// With _scene empty, the next SimulateForCar builds the copy anew, which is how a changed track
// gets into it.
void TrackSimulationManager::DestroyScene() { _scene = nullptr; }

// --- a run ---

TrackSimulationManager::Run TrackSimulationManager::Simulate(const OwnedCar& profileCar, int timeLimit) {
  CreatePowerups();
  _track->SetActive(true);
  _powerups->SetActive(true);
  // The driver lives on this stack frame while the car is initialised with it, so the car has to
  // be destroyed before the function returns.
  Participant driver;
  driver.isNotPlayable = true;
  CarController& car = SpawnCar(profileCar, driver);
  SetupInitialState(car);

  const float dt = Time::Step();
  // Taken after SetupInitialState, whose tick may already have moved the car. It is the 100
  // percent for this run.
  const float wholeWay = RaceLeaderBoard::Current()->GetDistanceToFinish(car);
  Run run;
  // Holds a reference to the car, so it must not be called after DestroyNow below.
  auto addSample = [&](float time, float completion) {
    run.data.push_back({profileCar.ModelId(), profileCar.Level(), time, completion, car.CurrentSpeedKmh()});
  };
  addSample(0, 0);
  // Cleared after the setup tick, as that one steps the physics and could already touch a finish
  // collider.
  _isFinishReached = false;
  float time = 0;
  while (time < static_cast<float>(timeLimit)) {
    CarBoostInputManager& boost = car.BoostManager();
    if (useNitro && (boost.CanActivateCapacity() || boost.CanActivateMinigame()) && !car.IsInTheAir())
      boost.Apply(1);
    time += dt;
    SimulatePlayerInput(car, time);
    Tick(car);
    // With 600 m in all and 150 m left, completion is (1 - 0.25) * 100 = 75. A way of zero length
    // counts as 0 percent throughout.
    const float completion =
        wholeWay > 0 ? (1 - RaceLeaderBoard::Current()->GetDistanceToFinish(car) / wholeWay) * 100 : 0;
    addSample(time, completion);
    // A lap begins before the line on which it ends.
    if (completion < 50 && wholeWay > 0) _isFinishReached = false;
    // A car that falls behind its start by more than 0.1 percent, passes the whole distance
    // without touching the finish, or loses the road spoils the run.
    if (completion < -0.1f || (completion > 100 && !_isFinishReached) ||
        !RoadPositionStatic::IsValid(car.RoadState()))
      run.isValid = false;
    if (!run.isValid || _isFinishReached || completion > 100 || !car.Destructible()->IsAlive()) break;
  }
  // Reaching the finish in the very step that reaches the limit still counts as too late.
  if (time >= static_cast<float>(timeLimit) || !car.Destructible()->IsAlive()) run.isValid = false;
  DestroyNow(Ref(car.Object()));
  _track->SetActive(false);
  _powerups->SetActive(false);
  return run;
}

CarController& TrackSimulationManager::SpawnCar(const OwnedCar& profileCar, Participant& driver) {
  // The car starts at the base point of the race's spawn manager. Its road position is found from
  // the same pose, since Init needs it before the car is completed.
  const SceneObject& start = CarSpawnManager::GetBasePoint().Object();
  CarController& car = *Copy(Resources::LoadTemplate<CarController>(profileCar.data->prefab));
  _scene->MoveHere(car.Object());
  car.Object().SetPose(start.Position(), start.Rotation());
  RoadPosition position;
  RoadPositionStatic::AttachToRoad(position, start.Position(), start.Forward());
  car.Init(position);
  car.OnSpawn();
  car.CompleteInitialization(driver, std::make_shared<OwnedCar>(profileCar));
  return car;
}

void TrackSimulationManager::SetupInitialState(CarController& car) {
  // One tick first, and only then is the state read. What follows edits a copy, which takes effect
  // through ForceApplyState.
  Tick(car);
  CarState state = car.State();
  state.race.isStartMiniGameUsed = state.race.isStarted = true;
  const CarStartupRpmManager& launch = car.LaunchGameStartupManager();
  state.engineAcceleration.startupAccelDuration = launch.MinigameData().startupDuration;
  state.engineAcceleration.startupAccelValue = launch.GetAccel(launchZone);
  state.handle.isHorizontalInputBlocked = state.handle.isVerticalInputBlocked = false;
  // Together these let the car start from rest: with the clamp flag set, the physics would lift a
  // player's car to the minimum speed.
  state.physics.forwardSpeed = 0;
  state.physics.mustClampMinForwardSpeed = false;
  car.ForceApplyState(state);
  car.BoostManager().ResetState();
  car.BoostManager().AddCharge(GameplaySettings::Nitro().initialCapacities);
  car.Destructible()->ActivateShield(true);
}

void TrackSimulationManager::Tick(CarController& car) {
  // The car computes its step before the physics scene is stepped by the same time. Only the
  // copy's scene is stepped here.
  car.UpdateTick(Time::Step());
  _scene->Physics().Step(Time::Step());
}

void TrackSimulationManager::SimulatePlayerInput(CarController& car, float time) const {
  if (time < 2) return;
  CarClientInput& input = car.ClientInput();
  const float bend = std::fabs(car.Physics().RoadAngle());
  // In a drift the driver either holds it or lets go, and strafing is left alone. With both
  // thresholds at 30, a bend of 35 degrees starts and holds a drift and one of 25 releases it.
  if (car.IsDrifting()) {
    if (!useDrift) return;
    input.onSwipeDown = bend >= driftExitRoadAngle;
    input.onRelease = !input.onSwipeDown;
    return;
  }
  if (useDrift) input.onSwipeDown = bend >= driftEnterRoadAngle;
  if (!useSteering) return;
  // At lane position 0.3 this is 0.2, which gives a strafe value of 8. Within 0.05 of the middle
  // the value isn't written.
  const float aside = 0.5f - car.RoadState().LanePosition();  // of the middle between the outer lanes
  if (std::fabs(aside) >= 0.05f) input.strafeValue = ToInteger<int8_t>(Clamp(aside * 40, -100, 100));
}

void TrackSimulationManager::Describe(FieldTable& table) {
  table.Field("launchZone", &TrackSimulationManager::launchZone);
  table.Field("simulationIterations", &TrackSimulationManager::simulationIterations);
  table.Field("simulationTimeMax", &TrackSimulationManager::simulationTimeMax);
  table.Field("useSteering", &TrackSimulationManager::useSteering);
  table.Field("useNitro", &TrackSimulationManager::useNitro);
  table.Field("useDrift", &TrackSimulationManager::useDrift);
  table.Field("driftEnterRoadAngle", &TrackSimulationManager::driftEnterRoadAngle);
  table.Field("driftExitRoadAngle", &TrackSimulationManager::driftExitRoadAngle);
}
template struct Registered<TrackSimulationManager>;

}  // namespace zr
