#include "race/tests/online_race.h"

#include <gtest/gtest.h>

#include <random>

#include "race/car/controller/car_startup_rpm_manager.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/net/blocks/data_packer.h"
#include "race/net/cars/u_network_cars.h"
#include "race/net/packets/car_packets.h"
#include "race/net/packets/debug_packets.h"
#include "race/net/packets/start_packets.h"
#include "race/net/packets/state_packets.h"
#include "race/net/packets/u_packet_input_pull.h"
#include "race/net/session/players_state.h"
#include "race/net/session/u_network_time.h"
#include "schema/types/packets.h"

namespace zr {
namespace {

constexpr int server = OnlineRace::server;
constexpr LossyRelay::Link cleanLink{.delay = 0.02};
constexpr LossyRelay::Link slowLink{.delay = 0.1, .jitter = 0.02, .duplicates = 0.05};
constexpr LossyRelay::Link badLink{.delay = 0.1, .jitter = 0.02, .loss = 0.1, .duplicates = 0.05};

double Figure(const Json& report, const char* kind, const char* figure) {
  return report["corrections"][kind][figure].AsNumber();
}

void PrintCorrections(const Json& report) {
  for (const auto& [kind, figures] : report["corrections"].Members())
    std::printf("  %-18s median %5.1f cm, worst hundredth %6.1f cm, worst %6.1f cm, of %d\n", kind.c_str(),
                figures["median"].AsNumber() * 100, figures["worstHundredth"].AsNumber() * 100,
                figures["worst"].AsNumber() * 100, int(figures["count"].AsInteger()));
}

// Runs the race to its end, on which all sides have to agree. Gives the clients' reports.
std::vector<Json> Finish(OnlineRace& race, const std::vector<int>& clients = {0, 1}) {
  EXPECT_TRUE(race.RunToTheEnd());
  const Json decided = race.Report(server);
  EXPECT_EQ(decided["errors"].Write(), "[]");
  EXPECT_EQ(decided["order"].Items().size(), 8u);
  std::vector<Json> reports;
  for (const int client : clients) {
    const Json& report = reports.emplace_back(race.Report(client));
    EXPECT_EQ(report["order"].Write(), decided["order"].Write());
    EXPECT_EQ(report["errors"].Write(), "[]");
    std::printf("Client %d\n", client);
    PrintCorrections(report);
  }
  return reports;
}

// ONLINE_RACES asks for more races than one, for the figures.
int RaceCount() {
  const char* count = std::getenv("ONLINE_RACES");
  return count ? std::atoi(count) : 1;
}

Ref<CarController> CarOfHuman(int client) {
  const auto& row = TeamCompetitionManager::Instance()->Players().at(static_cast<size_t>(client));
  return row->participant->currentCarController;
}

TEST(OnlineRace, OnACleanLinkTheOwnCarNeedsNoCorrectionWithoutAContact) {
  for (int seed = 0; seed < RaceCount(); ++seed) {
    OnlineRace race({.link = cleanLink, .seed = seed, .track = "Tokyo_Neon", .racePrefix = "Tokyo_Neon_"});
    for (const Json& report : Finish(race)) {
      EXPECT_GT(Figure(report, "ownWithoutContact", "count"), 30);
      EXPECT_LT(Figure(report, "ownWithoutContact", "worst"), 0.01) << seed;
    }
  }
}

// A speed-up zone, and in every step what a hit prop does. Both stay active on both sides, so that only their repetition in
// past ticks could differ.
TEST(OnlineRace, WhatPushesACarBetweenItsStepsNeedsNoCorrection) {
  const auto afterFrame = [last = 0](int peer, Json&) mutable {
    constexpr float speedDelta = -0.05f;  // m/s
    const Ref<CarController> car = CarOfHuman(0);
    if (!car || RaceEndController::RaceTime() <= 0) return;
    car->GetPowerUpReceiver()->UsePowerUp(
        {.reward = PowerUpReward::SpeedUpZone, .rewardAmount = 5, .effectTime = 1});
    const int tick = peer == server ? UNetwork::ServerTick() : UNetwork::ClientTick();
    if (std::exchange(last, tick) != tick) car->NetworkProcessor().EngineSpeedExternal_Add(speedDelta);
  };
  OnlineRace race({.link = cleanLink, .clients = 1, .afterFrame = afterFrame});
  ASSERT_TRUE(race.RunTo(3));
  const Json report = race.Report(0);
  PrintCorrections(report);
  EXPECT_GT(Figure(report, "own", "count"), 15);
  EXPECT_LT(Figure(report, "own", "median"), 0.005);
}

// The inputs are under way for longer than the server's cars lag its clock.
TEST(OnlineRace, OnAVerySlowLinkTheCarStillObeysItsPlayer) {
  for (int seed = 0; seed < RaceCount(); ++seed) {
    OnlineRace race({.link = {.delay = 0.28, .jitter = 0.02}, .seed = seed});
    ASSERT_TRUE(race.RunTo(15));
    for (const int client : {0, 1}) {
      const Json report = race.Report(client);
      PrintCorrections(report);
      EXPECT_GT(Figure(report, "ownWithoutContact", "count"), 15) << seed;
      // Now and then a race has one or two larger corrections, most of them right before a touch. Late inputs bring many.
      EXPECT_LT(Figure(report, "ownWithoutContact", "worstTwentieth"), 0.01) << seed;
    }
  }
}

// The inputs come in time while the link is slow. When it is quick again, the clock falls back without a jump, which would throw
// the car back.
TEST(OnlineRace, TheClockFollowsALinkThatBecomesSlowAndQuickAgain) {
  const auto afterFrame = [last = 0](int, Json& notes) mutable {
    const int tick = UNetwork::Ticks().fixedTicks;
    if (tick < std::exchange(last, tick) && RaceEndController::RaceTime() > 0)
      notes.Set("was set back", true);
    notes.Set("tick", tick);
  };
  OnlineRace race({.link = cleanLink,
                   .clients = 1,
                   .track = "Tokyo_Neon",
                   .racePrefix = "Tokyo_Neon_",
                   .afterFrame = afterFrame});
  const auto lead = [&] {
    return race.Report(0)["notes"]["tick"].AsNumber() - race.Report(server)["notes"]["tick"].AsNumber();
  };
  ASSERT_TRUE(race.RunTo(1));
  race.LinkOf(0).delay = 0.25;
  ASSERT_TRUE(race.RunTo(4.5));
  EXPECT_GT(lead(), 0.25 / Time::Step() - UNetwork::ServerTickOffset());
  race.LinkOf(0).delay = cleanLink.delay;
  ASSERT_TRUE(race.RunTo(26));
  EXPECT_LE(lead(), 2);
  EXPECT_FALSE(race.Report(0)["notes"].Has("was set back"));
}

TEST(OnlineRace, OnABadLinkAllSidesSeeTheSameRace) {
  for (int seed = 0; seed < RaceCount(); ++seed) {
    OnlineRace race({.link = badLink, .seed = seed});
    for (const Json& report : Finish(race)) {
      // About once in a race the line loses several of a player's inputs in a row. The server then makes one up, which can move
      // his car by half a metre, but only once.
      EXPECT_LT(Figure(report, "ownWithoutContact", "worstFiftieth"), 0.01) << seed;
      EXPECT_LT(Figure(report, "bot", "median"), 0.2) << seed;
      EXPECT_LT(Figure(report, "human", "median"), 0.3) << seed;
      EXPECT_LT(Figure(report, "otherJolt", "worstHundredth"), 0.3) << seed;
    }
  }
}

// Client 0 wrecks its own car, as it does on a wall; the server wrecks that of client 1. The server made both for bots, whose
// wrecks lie there for longer. On a link that loses datagrams, news of a wreck may come when it is over, also to the server.
TEST(OnlineRace, EverybodySeesACrashAndTheCarThatComesAfterIt) {
  const auto afterFrame = [hasCrashed = false, hasReported = false, crashTick = 0](int peer,
                                                                                   Json& notes) mutable {
    if (peer == 0 && notes.Has("back 0") && !std::exchange(hasReported, true))
      UNetworkPacket::CallThrift(
          schema::UPacketDestructCar{.serverId = UNetworkPlayers::LocalPlayer()->secretKey,
                                     .destructTick = crashTick})
          .SendToServer();
    for (const int client : {0, 1}) {
      const Ref<CarController> car = CarOfHuman(client);
      const std::string wreck = Format("wreck {0}", client), wait = Format("wait {0}", client);
      if (car && car->IsDestroy() && !notes.Has(wreck)) notes.Set(wreck, RaceEndController::RaceTime());
      if (car && !car->IsDestroy() && notes.Has(wreck) && !notes.Has(wait))
        notes.Set(wait, RaceEndController::RaceTime() - notes[wreck].AsNumber());
      if (car && !car->IsDestroy() && notes.Has(wreck) && car->CurrentSpeedKmh() > 60)
        notes.Set(Format("back {0}", client), true);
      if (car && car->IsDestroy() && notes.Has(wait)) notes.Set("second wreck", true);
      // A shield saves it from rivals and walls, but not from news of its old wreck.
      if (car && !car->IsDestroy() && notes.Has(wait)) car->Destructible()->ActivateShield(true);
    }
    if (RaceEndController::RaceTime() < 2 || std::exchange(hasCrashed, true)) return;
    crashTick = UNetwork::ServerTick();
    if (peer == server) CarOfHuman(1)->DestroyCar();
    if (peer == 0)
      CarOfHuman(0)->Destructible()->DoDamage(1, {}, DamageType::Collision, nullptr, false, true);
  };
  OnlineRace race({.link = slowLink, .afterFrame = afterFrame});
  ASSERT_TRUE(race.RunTo(10));
  for (const int peer : {server, 0, 1}) {
    const Json report = race.Report(peer);
    const Json& notes = report["notes"];
    EXPECT_EQ(notes.Members().size(), 6u) << peer << notes.Write();
    for (const char* wait : {"wait 0", "wait 1"}) EXPECT_LT(notes[wait].AsNumber(), 1.6) << peer;
    EXPECT_EQ(report["errors"].Write(), "[]");
  }
}

// The server wrecks the car of client 0 again and again. Each time that client's line fails as the car comes back, so that newer
// states overtake the news of it.
TEST(OnlineRace, ACarThatComesBackWhileTheLineFailsStaysWhereItAppears) {
  constexpr double period = 3, end = 20;
  const auto afterFrame = [nextWreck = period](int peer, Json&) mutable {
    if (peer != server || RaceEndController::RaceTime() < nextWreck) return;
    nextWreck += period;
    if (const Ref<CarController> car = CarOfHuman(0)) car->DestroyCar();
  };
  for (int seed = 0; seed < RaceCount(); ++seed) {
    OnlineRace race({.link = cleanLink, .seed = seed, .afterFrame = afterFrame});
    race.LinkOf(0) = {.delay = 0.1, .jitter = 0.06};
    ASSERT_TRUE(race.RunTo(period));
    const auto failAroundReturns = [&] {
      const double sinceWreck = std::fmod(race.RaceTime(), period);
      race.LinkOf(0).loss = sinceWreck > 0.9 && sinceWreck < 1.3;
      return race.RaceTime() > end;
    };
    ASSERT_TRUE(race.RunUntil(failAroundReturns, end));
    const Json own = race.Report(0), other = race.Report(1);
    PrintCorrections(own);
    PrintCorrections(other);
    EXPECT_GT(Figure(own, "ownComeback", "count"), 3);
    EXPECT_LT(Figure(own, "ownComeback", "worst"), 1);
    EXPECT_GT(Figure(other, "comeback", "count"), 3);
    EXPECT_LT(Figure(other, "comeback", "median"), 0.05);
  }
}

TEST(OnlineRace, StartsEarlyForTheOthersWhenOneLeavesDuringTheCountdown) {
  const auto afterFrame = [](int peer, Json&) {
    if (peer == 2 && UNetworkPlayers::IsAuth()) UNetwork::Shutdown();
  };
  OnlineRace race({.link = cleanLink, .clients = 3, .afterFrame = afterFrame});
  ASSERT_TRUE(race.RunUntil([&] { return race.Status(0)["isConnected"].AsBool(); }, 20));
  EXPECT_TRUE(race.RunUntil([&] { return race.RaceTime() > 0; }, RaceEndController::delayStartTime - 5));
}

// The AI burns one as client 1 comes and takes over its car, and that player burns one as he leaves again.
TEST(OnlineRace, ASingleNitroEndsWithItsDriver) {
  const auto afterFrame = [changeTime = 0.0f](int peer, Json& notes) mutable {
    const Ref<CarController> car = CarOfHuman(1);
    const float now = RaceEndController::RaceTime();
    if (peer == 0 || !car || now < 1) return;
    const bool burns = car->NetworkProcessor().Boost_HaveAcceleration();
    const std::string driver = peer == 1              ? "own"
                               : car->IsHumanPlayer() ? "human"
                               : notes.Has("human")   ? "AI"
                                                      : "first AI";
    if (!notes.Has(driver)) {
      notes.Set(driver, burns);
      changeTime = now;
      car->BoostManager().ResetState();  // the new driver has none
    }
    const bool shallBurn = driver == "first AI" || (driver == "own" && now > changeTime + 3);
    if (shallBurn && !car->BoostManager().IsActive()) {
      car->BoostManager().AddCharge(1);
      car->BoostManager().Apply(1);
    }
    if (driver == "own" && now > changeTime + 4) UNetwork::Shutdown();
    if (now > changeTime + 1 && !notes.Has(driver + " later")) notes.Set(driver + " later", burns);
  };
  const OnlineRace::Setup setup{
      .link = cleanLink, .lateClients = 1, .hasAutopilot = false, .afterFrame = afterFrame};
  OnlineRace race(setup);
  ASSERT_TRUE(race.RunTo(3));
  race.Join(setup, 1);
  ASSERT_TRUE(race.RunUntil([&] { return race.Report(server)["notes"].Has("AI later"); }, 30));
  const Json report = race.Report(server);
  for (const std::string driver : {"human", "AI"}) {
    EXPECT_TRUE(report["notes"][driver].AsBool()) << driver;
    EXPECT_FALSE(report["notes"][driver + " later"].AsBool()) << driver;
  }
}

TEST(OnlineRace, ASingleNitroEndsAlsoIfTheLineBreaksAtThatMoment) {
  const auto afterFrame = [hasFired = false](int peer, Json& notes) mutable {
    const Ref<CarController> car = CarOfHuman(0);
    if (!car || RaceEndController::RaceTime() < 1) return;
    if (peer == 0 && !std::exchange(hasFired, true)) {
      car->BoostManager().AddCharge(1);
      car->BoostManager().Apply(1);
    }
    notes.Set("wants", car->BoostManager().IsActive());
    notes.Set("burns", car->NetworkProcessor().Boost_HaveAcceleration());
  };
  OnlineRace race({.link = cleanLink, .clients = 1, .hasAutopilot = false, .afterFrame = afterFrame});
  ASSERT_TRUE(race.RunTo(2.6));
  EXPECT_TRUE(race.Report(0)["notes"]["wants"].AsBool());
  race.LinkOf(0).loss = 1;
  ASSERT_TRUE(race.RunTo(3.2));
  EXPECT_FALSE(race.Report(0)["notes"]["wants"].AsBool());
  race.LinkOf(0).loss = 0;
  EXPECT_TRUE(race.Report(server)["notes"]["burns"].AsBool());
  EXPECT_TRUE(race.RunUntil([&] { return !race.Report(server)["notes"]["burns"].AsBool(); }, 1));
}

// The game server has lost two games: one is killed while it loads, the other only had to connect there again.
TEST(OnlineRace, WaitsForALostGameOnlyIfItAnswers) {
  const auto afterFrame = [hasHeard = false](int peer, Json&) mutable {
    if (peer != server || players::Session().acceptedRemoteIds.size() < 3 || std::exchange(hasHeard, true))
      return;
    for (const char* id : {"player 1", "player 2"}) UNetworkPlayers::OnLostGame(id);
  };
  OnlineRace race({.link = cleanLink, .clients = 3, .afterFrame = afterFrame});
  const double notLoaded = race.Status(2)["raceTime"].AsNumber();
  ASSERT_TRUE(race.RunUntil([&] { return race.Status(2)["raceTime"].AsNumber() != notLoaded; }, 20));
  race.Kill(2);
  EXPECT_TRUE(race.RunUntil([&] { return race.RaceTime() > 0; }, RaceEndController::delayStartTime - 5));
  EXPECT_TRUE(race.Status(1)["isConnected"].AsBool());
}

TEST(OnlineRace, WhoeverReportsHisCarWreckedAgainAndAgainUnderItsShieldIsTurnedAway) {
  const auto afterFrame = [](int peer, Json&) {
    const Ref<CarController> car = CarOfHuman(0);
    if (peer != 0 || !car || RaceEndController::RaceTime() < 1 || !UNetwork::IsConnected()) return;
    UNetworkCars::Instance()->DestructCarClient(*car, {}, DestructReason::HitPointsOver, {}, {});
  };
  OnlineRace race({.link = cleanLink, .clients = 1, .afterFrame = afterFrame});
  ASSERT_TRUE(race.RunTo(1));
  EXPECT_TRUE(race.RunUntil([&] { return !race.Status(0)["isConnected"].AsBool(); }, 60));
}

TEST(OnlineRace, AClientCatchesUpAfterAShortTimeInTheBackgroundAndLeavesAfterALongOne) {
  const auto afterFrame = [](int peer, Json& notes) {
    if (peer == server) return;
    if (notes.Has("was away") && PlayerContext::Car())
      notes.Set("speed", PlayerContext::Car()->CurrentSpeedKmh());
    if (RaceEndController::RaceTime() < 1 || notes.Has("was away")) return;
    notes.Set("was away", true);
    World::Current().Frame(peer == 0 ? 1.5 : 11);  // its clock is then ahead of the server's
  };
  OnlineRace race({.link = cleanLink, .afterFrame = afterFrame});
  ASSERT_TRUE(race.RunTo(6));
  EXPECT_FALSE(race.Status(1)["isConnected"].AsBool());
  race.Kill(1);
  const Json report = Finish(race, {0}).front();
  EXPECT_GT(Figure(report, "own", "count"), 100);
  EXPECT_LT(Figure(report, "own", "median"), 0.05);
}

// The race server refuses inputs for ticks that are over there. Client 0 freezes while it races, client 1 in the countdown, while
// the answer is on its way that sets its clock, and so does client 2 when it comes back from a longer freeze.
TEST(OnlineRace, TheClockOfAClientIsRightAtOnceAfterAShortFreeze) {
  const auto afterFrame = [freezes = 0, clockTime = 0.0](int peer, Json& notes) mutable {
    notes.Set("tick", UNetwork::Ticks().fixedTicks);
    if (!UNetwork::NetworkTime().IsInited()) clockTime = Time::RealNow();
    const bool isTime =
        peer == 1 ? Time::RealNow() >= clockTime + 2.4 : RaceEndController::RaceTime() >= (peer == 0 ? 1 : 0);
    if (peer == server || !isTime || freezes == (peer == 2 ? 2 : 1)) return;
    OnlineRace::freezeSeconds = peer == 2 && freezes == 0 ? 1.1 : 0.9;
    ++freezes;
  };
  OnlineRace race({.link = {.delay = 0.1}, .clients = 3, .afterFrame = afterFrame});
  ASSERT_TRUE(race.RunTo(2.2));
  for (const int client : {0, 1, 2}) {
    EXPECT_NEAR(race.Report(client)["notes"]["tick"].AsNumber(),
                race.Report(server)["notes"]["tick"].AsNumber(), 4)
        << client;
    EXPECT_NEAR(race.Status(client)["raceTime"].AsNumber(), race.RaceTime() + UNetwork::serverTimeInPast, 0.1)
        << client;
  }
}

// Client 0 knows everything about client 1 but its key. The inputs that it makes up steer with a value that nothing else does.
TEST(OnlineRace, NobodyActsForAnothersCar) {
  constexpr int8_t forgedStrafe = -128;
  const auto afterFrame = [](int peer, Json& notes) {
    const Ref<CarController> victim = CarOfHuman(1), own = CarOfHuman(0);
    if (!victim || !victim->ServerId() || !own || !own->ServerId()) return;
    if (peer == server) {
      if (victim->LastClientInput().strafeValue == forgedStrafe) notes.Set("steered", true);
      if (victim->IsDestroy()) notes.Set("destroyed", true);
      if (victim->IsApplyStartupSkidding()) notes.Set("launched", true);
      if (own->IsApplyStartupSkidding()) notes.Set("own launch", true);
    }
    if (peer != 0) return;
    const int id = *victim->ServerId();
    const CarClientInput forged{.tick = UNetwork::ClientTick() + 5, .strafeValue = forgedStrafe};
    UPacketInputPull::SendToServer(id, {forged});
    UNetworkPacket::CallThrift(
        schema::UPacketInput{.serverId = id, .tick = forged.tick, .inputFlags = int(forged.Encode())})
        .SendToServer();
    for (const int claimed : {id, *own->ServerId()})
      UNetworkPacket::CallThrift(
          schema::UPacketAccelerateMiniGame{.serverId = claimed, .zone = int(LaunchZone::Overrev)})
          .SendToServer();
    for (const int claimed : {id, UNetworkPlayers::GetPlayerByServerId(id)->secretKey})
      UNetworkPacket::CallThrift(
          schema::UPacketDestructCar{.serverId = claimed, .dealerServerId = *own->ServerId()})
          .SendToServer();
  };
  OnlineRace race({.link = cleanLink, .afterFrame = afterFrame});
  ASSERT_TRUE(race.RunTo(1));
  EXPECT_EQ(race.Report(server)["notes"].Write(), Json(Json::Object{{"own launch", true}}).Write());
}

// Collects real messages, which the registry's packets still hold after their last use, and sends them again, most of them
// damaged.
class Vandal {
 public:
  template <class... Packets>
  void Collect() {
    (Collect(UNetworkPacket::Call<Packets>()), ...);
  }
  template <class... Records>
  void CollectRecords() {
    Collect<UPacketThrift<Records>...>();
  }

  void Send(int count, int connectionId) {
    constexpr int spareChannel =
        UNetwork::inputPoolChannel;  // unreliable: a reliable one ends a flooded connection
    for (int i = 0; i < count; ++i) {
      const auto& [type, bodies] = *std::next(_messages.begin(), Below(_messages.size()));
      std::vector<uint8_t> body = Below(2) ? bodies.back() : bodies[Below(bodies.size())];
      if (type == UNetworkPacket::Call<UPacketAllCarsState>().PacketID() && Below(4) > 0)
        DamageStates(body);
      else if (Below(4) > 0)
        Damage(body);
      UNetwork::Instance().SendToServer(type, body, spareChannel);
      UNetwork::Instance().SendToClient(connectionId, type, body, spareChannel);
    }
  }

 private:
  size_t Below(size_t limit) { return _random() % limit; }

  void Collect(const UPacket& packet) try {
    MessageWriter writer;
    packet.Serialize(writer);
    const std::vector<uint8_t> body(writer.Bytes().begin(), writer.Bytes().end());
    auto& known = _messages[packet.PacketID()];
    if (known.empty() || known.back() != body) known.push_back(body);
  } catch (const std::exception&) {  // it holds what the other side has damaged
  }

  void Damage(std::vector<uint8_t>& bytes) {
    if (Below(8) == 0) return bytes.resize(Below(bytes.size() + 8), 0xFF);
    for (size_t count = 1 + Below(4); count > 0 && !bytes.empty(); --count)
      bytes[Below(bytes.size())] = static_cast<uint8_t>(_random());
  }

  // Damage to deflated bytes hardly ever gets as far as a car.
  void DamageStates(std::vector<uint8_t>& body) try {
    UPacketAllCarsState packet;
    MessageReader reader(body);
    packet.Deserialize(reader);
    if (packet.data.empty()) return;
    std::vector<uint8_t> block = DataPacker::Unpack(packet.data);
    Damage(block);
    packet.data = DataPacker::Pack(block);
    MessageWriter writer;
    packet.Serialize(writer);
    body.assign(writer.Bytes().begin(), writer.Bytes().end());
  } catch (const std::exception&) {  // damaged already
  }

  std::mt19937 _random{1};
  std::map<uint16_t, std::vector<std::vector<uint8_t>>> _messages;  // by type
};

// Client 0 and the server pelt each other. Messages that end a connection or a race come last, or the rest would go unheard.
TEST(OnlineRace, AHundredThousandDamagedAndReplayedPacketsHarmNeitherSide) {
  constexpr int eachWay = 50'000, lastOnes = 5'000, inAFrame = 100;
  const auto afterFrame = [vandal = Vandal(), sent = 0](int peer, Json& notes) mutable {
    using namespace schema;
    if (peer == 1 || RaceEndController::RaceTime() < 1 || sent == eachWay) return;
    vandal.Collect<UPacketInputPull, UPacketAllCarsState, UPacketSpawnCar, UPacketSyncPlayerCar,
                   UPacketCarReset, UPacketCarDestructionEvent, UPacketStateAck, UPacketStateAckServerId,
                   UDebugServerStatePacket, UPacketDebugSimulationFrame, UPacketServerCheat,
                   UPacketClientReadyToStart, UPacketSkipStartTimer>();
    vandal
        .CollectRecords<UPacketInput, UPacketAccelerateMiniGame, UPacketBeginRespawn, UPacketRequestSpawnCar,
                        UPacketSpawnMine, UPacketDespawnMine, UPacketEmotion, UPacketUpdateScore,
                        UPacketUpdateStats, UPacketCollectGate, UPacketAIPlayer, UPacketTeams>();
    if (sent >= eachWay / 2)
      vandal.CollectRecords<UPacketDestructCar, UPacketDestroyCar, UPacketDamageCar, UPacketAddPlayer,
                            UPacketDelPlayer>();
    if (sent >= eachWay - lastOnes)
      vandal.CollectRecords<UPacketSetRaceParam, UPacketFinish, UPacketFinishAll, UPacketRequestAuth,
                            UPacketResponseAuth, UPacketAuthSuccess, UPacketAcceptConnection,
                            UPacketServerVersion, UPacketGetTeams, UPacketLoadingComplete>();
    const auto target = UNetworkPlayers::GetPlayerByRemoteId("player 0");
    vandal.Send(inAFrame, peer == server && target ? target->connectionId : 0);
    sent += inAFrame;
    if (UNetwork::IsConnected()) notes.Set("sent", sent);
  };
  OnlineRace race({.link = cleanLink, .afterFrame = afterFrame});
  ASSERT_TRUE(race.RunTo(12));
  EXPECT_GE(race.Report(0)["notes"]["sent"].AsInteger(), eachWay - lastOnes);
  race.Kill(0);  // from here on the AI drives its car
  EXPECT_LT(Figure(Finish(race, {1}).front(), "own", "median"), 0.05);
}

}  // namespace
}  // namespace zr
