#pragma once

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

// When traps begin and end, for the city map. The traps raise these; what they do to cars is in
// track_events.h.
struct TrapStates {
  static inline Notification<> onGorvakActivate, onGorvakDeactivate, onTaxiActivate, onTaxiDeactivate;
  static inline Notification<SceneObject& /*gator*/> onGatorActivate, onGatorDeactivate;
  static inline Notification<> onPhantomDogActivate, onPhantomDogDeactivate;
  static inline Ref<SceneObject> phantomDogBody;  // while that trap is active
};

}  // namespace zr
