#pragma once

#include "platform/core/notification.h"
#include "race/car/state/tell_others.h"

namespace zr {

enum class StateChange {
  OnActivate,    // from false to true
  OnDeactivate,  // from true to false
  OnAddBoost,    // whenever it is true
};

// Remembers a condition and tells its listeners when it changes in one way. A tick that is run again neither tells them
// nor changes what it remembers.
template <StateChange change, class Argument>
class StateView : public Notification<Argument> {
 public:
  void InvokeIfNeeded(bool value, Argument argument) { InvokeIfNeeded(_previousState, value, argument); }
  void InvokeIfNeeded(bool oldValue, bool value, Argument argument) {
    TellOthers([&] {
      bool passes = change == StateChange::OnActivate     ? !oldValue && value
                    : change == StateChange::OnDeactivate ? oldValue && !value
                                                          : value;
      if (passes) this->SafetyInvoke(argument);
      _previousState = value;
    });
  }

 private:
  bool _previousState = false;
};

}  // namespace zr
