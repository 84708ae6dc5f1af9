/*
 * Plays the daily and weekly challenges against the test server, from the start of a race to its
 * reply, and checks what the managers and the weekly screen model then show. The steps depend on
 * their order: a reply arrives some frames after the finish, so the tests wait for it before they
 * look at payment or progress. Other cases move the clock past the end of the day, break the
 * configuration on purpose, or call the bracket calculation directly.
 */
#include "schema/types/challenges.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/challenges/weekly_challenge_screen_model.h"
#include "meta/events/game_events_manager.h"
#include "meta/modes/tests/progression_test.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/events.h"

namespace zr {
namespace {

using schema::CarClass;
using Difficulty = schema::DailyChallengeDifficulty;

struct ChallengeTest : ProgressionTest {
  static DailyChallengeManager& Daily() { return *DailyChallengeManager::Instance(); }
  static WeeklyChallengeManager& Weekly() { return *WeeklyChallengeManager::Instance(); }
};

TEST_F(ChallengeTest, ADailyRaceIsDrivenPaidAndOpensTheNextDifficulty) {
  const DailyRacePtr race = Daily().GetDefaultRace();
  ASSERT_EQ(race->id, "daily_muscle_1");
  EXPECT_TRUE(Daily().HasNotification());
  const int gears = Profile::Gears();

  Daily().StartRace(race);
  WinAtOnce();
  // Gears and the next difficulty come with the reply, so nothing below holds before it is there.
  ASSERT_TRUE(FramesUntil([&] { return race->resultResponse != nullptr; }));
  EXPECT_TRUE(race->IsAnyResultResponseGoalReached());
  EXPECT_GT(Profile::Gears(), gears);
  // Rookie is won, so Racer is now the hardest that is unlocked, and the default race moves on to
  // it.
  EXPECT_EQ(Daily().GetDefaultRace()->difficulty, Difficulty::Racer);

  Give({"AutoraceTicket#5"});
  const int tickets = Profile::GetCashByType(schema::TCashType::AutoraceTicket);
  bool isCompleted = false;
  // Two taps before the server has answered must cost one race: the ticket difference below equals
  // a single costInTickets.
  for (int tap = 0; tap < 2; ++tap) Daily().CompleteAutoRace(race, [&] { isCompleted = true; });
  Daily().StartRace(race);  // neither does another button of the screen put an end to what is paid for
  AwaitServer();
  EXPECT_TRUE(isCompleted);
  // Had StartRace been accepted during the pending request, a scene would be loading now.
  EXPECT_FALSE(LoadingSceneManager::IsLoading());
  EXPECT_EQ(tickets - Profile::GetCashByType(schema::TCashType::AutoraceTicket),
            *race->gameEventPrefab->costInTickets);
  EXPECT_FALSE(race->autoResultResponse->rewards.empty());

  // Only Racer has been opened, so the last difficulty is still locked and the server refuses it.
  // The refusal must be logged exactly once.
  Daily().StartRace(Daily().GetRaceByClassAndDifficulty(CarClass::Muscle, Difficulty::Coiler));
  AwaitServer();
  EXPECT_EQ(log.Take("Can't start daily challenge race: difficulty_not_unlocked"), 1);
}

TEST_F(ChallengeTest, EachWonDailyStepOpensTheNextAlsoTheOneAgainstTheClock) {
  // Each entry is what the win opens, not what is driven: the first round drives Rookie and
  // expects Racer, the third drives SemiPro and expects Pro.
  for (const Difficulty opened : {Difficulty::Racer, Difficulty::SemiPro, Difficulty::Pro}) {
    const DailyRacePtr race = Daily().GetDefaultRace();
    Daily().StartRace(race);
    ASSERT_NO_FATAL_FAILURE(WinAtOnce());
    ASSERT_TRUE(FramesUntil([&] { return race->resultResponse != nullptr; }));
    EXPECT_EQ(Daily().GetDefaultRace()->difficulty, opened);
    // The next round starts from the garage, as a player would.
    ASSERT_NO_FATAL_FAILURE(ReturnToGarage());
  }
}

TEST_F(ChallengeTest, AWeeklyRaceBringsPointsAndLaterEventRacesAreTheirOwn) {
  const GameEventPtr race = Weekly().TodayRace();
  ASSERT_EQ(race->Id(), "weekly_monday");
  const auto scoresOfMonday = [] {
    const auto screen = WeeklyChallengeScreenModel::CreateModel(Weekly());
    const auto* scores = screen.GetScoreModelToDay(std::chrono::Monday);
    return scores ? std::optional(scores->totalPoints) : std::nullopt;
  };
  // No score at all before the first race, which is not the same as a score of 0.
  EXPECT_EQ(scoresOfMonday(), std::nullopt);
  Weekly().StartRace();
  WinAtOnce();
  // Winning doesn't close the race yet: it stays active while its result is on the way.
  EXPECT_TRUE(Weekly().IsRaceActive());
  EXPECT_TRUE(Weekly().RecommendedRank());
  ASSERT_TRUE(FramesUntil([] { return Weekly().RaceIsComplete(); }));
  const ActiveGameEvent::Points points = race->GetPointsDataOfResultResponse();
  EXPECT_GT(points.score, 0);
  // The first race of the week, so the total is just its score and bonus.
  EXPECT_EQ(Weekly().TotalPoints(), points.score + points.bonusScore);
  EXPECT_EQ(scoresOfMonday(), Weekly().TotalPoints());

  const auto screen = WeeklyChallengeScreenModel::CreateModel(Weekly());
  EXPECT_TRUE(screen.carBonus);
  EXPECT_TRUE(screen.instantRewards.front().received);
  EXPECT_EQ(screen.currentRankInfo.rankBracket, 100);  // percent: one race beats none of the AI drivers
  EXPECT_EQ(screen.GetScoreModelToDay(std::chrono::Sunday)->cars.size(), 3u);

  ASSERT_NO_FATAL_FAILURE(ReturnToGarage());
  GameEventsManager& events = *GameEventsManager::Instance();
  // Another event's race now runs. The weekly manager must neither claim it as its own nor give
  // its recommended rank for it.
  events.TryToStartRace(events.GetChampionshipEvent());
  WinAtOnce();
  EXPECT_FALSE(Weekly().IsRaceActive());
  EXPECT_FALSE(Weekly().RecommendedRank());
  EXPECT_TRUE(FramesUntil([&] { return events.EndChampEventRaceResponse() != nullptr; }));
}

TEST_F(ChallengeTest, BothAskAgainAtMidnightAndAfterAPauseWhenTheServerIsNotThereYet) {
  // Cleared first, so that the notification seen at the end can only come from the new day.
  Daily().ResetNotification();
  // The clock reaches the end of the day while the server still has the old one. Both managers ask
  // and both log it, hence 2.
  UnbiasedTime::SetServerTime(FromUnixTimeStampSeconds(Daily().NextDayTimestamp()));
  ASSERT_TRUE(FramesUntil([this] { return log.Count("Something went wrong: current time is ahead") == 2; }));
  Frames(100, 1);
  EXPECT_EQ(log.Take("Something went wrong: current time is ahead"), 2);  // no more than once in the pause
  log.Allow("Something went wrong: current time is ahead");
  Frames(30, 1);
  EXPECT_TRUE(FramesUntil([this] { return log.Count("Something went wrong: current time is ahead") == 4; }));

  DropConnection(Drop::BeforeRequest, 1);
  // The day's class has moved on from Muscle, and the weekly race from Monday's to Tuesday's.
  EXPECT_EQ(Daily().CurrentClassRaces()->Class(), CarClass::Racing);
  EXPECT_TRUE(Daily().HasNotification());
  EXPECT_EQ(Weekly().TodayRace()->Id(), "weekly_tuesday");
}

TEST_F(ChallengeTest, GapsInTheDailyTableAreLoggedAndSkipped) {
  // Three gaps, one for each link: no row for a difficulty, a row whose event doesn't exist, and
  // an event whose goal doesn't exist.
  std::erase_if(Config().dailyChallenge.Edit(),
                [](const auto& row) { return row->gameEventId == "daily_muscle_5"; });
  FindRow(Config().dailyChallenge, &schema::TDailyChallengePrefab::gameEventId, "daily_muscle_6")
      ->gameEventId = "nowhere";
  FindRow(Config().gameEventPrefabs, &schema::TGameEventPrefab::id, "daily_muscle_2")->dcGoalId = "nowhere";
  // The table is built only when a state arrives, so the edits above show after another request.
  Daily().GetStateFromServer();
  AwaitServer();
  // One message for each gap. Of seven difficulties the first two gaps cost a race each, which
  // leaves 5; the third costs only the goal.
  EXPECT_EQ(log.TakeAll().size(), 3u);
  EXPECT_EQ(Daily().CurrentClassRaces()->Races().size(), 5u);
  EXPECT_EQ(Daily().GetRaceById("daily_muscle_2")->Goal(), nullptr);
}

TEST_F(ChallengeTest, FindsTheWeeklyBracketOfAPlace) {
  using Type = WeeklyChallengeScreenModel::RankInfo::RankType;
  // Places 1 and 3, then 50 and 100 percent.
  schema::TGameEventPrefab race = *Weekly().TodayRace()->EventPrefab();
  // With places 1 and 3, position 2 misses the first and falls into bracket 3. Position 4 lies
  // beyond both, so percentages decide.
  race.placeAbs = std::vector{1, 3};
  const struct {
    int position, players;
    Type type;
    // 100 of 200 is exactly 50 percent and still belongs to bracket 50; 101 is 50.5 percent and
    // falls into 100. Position 0 is no place, and 0 players allow no percentage, so both give -1.
    int bracket;
  } cases[] = {{0, 10, Type::Absolute, -1},
               {2, 10, Type::Absolute, 3},
               {100, 200, Type::Percent, 50},
               {101, 200, Type::Percent, 100},
               {4, 0, Type::Percent, -1}};
  for (const auto& [position, players, type, bracket] : cases) {
    const auto info = WeeklyChallengeScreenModel::GetRankInfo(race, position, players);
    EXPECT_EQ(info.rankType, type) << position;
    EXPECT_EQ(info.rankBracket, bracket) << position;
    // A bracket of -1 must come without rewards, and a found one with some.
    EXPECT_EQ(info.rewards.empty(), bracket < 0) << position;
  }
  race.placeAbs.Clear();
  // Without absolute places there is no bracket at all, even for place 1 of 10, which would be
  // within 50 percent.
  EXPECT_EQ(WeeklyChallengeScreenModel::GetRankInfo(race, 1, 10).rankBracket, -1);
}

}  // namespace
}  // namespace zr
