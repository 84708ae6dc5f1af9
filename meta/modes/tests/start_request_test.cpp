/*
 * Checks that giving up a race start costs no ticket and leaves a running race alone, and that a
 * start which does happen costs exactly one. GiveUp abandons the current StartRequest at a chosen
 * moment: after the request has gone out, or with the connection dropped under it. The tests
 * compare tickets with a count taken earlier. A count taken after the start must stay equal, one
 * taken before it must fall by the number of starts that count.
 */
#include "meta/modes/start_request.h"
#include "foundation/settings/network_settings.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/game_events_manager.h"
#include "meta/modes/tests/progression_test.h"
#include "schema/types/events.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile_save_load.h"
#include "server/profile/refillable_resource.h"

namespace zr {
namespace {

struct StartRequestTest : ProgressionTest {
  // The server has either answered by then, or the game repeats the request after a reconnect.
  void GiveUp(Drop when) {
    // One frame lets the request go out. The pause runs no frame in which the game could act on an
    // answer before GiveUp.
    if (when == Drop::AfterRequest) {
      world.Frame(frameSeconds);
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
    } else {
      NetworkServiceManager::Instance()->ForceReconnect();
    }
    StartRequest::Current().GiveUp();
    // The caller counts tickets next, so first the connection has to be back and then the
    // outstanding calls have to be answered.
    ASSERT_TRUE(FramesUntil([] { return NetworkServiceManager::Instance()->IsClientConnected(); }));
    AwaitServer();
  }
};

// In the pause the player drives on, and on the result he leaves.
TEST_F(StartRequestTest, AnAnswerThatComesTooLateCostsNoTicketAndLeavesTheRunningRaceAlone) {
  using OnRestart = std::function<void()>;
  CampaignManager& campaign = *CampaignManager::Instance();
  DailyChallengeManager& daily = *DailyChallengeManager::Instance();
  WeeklyChallengeManager& weekly = *WeeklyChallengeManager::Instance();
  GameEventsManager& events = *GameEventsManager::Instance();
  const GameEventList listed = events.GetEventsHUB();
  // The list stays in a variable because the search returns an iterator into it. One listed event
  // must have initialEvent set.
  const GameEventPtr openDay = *std::ranges::find_if(
      listed, [](const GameEventPtr& event) { return *event->EventPrefab()->initialEvent; });
  const auto restartEvent = [&](const OnRestart& onRestart) { events.TryToRestartRace(onRestart); };
  const struct {
    const char* name;
    std::function<void()> start;
    std::function<void(const OnRestart&)> restart;
  } modes[] = {
      {"campaign", [&] { campaign.StartRace(campaign.GetActiveRaceById("race_1_1")); },
       [&](const OnRestart& onRestart) { campaign.TryRestartRace(onRestart); }},
      {"daily challenge", [&] { daily.StartRace(daily.GetDefaultRace()); },
       [&](const OnRestart& onRestart) { daily.TryToRestartRace(onRestart); }},
      {"weekly challenge", [&] { weekly.StartRace(); },
       [&](const OnRestart& onRestart) { weekly.TryToRestartRace(onRestart); }},
      {"championship", [&] { events.TryToStartRace(events.GetChampionshipEvent()); }, restartEvent},
      {"Open Day", [&] { events.TryToStartRace(openDay); }, restartEvent},
  };
  log.Allow("call failed");
  // Five modes start once each and are restarted in vain four times each, so only 5 of the 25
  // attempts may cost a ticket.
  Give({"Ticket#20"});
  for (const auto& mode : modes) {
    SCOPED_TRACE(mode.name);
    bool isRestarted = false;
    // Tickets are counted before the restart, so what the successful start has cost stays out of
    // the comparison. isRestarted lives outside this lambda, since a late answer could run the
    // callback after it has returned.
    const auto restartInVain = [&](Drop when) {
      const int tickets = Profile::Instance()->Tickets().Current();
      mode.restart([&] { isRestarted = true; });
      ASSERT_NO_FATAL_FAILURE(GiveUp(when));
      EXPECT_EQ(Profile::Instance()->Tickets().Current(), tickets);
    };
    mode.start();
    ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
    for (const Drop when : {Drop::BeforeRequest, Drop::AfterRequest})
      ASSERT_NO_FATAL_FAILURE(restartInVain(when));

    const int races = Profile::Server().completedRaces;
    ASSERT_NO_FATAL_FAILURE(WinAtOnce());
    ASSERT_TRUE(FramesUntil([&] { return Profile::Server().completedRaces == races + 1; }));
    AwaitServer();
    for (const Drop when : {Drop::BeforeRequest, Drop::AfterRequest})
      ASSERT_NO_FATAL_FAILURE(restartInVain(when));
    EXPECT_FALSE(isRestarted);
    ASSERT_NO_FATAL_FAILURE(ReturnToGarage());
  }
}

TEST_F(StartRequestTest, WhoeverGivesUpAgainBeforeTheFirstStartIsTakenBackLosesNoTicketEither) {
  CampaignManager& campaign = *CampaignManager::Instance();
  log.Allow("call failed");
  Give({"Ticket#20"});
  campaign.StartRace(campaign.GetActiveRaceById("race_1_1"));
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  const int tickets = Profile::Instance()->Tickets().Current();
  // Nothing is awaited between the two rounds, so the second restart is asked for while the first
  // may still be on its way back.
  for (int i = 0; i < 2; ++i) {
    campaign.TryRestartRace([] { ADD_FAILURE() << "restarted"; });
    world.Frame(frameSeconds);
    StartRequest::Current().GiveUp();
  }
  AwaitServer();
  NetworkServiceManager::Instance()->Sync();
  AwaitServer();
  EXPECT_EQ(Profile::Instance()->Tickets().Current(), tickets);
}

TEST_F(StartRequestTest, AStartThatComesAgainCostsNoSecondTicketAlthoughTheProfileHasChangedSince) {
  CampaignManager& campaign = *CampaignManager::Instance();
  Profile& profile = *Profile::Instance();
  // Read before the start, unlike in the tests above, so the one ticket that the start costs shows
  // as tickets - 1.
  const int tickets = profile.Tickets().Current();
  // On hold the server leaves the start unanswered, so the reconnect has a request to repeat. The
  // hold ends only after ForceReconnect, lest the first sending be answered.
  SetServerOnHold(true);
  campaign.StartRace(campaign.GetActiveRaceById("race_1_1"));
  ASSERT_TRUE(ProfileSaveLoad::SaveProfileToServer(profile.profile));
  world.Frame(frameSeconds);
  // Makes the client's half differ from what was saved along with the first sending.
  Profile::Client().lastSaveTimestamp = *Profile::Client().lastSaveTimestamp + 1;
  NetworkServiceManager::Instance()->ForceReconnect();
  SetServerOnHold(false);
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  AwaitServer();
  EXPECT_EQ(profile.Tickets().Current(), tickets - 1);
}

TEST_F(StartRequestTest, WhatNeverArrivedIsNotTakenBackFromTheNextStart) {
  CampaignManager& campaign = *CampaignManager::Instance();
  for (const char* noise :
       {"call failed", "Authentication failed", "Can't start race", "track id request failed"})
    log.Allow(noise);
  Give({"Ticket#20"});
  const int tickets = Profile::Instance()->Tickets().Current(), races = Profile::Server().completedRaces;
  NetworkSettings::Instance().numReconnectAttempts = 100;  // or the game returns to its first screen
  campaign.StartRace(campaign.GetActiveRaceById("race_1_1"));
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  StopServer();
  ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::Instance()->IsClientConnected(); }));
  // Neither the report of this race nor the next start arrives.
  ASSERT_NO_FATAL_FAILURE(WinAtOnce());
  ASSERT_TRUE(FramesUntil([this] { return world.ActiveScene().Name().starts_with("Garage_new"); }));
  campaign.StartRace(campaign.GetActiveRaceById("race_1_1"));
  ASSERT_TRUE(FramesUntil([] { return !StartRequest::Current().IsAwaited(); }));

  // Another one is asked for while the game tries in vain to have that one taken back.
  StartServer(ServerOptions());
  SetServerOnHold(true);
  ASSERT_TRUE(FramesUntil([] { return NetworkServiceManager::IsAwaitingServer(); }));
  campaign.StartRace(campaign.GetActiveRaceById("race_1_1"));
  StartServer(ServerOptions());
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  AwaitServer();
  // Two starts count, the first and the last. With T tickets before, T - 2 are left; the start
  // that the stopped server didn't get costs nothing.
  EXPECT_EQ(Profile::Instance()->Tickets().Current(), tickets - 2);
  EXPECT_EQ(Profile::Server().completedRaces, races + 1);
  // That this win counts as well, as races + 2, shows that the last start is still in force on the
  // server.
  ASSERT_NO_FATAL_FAILURE(WinAtOnce());
  EXPECT_TRUE(FramesUntil([&] { return Profile::Server().completedRaces == races + 2; }));
}

}  // namespace
}  // namespace zr
