/*
 * Tests the race transport from single packets up to a hosted race. The first tests pin down
 * packet ids, body bytes, the clock's averaging and the log's format, all of which can be checked
 * without a connection. The last one starts a local server, loads a level as host, skips the
 * countdown and compares the traffic counters of both directions, which meet in one process. Its
 * steps build on each other, so the waits between them must stay in order.
 */
#include <regex>

#include "foundation/scenes/scene_name.h"
#include "race/net/packets/start_packets.h"
#include "race/net/session/u_network_players.h"
#include "race/net/session/u_network_time.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_manager.h"
#include "race/net/transport/u_statistic.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "schema/types/packets.h"
#include "testing/world_test.h"

namespace zr {
namespace {

class RaceTransport : public WorldTest {
 protected:
  // The bytes are copied out because the writer that holds them ends with this call.
  static std::vector<uint8_t> BodyOf(const UPacket& packet) {
    MessageWriter writer;
    packet.Serialize(writer);
    return {writer.Bytes().begin(), writer.Bytes().end()};
  }
};

TEST_F(RaceTransport, PacketsHaveTheirFixedIdsAndFraming) {
  // These three are the first and the last Thrift packet and the last of all. With 42 Thrift
  // packets from 49 on, the last of them has 49 + 41 = 90, and the 13 others end at 103.
  EXPECT_EQ(UNetworkPacket::CallThrift<schema::SelectedCars>().PacketID(), 49);
  EXPECT_EQ(UNetworkPacket::CallThrift<schema::UPacketUpdateStats>().PacketID(), 90);
  EXPECT_EQ(UNetworkPacket::Call<UPacketClientReadyToStart>().PacketID(), 103);
  EXPECT_EQ(BodyOf(UNetworkPacket::CallThrift<schema::UPacketEmotion>()), (std::vector<uint8_t>{1, 0, 0}));
  // 0x66 is 102, the id of this packet, which is registered just before the one with 103.
  EXPECT_EQ(BodyOf(UNetworkPacket::Call<UPacketSkipStartTimer>()), std::vector<uint8_t>{0x66});
  EXPECT_THROW(
      BodyOf(UNetworkPacket::CallThrift(schema::UPacketGetTeams{.remoteId = std::string(2048, 'a')})),
      std::length_error);
  EXPECT_EQ(UNetwork::ServerTickOffset(), 11);
}

TEST_F(RaceTransport, AFieldThatASenderLeavesOutIsNotTheLastSenders) {
  const std::vector<uint8_t> keyless =
      BodyOf(UNetworkPacket::CallThrift(schema::UPacketEmotion{.emotion = 2}));
  // The registry holds one object for each packet type, so its data may still be filled when a
  // message arrives. Here serverId is 1234 before the keyless bytes are read, and must be unset
  // afterwards.
  auto& packet = UNetworkPacket::CallThrift(schema::UPacketEmotion{.serverId = 1234, .emotion = 1});
  MessageReader reader(keyless);
  packet.Deserialize(reader);
  EXPECT_FALSE(packet.data.serverId.IsSet());
}

TEST_F(RaceTransport, TheClockAveragesTheBestSamplesFromTheLastOnesTime) {
  std::vector<UNetworkTime::SyncTimeMessage> samples;
  // The round trips come to 0.06, 0.56, 0.06, 0.06 and 0.36 s. The result still starts from the
  // last sample, although that is a late one: 4.03 + 0.03 = 4.06, and its tick is 400.
  for (const double lateness : {0.0, 0.5, 0.0, 0.0, 0.3}) {
    const double sent = static_cast<double>(samples.size());
    samples.push_back({sent, float(sent), sent + 0.03, float(sent) + 0.02f, sent + 0.06 + lateness,
                       float(sent + 0.06 + lateness), 100 * int(sent)});
  }
  const UNetworkTime::TimeData clock = UNetworkTime::Average(samples);
  EXPECT_NEAR(clock.timeOffset, 0.03, 1e-6);
  EXPECT_NEAR(clock.time, 4.06, 1e-6);
  EXPECT_NEAR(clock.fixedTime, 4.04f, 1e-4);
  EXPECT_EQ(clock.fixedTick, 400);
}

TEST_F(RaceTransport, TheLogKeepsItsLastLinesWithTheirTimeAndSurvivesAMissingFolder) {
  // Writes 101 lines, so number 000 drops out and 001 is the oldest. The value holds a tag and a
  // placeholder, to show that neither is taken for markup or pattern.
  for (int i = 0; i <= 100; ++i) NetworkLog::Add("{0:000} {1}", i, "<b>{0}");
  ASSERT_EQ(NetworkLog::Lines().size(), 100u);
  const std::string& oldest = NetworkLog::Lines().front();
  EXPECT_TRUE(std::regex_search(
      oldest, std::regex(R"(^<color=white>\[\d\d-\d\d-\d{4} \d\d:\d\d:\d\d\.\d{3}\] 001 )")));
  EXPECT_EQ(oldest.find("001 <b>"), std::string::npos);
  // Works because the padded numbers make all the lines equally long.
  EXPECT_EQ(NetworkLog::Size(), 100 * oldest.size());

  LogManager::SetFolder(ownContent.Path() / "missing");
  LogManager::AddServerLog("lost");
  LogManager::AddServerLog("lost");
  EXPECT_EQ(log.Take("Can't write to"), 1);
}

TEST_F(RaceTransport, AHostsPlayerTakesTheFirstSlotSkipsTheCountdownAndHasPacketsCounted) {
  ASSERT_NO_FATAL_FAILURE(StartGame());
  RaceListAsset::AllRaces().UseRouteForAll("NY_Sprint");
  RaceEndController::SetTargetEvent(
      RaceListAsset::AllRaces().GetRaceByCodeName(RaceListAsset::multiplayerRaceCodeName));
  ASSERT_TRUE(UNetwork::CreateLocalServer(0));
  // The manager takes this flag from the settings when it is created, so it has to be set on the
  // live instance.
  UNetwork::Instance().statisticEnabled = true;
  TeamCompetitionManager::Instance()->CreateFakeMultiplayer(true);
  UNetwork::LoadLevel(SceneName::NY_BIG);
  ASSERT_TRUE(
      FramesUntil([] { return UNetworkPlayers::IsAuth() && UNetworkPlayers::IsCanSkipStartTimer(); }));
  EXPECT_EQ(TeamCompetitionManager::Instance()->Players().front()->participant,
            PlayerContext::SharedPlayer());
  EXPECT_FALSE(PlayerContext::Player().isBot);
  EXPECT_GT(RaceEndController::CountdownTime(), 25);

  UNetworkPlayers::SendSkipStartTimer();
  ASSERT_TRUE(FramesUntil([] { return RaceEndController::IsGameStarted(); }, 5));
  // Still zero although SendSkipStartTimer has run, so what happens before the start is not part
  // of the count.
  EXPECT_EQ(UStatistic::Outgoing().totalCount, 0);
  ASSERT_TRUE(FramesUntil([] { return RaceEndController::RaceTime() > 1; }));
  UNetworkPlayers::SendCollectGate(1, 1);
  Frames(2);
  const std::type_index gate = typeid(UPacketThrift<schema::UPacketCollectGate>);
  // Using at() makes the test fail as well if the gate packet was not counted in one of the
  // directions.
  EXPECT_EQ(UStatistic::Outgoing().integralSize.at(gate), UStatistic::Incoming().integralSize.at(gate) + 4);

  UNetwork::Shutdown();
  EXPECT_FALSE(UNetwork::IsServer() || UNetwork::IsClient() || UNetwork::IsConnected());
}

}  // namespace
}  // namespace zr
