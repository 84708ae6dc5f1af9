#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/scene/routine.h"

namespace zr {

// Owns the routines that run in a world and gives each its steps, in the order in which they were started.
class RoutineRunner {
 public:
  void Start(Component& host, Routine routine);  // with its first step
  void StopAll(const Component& host);
  // Returns the routine that the wait refers to if it has not been started yet, and an empty routine for every other
  // wait.
  static Routine NewlyAwaited(const Wait& wait);

  // One pass over the waiting routines: NextFrame (with everything that is asked once a frame), EndOfStep or EndOfFrame.
  void Run(Wait::Kind phase);

 private:
  void Resume(std::shared_ptr<RoutineState> state);
  bool IsDue(const RoutineState& state, Wait::Kind phase) const;

  std::vector<std::shared_ptr<RoutineState>> _running;
  int64_t _pass = 0;  // counts passes, so that a wait never ends in the pass in which it began
};

}  // namespace zr
