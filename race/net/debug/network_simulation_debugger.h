#pragma once

namespace zr {

class CarController;

// The points of a car's tick at which a debugger can look at its records, to find the first step in which a client and
// the race server disagree. The shipped game records nothing, so the hooks are empty and cost nothing.
struct NetworkSimulationDebugger {
  enum class Step {
    Source,
    AfterSetFlaneSteering,
    AfterRaceState,
    AfterHandlingInput,
    AfterStartUp,
    AfterEngineAcceleration,
    AfterEngine,
    AfterBoost,
    AfterStrafe,
    AfterRoad,
    AfterDrift,
    AfterJump,
    BeforePhysicsUpdateTick,
    AfterSuspensionBind,
    AfterApplyServerInput,
    AfterUpdateTickImpl,
  };

  // The car's network processor is bound to the records of the tick, real or run again.
  static void StartNewSimulation(const CarController&, int /*serverTick*/) {}
  static void AddStep(Step, const CarController*) {}
  static void EndSimulation(const CarController&) {}
};

}  // namespace zr
