#pragma once

#include <functional>
#include <memory>

#include "platform/core/life.h"

namespace zr {

// Follows the races for something that counts in them. `onStart` runs once when a race is turned on, not again after a
// pause, or at once if one is on already; what it subscribes with the listener ends with that race. `onFinish` runs once if
// the race is driven to its end; with `awaitsResult` only when the winner is known, which a team race may decide later.
class RaceWatch : public Living {
 public:
  RaceWatch(std::function<void(const Living* listener)> onStart, std::function<void()> onFinish,
            bool awaitsResult = false);

 private:
  bool _hasStarted = false;           // in the loaded race scene
  std::unique_ptr<Living> _listener;  // from the start until the finish
};

}  // namespace zr
