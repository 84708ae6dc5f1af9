#pragma once

#include <vector>

#include "platform/core/world_state.h"
#include "platform/scene/object.h"

namespace zr {

// Lets several components of one kind exist while only one is enabled: enabling another one switches the current one
// off, and it comes back when that other one is disabled.
template <class T>
class SingletonStack {
 public:
  // Called first when `current` is enabled, with the instance that is in charge so far.
  static void BeforeOnEnable(T& current, Ref<T> instance) {
    State& state = WorldState<State>();
    if (state.inProcess || !instance || instance == &current) return;
    state.displaced.push_back(instance);
    SetEnabled(*instance, false);
  }

  // Called when the one in charge has been disabled and has given up its place.
  static void AfterOnDisable() {
    State& state = WorldState<State>();
    while (!state.inProcess && !state.displaced.empty()) {
      const Ref<T> earlier = state.displaced.back();
      state.displaced.pop_back();
      if (earlier && earlier->Object().IsActiveInHierarchy()) return SetEnabled(*earlier, true);
    }
  }

  static void SetEnabled(T& component, bool enable) {
    WorldState<State>().inProcess = true;
    component.SetEnabled(enable);
    WorldState<State>().inProcess = false;
  }

 private:
  struct State {
    std::vector<Ref<T>> displaced;  // the most recent last
    bool inProcess = false;         // the stack itself is switching a component
  };
};

}  // namespace zr
