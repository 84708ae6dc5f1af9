/*
 * Tests the league rules in a simulated game: choosing a league, rotating slots, failing and
 * replacing starts, and the whole way from a race to an opened box. Each test first sets the
 * configuration, profile or clock it depends on, then acts through LeagueManager or the server
 * calls. Answers arrive later, so Settle or FramesUntil has to run before their effects are read.
 * Expected errors are taken from the log and counted.
 */
#include "foundation/saves/local_saves.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/upward/screen_stack.h"
#include "meta/leagues/league_manager.h"
#include "meta/leagues/league_progress_bar_service.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/mail/inbox_manager.h"
#include "meta/registry/services_manager.h"
#include "meta/tests/economy_fixture.h"
#include "meta/tutorial/tutorial_processor.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/mail.h"
#include "schema/types/matchmaking.h"
#include "schema/types/settings.h"
#include "schema/types/sync.h"
#include "server/calls/developer_calls.h"
#include "server/calls/lootbox_calls.h"
#include "server/calls/matchmaking_calls.h"
#include "server/calls/race_calls.h"
#include "server/upward/race_servers.h"
#include "services/events/progress/analytic_event_content_unlock.h"

namespace zr {

namespace {

using LeaguesTest = EconomyTest;

bool IsOpen(std::string_view screen) { return Upward<ScreenStack>::Get().IsInStack(screen); }

TEST_F(LeaguesTest, TrophiesChooseTheLeague) {
  StartOffline();
  Config().leagues = Rows<schema::League>({{.id = "a", .rating = 0, .endRaceRewardGroup = "pool"},
                                           {.id = "b", .rating = 100},
                                           {.id = "c", .rating = 300}});
  // The values lie on the edges: 99 is still below b, 100 just reaches it, 299 falls short of c,
  // and anything above 300 stays in c, the last league.
  for (const auto& [cups, id] :
       {std::pair(99, "a"), std::pair(100, "b"), std::pair(299, "b"), std::pair(5000, "c")})
    EXPECT_EQ(*LeagueManager::GetLeagueByCups(cups)->id, id);

  // An empty league record puts the player in the first league, whose reward group is the one set
  // up below.
  ChangeProfile([](schema::ServerProfile& profile) { profile.league.Edit(); });
  EXPECT_EQ(LeagueManager::CurrentLeagueId(), "a");
  Config().leagueRewardGroups =
      Rows<schema::TLeagueRewardGroup>({{.id = "pool", .rewardPool = {"broken", "box%40"}}});
  // The entry without a weight is left out and logged, so the box with weight 40 comes first
  // although it is second in the pool.
  EXPECT_EQ(LeagueManager::GetRewardPoolBoxesWithWeight().at(0).value, 40);
  EXPECT_EQ(log.Take("Lootbox with weight parse error"), 1);
}

TEST_F(LeaguesTest, SlotsRotateAndEachNewTrackHasAReward) {
  StartOffline();
  // Slot 1 turns every hour. Slot 2 has no period, so it stays on its first track, and it is
  // locked because this player has fewer than 50 trophies.
  Config().leagueSlotSettings = Rows<schema::TLeagueSlotSettings>(
      {{.slot = 1, .rotationPeriod = 3600}, {.slot = 2, .rotationPeriod = 0, .unlockTrophyCups = 50}});
  // The track that needs 1.241 drops out, while the one for 1.240.5 stays because the third part
  // isn't compared. Slot 1 thus rotates through a, b and c.
  Config().tracks = Rows<schema::Track>({{.id = "a", .slot = 1},
                                         {.id = "later", .minVersion = "1.241", .slot = 1},
                                         {.id = "b", .minVersion = "1.240.5", .slot = 1},
                                         {.id = "c", .slot = 1},
                                         {.id = "still", .slot = 2},
                                         {.id = "stray", .slot = 3}});
  LeagueSlotManager& slots = LeagueManager::Instance()->GetLeagueSlotManager();
  // 7200 is turn 2, index 2 of three, and 10799 is its last second. At -10 the turn is -1, which
  // wraps to index 2 as well. 10800 is turn 3 and wraps to index 0. It comes last because the
  // checks below go on from that time.
  for (const auto& [now, track, secondsLeft] : {std::tuple(7200, "c", 3600), std::tuple(10799, "c", 1),
                                                std::tuple(-10, "c", 10), std::tuple(10800, "a", 3600)}) {
    UnbiasedTime::SetServerTime(FromUnixTimeStampSeconds(now));
    EXPECT_EQ(*slots.GetCurrentTrackForSlot(1)->id, track);
    EXPECT_EQ(slots.GetMinNextRotationTimeLeftOfSlots(), secondsLeft);
  }
  EXPECT_EQ(*slots.GetCurrentTrackForSlot(2)->id, "still");
  // Slot 3 has a track but no setting, and without a setting there is no index.
  EXPECT_FALSE(slots.GetCurrentTrackForSlot(3));

  EXPECT_TRUE(slots.CollectReward(1));
  EXPECT_FALSE(slots.HasRewards());
  // The reward taken at 10800 counts as collected for the 3600 seconds that are left of the turn.
  EXPECT_EQ(LocalSaves::Saves().slotsCacheData, (std::vector{14400, 0})) << "the locked slot's reward waits";
  UnbiasedTime::SetServerTime(FromUnixTimeStampSeconds(14400));
  // 14400 is turn 4, which brings track b, while the reward was collected for a.
  EXPECT_TRUE(slots.HasReward(1));
}

TEST_F(LeaguesTest, ARefusedStartHidesTheWaitScreenAndLaunchesNothing) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  // Uses up the account's tutorial races on the server without driving them: each one is requested
  // and reported at once.
  for (int i = 0; i < LeagueManager::Instance()->OfflineRaces().TutorialOfflineRaceMaxCount(); i++) {
    server::OfflineLeagueRaceStart().OnResult([](const schema::TStartLeagueRaceResponse& grant) {
      server::OfflineLeagueRaceEnd({.raceId = grant.raceId, .positionInTeam = 1, .totalPlayers = 8});
    });
    // The report has to arrive before the next race is requested.
    Settle();
  }
  // The device believes that tutorial races are left, but this account has had them all.
  Profile::Server().tutorialProfile.Clear();
  LeagueManager::Instance()->StartOfflineRace();
  // The screen is shown before the start's first wait, so it is up as soon as the call returns.
  EXPECT_TRUE(IsOpen("MatchingScreen"));
  ASSERT_TRUE(FramesUntil([&] { return !IsOpen("MatchingScreen"); }));
  EXPECT_EQ(log.Take("Offline race start failed!"), 1);
  // A failed start logs a fixed line and then the reason, which here is the result the server
  // gave.
  EXPECT_EQ(log.Take("offline_tutorial_not_available"), 1);
  EXPECT_FALSE(LeagueManager::Instance()->IsOfflineRace());
}

TEST_F(LeaguesTest, AnOfflineRaceReplacesTheSearchOnlyWhenThatIsCancelled) {
  // Keeps the callback instead of answering, so the test decides when the search ends and whether
  // it was cancelled.
  struct Search : Living, RaceServers::Absent {
    void CancelMatching(std::function<void(bool)> onDone) override { answer = std::move(onDone); }
    std::function<void(bool)> answer;
  } search;
  ASSERT_NO_FATAL_FAILURE(StartNewPlayer());
  // The registered race servers have to go first, so that the offered Search receives
  // CancelMatching.
  DestroyNow(Ref(dynamic_cast<Component&>(Upward<RaceServers>::Get())));
  Upward<RaceServers>::Offer(&search);
  LeagueManager& leagues = *LeagueManager::Instance();
  leagues.SetTutorial(true);  // slot 1 then holds the tutorial's race
  leagues.GetLeagueSlotManager().SelectSlot(1);
  leagues.StartOfflineRaceEx({});
  // Cancels before the server's answer is in. The answer then carries an outdated request number,
  // so the online search is never asked to stop.
  leagues.CancelOfflineRace();
  Settle();
  EXPECT_FALSE(leagues.OfflineRaces().IsStartingFakeLeague()) << "the player has left meanwhile";
  // The refusal comes first, since it launches nothing and leaves the way free for a second
  // attempt. The confirmed cancellation loads a race, so it has to be last.
  for (bool isCancelled : {false, true}) {
    leagues.StartOfflineRaceEx({});
    Settle();
    // Here the server has granted a race and the search has been asked to stop, but its answer is
    // still held back.
    ASSERT_TRUE(leagues.OfflineRaces().IsStartingFakeLeague());
    search.answer(isCancelled);
    EXPECT_FALSE(leagues.OfflineRaces().IsStartingFakeLeague());
    EXPECT_EQ(leagues.IsOfflineRace(), isCancelled);
  }
  ASSERT_TRUE(FramesUntil([] { return bool(Race::Instance()); }));
  Frames(50);
  EXPECT_TRUE(TutorialProcessor::Instance()->IsFirstLeagueRace());
}

TEST_F(LeaguesTest, ARaceBringsTrophiesMailAndABoxThatOpensOvernight) {
  ASSERT_NO_FATAL_FAILURE(StartNewPlayer());
  LeagueManager& leagues = *LeagueManager::Instance();
  constexpr int cupsBefore = 100;  // enough to lose some
  server::CheatAdd("LeagueTrophies", cupsBefore);
  Settle();
  // With a single track every turn gives index 0, so the clock has no say in which race is run.
  Config().tracks =
      Rows<schema::Track>({{.id = std::string(RaceListAsset::multiplayerRaceCodeName), .slot = 1}});
  // The car drives itself, so the race reaches its end without input.
  RaceStarter::SetAutopilot(true);
  leagues.GetLeagueSlotManager().SelectSlot(1);
  leagues.StartOfflineRace();
  ASSERT_TRUE(
      FramesUntil([&] { return IsOpen("LeagueTeamResultScreen") || IsOpen("LeagueSoloResultScreen"); }, 400));
  // The teams' result may hang on those who still race.
  ASSERT_TRUE(
      FramesUntil([] { return !RaceEndController::IsTeamRace() || RaceEndUtils::IsWinningTeamKnown(); }, 60));
  LeagueProgressBarService& bar = *ServicesManager::GetLeagueProgressBarService();
  // Update must run while the race is still loaded and the winning team is known, or the increment
  // stays 0.
  bar.Update();
  const RaceEndUtils::RaceResult result = RaceEndUtils::GetPlayerRaceResult(PlayerContext::Player());
  // Points for the best player may come on top, so only a lower bound can be checked. A defeat
  // asks for no minimum.
  EXPECT_GE(bar.RaceIncrement(), result.isWinner ? *Config().leagueDailyReward->winPoints : 0);

  Settle();
  // Reporting the result takes the id away, so the race no longer counts as an offline one.
  EXPECT_FALSE(leagues.IsOfflineRace()) << "it has not been reported";
  std::vector<std::shared_ptr<schema::Mail>> prizes;
  InboxManager::Utils::GetOnlineRaceReward().OnResult(
      [&](const schema::TUnreadMailResponse& reply) { prizes = reply.mails; });
  Settle();
  ASSERT_EQ(prizes.size(), 1u);
  bool isClaimed = false;
  // The prize is claimed from the mail, and the checks that follow need its callback to have come.
  InboxManager::Utils::ValidateOnlineRaceReward([&] { isClaimed = true; });
  ASSERT_TRUE(FramesUntil([&] { return isClaimed; }));
  EXPECT_GT(Profile::Server().league->lastRaceTimestamp, 0);
  // The change is read from the profile, so this holds for a win and for a defeat alike.
  EXPECT_EQ(LeagueManager::Cups(), cupsBefore + Profile::Server().league->lastTrophyChange);
  // Says something only about a winner: after a defeat the first half is already true.
  EXPECT_TRUE(!result.isWinner || LeagueManager::Cups() > cupsBefore);
  EXPECT_EQ(leagues.LeagueStatus()->trophies, LeagueManager::Cups());
  bar.Update();
  // The increment can be larger than what the bar holds, so it is capped at the maximum before
  // comparing.
  EXPECT_EQ(bar.CurrentWinsCount(),
            std::min(*Profile::Server().leagueDailyReward->lastIncrement, bar.MaxWinsCount()));

  const LootboxStatus::FoundSlot box = LootboxStatus::GetLootboxWithState(LootboxStatus::State::NewBox);
  ASSERT_GE(box.index, 0);
  // The box in the slot has to be the one that the mail had attached.
  EXPECT_EQ(*box.status.slot->type, prizes[0]->attachment->itemIds->front());
  server::StartOpenLootbox(box.index);
  Settle();
  EXPECT_EQ(LootboxStatus::StatusFor(box.index).state, LootboxStatus::State::InProgress);
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
  ASSERT_TRUE(FramesUntil([&] { return world.ActiveScene().Name().starts_with("Garage_new"); }));
  Frames(10);
  Settle();
  // Moves the server's clock past the box's opening time, so the test needn't wait for it.
  ASSERT_NO_FATAL_FAILURE(MoveServerClock(1));
  EXPECT_EQ(LootboxStatus::StatusFor(box.index).state, LootboxStatus::State::ReadyToLoot);
  // Read before the box is emptied, so that its gain can be seen. How much it holds isn't tested.
  const int gears = Profile::Gears();
  AnalyticEventContentUnlock::BeforePickUpLootbox({});  // as the opening screen does
  server::PickUpLootbox(box.index, false, false);
  Settle();
  EXPECT_GT(Profile::Gears(), gears);
  // Picking up the contents also has to free the slot.
  EXPECT_EQ(LootboxStatus::GetFilledSlotsCount(), 0);
}

}  // namespace

}  // namespace zr
