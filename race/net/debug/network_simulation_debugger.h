#pragma once

#include "platform/core/notification.h"

namespace zr {

class CarController;

// Where a car's tick can be looked at, also when it is run again: whoever looks for the first difference between a client
// and the race server adds a CarSyncProtocolV2Debugger to the car, which records its state at each of these points. The
// numbers between them are free for further points while one searches.
struct NetworkSimulationDebugger {
  enum class Step { Source = 0, AfterJump = 11, AfterUpdateTickImpl = 15 };

  static inline Notification<Step, const CarController&> onStep;
  static void AddStep(Step step, const CarController& car) { onStep.SafetyInvoke(step, car); }
};

}  // namespace zr
