#pragma once

#include "platform/life.h"

namespace zr {

// How lower layers ask or tell something of a higher one. `Interface` is declared where it is asked, and its own
// functions give the harmless answers; the higher layer derives from it and offers itself while it lives.
//
//   if (Upward<TutorialState>::Get().EnableTutorial()) ...
//   Upward<TutorialState>::Offer(this);  // in the singleton's Init; ends with its life
template <class Interface>
class Upward {
 public:
  static Interface& Get() {
    static Interface harmless;
    Interface* answering = _answering.Get();
    return answering ? *answering : harmless;
  }
  template <class Owner>
  static void Offer(Owner* owner) {
    _answering = Ref<Interface>(owner, owner->Life());
  }

 private:
  static inline Ref<Interface> _answering;
};

}  // namespace zr
