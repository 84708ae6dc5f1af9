/*
 * Runs one race for another program over the standard streams: the first input line is the
 * assignment, later ones are ids of players who lost their game, and reports go out through a
 * callback. RunRaceServer() blocks signals and sets the network up before RaceServer::Start(),
 * steps the world without a pacer until the server is ready, and then at the pacer's rate, looking
 * for input and reasons to stop between frames.
 */
#include "app/race_server_program.h"

#include <malloc.h>
#include <poll.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <iostream>

#include "app/options.h"
#include "app/pacer.h"
#include "platform/content/pictures.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/scene/world.h"
#include "race/net/cars/car_sync_protocol_v2.h"
#include "race/net/server/race_server.h"
#include "race/net/session/u_network_players.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_manager.h"
#include "race/net/u_network.h"
#include "race/session/definitions/race_list.h"
#include "race/session/scene/race.h"
#include "race/session/standings/standings_text.h"
#include "ui/matchmaking/game_lift_manager.h"

namespace zr {

namespace {

bool IsOutputClosed() {
  // Asks for no events, as poll() reports POLLERR and POLLHUP anyway; the zero timeout keeps the
  // frame from waiting.
  pollfd output{STDOUT_FILENO};
  return poll(&output, 1, 0) == 1 && (output.revents & (POLLERR | POLLHUP));
}

// Of a player whose game the game server has lost.
bool ReadPlayerId(std::string& playerId) {
  // Asks poll() first, because getline() would halt the world until a line comes. At the end of
  // the input getline() fails, which ends the caller's loop.
  pollfd input{STDIN_FILENO, POLLIN};
  return poll(&input, 1, 0) == 1 && std::getline(std::cin, playerId);
}

}  // namespace

void StretchNetworkTimeouts(int speed) {
  if (speed == 1) return;
  ConnectionConfig& config = UNetwork::Instance().connectionConfig;
  // World time runs faster by this factor: at speed 4, a limit of 10 s becomes 40 s, which pass in
  // 10 s on the clock.
  config.disconnectTimeout *= static_cast<float>(speed);
  config.loadingTimeout *= static_cast<float>(speed);
  CarSyncProtocolV2::LongestSilence() *= speed;
}

void RunRaceServer(const Options& options) {
  std::setvbuf(stdin, nullptr, _IONBF, 0);  // or poll() would miss lines
  std::string line;
  std::getline(std::cin, line);
  RaceServer::Settings settings{
      .assignment = RaceAssignment::Read(line),
      .port = options.port,
      .ports = options.ports,
      .report = [](const RaceServerReport& report) { std::cout << report.Write() << std::endl; }};
  settings.waitForPlayers *= static_cast<float>(options.speed);
  settings.waitForLoading *= static_cast<float>(options.speed);

  sigset_t endSignals;
  sigemptyset(&endSignals);
  sigaddset(&endSignals, SIGTERM);
  sigaddset(&endSignals, SIGINT);
  // Blocked signals stay pending until sigtimedwait() takes them between frames, so the loop ends
  // in order. Threads started later inherit the mask, and so this comes before the world.
  pthread_sigmask(SIG_BLOCK, &endSignals, nullptr);
  // A write to a closed pipe must not kill the process; IsOutputClosed() notices it instead.
  std::signal(SIGPIPE, SIG_IGN);
  const auto isAskedToEnd = [&] {
    const timespec noWait{};
    return sigtimedwait(&endSignals, nullptr, &noWait) > 0 || IsOutputClosed();
  };

  SetInfoLog(false);
  World world;
  WorldState<Pictures>().areLeftOut = true;
  if (!options.logFolder.empty()) {
    LogManager::SetFolder(options.logFolder);
    GameLiftManager::StartServer(options.port);
    NetworkLog::SetCopyToServerLog(true);
  }
  UNetwork::Instance().connectionConfig.listenAddress = options.listen;
  StretchNetworkTimeouts(options.speed);
  if (!options.route.empty()) RaceListAsset::AllRaces().UseRouteForAll(options.route);
  const RaceServer& server = RaceServer::Start(std::move(settings));
  while (!server.IsReady() && !server.IsOver()) world.Frame(Time::defaultStep);
  malloc_trim(0);  // loading takes more than the race
  for (Pacer pacer(options.speed); !server.IsOver() && !isAskedToEnd();) {
    for (std::string playerId; ReadPlayerId(playerId);) UNetworkPlayers::OnLostGame(playerId);
    world.Frame(pacer.NextFrame(Time::defaultStep, Time::defaultStep));
  }

  if (!server.Failure().empty()) throw std::runtime_error(server.Failure());
  if (server.IsOver() && Race::Instance() && !Race::IsOn()) std::cout << StandingsText() << std::flush;
  UNetwork::Shutdown();
}

}  // namespace zr
