#pragma once

#include <algorithm>
#include <ctime>
#include <functional>
#include <list>
#include <map>
#include <set>
#include <stdexcept>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "platform/core/json.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_events.h"
#include "race/net/cars/car_network_error_compensator.h"
#include "race/net/cars/car_sync_protocol_v2.h"
#include "race/net/cars/u_network_car_sync.h"
#include "race/net/server/race_server.h"
#include "race/net/session/u_network_players.h"
#include "race/net/transport/u_network_manager.h"
#include "race/net/u_network.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "race/session/standings/race_leader_board.h"
#include "race/track/road.h"
#include "server/profile/profile.h"
#include "testing/lockstep_process.h"
#include "testing/lossy_relay.h"
#include "testing/temporary_folder.h"

namespace zr {

// Measures on a client how far the race server's states move its cars, above all those that come back after a wreck, and how
// evenly the cars move in its picture. On every side it notes what the players' cars touch.
class CorrectionMeter : public Living {
 public:
  CorrectionMeter() { CarSyncProtocolV2::onCorrection.Add(this, &CorrectionMeter::Note); }

  void AfterFrame() {
    for (CarController* car : CarController::Instances()) {
      Track& track = TrackOf(*car);
      if (!car->NetworkErrorCompensator() || !RaceEndController::IsGameStarted()) continue;
      const Vec3 shown = car->NetworkErrorCompensator()->Object().Position();
      const Vec3 move = shown - std::exchange(track.shown, shown);
      const float jolt = Distance(move, std::exchange(track.move, move));
      if (track.corrections > 1 && !car->IsStatist())
        _samples[car->IsPlayer() ? "ownJolt" : "otherJolt"].push_back(jolt);
    }
  }

  // The ticks in which each player's car touched anything but the road, by server id.
  Json Touches() const {
    Json touches = Json::Object();
    for (const auto& [id, ticks] : _touches)
      touches.Set(std::to_string(id), Json::Array(ticks.begin(), ticks.end()));
    return touches;
  }

  // For each kind of sample, in metres: "median", "worstTwentieth", "worstFiftieth", "worstHundredth", "worst", and the
  // "count". A touch doesn't happen in the same tick on both sides, so those of the server count too.
  Json Report(const Json& touchesOnServer) {
    constexpr int aftermathTicks = 45;  // the age of the oldest state that a client uses, and the run from it
    std::vector<int> touches = _touches[_ownId];
    for (const Json& tick : touchesOnServer[std::to_string(_ownId)].Items())
      touches.push_back(static_cast<int>(tick.AsInteger()));
    for (const auto& [tick, metres] : _ownCorrections)
      if (std::ranges::none_of(touches,
                               [&](int touch) { return touch <= tick && tick - touch <= aftermathTicks; }))
        _samples["ownWithoutContact"].push_back(metres);
    Json report;
    for (auto& [kind, samples] : _samples) {
      std::ranges::sort(samples);
      report.Set(kind, Json::Object{{"count", int(samples.size())},
                                    {"median", samples[samples.size() / 2]},
                                    {"worstTwentieth", samples[samples.size() * 95 / 100]},
                                    {"worstFiftieth", samples[samples.size() * 98 / 100]},
                                    {"worstHundredth", samples[samples.size() * 99 / 100]},
                                    {"worst", samples.back()}});
    }
    return report;
  }

 private:
  struct Track {
    Ref<UNetworkCarSync> life;
    int64_t firstFrame = 0;
    bool isComeback = false;  // until the first correction that is seen
    int corrections = 0;
    Vec3 shown, move;
  };

  Track& TrackOf(CarController& car) {
    const auto player = UNetworkPlayers::GetPlayerByCar(car);
    Track& track = _tracks[&car];
    if (!player || track.life == player->carSync) return track;
    track = {player->carSync, Time::Frame(), !_knownIds.insert(player->serverId).second};
    for (auto* contact : {&car.Events().onCollisionEnter, &car.Events().onCollisionStay}) {
      contact->Remove(this, &CorrectionMeter::OnContact);  // of its last life
      contact->Add(this, &CorrectionMeter::OnContact);
    }
    return track;
  }

  void OnContact(const Contact& contact) {
    const Ref<Body> body = contact.own ? contact.own->AttachedBody() : nullptr;
    const Ref<CarController> car = body ? body->Get<CarController>() : nullptr;
    if (car && car->IsHumanPlayer() && car->ServerId() && contact.other &&
        contact.other->Object().layer != Road::Layer())
      _touches[*car->ServerId()].push_back(UNetwork::IsServer() ? UNetwork::ServerTick()
                                                                : UNetwork::ClientTick());
  }

  // A car that has just been spawned is corrected before it is seen; the player's own is hidden until then.
  void Note(CarController& car, const CarState& state) {
    Track& track = TrackOf(car);
    if (track.corrections++ == 0 && (car.IsPlayer() || track.firstFrame == Time::Frame())) return;
    const float metres = Distance(car.Get<Body>()->Position(), state.physics.rigidbodyInput.position);
    _samples[car.IsPlayer() ? "own" : car.IsHumanPlayer() ? "human" : "bot"].push_back(metres);
    if (std::exchange(track.isComeback, false))
      _samples[car.IsPlayer() ? "ownComeback" : "comeback"].push_back(metres);
    if (!car.IsPlayer()) return;
    _ownId = car.ServerId().value_or(0);
    _ownCorrections.emplace_back(state.tick, metres);
  }

  std::map<const CarController*, Track> _tracks;
  std::set<int> _knownIds;  // server ids whose cars have been there
  std::map<std::string, std::vector<float>> _samples;
  std::map<int, std::vector<int>> _touches;            // ticks by server id
  int _ownId = 0;                                      // of the player's car on this side
  std::vector<std::pair<int, float>> _ownCorrections;  // ticks and metres
};

// A race server and its clients in the real race scene. Each is a process of its own, they talk UDP through one relay for
// each client, and all run the same frames. The autopilot drives the clients' cars. The test itself must have no World.
class OnlineRace {
 public:
  static constexpr int server = -1;  // in place of a client's index
  static constexpr double frameSeconds = 1 / 60.0;
  static inline double freezeSeconds =
      0;  // afterFrame sets it: its process runs no frame for so long, then a long one

  struct Setup {
    LossyRelay::Link link;
    int clients = 2;
    int lateClients = 0;                                 // of these, the last ones, which come only with Join
    int seed = 0;                                        // of all that chance decides in the race
    std::string race = "race_cup", track = "NY_Sprint";  // without a track, the race's own
    std::string racePrefix =
        "NY_Bridge_multi_end_to_City_start_";  // of the code name; the track has to lie in its city
    std::vector<std::string> moreStuffing;
    RaceAssignment::Reservation player{.car = Profile::defaultCarBaseId};  // of each client
    bool hasAutopilot = true;
    // Runs in each process after each frame of the race scene. What it writes into the notes is part of that one's report.
    std::function<void(int peer, Json& notes)> afterFrame;
  };

  explicit OnlineRace(const Setup& setup) {
    Start(setup, server, 0);
    for (int client = 0; client < setup.clients - setup.lateClients; ++client) Join(setup, client);
  }

  void Join(const Setup& setup, int client) {
    LossyRelay& relay = _relays.emplace_back(setup.link, client + 1);
    relay.serverPort = static_cast<int>(Status(server)["port"].AsInteger());
    Start(setup, client, relay.Port());
  }

  // After the last frame: "raceTime", "isOver" once every racer has finished, "isConnected".
  const Json& Status(int peer) const { return _status.at(peer); }
  double RaceTime() const { return Status(server)["raceTime"].AsNumber(); }

  [[nodiscard]] bool RunUntil(const std::function<bool()>& condition, double seconds) {
    for (const double end = _now + seconds; _now < end && !condition();) Frame();
    return condition();
  }
  [[nodiscard]] bool RunTo(double raceTime) {
    return RunUntil([&] { return RaceTime() >= raceTime; }, raceTime + longestStart);
  }
  [[nodiscard]] bool RunToTheEnd(double seconds = 120) {
    return RunUntil(
        [&] {
          return std::ranges::all_of(_status,
                                     [](const auto& peer) { return peer.second["isOver"].AsBool(); });
        },
        seconds);
  }

  // "order": the server ids from the winner on; "errors" of the log; "corrections" and "touches" of a CorrectionMeter;
  // "notes".
  Json Report(int peer) {
    const Json touchesOnServer = peer == server ? Json() : Report(server)["touches"];
    _processes.at(peer).StartTurn(touchesOnServer.Write());
    return Await(peer);
  }
  void Kill(int peer) {
    _processes.erase(peer);
    _status.erase(peer);
  }
  // Processor time of this process in the frames since its start, without what the test spends between them.
  static double SecondsInFrames() { return static_cast<double>(_ticksInFrames) / CLOCKS_PER_SEC; }
  LossyRelay::Link& LinkOf(int client) { return std::next(_relays.begin(), client)->link; }

 private:
  static constexpr double longestStart = 60;  // seconds from the first connection to the green light

  void Start(const Setup& setup, int peer, int port) {
    _processes.try_emplace(peer, [&](const LockstepProcess::EndTurn& endTurn) {
      Run(setup, peer, port, _data.Path() / std::to_string(peer), endTurn);
    });
    _status[peer] = Await(peer);
  }

  Json Await(int peer) {
    const std::optional<std::string> news = _processes.at(peer).AwaitTurnEnd();
    if (!news) throw std::runtime_error(Format("The process of peer {0} has ended", peer));
    return Json::Parse(*news);
  }

  void Frame() {
    _now += frameSeconds;
    for (auto& [peer, process] : _processes) process.StartTurn();
    for (auto& [peer, status] : _status) status = Await(peer);
    for (LossyRelay& relay : _relays) relay.Pump(_now);
  }

  // --- in the forked processes ---

  static void Run(const Setup& setup, int peer, int port, const std::string& dataFolder,
                  const LockstepProcess::EndTurn& endTurn) {
    Json errors = Json::Array(), notes;
    AddLogListener([&](LogLevel level, std::string_view line) {
      constexpr size_t mostErrors = 20;
      if (level == LogLevel::Error && errors.Items().size() < mostErrors) errors.Append(line);
    });
    SetInfoLog(false);
    World world({.dataFolder = dataFolder});
    Random::Shared() = Random(static_cast<uint32_t>(peer + 2 + 100 * setup.seed));
    PhysicsWorld::Main().interpolates = peer != server;
    CorrectionMeter meter;
    double sinceFrame = 0;
    peer == server ? StartServer(setup) : StartClient(setup, peer, port);
    for (Json news = StatusHere();;) {
      if (const std::string touchesOnServer = endTurn(news.Write()); !touchesOnServer.empty()) {
        news = Json::Object{{"order", Order()},
                            {"errors", errors},
                            {"corrections", meter.Report(Json::Parse(touchesOnServer))},
                            {"touches", meter.Touches()},
                            {"notes", notes}};
        continue;
      }
      sinceFrame += frameSeconds;
      if (sinceFrame < freezeSeconds) continue;
      freezeSeconds = 0;
      const std::clock_t before = std::clock();
      world.Frame(std::exchange(sinceFrame, 0));
      _ticksInFrames += std::clock() - before;
      meter.AfterFrame();
      if (Race::Instance() && setup.afterFrame) setup.afterFrame(peer, notes);
      news = StatusHere();
    }
  }

  static std::string IdOf(int client) { return Format("player {0}", client); }

  static void PrepareDefinition(const Setup& setup) {
    if (!setup.track.empty()) RaceListAsset::AllRaces().UseRouteForAll(setup.track);
    for (const std::string& group : setup.moreStuffing)
      RaceListAsset::AllRaces().GetRaceByCodeName(setup.racePrefix + setup.race)->stuffing.push_back(group);
  }

  static void StartServer(const Setup& setup) {
    RaceAssignment assignment{.raceCodeName = setup.racePrefix + setup.race};
    for (int client = 0; client < setup.clients; ++client) {
      RaceAssignment::Reservation& player = assignment.reservations.emplace_back(setup.player);
      player.playerSessionId = "ticket of " + IdOf(client);
      player.playerId = player.name = IdOf(client);
    }
    PrepareDefinition(setup);
    const RaceServer& raceServer = RaceServer::Start({.assignment = assignment});
    while (!raceServer.IsReady() && !raceServer.IsOver()) World::Current().Frame(frameSeconds);
  }

  static void StartClient(const Setup& setup, int client, int port) {
    World& world = World::Current();
    NetworkSettings::Instance().network = false;
    world.LoadScene("Init");
    for (int frame = 0;
         frame < 1000 && (world.ActiveScene().Name() != "Garage_new" || LoadingSceneManager::IsLoading());
         ++frame)
      world.Frame(frameSeconds);
    Profile::Instance()->DebugSetCar(setup.player.car, setup.player.level, setup.player.stars);
    RaceStarter::SetAutopilot(setup.hasAutopilot);
    PrepareDefinition(setup);
    UNetwork::JoinServer("127.0.0.1", port, "ticket of " + IdOf(client), IdOf(client));
  }

  static Json StatusHere() {
    const auto& players = UNetworkPlayers::Players();
    const auto hasFinished = [](const auto& player) {
      return player->participant->isNotPlayable || player->participant->isRaceEnded;
    };
    return Json::Object{{"port", UNetwork::Instance().networkPort},
                        {"isConnected", UNetwork::IsConnected()},
                        {"raceTime", Race::Instance() ? RaceEndController::RaceTime() : -longestStart},
                        {"isOver", !players.empty() && std::ranges::all_of(players, hasFinished)}};
  }

  static Json Order() {
    std::multimap<int, int> byPlace;
    for (const auto& player : UNetworkPlayers::Players())
      if (!player->participant->isNotPlayable)
        byPlace.emplace(player->participant->positionOnFinish, player->serverId);
    Json order = Json::Array();
    for (const auto& [place, serverId] : byPlace) order.Append(serverId);
    return order;
  }

  static inline std::clock_t _ticksInFrames = 0;

  double _now = 0;
  TemporaryFolder _data;  // of all processes, which are killed and so leave theirs behind
  std::list<LossyRelay> _relays;
  std::map<int, LockstepProcess> _processes;
  std::map<int, Json> _status;
};

}  // namespace zr
