#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "gameserver/tests/device.h"
#include "testing/server_process.h"

namespace zr {
namespace {

namespace fs = std::filesystem;

TEST(KilledServer, KeepsWhatItAnsweredAndCarriesOutTheRestOnce) {
  std::string folder = fs::temp_directory_path() / "killedXXXXXX";
  mkdtemp(folder.data());
  auto server = std::make_unique<ServerProcess>(folder, 0);
  uint16_t port = server->port;
  Device device(port);
  int64_t answered = 0, sent = 0, lastPersisted = 0;
  device.Call<schema::TRpcMethod::get_time>();
  for (int round = 0; round < 3; round++) {
    // Saves follow each other without a pause, so that the end comes in the middle of one.
    for (int i = 0; i < 20; i++) {
      device.client
          .Send<schema::TRpcMethod::save>(
              {.clientProfile = schema::ClientProfile{.lastSaveTimestamp = ++sent}})
          .Then([&](const schema::TSaveResponse& reply) {
            answered++;
            EXPECT_GT(reply.profileLastPersisted, lastPersisted);  // in order, and none twice
            lastPersisted = reply.profileLastPersisted;
          });
    }
    Until([&] { device.client.Update(0.01f); }, [&] { return answered > round * 20 + 5; });
    server = nullptr;
    server = std::make_unique<ServerProcess>(folder, port);
    // The pauses between attempts are skipped, but the clock must not run out while a slow server works.
    EXPECT_TRUE(Until([&] { device.client.Update(device.client.IsAwaitingServer() ? 0.001f : 0.3f); },
                      [&] { return answered == sent; }));
    schema::TSyncResponse sync = device.Call<schema::TRpcMethod::sync>();
    EXPECT_EQ(sync.profile->clientPart->lastSaveTimestamp, sent);
    EXPECT_EQ(sync.profile->version->lastPersisted, lastPersisted);
  }
  server = nullptr;
  fs::remove_all(folder);
}

}  // namespace
}  // namespace zr
