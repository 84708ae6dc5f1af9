/*
 * Checks the message format, then two NetworkManagers in one process that talk over the loopback
 * interface, then bare UdpHosts. The Multiplayer tests run frames and let the managers do their
 * own polling. The UdpHosts tests call Poll, and where needed Flush, themselves, so a peer falls
 * silent as soon as a test stops polling it. Their limits on time and loss are measured while real
 * datagrams travel.
 */
#include <gtest/gtest.h>
#include <algorithm>
#include <array>
#include <span>

#include "platform/content/resources.h"
#include "platform/core/time.h"
#include "platform/multiplayer/network_manager.h"
#include "testing/lossy_relay.h"
#include "testing/world_test.h"

namespace zr {

class NetworkedCounter : public NetworkBehaviour {
 public:
  int value = 0;

  // The value is written in full whether the state is the initial one or not, and the result is
  // true throughout, so an update waits only for the mark and the interval.
  bool OnSerialize(MessageWriter& writer, bool) override { return writer.WriteInt32(value), true; }
  void OnDeserialize(MessageReader& reader, bool) override { value = reader.ReadInt32(); }
};
template struct Registered<NetworkedCounter>;

namespace {

// Makes the protected function public, so that a test can say when the client has loaded.
class LoadingNetworkManager : public NetworkManager {
 public:
  using NetworkManager::OnClientSceneChanged;
};

TEST(MessageBuffer, PacksIntegersByTheirSize) {
  // The values lie at the borders between lengths. 2287 is 240 + 7 * 256 + 255, hence 241 + 7 and
  // 255; 2288 is the first with a 16-bit rest. From 67824 on the number itself follows in
  // little-endian order: 240 + 8 * 256 + 1 * 65536.
  const std::pair<uint32_t, std::vector<uint8_t>> cases[] = {
      {240, {240}},        {241, {241, 1}},           {2287, {248, 255}},
      {2288, {249, 0, 0}}, {67824, {250, 240, 8, 1}}, {UINT32_MAX, {251, 255, 255, 255, 255}}};
  for (const auto& [value, bytes] : cases) {
    MessageWriter writer;
    writer.WritePacked(value);
    EXPECT_TRUE(std::ranges::equal(writer.Bytes(), bytes)) << value;
    EXPECT_EQ(MessageReader(bytes).ReadPacked(), value);
    // One byte short must throw for each length; for 240 that leaves an empty span.
    EXPECT_THROW(MessageReader(std::span(bytes).first(bytes.size() - 1)).ReadPacked(), std::out_of_range);
  }
}

class Multiplayer : public OwnContentTest {
 protected:
  using Side = NetworkManager::Side;
  // Above MessageType::highest, so it can't replace a handler of the manager.
  static constexpr uint16_t note = 50;

  Multiplayer() {
    Write("counter.json",
          R"({ "name": "Counter", "components": { "NetworkIdentity": {}, "NetworkedCounter": {} } })");
    // Both get the same list, because a spawn message names its template by index.
    for (NetworkManager* manager : {&server, &client}) {
      manager->spawnableTemplates = {"counter"};
      manager->connectionConfig.channels.push_back(ConnectionConfig::Delivery::Unreliable);
    }
  }

  // Needs a running server, whose networkPort then holds the port it was given. A failed ASSERT
  // leaves only this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE.
  void Connect() {
    client.networkAddress = "127.0.0.1";
    client.networkPort = server.networkPort;
    client.StartClient();
    ASSERT_TRUE(FramesUntil([&] { return client.IsClientConnected(); }));
    Frames(2);
  }

  LoadingNetworkManager& server = SceneObject::Create("Server").Add<LoadingNetworkManager>();
  LoadingNetworkManager& client = SceneObject::Create("Client").Add<LoadingNetworkManager>();
};

TEST_F(Multiplayer, AHostNumbersItsOwnClientFirstAndDropsOnlyTheMessageThatIsDamaged) {
  ASSERT_TRUE(server.StartHost());
  ASSERT_NO_FATAL_FAILURE(Connect());
  std::vector<std::pair<int, size_t>> heard;
  server.RegisterHandler(Side::Server, note, [&](NetworkMessage& message) {
    // The reading comes before emplace_back is entered, so a damaged message throws without
    // leaving an entry.
    heard.emplace_back(message.connectionId, message.reader.ReadBytesAndSize().size());
  });
  MessageWriter large;
  large.WriteBytesAndSize(std::vector<uint8_t>(6000));  // more than one datagram
  // Goes through the local queue; the frame that follows delivers it, which puts connection 1
  // first in the list.
  server.SendToServer(note, large.Bytes());
  Frames(1);
  // Type 51 has no handler. The next message has a count of 6000 with 8 bytes behind it, so its
  // handler throws. Neither may end the connection, and the intact third one must still arrive.
  client.SendToServer(note + 1, {});
  client.SendToServer(note, large.Bytes().first(10));
  client.SendToServer(note, large.Bytes(), 1);
  ASSERT_TRUE(FramesUntil([&] { return heard.size() == 2; }));
  EXPECT_EQ(heard, (std::vector<std::pair<int, size_t>>{{1, 6000}, {2, 6000}}));

  server.Disconnect(2);
  // The standard OnClientDisconnect stops the client. The one connection left is the host's own.
  EXPECT_TRUE(FramesUntil([&] { return !client.IsClientActive(); }));
  EXPECT_EQ(server.ConnectionCount(), 1);
}

using UdpHosts = WorldTest;

TEST_F(UdpHosts, TryTenTimesBeforeTheyGiveUpOnASilentPeer) {
  const ConnectionConfig config{.listenAddress = "127.0.0.1"};
  const auto server = UdpHost::Listen(0, config, 1);
  const auto client = UdpHost::Connect(config.listenAddress, server->Port(), config);
  bool isConnected = false;
  ASSERT_TRUE(FramesUntil([&] {
    server->Poll();
    return isConnected |= client->Poll().has_value();
  }));

  // Lets the loop below tell a repeated message from a ping by the growth of the sent bytes within
  // one Poll.
  constexpr int messageSize = 100;  // bytes, more than a ping has
  client->Send(1, 0, std::vector<uint8_t>(1));
  ASSERT_FALSE(FramesUntil([&] { return server->Poll(), client->Poll(), false; }, 1));  // it is answered
  // From here on the server isn't polled, so this message gets no answer.
  client->Send(1, 0, std::vector<uint8_t>(messageSize));
  int attempts = 0, longestWait = 0;
  ASSERT_TRUE(FramesUntil([&] {
    const auto before = client->TotalTraffic().sent;
    // The connection was reported long ago, so an event now is taken as its end.
    if (client->Poll()) isConnected = false;
    longestWait = std::max(longestWait, client->FiguresOf(1).roundTripTime);
    // Adds 1 for a Poll that sent at least the size of the message.
    attempts += client->TotalTraffic().sent - before >= messageSize;
    return !isConnected;
  }));
  EXPECT_GE(attempts, 10);
  EXPECT_GT(longestWait, 5000) << "the player would see no sign of it";
}

TEST_F(UdpHosts, CountSilenceAnewWhenItsLimitFalls) {
  const ConnectionConfig config{.listenAddress = "127.0.0.1"};
  const auto server = UdpHost::Listen(0, config, 1);
  const auto client = UdpHost::Connect(config.listenAddress, server->Port(), config);
  bool isConnected = false;
  const auto poll = [&] {
    while (const auto event = server->Poll()) isConnected = event->kind != UdpHost::Event::Kind::Disconnected;
    return isConnected;
  };
  ASSERT_TRUE(FramesUntil([&] { return client->Poll(), poll(); }));
  server->SetTimeout(1, config.loadingTimeout);
  server->Send(1, 0, std::vector<uint8_t>(1));
  // The client isn't polled here, so its silence lasts twice the usual limit, and only the loading
  // limit keeps the connection.
  EXPECT_FALSE(FramesUntil([&] { return !poll(); }, config.disconnectTimeout * 2));
  server->SetTimeout(1, config.disconnectTimeout);
  // The silence so far already exceeds the lower limit. Were it counted from its start, the
  // connection would end at this very poll.
  EXPECT_TRUE(poll());  // before the client has answered
  EXPECT_FALSE(FramesUntil([&] { return client->Poll(), !poll(); }, 1));
}

// At ten frames a second every answer waits for the next frame, which says nothing of the connection.
TEST_F(UdpHosts, MeasureTheConnectionAndNotTheFramesOfABusyProgram) {
  const ConnectionConfig config{.listenAddress = "127.0.0.1"};
  const auto server = UdpHost::Listen(0, config, 1);
  const auto client = UdpHost::Connect(config.listenAddress, server->Port(), config);
  for (int frame = 0; frame < 1500; ++frame) {
    Frames(1);
    while (server->Poll()) {
    }
    server->Flush();
    // The client takes part in every sixth frame during the first half of each hundred and in
    // every ninth during the second: frames 12 and 63 qualify, 66 doesn't. At 60 frames a second
    // its answers wait up to 0.1 or 0.15 s, yet the round trip below must stay within 20.
    if (frame % (frame % 100 < 50 ? 6 : 9) != 0) continue;
    while (client->Poll()) {
    }
    client->Send(1, 0, std::vector<uint8_t>(1));
    client->Flush();
  }
  const UdpHost::Figures figures = client->FiguresOf(1);
  EXPECT_LE(figures.roundTripTime, 20);
  EXPECT_EQ(figures.outgoingLossPercent, 0);
}

// A lost one holds back all that follow it, and would be sent again only after a whole round trip.
TEST_F(UdpHosts, DeliverReliableMessagesInTimeWhereATenthGetsLost) {
  const ConnectionConfig config{
      .channels = {ConnectionConfig::Delivery::Reliable, ConnectionConfig::Delivery::Unreliable},
      .listenAddress = "127.0.0.1"};
  struct Case {
    bool losesToClient, losesToServer;
    int goodSeconds;  // before it begins to lose
  };
  // Loss both ways, in one direction at a time, and both ways again after a long time without
  // loss.
  for (const auto& [losesToClient, losesToServer, goodSeconds] :
       {Case{true, true, 2}, Case{true, false, 2}, Case{false, true, 2}, Case{true, true, 200}}) {
    SCOPED_TRACE(testing::Message() << losesToClient << losesToServer << " after " << goodSeconds);
    const auto server = UdpHost::Listen(0, config, 1);
    LossyRelay relay({.delay = 0.1, .losesToClient = losesToClient, .losesToServer = losesToServer}, 2);
    relay.serverPort = server->Port();
    const auto client = UdpHost::Connect(config.listenAddress, relay.Port(), config);
    // One direction of the connection. The n-th entry of departures and the n-th of delays belong
    // to the same reliable message, which works because these arrive complete and in order.
    struct Way {
      UdpHost &from, &to;
      std::vector<double> departures{}, delays{};  // seconds
    };
    std::array ways{Way{*server, *client}, Way{*client, *server}};
    const auto drive = [&](int seconds) {
      for (int frame = 0; frame < seconds * 60; ++frame, Frames(1)) {
        relay.Pump(Time::RealNow());
        for (auto& [from, to, departures, delays] : ways) {
          while (const auto event = to.Poll()) {
            // Two bytes mark a reliable message. The single bytes on channel 1 and events without
            // data are passed over.
            if (event->data.size() != 2) continue;
            // The first byte is the message's number modulo 256, so number 256 carries 0 again. A
            // gap or a swap would show here.
            EXPECT_EQ(event->data[0], delays.size() % 256);
            delays.push_back(Time::RealNow() - departures.at(delays.size()));
          }
          // No address means that this side isn't connected yet.
          if (from.Address(1).empty()) continue;
          from.Send(1, 1, std::vector<uint8_t>(1));
          // Ten reliable messages a second, beside an unreliable one in each frame.
          if (frame % 6 == 0) {
            from.Send(1, 0, std::vector<uint8_t>{static_cast<uint8_t>(departures.size()), 0});
            departures.push_back(Time::RealNow());
          }
          from.Flush();
        }
      }
    };
    drive(goodSeconds);
    relay.link.loss = 0.1;
    drive(35);
    for (const Way& way : ways) {
      // 300 messages at ten a second are thirty seconds; the 35 driven with loss leave about five
      // for the start. Fewer than 40 of them may take longer than 0.2 s.
      const std::span lastHalfMinute = std::span(way.delays).last(300);
      EXPECT_LT(std::ranges::count_if(lastHalfMinute, [](double delay) { return delay > 0.2; }), 40);
    }

    // What is only late isn't lost.
    relay.link.loss = 0;
    // The delay changes each second between 0.2 and 0.1 s, so later datagrams may overtake earlier
    // ones. The loss must read 0 at the end, which also means that the real losses from before no
    // longer count.
    for (int i = 0; i < 20; ++i) {
      relay.link.delay = i % 2 ? 0.1 : 0.2;
      drive(1);
    }
    for (const Way& way : ways) EXPECT_EQ(way.from.FiguresOf(1).outgoingLossPercent, 0);
  }
}

TEST_F(UdpHosts, LetAFifthStrangerOfAnAddressInOnceOneOfTheOthersIsTrusted) {
  const ConnectionConfig config{.listenAddress = "127.0.0.1"};
  const auto server = UdpHost::Listen(0, config, 1);
  std::vector<std::unique_ptr<UdpHost>> clients;
  for (int i = 0; i < 5; ++i)
    clients.push_back(UdpHost::Connect(config.listenAddress, server->Port(), config));
  int connected = 0;
  // Takes everything the server has to report and keeps the clients trying; connected goes on
  // counting from one FramesUntil to the next.
  const auto pollAll = [&] {
    while (const auto event = server->Poll()) connected += event->kind == UdpHost::Event::Kind::Connected;
    for (const auto& client : clients) client->Poll();
    return connected == 5;
  };
  EXPECT_FALSE(FramesUntil(pollAll, 2));
  // Four strangers are let in and the fifth waits. Trusting connection 1 is enough for it to get
  // in, without a new Connect.
  EXPECT_EQ(connected, 4);
  server->Trust(1);
  EXPECT_TRUE(FramesUntil(pollAll));
}

TEST_F(UdpHosts, SoonGiveThePlacesOfThoseWhoNeverAnswerToOthers) {
  const ConnectionConfig config{.listenAddress = "127.0.0.1"};
  const auto server = UdpHost::Listen(0, config, 1);
  const auto connect = [&] { return UdpHost::Connect(config.listenAddress, server->Port(), config); };
  std::vector<std::unique_ptr<UdpHost>> silent;
  // Each sends its first datagrams and isn't polled again, so it can't answer the server. The
  // vector keeps the hosts alive, so that they are silent and not closed.
  for (int i = 0; i < 4; ++i) silent.emplace_back(connect())->Flush();
  server->Poll();
  const auto client = connect();
  bool isConnected = false;
  const auto poll = [&] {
    server->Poll();
    return isConnected |= client->Poll().has_value();
  };
  // The four places are still held during the first stretch and must be free within the next,
  // although none of the silent hosts has left.
  EXPECT_FALSE(FramesUntil(poll, 1));
  EXPECT_TRUE(FramesUntil(poll, 4));
}

TEST_F(Multiplayer, AReadyClientGetsTheServersObjectsTheirChangesAndTheirEnd) {
  ASSERT_TRUE(server.StartServer());
  NetworkedCounter& counter = *Copy(Resources::LoadTemplate<NetworkedCounter>("counter"));
  counter.value = 7;
  server.Spawn(*counter.Get<NetworkIdentity>(), "counter");
  const uint32_t netId = counter.Get<NetworkIdentity>()->NetId();
  ASSERT_NO_FATAL_FAILURE(Connect());
  // Being connected isn't enough; objects come only after the client has said that it is ready.
  EXPECT_FALSE(client.FindObject(netId));

  client.OnClientSceneChanged();
  ASSERT_TRUE(FramesUntil([&] { return bool(client.FindObject(netId)); }));
  const Ref<NetworkedCounter> copy = client.FindObject(netId)->Get<NetworkedCounter>();
  EXPECT_EQ(copy->value, 7);
  counter.value = 8;
  // Ten frames are about 0.17 s, longer than the send interval of 0.1 s, so it is the missing mark
  // that holds the value back.
  Frames(10);
  EXPECT_EQ(copy->value, 7);
  counter.MarkChanged();
  EXPECT_TRUE(FramesUntil([&] { return copy->value == 8; }));
  // The server notices the empty Ref in its late frame and sends objectDestroy; the client then
  // destroys its object, which empties copy.
  Destroy(Ref(counter.Object()));
  EXPECT_TRUE(FramesUntil([&] { return !copy; }));
}

}  // namespace
}  // namespace zr
