#pragma once

#include <vector>

#include "race/net/resim/sample.h"

namespace zr {

class SimulationScene;

// Divides a number of ticks as evenly as possible among some steps. The first steps take the extra ticks.
class DistributedFramesCounter {
 public:
  void Init(int ticks, int numFrames) {
    _mainTicks = ticks / numFrames;
    _reminderTicks = ticks % numFrames;
  }
  int TicksForFrame() { return _mainTicks + (_reminderTicks-- > 0 ? 1 : 0); }

 private:
  int _mainTicks = 0, _reminderTicks = 0;
};

struct SimulationUtils {
  // Runs the car's own step on the sample. The simulation scene has to move the body afterwards.
  static void SimulateOneTick(UNetworkPhysics::Sample& sample, int tick);
  static void ApplySample(
      UNetworkPhysics::Sample& sample);  // corrects the car with what the sample has reached
};

// Carries the race server's states of some cars forward to the present, and corrects the cars with the outcome. One run is
// spread over five physics steps, and aims at the tick of the last of them:
//
//   1. Reset, AddCar for each car, CleanUpAfterAllCarsAdded, Prepare.
//   2. FixedUpdate in this step and the following ones, until IsIdle.
//
// While a past tick runs, UNetwork::ClientTick gives that tick, and each car's State is that of its sample.
class ScatteredSimulation {
 public:
  static constexpr int numTicksToScatterSimulation = 5;

  ScatteredSimulation(SimulationScene& scene, SimulationSampleStorage& storage)
      : _scene(scene), _samplesStorage(storage) {}

  void Reset(int startTick);
  void AddCar(CarSyncProtocolV2& protocol);
  void CleanUpAfterAllCarsAdded();
  void Prepare(int currentTick);
  void FixedUpdate();
  void ApplyIfNeeded();  // ends a run that has reached its last tick
  bool IsIdle() const { return !_isActive; }

  // For a car that has just spawned: it and the cars of the last run reach `endTick` inside the call.
  void AddCarAndResimulateAtOnce(CarSyncProtocolV2& car, int newCarTick, int endTick);
  void RemoveCar(const CarSyncProtocolV2& protocol);
  void ForceStop() { _isActive = false; }
  void Destroy();  // frees all samples

 private:
  using Sample = UNetworkPhysics::Sample;

  void SimulateUpTo(int tick);
  void SimulateTick(int tick);
  void Finish();

  SimulationScene& _scene;
  SimulationSampleStorage& _samplesStorage;
  DistributedFramesCounter _framesCounter;
  int _startTick = 0;                 // of the server's states
  int _endTick = 0;                   // the run ends when it is reached
  int _currentTick = 0;               // to be simulated next
  int _tickOfResilmulationStart = 0;  // the client tick in which the run was planned
  bool _isActive = false;
  std::vector<Sample*> _simulatedCars;  // owned by the storage
  std::vector<Sample*> _cachedCars;     // of the last run, kept for the next
};

}  // namespace zr
