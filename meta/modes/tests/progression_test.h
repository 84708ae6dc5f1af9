#pragma once

#include <chrono>
#include <thread>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/unbiased_time.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race_starter.h"
#include "schema/enumerations/common.h"
#include "schema/rows.h"
#include "schema/types/account.h"
#include "schema/types/prefabs.h"
#include "schema/types/progress_calls.h"
#include "server/calls/account_calls.h"
#include "server/calls/developer_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "testing/world_test.h"

namespace zr {

// The whole game against a real game server, on the Monday on which the muscle cars' championship begins: the day of
// these cars and of the first tier, so that a new player's car can enter every mode. The AI drives the player's car.
class ProgressionTest : public WorldTest {
 protected:
  std::vector<std::string> ServerOptions(int daysAfterMonday = 0) const {
    using namespace std::chrono;
    constexpr sys_days championship = 2026y / November / 30;
    constexpr int championshipsPeriod = 35;  // days
    const int daysSince = (floor<days>(system_clock::now()) - championship).count() % championshipsPeriod;
    const int daysAhead = (championshipsPeriod - daysSince) % championshipsPeriod + daysAfterMonday;
    return {"--days-ahead", std::to_string(daysAhead), "--data", accounts.Path()};
  }
  void SetUp() override {
    ASSERT_NO_FATAL_FAILURE(StartGame(ServerOptions()));
    server::SetAccountAgeType({.accountType = schema::TAccountType::Adult});  // the services wait for it
    AwaitServer();
    RaceStarter::SetAutopilot(true);
    GameServerLink::onSyncSuccess.Add(&_listener, [this] { _syncs++; });
  }

  // The game's copy only: the server keeps its own.
  static schema::Prefabs& Config() { return const_cast<schema::Prefabs&>(RemotePrefabsManager::Prefabs()); }

  void AwaitServer() {
    Frames(1);
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
  }
  void Give(const std::vector<std::string>& items) {
    for (const std::string& item : items) server::CheatAdd(item);
    AwaitServer();
  }

  // Loses the connection, while the server either hasn't got the calls just made or has answered them in vain. Returns
  // after the next login.
  enum class Drop { BeforeRequest, AfterRequest };
  void DropConnection(Drop when, int daysAfterMonday = 0) {
    for (const char* noise :
         {"call failed", "OnClaimFailed", "DISCONNECT", "NOT ok code", "NOT OK code", "return response code"})
      log.Allow(noise);
    if (when == Drop::AfterRequest) {
      world.Frame(frameSeconds);
      // Too short a wait only makes it the other case.
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    const int syncsBefore = _syncs;
    NetworkServiceManager::Instance()->Disconnect(false);
    if (daysAfterMonday != 0) StartServer(ServerOptions(daysAfterMonday));
    NetworkServiceManager::Instance()->Connect();
    ASSERT_TRUE(FramesUntil([&] { return _syncs > syncsBefore; }));
    AwaitServer();
  }

  void AwaitRaceStart() {
    ASSERT_TRUE(FramesUntil([] { return RaceEndController::IsGameStarted() && PlayerContext::Car(); }));
  }
  // Ends the player's race ahead of everybody, a moment after its start.
  void WinAtOnce() {
    ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
    Frames(10);
    RaceEndController::Instance()->CarEndRace(PlayerContext::Player(), true);
  }
  void ReturnToGarage() {
    LoadingSceneManager::StartLoading(SceneName::Garage_new);
    AwaitGarage();
  }
  void AwaitGarage() {
    ASSERT_TRUE(FramesUntil([this] {
      return world.ActiveScene().Name().starts_with("Garage_new") && !LoadingSceneManager::IsLoading();
    }));
    AwaitServer();
  }

  static constexpr double longestRaceSeconds = 240;
  const TemporaryFolder accounts;  // of the game server

 private:
  Living _listener;
  int _syncs = 0;
};

}  // namespace zr
