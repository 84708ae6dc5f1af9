/*
 * Checks that a client's calls take effect exactly once even when the connection or the server
 * goes away between call and answer. The first test puts a relay between client and server that
 * drops answers on demand and closes the client's connection, after which the client has to send
 * again. The second replaces the server process while saves are under way. Both turn the client by
 * hand through Update until the counted answers have arrived.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <future>

#include "gameserver/tests/device.h"
#include "platform/network/web_socket.h"
#include "schema/enumerations/common.h"
#include "schema/types/cheats.h"
#include "schema/types/economy.h"
#include "testing/server_process.h"
#include "testing/temporary_folder.h"

namespace zr {
namespace {

// A line between the game and its server that can lose answers, be slow and break.
class WeakLine {
 public:
  explicit WeakLine(uint16_t server)
      : _server(Format("ws://127.0.0.1:{0}/api", server)),
        _entrance({.socketPath = "/api"}, {.onOpen = [this](const auto& game) { Connect(game); },
                                           .onMessage =
                                               [this](const auto&, std::string message, bool) {
                                                 // The count goes down before the comparison, so 3
                                                 // lets two messages through and holds up the third
                                                 // for four seconds. From the initial 0 the first
                                                 // message takes it to -1, and no pause follows.
                                                 if (--passedUntilPause == 0)
                                                   std::this_thread::sleep_for(std::chrono::seconds(4));
                                                 _exit->Send(std::move(message));
                                               }}) {}

  uint16_t Port() const { return _entrance.Port(); }
  void Break() {
    _entrance.Post([this] { _game->Close(); });
  }

  std::atomic<bool> losesAnswers = false;
  std::atomic<int> lostAnswers = 0, passedUntilPause = 0;

 private:
  void Connect(const WebServer::ConnectionPtr& game) {
    // The event refers to this local, so Connect must not return before the server side is open.
    // Waiting also keeps calls from being forwarded before there is a connection to take them.
    std::promise<void> open;
    _game = game;
    _exit = std::make_unique<WebSocket>(_server,
                                        WebSocket::Events{.onOpen = [&] { open.set_value(); },
                                                          .onMessage =
                                                              [this, game](std::string message, bool) {
                                                                // Pushes are dropped as well but not counted, since
                                                                // lostAnswers has to match the number of calls sent.
                                                                if (!losesAnswers)
                                                                  game->Send(std::move(message));
                                                                else if (!ServerFrame::Read(message).IsPush())
                                                                  lostAnswers++;
                                                              }});
    _exit->Connect();
    open.get_future().wait();
  }

  const std::string _server;
  WebServer::ConnectionPtr _game;
  std::unique_ptr<WebSocket> _exit;
  WebServer _entrance;  // last, because its events use the rest
};

TEST(BrokenLine, PaysOnceForWhatIsSentAgain) {
  TemporaryFolder folder;
  ServerProcess server(folder.Path(), 0, {"--developer"});
  WeakLine line(server.port);
  ClientDevice device(line.Port());
  device.Call<schema::TRpcMethod::get_time>();
  int answered = 0, asked = 0;
  auto add = [&](int coins) {
    asked++;
    device.client
        .Send<schema::TRpcMethod::cheat_add>(
            {.itemId = Format("Coin#{0}", coins), .doublingOnFirstBuy = false})
        .Then([&](const auto&) { answered++; });
  };
  auto loseAnswers = [&](int count) {
    line.losesAnswers = true;
    EXPECT_TRUE(Until([&] { device.client.Update(0.01f); }, [&] { return line.lostAnswers == count; }));
    line.Break();
    EXPECT_TRUE(Until([&] { device.client.Update(0.01f); }, [&] { return !device.client.IsConnected(); }));
    // Only now that the client has noticed the break may answers pass again; earlier, a late one
    // could still reach it and spoil the case.
    line.losesAnswers = false;
    line.lostAnswers = 0;
  };
  auto reconnect = [&] {
    EXPECT_TRUE(Until([&] { device.client.Update(device.client.IsAwaitingServer() ? 0.001f : 0.3f); },
                      [&] { return answered == asked && !device.client.IsAwaitingServer(); }));
  };

  device.client.Send<schema::TRpcMethod::get_time>({});
  add(1);
  loseAnswers(2);
  reconnect();

  // The second of two calls comes late.
  add(10);
  add(100);
  loseAnswers(2);
  add(1000);
  line.passedUntilPause = 3;
  reconnect();

  // Another device uses the account before the call comes again.
  const std::string token = device.Call<schema::TRpcMethod::gen_auth_token>().token;
  add(10000);
  loseAnswers(1);
  // Connects straight to the server, so the broken line does not affect it.
  ClientDevice other(server.port, token);
  other.Call<schema::TRpcMethod::get_time>();
  reconnect();
  const auto half = device.Call<schema::TRpcMethod::sync>().profile->serverPart;
  // Each amount fills its own decimal place: 1 + 10 + 100 + 1000 + 10000 = 11111 on top of the 100
  // held before. If add(100) were paid twice, the sum would be 11211.
  EXPECT_EQ(half->fund->values[schema::TCashType::Coin], 100 + 11111);
}

TEST(KilledServer, KeepsWhatItAnsweredAndCarriesOutTheRestOnce) {
  TemporaryFolder folder;
  auto server = std::make_unique<ServerProcess>(folder.Path(), 0);
  uint16_t port = server->port;
  ClientDevice device(port);
  int64_t answered = 0, sent = 0, lastPersisted = 0;
  device.Call<schema::TRpcMethod::get_time>();
  for (int round = 0; round < 3; round++) {
    // Saves follow each other without a pause, so that the end comes in the middle of one.
    for (int i = 0; i < 20; i++) {
      // The timestamps run from 1 to 60 over the three rounds, so the stored profile tells which
      // save took effect last.
      device.client
          .Send<schema::TRpcMethod::save>(
              {.clientProfile = schema::ClientProfile{.lastSaveTimestamp = ++sent}})
          .Then([&](const schema::TSaveResponse& reply) {
            answered++;
            EXPECT_GT(reply.profileLastPersisted, lastPersisted);  // in order, and none twice
            lastPersisted = reply.profileLastPersisted;
          });
    }
    // Ends once at least 6 of this round's 20 saves are answered, at totals of 6, 26 and 46, so
    // that others can still be open.
    Until([&] { device.client.Update(0.01f); }, [&] { return answered > round * 20 + 5; });
    // The old process has to go first, because the new one takes over its folder and port.
    server = nullptr;
    server = std::make_unique<ServerProcess>(folder.Path(), port);
    // The pauses between attempts are skipped, but the clock must not run out while a slow server works.
    EXPECT_TRUE(Until([&] { device.client.Update(device.client.IsAwaitingServer() ? 0.001f : 0.3f); },
                      [&] { return answered == sent; }));
    schema::TSyncResponse sync = device.Call<schema::TRpcMethod::sync>();
    EXPECT_EQ(sync.profile->clientPart->lastSaveTimestamp, sent);
    EXPECT_EQ(sync.profile->version->lastPersisted, lastPersisted);
  }
}

}  // namespace
}  // namespace zr
