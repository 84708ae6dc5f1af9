#pragma once

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class CarController;

// When traps begin and end, for the city map and the screen effects. The traps raise these; what they do to cars is in
// track_events.h.
struct TrapStates {
  enum class EffectType { Burner, Fireball, Nitrogen, Saw, Launcher };

  static inline Notification<> onGorvakActivate, onGorvakDeactivate, onTaxiActivate, onTaxiDeactivate;
  static inline Notification<SceneObject& /*gator*/> onGatorActivate, onGatorDeactivate;
  static inline Notification<> onPhantomDogActivate, onPhantomDogDeactivate;
  static inline Ref<SceneObject> phantomDogBody;  // while that trap is active
  static inline Notification<CarController&, EffectType> onEffectAdded, onEffectRemoved;  // lasting ones
};

}  // namespace zr
