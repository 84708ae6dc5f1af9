#pragma once

#include "platform/core/world_state.h"

namespace zr {

// Which of a scene's optional content is loaded.
class StrippingSettings {
 public:
  // Set from the device's memory at the start, and then by the quality profile.
  static bool ShouldLoadObstacles() { return WorldState<Switches>().shouldLoadObstacles; }
  static void SetShouldLoadObstacles(bool load) { WorldState<Switches>().shouldLoadObstacles = load; }

 private:
  struct Switches {
    bool shouldLoadObstacles = false;
  };
};

}  // namespace zr
