#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "foundation/time/unbiased_time.h"
#include "gameserver/online/race_hosting.h"

namespace zr {

// A game server for one machine: accounts, profiles and the configuration over the game's own frames on one port, where
// it also tells whether it is up ("/status": 200, or 503 while maintenance is on).
//
// Calls of all players are carried out one after the other on the server's own thread, each in one transaction that ends
// before the reply goes out. A call that is repeated after a lost connection is carried out once.
class GameServer {
 public:
  struct Settings {
    uint16_t port = 8080;    // 0: any free one
    std::string dataFolder;  // holds the database, and the file "maintenance" while there is some
    std::string contentFolder = "content";  // with the configuration's text
    std::function<DateTime()> clock;        // the machine's when there is none; called on the server's thread
    std::string address = "127.0.0.1";      // to listen on
    std::string certificateFile, keyFile;   // PEM, to take encrypted connections too
    bool developer = false;                 // answers the cheat and test calls
    bool hasLimitedTimeEvents = true;
    std::optional<uint64_t> seed;  // makes the draws of boxes, tasks and deals repeatable
    // After which a connection that has not logged in is dropped.
    std::chrono::milliseconds loginTime{10'000};
    std::chrono::milliseconds tickInterval{1'000};
    RaceHostingSettings raceHosting;
  };

  explicit GameServer(Settings settings);  // throws when the port is taken or the configuration is damaged
  ~GameServer();

  uint16_t Port() const;
  bool EndRaces();  // starts no further ones, and tells whether nobody who is online drives in one any more

 private:
  class State;
  std::unique_ptr<State> _state;
};

}  // namespace zr
