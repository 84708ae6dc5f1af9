/*
 * Plays the campaign from the request to start a race to its reported result and checks what the
 * model, the profile and the saves hold afterwards. A test that changes the configuration calls
 * Rebuild, so that the model is made from it, and then looks its races up by id, since objects
 * taken earlier are old by then. Several tests break the usual course on purpose, with a refusal,
 * a dropped connection or maintenance, and check that nothing is paid twice and no win is lost.
 */
#include "meta/campaign/campaign_manager.h"

#include "foundation/upward/screen_stack.h"
#include "meta/modes/tests/progression_test.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/upgrades/upgrade_manager.h"
#include "race/car/state/car_persistent_state.h"
#include "schema/types/campaign.h"
#include "schema/types/campaign_calls.h"
#include "schema/types/cars.h"
#include "schema/types/cars_calls.h"
#include "server/calls/car_calls.h"
#include "server/calls/race_calls.h"
#include "server/profile/owned_car.h"

namespace zr {
namespace {

struct CampaignTest : ProgressionTest {
  static CampaignManager& Campaign() { return *CampaignManager::Instance(); }
  static CampaignRacePtr Race(std::string_view id) { return Campaign().GetActiveRaceById(id); }
  // Waits for the response on the race that is current at each frame, so it still works when a
  // rebuild swaps the object meanwhile. There has to be a current race. The limit is the longest
  // time a race may take.
  void AwaitResult() {
    ASSERT_TRUE(
        FramesUntil([] { return Campaign().CurrentRace()->resultResponse != nullptr; }, longestRaceSeconds));
  }
  // Changes to the configuration reach the model through this, because the reply makes every tier
  // anew. It also replaces the progress record by the server's.
  void Rebuild() {
    Campaign().GetProgressFromServer();
    AwaitServer();
  }
};

TEST_F(CampaignTest, ANewPlayerDrivesIsPaidUpgradesAndIsFasterInTheNextRace) {
  auto selectedCar = [] { return Profile::Instance()->GetPlayerSelectedCar(); };
  auto topSpeedInRace = [] { return PlayerContext::Car()->PersistentState().accelCurveSpeedFactor; };
  // Against two bots every place wins, however the autopilot drives.
  FindRow(Config().campaignRacesPrefab, &schema::TCampaignRacePrefab::id, "race_1_1")->botsNumber = 2;
  Rebuild();
  // Taken after the rebuild, so this object belongs to the current model and follows the progress
  // of the race.
  const CampaignRacePtr first = Race("race_1_1");
  const int gears = Profile::Gears();
  // Read before the race, because a win changes what GetCurrentRewards returns, as is checked
  // further down.
  const int prize = DropItemsInfo::GetItemsFromDrop(first->GetCurrentRewards())["Gear"];
  // Both must be refused at first, or the upgrade and the second race below would prove nothing.
  EXPECT_FALSE(UpgradeManager::CanUpgradeLevel(*selectedCar(), true));
  EXPECT_FALSE(CampaignManager::RaceCanBeStarted("race_1_2", first->Chapter()));

  Campaign().StartRace(first);
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  const float before = topSpeedInRace();
  ASSERT_NO_FATAL_FAILURE(AwaitResult());
  ASSERT_TRUE(first->AlreadyWon()) << "finished in place " << PlayerContext::Player().positionOnFinish;
  // At least the prize: the race may bring in more gears than the reward alone.
  EXPECT_GE(Profile::Gears(), gears + prize);
  EXPECT_EQ(first->Chapter()->CurrentStars(), first->Progress().numStars);
  EXPECT_EQ(first->GetCurrentRewards(), *first->Prefab().oneStarRepeatableRewards);
  EXPECT_EQ(Campaign().Unlocks().RecentlyUnlockedRaceId(), "race_1_2");
  EXPECT_EQ(first->Chapter()->GetLastNotFinishedRace(), Race("race_1_2"));

  ASSERT_NO_FATAL_FAILURE(ReturnToGarage());
  ASSERT_TRUE(UpgradeManager::CanUpgradeLevel(*selectedCar(), true));
  server::LevelUpCar({.carId = selectedCar()->BaseId()});
  AwaitServer();
  EXPECT_EQ(selectedCar()->Level(), 2);

  // Started through the usual request, so the server too must have unlocked this race by the first
  // win.
  Campaign().StartRace(Race("race_1_2"));
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  EXPECT_GT(topSpeedInRace(), before);
}

TEST_F(CampaignTest, AReconnectDuringTheRaceKeepsItsResultAndItCanBeRestartedAndRepeated) {
  const CampaignRacePtr old = Race("race_1_1");
  Campaign().StartRace(old);
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  // The reply replaces all objects of the model while the race is running, and the current race
  // moves to the one with the same id.
  Rebuild();
  EXPECT_NE(Campaign().CurrentRace(), old);
  WinAtOnce();
  ASSERT_NO_FATAL_FAILURE(AwaitResult());
  EXPECT_EQ(Race("race_1_1")->Progress().numStars, 3);

  bool isRestarted = false, isCompleted = false;
  Campaign().TryRestartRace([&] { isRestarted = true; });
  Give({"AutoraceTicket#2"});
  EXPECT_TRUE(isRestarted);
  const int replays = Race("race_1_1")->Progress().replaysToday;
  // The second tap comes before the first is answered and must be turned away, so replaysToday
  // rises by 1 and not by 2. The old object is passed on purpose: it has to receive the response
  // although its successor is the current race.
  for (int tap = 0; tap < 2; ++tap) Campaign().CompleteCampaignAutoRace(old, [&] { isCompleted = true; });
  AwaitServer();
  EXPECT_TRUE(isCompleted);
  EXPECT_FALSE(old->autoResultResponse->rewards.empty());
  EXPECT_EQ(Race("race_1_1")->Progress().replaysToday, replays + 1);
}

// Its button stays within reach while the start is awaited.
TEST_F(CampaignTest, NoAutoRaceIsPaidForWhileARaceIsBeingStarted) {
  Campaign().StartRace(Race("race_1_1"));
  // The start is still awaited, so this call returns before it sends anything. If the callback ran
  // after all, it would fail the test.
  Campaign().CompleteCampaignAutoRace(Race("race_1_1"), [] { ADD_FAILURE() << "completed"; });
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  // Gives a late answer the chance to arrive before the test ends.
  AwaitServer();
}

TEST_F(CampaignTest, ARefusedStartLeavesThePlayerInTheGarage) {
  // The second race is locked for a new player, so the reply takes the branch that logs its code.
  Campaign().StartRace(Race("race_1_2"));
  AwaitServer();
  EXPECT_EQ(log.Take("Can't start campaign race: race_locked"), 1);

  // Uses up the tickets by calling the server directly. That goes past the manager, so no scene is
  // loaded and no current race is set.
  for (int ticket = 0; ticket < Profile::Server().clientValues->maxTickets; ticket++) {
    server::CampaignStartRace("race_1_1", Profile::defaultCarBaseId, true);
    AwaitServer();
  }
  // This race is unlocked, so what stops it now is the lack of tickets.
  Campaign().StartRace(Race("race_1_1"));
  AwaitServer();
  EXPECT_TRUE(Upward<ScreenStack>::Get().IsInStack("FuelPopup"));
  EXPECT_FALSE(LoadingSceneManager::IsLoading());
}

TEST_F(CampaignTest, AReportWithoutAnAnswerLeadsToTheGarageAndIsSentAgain) {
  Campaign().StartRace(Race("race_1_1"));
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  bool isShown = false;
  // Called after the race has started, since starting the scene clears the flag. The report then
  // claims a win without any driving.
  CampaignManager::CheatWin();
  Campaign().EndCampaignRace([&] { isShown = true; });
  ASSERT_NO_FATAL_FAILURE(DropConnection(Drop::BeforeRequest));
  ASSERT_NO_FATAL_FAILURE(AwaitGarage());
  // The failed report drops its callback, so the result must not have been shown.
  EXPECT_FALSE(isShown);
  // The win is looked for in progress freshly fetched from the server, which shows that the report
  // got there in the end.
  Rebuild();
  EXPECT_TRUE(Race("race_1_1")->AlreadyWon());
}

TEST_F(CampaignTest, ARaceThatEndsWhileTheServerIsBeingLookedAfterCountsLater) {
  Campaign().StartRace(Race("race_1_1"));
  ASSERT_NO_FATAL_FAILURE(AwaitRaceStart());
  log.Allow("aintenance");
  // The file is in place before the report is sent and is removed before connecting again, so the
  // report falls within the maintenance.
  accounts.Write("maintenance", "");
  CampaignManager::CheatWin();
  Campaign().EndCampaignRace({});
  AwaitServer();
  std::filesystem::remove(accounts.Path() / "maintenance");
  NetworkServiceManager::Instance()->Connect();
  ASSERT_NO_FATAL_FAILURE(AwaitGarage());
  Rebuild();
  EXPECT_TRUE(Race("race_1_1")->AlreadyWon());
}

TEST_F(CampaignTest, AChaptersRewardIsPaidOnceWhenTheConnectionDropsAroundItsClaim) {
  // Looks the chapter up on each call, so it can be used before and after the rebuild alike.
  auto reward = [] { return Campaign().GetChapterById("chapter_1")->StarRewards()[0]; };
  auto claim = [] { server::CampaignClaimChapterReward({.chapterId = "chapter_1", .rewardIndex = 0}); };
  // Wins one race after another until the stars suffice for the first reward. The checks inside
  // end the test if a race isn't won, instead of letting it go round for ever.
  while (!reward().CanBeClaimed()) {
    Campaign().StartRace(Campaign().GetChapterById("chapter_1")->GetLastNotFinishedRace());
    ASSERT_NO_FATAL_FAILURE(WinAtOnce());
    ASSERT_NO_FATAL_FAILURE(AwaitResult());
    ASSERT_TRUE(Campaign().CurrentRace()->AlreadyWon());
    ASSERT_NO_FATAL_FAILURE(ReturnToGarage());
  }
  // Read after the last race, so that the income from races doesn't mix with the reward.
  const int gears = Profile::Gears();
  const int prize = DropItemsInfo::GetItemsFromDrop({reward().reward})["Gear"];
  ASSERT_GT(prize, 0);

  // The connection is cut once before the claim has gone out and once after it. With the claim
  // that follows, the reward is asked for three times and may be paid once.
  for (Drop when : {Drop::BeforeRequest, Drop::AfterRequest}) {
    claim();
    ASSERT_NO_FATAL_FAILURE(DropConnection(when));
  }
  claim();
  Rebuild();
  EXPECT_TRUE(reward().isReceived);
  // Exact equality, so a second payment would show as well as a missing one.
  EXPECT_EQ(Profile::Gears(), gears + prize);
}

TEST_F(CampaignTest, CountsStarsTowardsTheChaptersRewardsAndMarksUnlocks) {
  // The leading numbers are the stars needed: 5, 12 and 21.
  FindRow(Config().campaignChapters, &schema::TCampaignChapter::id, "chapter_1")->normalRewards = {
      "5#Gear#1", "12#Whiskdash_V01", "21#Coin#3"};
  Rebuild();
  auto progress = std::make_shared<schema::TCampaignProgress>();
  // The ids are compared as text: "race_1_4_1" sorts before "race_1_5", so the first five races
  // get all three flags and the last two lack the second. Just race_1_1 was played now; the others
  // were played 86400 seconds, one day, ago.
  for (const char* id :
       {"race_1_1", "race_1_2", "race_1_3", "race_1_4", "race_1_4_1", "race_1_5", "race_1_6"})
    progress->racesProgress.Edit()[id] =
        std::make_shared<schema::TCampaignRaceProgress>(schema::TCampaignRaceProgress{
            .oneStarGoalReached = true,
            .twoStarsGoalReached = std::string_view(id) < "race_1_5",  // three stars without two count as one
            .threeStarsGoalReached = true,
            .lastPlayTime = UnbiasedTime::ToUnixSeconds() - (std::string_view(id) == "race_1_1" ? 0 : 86400),
            .replayRewardsReceivedCounter = 99});
  Campaign().UpdateChapterAndRacesProgress("chapter_1", progress);

  const ActiveCampaignChapter& chapter = *Campaign().GetChapterById("chapter_1");
  // By numStars the seven races have 5 * 3 + 2 * 1 = 17. The chapter counts 4 * 3 + 2 * 1 = 14,
  // without the three of race_1_4_1.
  EXPECT_EQ(chapter.CurrentStars(), 14);
  EXPECT_TRUE(chapter.StarRewards()[1].CanBeClaimed());
  EXPECT_EQ(chapter.StarRewards()[1].reward, "Whiskdash_V01");
  // Progress runs from the threshold before to the reward's own: (14 - 12) / (21 - 12) = 2 / 9.
  EXPECT_FLOAT_EQ(chapter.StarRewards()[2].progress01, 2.f / 9);
  EXPECT_EQ(Race("race_2_4_1")->RaceSerialId(), "2.4.1");
  EXPECT_EQ(Race("race_1_1")->ReplaysPerDayRefreshTime(),
            StartOfDay(UnbiasedTime::Now()) + std::chrono::days(1));
  // Its counter of 99 dates from yesterday, so none of those replays counts today.
  EXPECT_TRUE(Race("race_1_2")->CanBeReplayed());

  auto unlock = std::make_shared<schema::TCampaignUnlock>(schema::TCampaignUnlock{
      .elementId = "chapter_2", .unlockType = schema::TCampaignUnlockType::ChapterUnlock});
  // The same unlock twice must leave a single marker.
  progress->unlocks = {unlock, unlock};
  progress->chaptersProgress.Edit()["chapter_2"] =
      std::make_shared<schema::TCampaignChapterProgress>(schema::TCampaignChapterProgress{.unlocked = true});
  // The manager already holds this very record, but the unlocks are processed by this call, and
  // they are what leads to the refresh of chapter_2.
  Campaign().SetProgress(progress);
  EXPECT_TRUE(Campaign().GetChapterById("chapter_2")->IsUnlocked());
  Rebuild();
  // The marker lives in the saves, so it is still there after the model and the record have been
  // replaced.
  EXPECT_EQ(std::ranges::count(CampaignUnlocks::RecentlyUnlockedChapters(), "chapter_2"), 1);
  CampaignUnlocks::ClearUnlockedChapter("chapter_2");
  EXPECT_EQ(std::ranges::count(CampaignUnlocks::RecentlyUnlockedChapters(), "chapter_2"), 0);
}

TEST_F(CampaignTest, FaultsOfTheConfigurationAreLoggedAndSkipped) {
  // An empty id and an unknown one stand between two good chapters, and the races below get the
  // same treatment. The middle reward lacks its number of stars.
  Config().campaignTiers[0]->chapterIds = {"chapter_1", "", "nowhere", "chapter_2"};
  auto record = FindRow(Config().campaignChapters, &schema::TCampaignChapter::id, "chapter_1");
  record->normalRewards = {"5#Gear#1", "Gear", "21#Coin#3"};
  record->normalRaces = {"race_1_1", "", "nowhere", "race_1_2"};
  Rebuild();
  EXPECT_EQ(log.TakeAll().size(), 6u);

  // The number is the place in the configured list, and entries that were skipped keep theirs:
  // chapter_2 stands fourth.
  EXPECT_EQ(Campaign().GetChapterById("chapter_2")->Number(), 4);
  // This race also stands fourth in its list, yet its serial id remains 1.2.
  EXPECT_EQ(Race("race_1_2")->RaceSerialId(), "1.2");
  // A new player has no stars, so a reward that can be claimed here would come from reading the
  // faulty entry wrongly.
  for (const auto& reward : Campaign().GetChapterById("chapter_1")->StarRewards())
    EXPECT_FALSE(reward.CanBeClaimed());
  EXPECT_TRUE(CampaignManager::RaceCanBeStarted("race_1_1", Campaign().GetChapterById("chapter_1")));
}

}  // namespace
}  // namespace zr
