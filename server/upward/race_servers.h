#pragma once

#include <functional>
#include <string>

#include "foundation/upward.h"
#include "schema/containers.h"

namespace zr {

// The network of race servers, as matchmaking and the leagues use it.
class RaceServers {
 public:
  class Absent;
  virtual ~RaceServers() = default;

  virtual schema::Map<std::string, int32_t> Pings() const = 0;  // milliseconds by region
  virtual void JoinToServer(const std::string& host, int port, const std::string& playerSessionId,
                            const std::string& playerId) = 0;
  virtual bool IsSearching() const = 0;  // and goes to the race that is found
  virtual void CancelMatching(std::function<void(bool isCancelled)> onDone) = 0;  // `onDone` may be empty
};

class RaceServers::Absent : public RaceServers {
  schema::Map<std::string, int32_t> Pings() const override { return {}; }
  void JoinToServer(const std::string&, int, const std::string&, const std::string&) override {}
  bool IsSearching() const override { return false; }
  void CancelMatching(std::function<void(bool)> onDone) override {
    if (onDone) onDone(true);
  }
};

}  // namespace zr
