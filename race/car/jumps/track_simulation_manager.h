#pragma once

#include <memory>
#include <vector>

#include "foundation/scenes/race_role.h"
#include "foundation/startup/singletons.h"
#include "race/car/controller/car_startup_rpm_manager.h"
#include "schema/enumerations/common.h"

namespace zr {

class OwnedCar;
class Participant;
class Scene;

// Measures how long a car takes for the track of the race scene: drives it over a copy of the track, several times,
// within one call and without disturbing the race.
class TrackSimulationManager : public SingletonDestructible<TrackSimulationManager> {
 public:
  // --- settings ---
  LaunchZone launchZone = LaunchZone::PerfectRise;
  int simulationIterations = 5;  // runs
  int simulationTimeMax = 60;    // of a run, seconds
  bool useSteering = true, useNitro = true, useDrift = true;
  float driftEnterRoadAngle = 30, driftExitRoadAngle = 30;  // bend of the road, degrees

  // The car after one step of a run.
  struct Data {
    schema::CarModel carModel = schema::CarModel::None;
    int carLevel = 0;
    float time = 0;               // seconds
    float trackCompletition = 0;  // percent
    float speed = 0;              // km/h
  };

  // The time of the median run in seconds. Runs and time limit are those above unless they are given.
  float SimulateForPlayer();
  float SimulateForCar(const OwnedCar& car, int runs = 0, int timeLimit = 0);

  // --- of the last simulation ---
  float SimulationTime() const { return _simulationData.empty() ? -1 : _simulationData.back().time; }
  const std::vector<Data>& SimulationResult() const { return _simulationData; }
  const std::vector<Data>& SimulationResultPrevious() const { return _simulationDataPrevious; }
  bool IsSimulationValid() const { return _isSimulationValid; }  // the finish was reached in time
  // Between slowest and fastest run, seconds.
  float SimulationDeviation() const { return _simulationDeviation; }
  float AccelTime(float goalSpeed) const;  // seconds to so many km/h, -1 when it isn't reached

  void DestroyScene();  // the copy is kept for the next simulation until then
  static bool IsSimulating() { return RaceRole::Current().isSimulatingTrack; }
  // No object counts as one: the car of a run starts by the state that it is given, not by the race's clock.
  static bool IsSimulationObject(const SceneObject&) { return false; }

  void OnBeforeDestroy() override { DestroyScene(); }
  static void Describe(FieldTable& table);

 private:
  struct Run {
    std::vector<Data> data;
    bool isValid = true;
  };
  void CreateScene();
  SceneObject& CreateRoot(std::string name);
  void CreatePowerups();
  Run Simulate(const OwnedCar& profileCar, int timeLimit);
  CarController& SpawnCar(const OwnedCar& profileCar, Participant& driver);
  void SetupInitialState(CarController& car);
  void Tick(CarController& car);
  void SimulatePlayerInput(CarController& car, float time) const;
  void OnFinish(CarController&) { _isFinishReached = true; }

  std::shared_ptr<Scene> _scene;
  Ref<SceneObject> _track, _powerups;  // its roots, active during a run
  std::vector<Data> _simulationData, _simulationDataPrevious;
  bool _isSimulationValid = false;
  float _simulationDeviation = 0;
  bool _isFinishReached = false;
};

}  // namespace zr
