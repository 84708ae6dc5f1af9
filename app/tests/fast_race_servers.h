#pragma once

#include <chrono>
#include <string>
#include <thread>
#include <vector>

#include "app/pacer.h"
#include "app/tests/game_process.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/scene/world.h"
#include "race/net/session/u_network_time.h"
#include "race/net/u_network.h"
#include "server/facade/network_service_manager.h"

namespace zr {

// Real race servers for the game server of a test. Their races run several times as fast as the wall clock, which is all
// that the processes have in common, so the test's game has to pass its frames through this.
class FastRaceServers {
 public:
#ifdef __SANITIZE_ADDRESS__
  static constexpr int speed = 1;  // the checks leave no time for more
#else
  static constexpr int speed = 6;
#endif

  // `options` go to each race server.
  explicit FastRaceServers(const std::string& options = {}) {
    _folder.Write(
        "race",
        Format("#!/bin/bash\necho $$ >{0}/pid\nexec '{1}' \"$@\" --speed {2} {3} > >(tee {0}/reports)\n",
               _folder.Path().string(), GameProcess::Program(), speed, options));
    std::filesystem::permissions(_folder.Path() / "race", std::filesystem::perms::owner_all);
  }

  std::vector<std::string> GameServerOptions(int searchSeconds) const {
    return {"--race-servers", "2",
            "--race-program", _folder.Path() / "race",
            "--search-time",  std::to_string(searchSeconds)};
  }

  // Of the race server that started last: its process, and what it has told the game server.
  pid_t Process() const { return std::stoi(TextOfFile(_folder.Path() / "pid")); }
  std::string Reports() const { return TextOfFile(_folder.Path() / "reports"); }

  void Frame(World& world, double seconds) {
    if (UNetwork::IsClient() && !NetworkServiceManager::IsAwaitingServer())
      return world.Frame(_pacer.NextFrame(seconds, Time::longestFrame));
    if (UNetwork::IsClient()) std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
    world.Frame(seconds);
    if (!UNetwork::IsClient()) _pacer.ForgetLostTime();
  }

 private:
  TemporaryFolder _folder = TemporaryFolder::ForScripts();
  Pacer _pacer{speed};
};

}  // namespace zr
