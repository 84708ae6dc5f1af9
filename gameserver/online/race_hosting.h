#pragma once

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
  std::string publicAddress;           // that players are given; empty: the one that it listens on
  int firstPort = 0;                   // of `mostRaceServers` UDP ports in a row; 0: any free ones
  std::chrono::seconds searchTime{5};  // for which a race waits for more players

  const std::string& Host() const { return publicAddress.empty() ? listenAddress : publicAddress; }
};

// The running race servers. Unlike the rest of the server's state they can't be taken back with a call that fails.
struct RaceHosting {
  RaceHostingSettings settings;
  std::map<std::string, std::shared_ptr<RaceServerProcess>> processes;  // by the id of the match
};

}  // namespace zr
