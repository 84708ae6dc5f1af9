#pragma once

#include "platform/core/notification.h"
#include "race/net/u_network.h"

namespace zr {

enum class StateChange {
  OnActivate,    // from false to true
  OnDeactivate,  // from true to false
  OnAddBoost,    // whenever it is true
};

// Remembers a condition and tells its listeners when it changes in one way. Silent during a re-simulation, which also
// leaves what it remembers alone.
template <StateChange change, class Argument>
class StateView : public Notification<Argument> {
 public:
  void InvokeIfNeeded(bool value, Argument argument) { InvokeIfNeeded(_previousState, value, argument); }
  void InvokeIfNeeded(bool oldValue, bool value, Argument argument) {
    if (UNetwork::IsSimulation()) return;
    bool passes = change == StateChange::OnActivate     ? !oldValue && value
                  : change == StateChange::OnDeactivate ? oldValue && !value
                                                        : value;
    if (passes) this->SafetyInvoke(argument);
    _previousState = value;
  }

 private:
  bool _previousState = false;
};

}  // namespace zr
