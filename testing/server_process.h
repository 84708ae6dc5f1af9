#pragma once

#include <sys/types.h>

#include <cstdint>
#include <string>
#include <vector>

namespace zr {

// The real game server as a process of its own. It listens when the constructor returns, and is killed without
// warning when this goes.
class ServerProcess {
 public:
  // `folder` holds the accounts. Port 0 takes a free one. `options` are further command-line arguments.
  ServerProcess(const std::string& folder, uint16_t port, std::vector<std::string> options = {});
  ServerProcess(const ServerProcess&) = delete;
  ~ServerProcess();

  // On hold it takes no request and gives no answer.
  void SetOnHold(bool isOnHold) const;

  uint16_t port = 0;

 private:
  pid_t _process = 0;
};

}  // namespace zr
