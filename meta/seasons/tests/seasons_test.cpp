/*
 * Exercises the seasons from the bare level arithmetic up to a whole change of season. The first
 * two tests fill the configuration by hand and read the results directly, and the next two measure
 * how long the code waits before it asks the server. The remaining ones start a game in progress
 * and follow an unlock, a level-up, the end of a season and a decorated garage through the
 * manager, the screens and the mail.
 */
#include <algorithm>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/upward/screen_stack.h"
#include "meta/mail/mail_service.h"
#include "meta/registry/backend_activity_end_checker.h"
#include "meta/registry/services_manager.h"
#include "meta/seasons/seasons_manager.h"
#include "meta/tasks/trial_tasks_service.h"
#include "meta/tests/economy_fixture.h"
#include "schema/types/sync.h"
#include "server/calls/developer_calls.h"
#include "server/tests/game_fixture.h"
#include "testing/event_calendar.h"

namespace zr {

namespace {

using SeasonsTest = EconomyTest;

TEST_F(SeasonsTest, LevelsKnowWhatIsClaimedAndLocked) {
  StartOffline();
  Config().seasonsConfig =
      Rows<schema::TSeasonConfig>({{.seasonId = "s", .extraLevelReward = {"Gear#9"}, .extraLevelExp = 600}});
  Config().seasonPass = Rows<schema::TSeasonReward>(
      {{.seasonId = "s", .level = 1, .freeReward = {"a"}, .premiumReward = {"b"}},
       {.seasonId = "s", .level = 2, .exp = 100, .freeReward = {"c"}, .premiumReward = {"d"}},
       {.seasonId = "s", .level = 3, .exp = 200, .freeReward = {"e"}}});
  // The higher level of the other season must not leak into this one: after both SetSeason calls
  // the level is 2, not 30.
  const auto records =
      Rows<schema::TSeasonProgress>({{.id = "old", .level = 30}, {.id = "s", .exp = 50, .level = 2}});
  // Marks the free reward of level 1 as claimed, which leaves "c" of level 2 as the only one that
  // a basic pass can claim.
  records[1]->rewardsInfo.Edit()[1] = std::make_shared<schema::TSeasonRewardInfo>(
      schema::TSeasonRewardInfo{.claimedFreeRewards = schema::Set<std::string>{"a"}});
  SeasonProgress progress;
  SeasonLevels levels(progress);
  progress.Init(records);
  progress.SetSeason("old");
  progress.SetSeason("s");
  levels.UpdateLevelsSeason();
  EXPECT_EQ(progress.Level(), 2);
  EXPECT_EQ(levels.GetSeasonPassNotificationsCount(), 1) << "a pass without a status is the basic one";
  // Level 3 costs 200 and 50 are already there, which leaves 150.
  EXPECT_EQ(levels.GetExpToNextLevel(), 150);
  // Only three levels have rows. Levels 25 and 26 lie beyond them and take the experience and the
  // reward from the season's extra level fields.
  EXPECT_EQ(levels.GetLevel(25)->exp, 600);
  EXPECT_EQ(levels.GetRewardById(26, 0)->reward, "Gear#9");
  // Level 1 has two rewards, "a" at index 0 and "b" at index 1, so index 2 finds nothing.
  EXPECT_FALSE(levels.GetRewardById(1, 2));

  records[1]->status = schema::TSeasonPassStatus::SeasonPassStandard;
  // The status was changed in the record itself, so the levels have to be brought up to date
  // before they are counted again.
  levels.UpdateLevelsSeason();
  // The standard pass adds the premium rewards "b" and "d" to the free "c". Level 3 isn't reached
  // yet, so "e" doesn't count.
  EXPECT_EQ(levels.GetSeasonPassNotificationsCount(), 3);
  progress.SetSeason("unknown");
  EXPECT_FALSE(progress.IsActive());
}

TEST_F(SeasonsTest, AMalformedDateCostsOnlyItsOwnRowAndABegunSeasonKeepsItsCars) {
  using enum schema::CarBaseId;
  StartOffline();
  // Whiskdash_V02 is in a running season and in a coming one, and having begun once is enough to
  // make it available. Only Finsnap_V01 belongs solely to the future. The row without a readable
  // date locks no car.
  Config().seasonsConfig = Rows<schema::TSeasonConfig>(
      {{.seasonId = "broken", .startTime = "soon", .carsList = {Whiskdash_V01}},
       {.seasonId = "running", .startTime = "05.03.2021 00:00:00", .carsList = {Whiskdash_V02}},
       {.seasonId = "next", .startTime = "06.03.2021 00:00:00", .carsList = {Finsnap_V01, Whiskdash_V02}}});
  SeasonsManager::LevelIsUpdated();
  EXPECT_EQ(SeasonsManager::GetCurrentlyUnavailableCarIds(), std::vector{Finsnap_V01});
  // The next season starts at midnight, so the fixture's clock stands at noon of 5 March.
  EXPECT_EQ(SeasonsManager::GetNextSeasonInfo()->GetSecondsTillSeasonStart(), 12 * 3600);
  EXPECT_GT(log.Take("The season 'broken' has no valid start"), 0);

  // The rows are out of order on purpose: "early" comes last here but must be first in the result.
  // "9.3.2021" lacks the padding and the time of day, so its row is dropped and two remain.
  Config().seasonTrialPrefab = Rows<schema::TSeasonTrialPrefab>(
      {{.id = "late", .startTime = "09.03.2021 00:00:00", .seasonId = "s"},
       {.id = "broken", .startTime = "9.3.2021", .seasonId = "s"},
       {.id = "early", .startTime = "01.03.2021 00:00:00", .seasonId = "s"}});
  const TrialTasksService::Trials trials = TrialTasksService::GetAllTrialPrefab("s");
  ASSERT_EQ(trials.size(), 2u);
  EXPECT_EQ(*trials[0]->id, "early");
  EXPECT_EQ(log.Take("The trial 'broken' has no valid start"), 1);
}

TEST_F(SeasonsTest, TheEndCheckerAsksAtTheEndOrTwoMinutesAfterAPastOne) {
  SetTime("01.03.2021 00:00:00");
  BackendActivityEndChecker& checker = SceneObject::Create("Checker").Add<BackendActivityEndChecker>();
  // An end 10 seconds ahead is waited for exactly. An end that is already reached gives 120
  // seconds instead of an immediate request.
  for (const auto& [endsIn, waits] : {std::pair(10, 10), std::pair(0, 120)}) {
    const int start = UnbiasedTime::ToUnixSeconds();
    bool hasAsked = false;
    checker.StartWaitingForActivityEnd(start, start + endsIn, [&] { hasAsked = true; });
    ASSERT_TRUE(FramesUntil([&] { return hasAsked; }, 200));
    EXPECT_NEAR(UnbiasedTime::ToUnixSeconds() - start, waits, 1);
  }
}

using RefusedStatusTest = GameFixture;
TEST_F(RefusedStatusTest, IsAskedForAgainAfterAPause) {
  SceneObject& host = SceneObject::Create("Singletons");
  // The host is switched off while the component is added, so that its list is filled before it
  // becomes active.
  host.SetActive(false);
  host.Add<SingletonInstantiator>().permanentSingletons = {"singletons/seasons", "singletons/new_user_tasks"};
  host.SetActive(true);
  Login();
  using enum schema::TRpcMethod;
  std::map<schema::TRpcMethod, int> lastAsked;
  // Only refusals count towards the four, not the answered time requests. As two methods are
  // expected, at least one of them must come round again and have its pause measured.
  for (int refusals = 0; refusals < 4;) {
    std::optional<StubServer::Request> request;
    ASSERT_TRUE(Until([&] { world.Frame(0.05); }, [&] { return (request = Take()).has_value(); }));
    const int now = UnbiasedTime::ToUnixSeconds();
    if (request->frame.method == get_time) {  // the test's short seconds look as if the machine had slept
      request->Answer(schema::TTimeResponse{.epochMilli = int64_t(now) * 1000});
      continue;
    }
    // emplace leaves an existing entry alone, so for a repeated method this yields the time of the
    // previous request, which is overwritten only after the comparison.
    const auto [last, isFirst] = lastAsked.emplace(request->frame.method, now);
    EXPECT_TRUE(isFirst || now - last->second >= 110) << now - last->second;
    last->second = now;
    request->Refuse(schema::TRpcErrorCode::TECHNICAL_ERROR);
    ++refusals;
  }
  EXPECT_TRUE(lastAsked.size() == 2 && lastAsked.contains(get_season_status));
  log.TakeAll();
}

TEST_F(SeasonsTest, TheUnlockAsksForTheSeasonOnceAlsoAfterAResetOfTheAccount) {
  Living listener;
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  Profile::Client().featureLocks.Edit() &= ~int32_t(Feature::Seasons);
  // Should this leave the manager listening twice for the unlock, the status would be fetched
  // twice and the count below would be 2.
  SeasonsManager::Instance()->LateInit();
  int answers = 0;
  // Added only after the start of the game, so that statuses which arrived during it aren't
  // counted.
  SeasonsManager::onUpdateState.Add(&listener, [&] { answers++; });
  FeaturesLocker::Unlock(Feature::Seasons);
  Settle();
  EXPECT_EQ(answers, 1);
}

TEST_F(SeasonsTest, ALevelUpIsShownAndTheNextSeasonStartsAfresh) {
  Living listener;
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  SeasonsManager& seasons = *SeasonsManager::Instance();
  ASSERT_TRUE(seasons.IsSeasonActiveAndUnlocked());
  int welcomes = 0;
  SeasonsManager::onStartNewSeason.Add(&listener, [&] { welcomes++; });
  seasons.CheckForNewSeason();
  const std::string first = seasons.Progress().SeasonId();
  const int level = seasons.PassLevel();
  // Gives exactly the experience that is missing, so the pass rises by one level and no more.
  server::CheatAdd("SeasonExp", seasons.LevelsInfo().GetExpToNextLevel());
  EXPECT_TRUE(FramesUntil([] { return Upward<ScreenStack>::Get().IsInStack("SeasonsLevelUpPopup"); }));
  Settle();
  EXPECT_EQ(seasons.PassLevel(), level + 1);
  // The season was already welcomed above, so this second check must stay silent. Only the one
  // after the change of season adds another welcome.
  seasons.CheckForNewSeason();
  EXPECT_EQ(welcomes, 1);

  // The division rounds down, so one day is added to land beyond the end: with two and a half days
  // left the clock moves by three.
  ASSERT_NO_FATAL_FAILURE(
      MoveServerClock(seasons.GetCurrentSeasonInfo().GetSecondsTillSeasonFinish() / secondsPerDay + 1));
  EXPECT_NE(seasons.Progress().SeasonId(), first);
  EXPECT_EQ(seasons.PassLevel(), 1);
  seasons.CheckForNewSeason();
  EXPECT_EQ(welcomes, 2);

  // What was left unclaimed comes by mail.
  MailService& inbox = *ServicesManager::GetMailService();
  const auto letter = std::ranges::find(inbox.Letters(), "SeasonEnd",
                                        [](const Letter& each) { return *each->Mail().templateKey; });
  // Has to stop the test here, since the lines below dereference the letter.
  ASSERT_NE(letter, inbox.Letters().end());
  // The letter must name the season that has ended, not the one now running.
  EXPECT_NE(inbox.GetMailBody((*letter)->Mail()).find(first), std::string::npos);
  const int gears = Profile::Gears();
  inbox.AttachmentApply(*letter, schema::CarModel::Slugward, {});
  Settle();
  EXPECT_TRUE((*letter)->AttachmentIsTaken());
  EXPECT_GT(Profile::Gears(), gears);
}

TEST_F(SeasonsTest, TheGarageIsDecoratedForTheLunarNewYear) {
  constexpr int february = 28;
  // Stands before the game starts and lives until the test ends, so both lookups happen under it.
  const EventCalendar calendar{february};
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  EXPECT_EQ(LoadingSceneManager::CheckSceneSwitching(SceneName::Garage_new), SceneName::Garage_new_china);
  // A scene without a seasonal variant comes back unchanged.
  EXPECT_EQ(LoadingSceneManager::CheckSceneSwitching(SceneName::Start), SceneName::Start);
}

}  // namespace

}  // namespace zr
