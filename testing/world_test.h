#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/scene/world.h"
#include "testing/log_watcher.h"
#include "testing/server_process.h"
#include "testing/temporary_folder.h"

namespace zr {

// The fixture of every test that needs a world: the shipped content, a temporary data folder, a seeded random source,
// a real game server on request, and a log watcher that fails the test on any error that it did not expect.
class WorldTest : public testing::Test {
 protected:
  static constexpr double frameSeconds = 0.02;  // one physics step

  enum class Content { Shipped, Own };  // Own starts empty; the test fills it with Write
  explicit WorldTest(Content content = Content::Shipped);

  void Write(const std::string& contentFile, std::string_view text) { ownContent.Write(contentFile, text); }

  void Frames(int count, double seconds = frameSeconds);
  // One of them. A test whose game races online keeps it in step with the race server here.
  virtual void Frame(double seconds) { world.Frame(seconds); }
  // Runs frames until the condition holds; false when it doesn't within that many seconds of the game's time. Frames
  // slow down while the game waits for its server, so that a busy machine makes no call time out.
  [[nodiscard]] bool FramesUntil(const std::function<bool()>& condition, double seconds = 60);

  // Starts a game server and points the game at it. After StopServer it comes back on the same port with the same
  // accounts, for example with other options.
  void StartServer(std::vector<std::string> options = {});
  void StopServer() { _server = nullptr; }
  void SetServerOnHold(bool isOnHold) { _server->SetOnHold(isOnHold); }
  // Starts the whole game from its first scene, with a game server, and runs it until the garage stands.
  void StartGame(std::vector<std::string> serverOptions = {});
  // The same for a player who has been at it for some weeks: several cars, money, trophies and boxes.
  void StartMidGame();

  LogWatcher log;  // declared first, so that it also sees the world end
  TemporaryFolder ownContent;

 private:
  TemporaryFolder _accounts;
  std::unique_ptr<ServerProcess> _server;
  uint16_t _port = 0;

 protected:
  World world;
};

class OwnContentTest : public WorldTest {
 protected:
  OwnContentTest() : WorldTest(Content::Own) {}
};

}  // namespace zr
