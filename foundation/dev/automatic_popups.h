#pragma once

#include "platform/core/world_state.h"

namespace zr {

// Whether offers, news and announcements open by themselves, as they do for a player. Tests, scripts and the gallery go
// through the menus by named taps, so they leave this off; new content is then unlocked without its announcement.
struct AutomaticPopups {
  bool areOn = false;

  static bool AreOn() { return WorldState<AutomaticPopups>().areOn; }
  static void SetOn(bool on) { WorldState<AutomaticPopups>().areOn = on; }
};

}  // namespace zr
