/*
 * Checks the server from outside, over real sockets: logins, names, repeated calls, refusals and
 * maintenance. Most tests speak through ClientDevice; damaged frames need a bare WebSocket, and
 * the status page is asked for over HTTP. The server's clock is a field of the fixture and its
 * data lies in a folder that outlives it, so a test can move time or call Start again and find the
 * same accounts.
 */
#include "gameserver/core/game_server.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "gameserver/tests/device.h"
#include "platform/network/http.h"
#include "platform/network/web_socket.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/account.h"
#include "schema/types/cheats.h"
#include "schema/types/common.h"
#include "schema/types/economy.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"
#include "schema/types/sync.h"
#include "testing/temporary_folder.h"

namespace zr {
namespace {

using schema::TRpcMethod;

class GameServerTest : public testing::Test {
 protected:
  GameServerTest() { Start(); }
  // Replaces the server and keeps the folder, which makes it a restart. The new server exists
  // before the assignment destroys the old one, so port 0 also keeps the two from asking for the
  // same port. Devices made earlier still point to the old port.
  void Start(uint16_t port = 0) {
    // The clock reads the field whenever the server asks, so a change of now reaches a server that
    // is already running.
    server = std::make_unique<GameServer>(
        GameServer::Settings{.port = port, .dataFolder = folder.Path(), .clock = [this] { return now; }});
  }

  // Declared before the server and therefore destroyed after it, as is the time that its clock
  // reads.
  TemporaryFolder folder;
  DateTime now = FromUnixTimeStampSeconds(1'700'000'000);
  std::unique_ptr<GameServer> server;
};

TEST_F(GameServerTest, RegistersLogsInAgainAndKeepsTheProfile) {
  ClientDevice device(server->Port());
  // The clock is set in seconds and the reply is in milliseconds: 1,700,000,000 becomes
  // 1,700,000,000,000.
  EXPECT_EQ(device.Call<TRpcMethod::get_time>().epochMilli, 1'700'000'000'000);
  schema::TSyncResponse first = device.Call<TRpcMethod::sync>();
  EXPECT_EQ(device.id.size(), 16u);
  EXPECT_EQ(first.profile->id, device.id);
  EXPECT_EQ(first.profile->serverPart->cars.size(), 1u);
  EXPECT_EQ(first.profile->serverPart->fund->values[schema::TCashType::Coin], 100);
  EXPECT_GT(first.clientConfig->prefabs->carsDefault.size(), 5u);

  int64_t persisted =
      device.Call<TRpcMethod::save>({.clientProfile = schema::ClientProfile{.lastSaveTimestamp = 5}})
          .profileLastPersisted;
  // The stamp has to grow although the test's clock stands still.
  EXPECT_GT(persisted, *first.profile->version->lastPersisted);
  EXPECT_EQ(device.Call<TRpcMethod::set_account_type>({.accountType = schema::TAccountType::Adult})
                .serverProfile->accountType,
            schema::TAccountType::Adult);

  // From here on the data can come from the folder alone. The second device has nothing but the id
  // and the secret of the first.
  Start();
  ClientDevice again(server->Port());
  again.id = device.id;
  again.secret = device.secret;
  schema::TSyncResponse later =
      again.Call<TRpcMethod::sync>({.configLastPersisted = first.clientConfig->lastPersisted});
  // The device named the configuration it already has, so the server leaves it out of the reply.
  EXPECT_FALSE(later.clientConfig);
  EXPECT_EQ(later.profile->clientPart->lastSaveTimestamp, 5);
  // The account type was set after the save, yet the stamp is still the one of the save.
  EXPECT_EQ(later.profile->version->lastPersisted, persisted);
  EXPECT_EQ(later.profile->serverPart->accountType, schema::TAccountType::Adult);

  ClientDevice thief(server->Port());
  thief.id = device.id;
  // The id exists but the secret isn't its own, so the login fails and the waiting call gets the
  // login's error.
  thief.secret = schema::Bytes(32, 0);
  thief.Call<TRpcMethod::sync>();
  EXPECT_EQ(thief.error, "AuthenticationFailed");
}

TEST_F(GameServerTest, SecondLoginTakesTheAccountOver) {
  ClientDevice old(server->Port());
  std::string token = old.Call<TRpcMethod::gen_auth_token>().token;
  // An unknown token must fail; it must not lead to the registration of a new account.
  ClientDevice wrong(server->Port(), "ABCDEFGH");
  wrong.Call<TRpcMethod::get_time>();
  EXPECT_EQ(wrong.error, "AuthenticationFailed");

  ClientDevice fresh(server->Port(), token);
  fresh.Call<TRpcMethod::get_time>();
  // This device had no id, so it went through registration, and the token led it to the existing
  // account. It gets a secret of its own.
  EXPECT_EQ(fresh.id, old.id);
  EXPECT_NE(fresh.secret, old.secret);
  // The old device is still connected but has lost the account to the newer login. The code is
  // searched for because the error's text may hold more than it.
  old.Call<TRpcMethod::get_time>();
  EXPECT_NE(old.error.find("CONCURRENT_ACCESS"), std::string::npos) << old.error;

  ClientDevice twice(server->Port(), token);
  twice.Call<TRpcMethod::get_time>();
  EXPECT_EQ(twice.error, "AuthenticationFailed");  // a token works once
}

TEST_F(GameServerTest, NamesAreOfTheListAndUnique) {
  // Two devices without an id register two accounts, which is what a clash of names needs.
  ClientDevice one(server->Port()), two(server->Port());
  schema::TGeneratedNameRequest name{.first = "Turbo", .second = "Comet", .number = 7};
  schema::TGeneratedNameResponse reply = one.Call<TRpcMethod::set_generated_name>(name);
  EXPECT_TRUE(reply.ok);
  EXPECT_EQ(reply.serverProfile->name, "TurboComet7");
  reply = two.Call<TRpcMethod::set_generated_name>(name);
  // A taken name is an ordinary reply with ok unset, not an error. It offers numbers that are
  // still free for the same two words, here 1, 2 and 3 because 7 is in use.
  EXPECT_FALSE(reply.ok);
  EXPECT_EQ(*reply.availableNumbers, (std::vector{1, 2, 3}));
  name.first = "'; DROP TABLE accounts; --";
  // The first word isn't on the list, so the name is refused whatever its number.
  EXPECT_FALSE(two.Call<TRpcMethod::set_generated_name>(name).ok);
}

TEST_F(GameServerTest, BadRequestsAreRefusedAndTheConnectionLivesOn) {
  ClientDevice device(server->Port());
  device.Call<TRpcMethod::cheat_add>({.itemId = "Coin#5"});
  EXPECT_NE(device.error.find("Only developers' servers"), std::string::npos) << device.error;
  // The cast puts a number into the request that the server has to turn down before it uses it.
  device.Call<TRpcMethod::set_account_type>({.accountType = static_cast<schema::TAccountType>(9)});
  EXPECT_NE(device.error.find("INVALID_REQUEST"), std::string::npos) << device.error;
  // The same device asks again, so this also shows that the two refusals left its connection
  // usable.
  device.Call<TRpcMethod::get_time>();
  EXPECT_EQ(device.error, "");
}

TEST_F(GameServerTest, DamagedFramesArePassedOver) {
  // The handlers can run on a thread of the socket while the test waits with an empty step, hence
  // the lock and the atomic flags.
  std::mutex mutex;
  std::vector<std::string> replies;
  std::atomic<bool> open = false, closed = false;
  WebSocket socket(Format("ws://127.0.0.1:{0}/api", server->Port()),
                   {.onOpen = [&] { open = true; },
                    .onMessage =
                        [&](std::string message, bool) {
                          std::lock_guard lock(mutex);
                          replies.push_back(std::move(message));
                        },
                    .onClose = [&](int, bool) { closed = true; }});
  socket.Connect();
  ASSERT_TRUE(Until([] {}, [&] { return bool(open); }));
  socket.Send(std::string("\x02\x01", 2));                                // cut short
  // The length is given because the bytes include zeros, at which a plain C string would end.
  socket.Send(std::string("\x03\x01\x00\x49\x00\xff\xff\xff\x7f?", 10));  // claims 2 GB
  // Sent last on purpose: when the first reply carries number 5, the damaged frames before it got
  // none.
  socket.Send(RequestFrame{.sequence = 5, .method = TRpcMethod::get_time}.Write(false));
  const auto hasReply = [&] {
    std::lock_guard lock(mutex);
    return !replies.empty();
  };
  ASSERT_TRUE(Until([] {}, hasReply));
  ServerFrame reply = ServerFrame::Read(replies.front());
  EXPECT_EQ(reply.sequence, 5);
  // This socket never logged in, so an error is the expected reply. What counts is that the server
  // read the frame and answered it.
  EXPECT_EQ(schema::Decode<schema::TRpcException>(reply.body).errorCode,
            schema::TRpcErrorCode::NON_AUTHENTICATED);
  // 5 << 20 is 5,242,880 bytes. The device created afterwards shows that the server still takes
  // new connections.
  socket.Send(std::string(5 << 20, '?'));  // too long: only this connection ends
  EXPECT_TRUE(Until([] {}, [&] { return bool(closed); }));
  ClientDevice device(server->Port());
  device.Call<TRpcMethod::get_time>();
  EXPECT_EQ(device.error, "");
}

// A call comes again under its old number when its reply got lost with the connection; it was carried out already.
TEST_F(GameServerTest, RepeatedCallsAreCarriedOutOnce) {
  // One request is reused throughout, because a call counts as repeated only when its content is
  // the same too.
  schema::TSaveRequest save{.clientProfile = schema::ClientProfile{.lastSaveTimestamp = 5}};
  ClientDevice device(server->Port());
  int64_t persisted = device.Call<TRpcMethod::save>(save).profileLastPersisted;

  // With the clock ten seconds on, a save that was carried out again would return a later stamp.
  // An equal stamp therefore means that the first reply was given again, even across the restart.
  now += std::chrono::seconds(10);
  Start();
  ClientDevice again(server->Port());
  // The save is the first call of this device as it was of the first one, so it goes out under the
  // same number.
  again.id = device.id;
  again.secret = device.secret;
  EXPECT_EQ(again.Call<TRpcMethod::save>(save).profileLastPersisted, persisted);
  // After the time was asked for, equal calls are new ones: numbers begin anew with every start of the game.
  again.Call<TRpcMethod::get_time>();
  EXPECT_GT(again.Call<TRpcMethod::save>(save).profileLastPersisted, persisted);

  // Nor is a call of an earlier start taken for one that comes again.
  ClientDevice restarted(server->Port()), reconnected(server->Port());
  // Both use the same account. One asks for the time, as a new start does; the other then sends
  // the save as its first call, and it has to count as new.
  for (ClientDevice* start : {&restarted, &reconnected}) {
    start->id = device.id;
    start->secret = device.secret;
  }
  restarted.Call<TRpcMethod::get_time>();
  EXPECT_GT(reconnected.Call<TRpcMethod::save>(save).profileLastPersisted, persisted);
}

TEST_F(GameServerTest, MaintenanceIsAFile) {
  // Asks for the status page and waits for the answer, so the lines below can compare its HTTP
  // code directly.
  auto status = [&] {
    auto call = SendHttp({.url = Format("http://127.0.0.1:{0}/status?random_data=1", server->Port())});
    Until([] {}, [&] { return call->IsDone(); });
    return call->Response().status;
  };
  ClientDevice device(server->Port());
  device.Call<TRpcMethod::get_time>();
  EXPECT_EQ(status(), 200);
  // Written while the server runs: the file has to take effect without a restart, for the status
  // page and for calls alike.
  folder.Write("maintenance", "30");  // minutes
  EXPECT_EQ(status(), 503);
  device.Call<TRpcMethod::get_time>();
  EXPECT_NE(device.error.find("MAINTENANCE"), std::string::npos) << device.error;
  EXPECT_NE(device.error.find("MaintenanceEnds: -1"), std::string::npos) << device.error;
  std::filesystem::remove(folder.Path() / "maintenance");
  // Removing the file ends the maintenance at once, and the same device can go on.
  device.Call<TRpcMethod::get_time>();
  EXPECT_EQ(device.error, "");
}

}  // namespace
}  // namespace zr
