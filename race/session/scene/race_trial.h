#pragma once

#include <string>
#include <vector>

#include "schema/enumerations/common.h"

namespace zr {

// Runs a race on its own, to try it: the game starts without a game server and goes from its first scene straight into
// the race. It is one of the race list, by its code name, or of the campaign, by its id in content/prefabs/campaign.json.
class RaceTrial {
 public:
  static std::vector<std::string> Races();
  // Before the first scene is loaded. Throws std::invalid_argument when there is no such race. Without a car the player
  // drives his own or, if he has none, the default one.
  static void Request(const std::string& race, bool autopilot,
                      schema::CarBaseId car = schema::CarBaseId::None);
  static bool StartIfRequested();  // by the first scene, in place of the usual start
  static bool IsRunning();
};

}  // namespace zr
