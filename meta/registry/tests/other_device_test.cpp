#include "foundation/settings/network_settings.h"
#include "gameserver/tests/device.h"
#include "meta/global_events/bingo/global_event_bingo.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "schema/records.h"
#include "schema/types/achievements.h"
#include "schema/types/ads_calls.h"
#include "schema/types/cars.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "services/ads/ads_manager.h"
#include "testing/event_calendar.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using schema::TRpcMethod;

// The player leaves the game open, plays on another device, and comes back.
struct OtherDevice : WorldTest {
  static constexpr int task = 4;

  static GlobalEventBingo& Card() { return GlobalEventManager::GlobalEvents().FirstActiveEvent()->Bingo(); }
  static NetworkServiceManager& Network() { return *NetworkServiceManager::Instance(); }

  // Finishes a task of the event's card, wins a race and watches a video.
  static void PlayElsewhere() {
    const std::string address = NetworkSettings::Instance().ServerUrl();
    ClientDevice device(uint16_t(std::stoi(address.substr(address.rfind(':') + 1))));
    device.id = Network().Account().ProfileId();
    device.secret = Network().Account().ProfileSecret();
    device.Call<TRpcMethod::get_time>();  // as a game does after its login
    const auto half = schema::Copy(*device.Call<TRpcMethod::sync>().profile->clientPart);
    half->GEBingoTasks.Edit().begin()->second->achievementStates[task]->current = 1000;
    half->stats.Edit().leagueWins = half->stats->leagueWins + 1;
    half->lastSaveTimestamp = Profile::Client().lastSaveTimestamp + 10;  // less than a frame
    device.Call<TRpcMethod::save>({.clientProfile = half});
    device.Call<TRpcMethod::claim_ads_rewards>({.type = schema::AdsType::Garage});
  }

  EventCalendar calendar{EventCalendar::winterStarts};
};

TEST_F(OtherDevice, WhatWasPlayedThereStays) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  Profile& profile = *Profile::Instance();
  for (const bool isLineLost : {false, true}) {
    SCOPED_TRACE(isLineLost);
    ASSERT_TRUE(FramesUntil([&] { return profile.Saved() && profile.SavingAllowed(); }));
    const int wins = Profile::Client().stats->leagueWins;
    EXPECT_EQ(Card().IsTaskFinished(task), isLineLost);

    log.Allow("oncurrent access");
    log.Allow("CONCURRENT_ACCESS");
    if (isLineLost) {
      SetServerOnHold(true);
      profile.SaveProfile();
      ASSERT_TRUE(FramesUntil([&] { return !profile.SavingAllowed(); }));
      StartServer();
      PlayElsewhere();
      ASSERT_TRUE(FramesUntil([] { return !ProfileSaveLoad::savingToServerAllowed; }));
      profile.SaveProfile();  // whatever is done here without a connection
      Frames(1);
      EXPECT_FALSE(ProfileSaveLoad::savingToServerAllowed);
    } else {
      PlayElsewhere();
      profile.SaveProfile();
      ASSERT_TRUE(FramesUntil([] { return Network().DisableReconnect(); }));
      Frames(5);
      Network().Connect();
    }
    ASSERT_TRUE(FramesUntil([] { return !ProfileSaveLoad::savingToServerAllowed; }));
    ASSERT_TRUE(FramesUntil([] { return Network().SyncInProgress(); }));
    Card().UpdateBingo();  // as at midnight, which a machine that has slept learns of with the login
    ASSERT_TRUE(FramesUntil([] { return bool(ProfileSaveLoad::savingToServerAllowed); }));
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    EXPECT_EQ(Profile::Client().stats->leagueWins, wins + 1);
    EXPECT_TRUE(Card().IsTaskFinished(task));
    EXPECT_FALSE(AdsManager::CanGetAdReward(schema::AdsType::Garage, true));
  }
}

// After the login, the answer to the upload and the server's copy, which is that upload, come in the same frame.
TEST_F(OtherDevice, WithoutOneWhatFollowsALostUploadStays) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  Profile& profile = *Profile::Instance();
  ASSERT_TRUE(FramesUntil([&] { return profile.Saved() && profile.SavingAllowed(); }));
  SetServerOnHold(true);
  profile.SaveProfile();
  ASSERT_TRUE(FramesUntil([&] { return !profile.SavingAllowed(); }));
  StartServer();
  const int wins = ++Profile::Client().stats.Edit().leagueWins.Edit();
  ASSERT_TRUE(FramesUntil([] { return !ProfileSaveLoad::savingToServerAllowed; }));
  profile.SaveProfile();  // the game may be closed before the login
  Frames(1);
  EXPECT_EQ(ProfileSaveLoad::LoadProfile()->clientPart->stats->leagueWins, wins);
  ASSERT_TRUE(FramesUntil([] { return bool(ProfileSaveLoad::savingToServerAllowed); }));
  EXPECT_EQ(Profile::Client().stats->leagueWins, wins);
}

}  // namespace
}  // namespace zr
