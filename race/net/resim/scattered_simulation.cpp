/*
 * Runs cars again from the server's states, a few ticks per physics step, and hands the results to
 * their protocols. In each tick the cars first compute their own step on their samples, then the
 * scene moves all bodies once; the next tick reads the moved bodies back. Samples of the previous
 * run wait in _cachedCars, so a car that takes part again keeps its sample, and
 * CleanUpAfterAllCarsAdded frees the rest. AddCarAndResimulateAtOnce uses the same tick loop but
 * finishes within the call.
 */
#include "race/net/resim/scattered_simulation.h"

#include <algorithm>
#include <list>

#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/net/cars/car_sync_protocol_v2.h"
#include "race/net/debug/car_sync_protocol_v2_debugger.h"
#include "race/net/resim/simulation_scene.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"

namespace zr {

namespace {

// Whatever happens in a past tick, the present goes on.
struct PastTick {
  PastTick(int runStart, int tick) {
    UNetwork::Ticks().simulationTick = tick;
    CarSyncProtocolV2Debugger::SetDebugSimulationTag(runStart, tick);
  }
  ~PastTick() {
    UNetwork::Ticks().simulationTick = -1;
    CarSyncProtocolV2Debugger::SetDebugSimulationTag(-1, -1);
  }
};

// A sample whose car the network has removed has a null protocol and is not found. It stays in its
// list until the next clean-up frees it.
auto FindSampleOf(std::vector<UNetworkPhysics::Sample*>& samples, const CarSyncProtocolV2& protocol) {
  return std::ranges::find(samples, &protocol,
                           [](const UNetworkPhysics::Sample* sample) { return sample->Protocol().Get(); });
}

}  // namespace

void SimulationUtils::SimulateOneTick(UNetworkPhysics::Sample& sample, int tick) {
  CarState& state = sample.State();
  const Ref<CarSyncProtocolV2> protocol = sample.Protocol();
  const Ref<CarController> car = sample.Car();
  // A car whose state is newer than this tick waits: with a state of tick 103 it sits out 100 to
  // 102.
  if (tick < state.tick || !protocol || !protocol->IsValid() || !car || car->IsDestroy() ||
      car->Player()->isRaceEnded || !car->Player()->isRaceStarted)
    return;
  // In its first tick the body takes over the state. Later the state takes over what the scene
  // made of the body since the last tick.
  if (sample.IsResimulating())
    sample.ReadInputFromRigidbody();
  else
    sample.WriteInputToRigidbody();
  CarClientInput input = protocol->GetClientInput(tick);
  // A copy, because the step writes its result into `state` while it still needs the start, which
  // also goes into the history.
  const CarState before = state;
  car->SimulateFromStateAndInput(before, input, sample.Model(), state);
  sample.AddState(before);
  state.tick = tick + 1;
  // An active ghost passes through other cars but still hits walls. Set before the scene moves the
  // body, so that it applies to this very tick.
  sample.EnableColliders(!(state.ability.type == CarAbilityType::Ghost && state.ability.isActive), true);
}

void SimulationUtils::ApplySample(UNetworkPhysics::Sample& sample) {
  if (sample.IsResimulating() && sample.Protocol()) {
    // The scene has moved the body once more since the last tick read it.
    sample.ReadInputFromRigidbody();
    sample.Protocol()->SetSimulationState(sample.State(), sample.GetFirstState(), true);
  }
  sample.StopResimulating();
}

void ScatteredSimulation::Reset(int startTick) {
  _startTick = startTick;
  _cachedCars.insert(_cachedCars.end(), _simulatedCars.begin(), _simulatedCars.end());
  _simulatedCars.clear();
}

void ScatteredSimulation::AddCar(CarSyncProtocolV2& protocol) {
  if (FindSampleOf(_simulatedCars, protocol) != _simulatedCars.end()) return;
  if (const auto cached = FindSampleOf(_cachedCars, protocol); cached != _cachedCars.end()) {
    _simulatedCars.push_back(*cached);
    _cachedCars.erase(cached);
    // No Setup here: the colliders copied for the last run are kept, and only the state goes back
    // to the server's.
    _simulatedCars.back()->PrepareForSimulating();
  } else {
    _simulatedCars.push_back(&_samplesStorage.GetFreeSample());
    _simulatedCars.back()->Setup(protocol);
  }
}

void ScatteredSimulation::CleanUpAfterAllCarsAdded() {
  for (Sample* sample : _cachedCars) sample->Free();
  _cachedCars.clear();
}

void ScatteredSimulation::Prepare(int currentTick) {
  _tickOfResilmulationStart = currentTick;
  // Planned at tick 1000, the run ends at 1004, the tick of its fifth step. From a start at 985
  // that makes 19 ticks, shared out as 4, 4, 4, 4 and 3.
  _endTick = currentTick + numTicksToScatterSimulation - 1;
  _framesCounter.Init(_endTick - _startTick, numTicksToScatterSimulation);
  _currentTick = _startTick;
  _isActive = _startTick < _endTick && !_simulatedCars.empty();
  if (_isActive) _scene.FollowSources();
}

void ScatteredSimulation::FixedUpdate() {
  if (!_isActive) return;
  SimulateUpTo(std::min(_currentTick + _framesCounter.TicksForFrame(), _endTick));
  ApplyIfNeeded();
}

void ScatteredSimulation::ApplyIfNeeded() {
  if (_isActive && _currentTick >= _endTick) Finish();
}

void ScatteredSimulation::SimulateUpTo(int tick) {
  while (_currentTick < tick) SimulateTick(_currentTick++);
}

void ScatteredSimulation::SimulateTick(int tick) {
  const PastTick past(_tickOfResilmulationStart, tick);
  // Bots steer around each other, so each has to see the others where they were in this tick.
  std::list<ScopedStateBinding> bindings;
  // A list never moves its elements as it grows, so each binding stays where it was made until the
  // tick ends. They are released before `past`, which was declared earlier.
  for (Sample* sample : _simulatedCars)
    if (sample->Car()) bindings.emplace_back(sample->Car()->NetworkProcessor(), sample->State());
  for (size_t i = 0; i < _simulatedCars.size(); ++i)
    SimulationUtils::SimulateOneTick(*_simulatedCars[i], tick);
  _scene.Simulate(Time::Step());
}

void ScatteredSimulation::Finish() {
  _isActive = false;
  // Goes through a copy, so that a RemoveCar during the loop can't invalidate it.
  for (Sample* sample : std::vector(_simulatedCars)) SimulationUtils::ApplySample(*sample);
}

void ScatteredSimulation::AddCarAndResimulateAtOnce(CarSyncProtocolV2& car, int newCarTick, int endTick) {
  // Nobody keeps the inputs of older ticks.
  const int oldestTick = endTick - CarSyncProtocolV2::CLIENT_QUEUE_SIZE;
  newCarTick = std::max(newCarTick, oldestTick);
  if (newCarTick >= endTick) return;
  // The last run began too long ago to be repeated, or after the new car, whose announcement was late. Its cars stay as they
  // are until the next states.
  if (_startTick < oldestTick || _startTick > newCarTick) {
    // Reset only moves the samples to the cache. Left running, their bodies would stand in the new
    // car's way.
    for (Sample* sample : _simulatedCars) sample->StopResimulating();
    Reset(newCarTick);
  }
  _endTick = endTick;
  for (Sample* sample : _simulatedCars) sample->PrepareForSimulating();
  // If the last run began at 90 and the new car starts at 100 with an end at 110, the others
  // repeat 90 to 99 alone, and then all run 100 to 109 together. A run still under way is replaced
  // by this one.
  _currentTick = _simulatedCars.empty() ? newCarTick : _startTick;
  SimulateUpTo(newCarTick);
  AddCar(car);
  SimulateUpTo(endTick);
  Finish();
}

void ScatteredSimulation::RemoveCar(const CarSyncProtocolV2& protocol) {
  const auto found = FindSampleOf(_simulatedCars, protocol);
  if (found == _simulatedCars.end()) return;
  (*found)->StopResimulating();  // or the others would run into its body
  // Cached rather than freed: AddCar can pick it up again, or the next clean-up frees it.
  _cachedCars.push_back(*found);
  _simulatedCars.erase(found);
  if (_simulatedCars.empty()) ForceStop();
}

void ScatteredSimulation::Destroy() {
  ForceStop();
  Reset(0);
  CleanUpAfterAllCarsAdded();
}

}  // namespace zr
