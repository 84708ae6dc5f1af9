#pragma once

#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_startup_rpm_manager.h"
#include "race/car/controller/surface_override_effect.h"
#include "race/car/input/car_input.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/rating/car_stats.h"
#include "race/car/rating/car_tuning.h"
#include "race/net/cars/u_network_car_reconciliation.h"

namespace zr {

// What a car's step reads and writes, and the parts that run it. Only this folder sees it: what uses cars doesn't depend
// on how they are simulated.
struct CarController::Step {
  explicit Step(CarController& car) : input(car) {}

  // --- records ---
  CarState state, previousState;                // now, and at the start of the last tick
  CarPersistentState persistentState;           // figures of the car that its driver brought
  CarClientInput clientInput, lastClientInput;  // what the driver asks in this tick and asked in the last one
  CarClientInput netClientInput;                // of the last frame, on a connected client
  CarServerInput serverInput, lastServerInput;  // what everything else asks
  UNetworkCarReconciliation reconciliation;     // with the race server
  CarStats stats;                               // of the driver's car
  SurfaceOverrideEffect overrideSurfaceEffect;

  // --- parts, in the order of a tick ---
  CarInput input;                   // from gestures to clientInput
  CarStartupRpmManager launch;      // the start minigame
  CarNetworkProcessor processor;    // from both inputs to new state and requests to CarPhysics
  CarHandlingProcessor handling;    // its steering
  CarBoostInputManager boost;       // the nitro that the driver has left
  CarDriftBonusManager driftBonus;  // what his drifts are worth
};

}  // namespace zr
