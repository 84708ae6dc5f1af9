#pragma once

#include <atomic>
#include <chrono>
#include <map>
#include <memory>
#include <string>

namespace zr {

class RaceServerProcess;

// How this game server runs online races.
struct RaceHostingSettings {
  int mostRaceServers = 0;  // at one time; with 0 all races are offline
  std::string program;      // the game, which is also the race server
  std::string listenAddress = "127.0.0.1";
  // For players from outside this machine's network. Empty: the address under which each has reached the game server.
  std::string publicAddress;
  int firstPort = 0;                   // of `mostRaceServers` UDP ports in a row; 0: any free ones
  std::chrono::seconds searchTime{5};  // for which a race waits for more players
};

// The running race servers. Unlike the rest of the server's state they can't be taken back with a call that fails.
struct RaceHosting {
  RaceHostingSettings settings;
  std::map<std::string, std::shared_ptr<RaceServerProcess>> processes;  // by the id of the match
  std::map<std::string, std::string>
      reachedHosts;                    // under which each account that is online has reached this server
  std::atomic<bool> isInUse = false;   // by players who are online; as of the last tick
  std::atomic<bool> isEnding = false;  // no further races
  int failedStarts = 0;                // of race servers, since one has started
  std::chrono::steady_clock::time_point lastFailedStart;
};

}  // namespace zr
