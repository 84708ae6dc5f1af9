#pragma once

#include <string>

#include "foundation/scenes/scene_name.h"
#include "foundation/upward.h"

namespace zr {

// Starts and stops the race network.
class NetworkLauncher {
 public:
  class Absent;
  virtual ~NetworkLauncher() = default;

  virtual void Shutdown() = 0;
  virtual bool CreateServer(int port, bool withLocalClient) = 0;
  virtual void LoadLevel(SceneName scene) = 0;  // here and on the clients
  virtual void JoinServer(const std::string& ip, int port) = 0;
  virtual void StartMatching() = 0;  // and shows the search's page
};

class NetworkLauncher::Absent : public NetworkLauncher {
  void Shutdown() override {}
  bool CreateServer(int, bool) override { return false; }
  void LoadLevel(SceneName) override {}
  void JoinServer(const std::string&, int) override {}
  void StartMatching() override {}
};

}  // namespace zr
