#pragma once

#include "platform/core/notification.h"

namespace zr {

// What the services hear of the screen that asks a new player's age.
struct AgeGate {
  static inline Notification<> onSetAge;  // the game server has accepted the age, and the profile holds it
};

}  // namespace zr
