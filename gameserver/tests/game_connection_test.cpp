/*
 * Starts the game's world against a server on a local port and checks what survives a restart.
 * StartGame builds the world and its singletons, connects and runs frames until the profile is
 * synchronised; the test then changes the account, waits until it is saved and starts again.
 * Server and device keep their data in separate folders, so one side can lose its file while the
 * other keeps its own.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "foundation/settings/network_settings.h"
#include "gameserver/core/game_server.h"
#include "platform/content/storage.h"
#include "platform/core/application.h"
#include "platform/scene/world.h"
#include "schema/types/cars.h"
#include "schema/types/common.h"
#include "schema/types/economy.h"
#include "server/calls/account_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "server/profile/refillable_resource.h"
#include "server/tests/stub_server.h"
#include "testing/temporary_folder.h"

// The game's own connection and profile with the game server, over a real socket.

namespace zr {
namespace {

namespace fs = std::filesystem;

class GameConnectionTest : public testing::Test {
 protected:
  GameConnectionTest() {
    fs::create_directory(folder.Path() / "server");
    // Port 0 lets the system choose a free one, which StartGame then asks the server for.
    server =
        std::make_unique<GameServer>(GameServer::Settings{.port = 0, .dataFolder = folder.Path() / "server"});
  }

  // A start of the game, up to its first synchronisation.
  void StartGame() {
    // The old world has to be gone before the new one is built. With the assignment below alone,
    // both would exist for a moment, and they use the same folder and singletons.
    world = nullptr;
    world = std::make_unique<World>(World::Settings{.dataFolder = folder.Path() / "device"});
    NetworkSettings& settings = NetworkSettings::Instance();
    settings.serverType = NetworkSettings::ServerType::Dev;
    settings.servers = {
        {.type = settings.serverType, .url = Format("ws://127.0.0.1:{0}/api", server->Port())}};
    SceneObject& object = SceneObject::Create("singletons");
    IInitializable* singletons[] = {&object.Add<RemotePrefabsManager>(), &object.Add<Profile>()};
    // Both singletons are initialised before either gets its LateInit, so the later step can rely
    // on the other one.
    for (IInitializable* singleton : singletons) singleton->Init();
    for (IInitializable* singleton : singletons) singleton->LateInit();
    Network().Connect();
    ASSERT_TRUE(Frames([] { return ProfileSaveLoad::wasSync; }));
  }
  // Waiting has to run the world's frames, 20 ms each, since the game gets on only through them.
  bool Frames(const std::function<bool()>& condition) {
    return Until([this] { world->Frame(0.02); }, condition);
  }
  NetworkServiceManager& Network() { return *NetworkServiceManager::Instance(); }
  Profile& Player() { return *Profile::Instance(); }

  // Members are destroyed from the last to the first: the world goes before the server it talks
  // to, and the folder goes last.
  TemporaryFolder folder;
  std::unique_ptr<GameServer> server;
  std::unique_ptr<World> world;
};

TEST_F(GameConnectionTest, NewPlayerRegistersAndASecondStartLogsIn) {
  StartGame();
  // A copy, because the next StartGame destroys the profile it is read from.
  schema::Bytes id = Player().profile.id;
  EXPECT_EQ(id.size(), 16u);
  ASSERT_EQ(Player().CarList().size(), 1u);
  EXPECT_EQ(Player().Fleets().CurrentFleet().CurrentCar()->id, "Slugward_V02");
  EXPECT_EQ(Profile::Coins(), 100);
  EXPECT_EQ(Player().Tickets().Current(), 10);
  EXPECT_EQ(Player().Tickets().TimeRemainSingle(), 0);
  EXPECT_EQ(Profile::Client().creationClientVersion, Application::version);
  EXPECT_FALSE(Player().IsAgeChecked());
  EXPECT_EQ(SecretStore::Read("ProfileSecretv2")->size(), 44u);
  // The secret belongs in the secret store and must not turn up in the plain preferences as well.
  EXPECT_FALSE(Preferences::Has("ProfileSecretv2"));

  bool answered = false;
  server::SetAccountAgeType({.accountType = schema::TAccountType::Adult}).OnResult([&] { answered = true; });
  EXPECT_TRUE(Frames([&] { return answered; }));
  EXPECT_TRUE(Player().IsAgeChecked());
  Player().UpdateStatsOnRaceStart();
  // Without this wait the restart could come before the race is saved, and the count of 1 expected
  // below would be missing.
  EXPECT_TRUE(Frames([&] { return Player().Saved() && Player().SavingAllowed(); }));

  StartGame();
  EXPECT_EQ(*Player().profile.id, id);
  EXPECT_TRUE(Player().IsAgeChecked());
  EXPECT_EQ(Profile::Client().stats->raceCount, 1);

  // The device's file is lost: the server still has everything.
  fs::remove(folder.Path() / "device/SaveDataV31.bin");
  // The same id shows that the device logged in again instead of registering, so the login data
  // doesn't depend on the removed file.
  StartGame();
  EXPECT_EQ(*Player().profile.id, id);
  EXPECT_EQ(Profile::Client().stats->raceCount, 1);
}

}  // namespace
}  // namespace zr
