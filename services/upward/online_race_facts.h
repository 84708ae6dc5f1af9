#pragma once

#include <string>

#include "foundation/upward.h"
#include "platform/core/notification.h"

namespace zr::schema {
struct TRpcException;
}

namespace zr {

// What analytics read of matchmaking and of the race server that was joined.
class OnlineRaceFacts {
 public:
  class Absent;
  virtual ~OnlineRaceFacts() = default;
  virtual std::string GameSessionId() const = 0;
  virtual std::string GameServerIP() const = 0;
  virtual std::string ServerRegion() const = 0;
  virtual int RTT() const = 0;  // milliseconds

  // NetworkGame raises these when the game server has accepted or refused a matchmaking request.
  static inline Notification<> onMatchmakingStart;
  static inline Notification<const schema::TRpcException&> onMatchmakingError;
  // MatchingScreen raises this when it closes; the flag tells whether the player cancelled.
  static inline Notification<bool> onMatchmakingUserCancel;
};

class OnlineRaceFacts::Absent : public OnlineRaceFacts {
  std::string GameSessionId() const override { return {}; }
  std::string GameServerIP() const override { return {}; }
  std::string ServerRegion() const override { return {}; }
  int RTT() const override { return 0; }
};

}  // namespace zr
