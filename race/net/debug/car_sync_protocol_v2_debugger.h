#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "race/car/state/car_inputs.h"
#include "race/car/state/car_state.h"
#include "race/net/debug/network_simulation_debugger.h"

namespace zr {

// Keeps named states of one car and its input, tick by tick, so that a developer can lay what the client, its
// re-simulation and the race server saw side by side. A car has one only when somebody adds it, and it changes nothing in
// the race. A full recording takes no new ticks.
class CarSyncProtocolV2Debugger : public Component {
 public:
  static constexpr size_t maxFrames = 15'000;
  static constexpr std::string_view ResimulationTag = "Resim";

  struct Frame {
    int tick = 0;
    std::optional<CarClientInput> controllInput;
    int lastInputTick = 0;
    std::map<std::string, CarState> states;
  };

  // --- recording ---
  void StartNewFrame(int tick);  // unless there is one for that tick
  void SetStateData(int tick, const CarState& state, const std::string& name);
  void SetClientData(int tick, const CarState& clientState);
  void SetServerData(int tick, const CarState& serverState);
  void SetSimulationData(int tick, const CarState& simulated, const CarState& source);
  void SetControllInput(const CarClientInput& input, int lastInputTick);  // of the newest frame
  void OverrideControllInput(const CarClientInput& input, int tick, bool isPlayer);
  void Clear() { _frames.clear(); }

  // Records a state from anywhere in a car's step, if its object has a debugger. The name gets the role and the run.
  static void LogDebugState(const SceneObject& car, const CarState& state, std::string_view name);
  static std::string GetId(std::string_view name);
  static void SetDebugSimulationTag(int startTick, int currentTick);
  static void SetLogTick(int tick);  // under which LogDebugState records in an offline race

  // --- looking at it ---
  static int& DebuggerIndex();  // the frame to look at; below 0 the newest
  int CurrentIndex() const;
  const Frame* CurrentFrame() const { return GetFrameWithOffset(0); }
  const Frame* GetFrameWithOffset(int offset) const;  // null outside the recording
  int GetIndexFrameByTick(int tick) const;            // -1 without one
  // The nearest frame in the direction of `offset` that has another input; `index` itself without one.
  int GetIndexFrameByInput(int index, int offset) const;

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable&) {}

 private:
  void OnTickStep(NetworkSimulationDebugger::Step step, const CarController& car);
  int FrameCount() const { return static_cast<int>(_frames.size()); }
  Frame* FindFrame(int tick);

  std::vector<Frame> _frames;
};

}  // namespace zr
