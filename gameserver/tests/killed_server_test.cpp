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
    EXPECT_TRUE(Until([&] { device.client.Update(0.3f); }, [&] { return answered == sent; }));
    schema::TSyncResponse sync = device.Call<schema::TRpcMethod::sync>();
    EXPECT_EQ(sync.profile->clientPart->lastSaveTimestamp, sent);
    EXPECT_EQ(sync.profile->version->lastPersisted, lastPersisted);
  }
  server = nullptr;
  fs::remove_all(folder);
}

// On request: --gtest_also_run_disabled_tests --gtest_filter=*Soak*
TEST(KilledServer, DISABLED_SoakOf50Players) {
  using Clock = std::chrono::steady_clock;
  constexpr int players = 50, saves = 200;
  std::string folder = fs::temp_directory_path() / "soakXXXXXX";
  mkdtemp(folder.data());
  ServerProcess server(folder, 0);
  std::vector<std::unique_ptr<Device>> devices;
  std::vector<double> milliseconds;
  int finished = 0;
  std::function<void(Device&, int)> save = [&](Device& device, int left) {
    if (left == 0) {
      finished++;
      return;
    }
    auto start = Clock::now();
    device.client
        .Send<schema::TRpcMethod::save>({.clientProfile = schema::ClientProfile{.lastSaveTimestamp = left}})
        .Then([&, start, left](const schema::TSaveResponse&) {
          milliseconds.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
          save(device, left - 1);
        });
  };
  auto start = Clock::now();
  for (int i = 0; i < players; i++) save(*devices.emplace_back(std::make_unique<Device>(server.port)), saves);
  while (finished < players && Clock::now() - start < std::chrono::minutes(2))
    for (auto& device : devices) device->client.Update(0.0001f);
  double seconds = std::chrono::duration<double>(Clock::now() - start).count();
  ASSERT_EQ(finished, players);
  for (auto& device : devices) {
    EXPECT_EQ(device->Call<schema::TRpcMethod::sync>().profile->clientPart->lastSaveTimestamp, 1);
  }
  std::ranges::sort(milliseconds);
  std::printf("%.0f calls a second, the slowest hundredth takes %.1f ms or more\n",
              double(milliseconds.size()) / seconds, milliseconds[milliseconds.size() * 99 / 100]);
  fs::remove_all(folder);
}

}  // namespace
}  // namespace zr
