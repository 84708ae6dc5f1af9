#pragma once

#include "foundation/settings/network_settings.h"
#include "foundation/startup/singleton_instantiator.h"
#include "foundation/time/calendar.h"
#include "meta/features/features_locker.h"
#include "schema/enumerations/common.h"
#include "schema/records.h"
#include "schema/types/account.h"
#include "schema/types/economy.h"
#include "schema/types/prefabs.h"
#include "schema/types/sync.h"
#include "server/calls/account_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "testing/world_test.h"

namespace zr {

// For tests of the meta-game's services: either alone on a device without a network, or in the whole game.
class EconomyTest : public WorldTest {
 protected:
  // Starts the services with the shipped configuration, at that time of the server's clock.
  void StartOffline(std::string_view time = "05.03.2021 12:00:00") {
    NetworkSettings::Instance().network = false;
    SetTime(time);
    SceneObject& host = SceneObject::Create("Singletons");
    host.SetActive(false);
    SingletonInstantiator& singletons = host.Add<SingletonInstantiator>();
    for (const char* name : {"remote_prefabs", "rewards", "leagues", "profile", "tutorial_processor",
                             "tutorial_manager", "services", "seasons", "daily_tasks", "new_user_tasks"})
      singletons.permanentSingletons.push_back(std::string("singletons/") + name);
    singletons.destructableSingletons = {"singletons/inventory"};
    host.SetActive(true);
    RemotePrefabsManager::Instance()->Sync();
    for (Feature feature : {Feature::Seasons, Feature::NewUserTasks, Feature::DailyLogin7})
      FeaturesLocker::Unlock(feature);
    ChangeProfile([](schema::ServerProfile& profile) { profile.accountType = schema::TAccountType::Adult; });
  }

  // The whole game with a new player, whose services start once the player has told their age.
  void StartNewPlayer() {
    ASSERT_NO_FATAL_FAILURE(StartGame());
    server::SetAccountAgeType({.accountType = schema::TAccountType::Adult});
    Settle();
  }

  static void SetTime(std::string_view time) { UnbiasedTime::SetServerTime(*ParseDateTime(time)); }
  static int Timestamp(std::string_view time) { return ToUnixTimestamp(*ParseDateTime(time)); }
  // The configuration that the game holds, to change it.
  static schema::Prefabs& Config() { return const_cast<schema::Prefabs&>(RemotePrefabsManager::Prefabs()); }

  // As if the server had sent a changed server half.
  static void ChangeProfile(const std::function<void(schema::ServerProfile&)>& change) {
    const auto changed = schema::Copy(Profile::Server());
    change(*changed);
    Profile::Instance()->SetServerProfileFromServer(changed);
  }

  template <class Record>
  static std::vector<std::shared_ptr<Record>> Rows(std::initializer_list<Record> records) {
    std::vector<std::shared_ptr<Record>> rows;
    for (const Record& record : records) rows.push_back(std::make_shared<Record>(record));
    return rows;
  }

  // Runs until every call is answered, including those that the answers cause.
  void Settle() {
    Frames(1);
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
  }

  // Restarts the game server with its clock ahead, and waits until the game has synchronised with it.
  void MoveServerClock(int daysAhead) {
    Living listener;
    bool isSynchronised = false;
    NetworkServiceManager::Instance()->onSyncSuccess.Add(&listener, [&] { isSynchronised = true; });
    StartServer({"--days-ahead", std::to_string(daysAhead)});
    ASSERT_TRUE(FramesUntil([&] { return isSynchronised; }));
    Settle();
  }
};

}  // namespace zr
