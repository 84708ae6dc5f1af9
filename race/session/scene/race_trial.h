#pragma once

#include <string>

namespace zr {

// Runs a race of the race list on its own, to try it: the game starts without a game server and goes from its first
// scene straight into the race. A player without a car gets the default one.
class RaceTrial {
 public:
  // Before the first scene is loaded. Throws std::invalid_argument for a code name that the race list doesn't have.
  static void Request(const std::string& codeName, bool autopilot);
  static bool StartIfRequested();  // by the first scene, in place of the usual start
  static bool IsRunning();
};

}  // namespace zr
