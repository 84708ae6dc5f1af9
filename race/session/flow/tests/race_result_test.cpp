/*
 * Checks where a finished race is handed over and which result screen follows. One fixture plays
 * the managers and the screens, and each of them appends its name to a single string, so the
 * string shows both who was asked and in which order. The test goes through a table of modes and
 * goals and compares that string.
 */
#include "race/session/flow/race_result.h"

#include "race/tests/bare_race.h"
#include "race/upward/modes/campaign_races.h"
#include "race/upward/modes/daily_challenge_races.h"
#include "race/upward/modes/game_event_races.h"
#include "race/upward/modes/league_races.h"
#include "race/upward/modes/result_screens.h"
#include "race/upward/modes/weekly_challenge_races.h"
#include "schema/enumerations/achievements.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using Done = std::function<void()>;

// Plays the managers of all modes and the result screens, and writes down what they are asked.
class HandOver : public WorldTest,
                 public Living,
                 public ResultScreens,
                 public CampaignRaces::Absent,
                 public GameEventRaces::Absent,
                 public LeagueRaces::Absent {
 protected:
  // The weekly and daily managers are separate objects because both have an EndRace with the same
  // signature, and one class could not tell the two calls apart.
  struct Weekly : WeeklyChallengeRaces::Absent, Living {
    explicit Weekly(HandOver& test) : test(test) {}
    // Decides whether an event race goes to the weekly challenge or to the ordinary event manager.
    bool IsRaceActive() const override { return isActive; }
    void EndRace(Done onDone) override { test.Report("weekly", onDone); }
    HandOver& test;
    bool isActive = false;
  };
  struct Daily : DailyChallengeRaces::Absent, Living {
    explicit Daily(HandOver& test) : test(test) {}
    void EndRace(Done onDone) override { test.Report("daily", onDone); }
    HandOver& test;
  };

  HandOver() {
    Upward<ResultScreens>::Offer(this);
    Upward<CampaignRaces>::Offer(this);
    Upward<GameEventRaces>::Offer(this);
    Upward<LeagueRaces>::Offer(this);
    Upward<WeeklyChallengeRaces>::Offer(&weekly);
    Upward<DailyChallengeRaces>::Offer(&daily);
  }

  // Writes the name before it calls back, because the callback may show the screen, whose name has
  // to come second.
  void Report(const std::string& manager, const Done& onDone) {
    calls += manager + " ";
    onDone();
  }
  void EndCampaignRace(Done onDone) override { Report("campaign", onDone); }
  void EndEventRace(Done onDone) override { Report("event", onDone); }
  // Puts the flag into the text, so the table can tell an enhanced league race from a plain one.
  void EndLeagueRace(bool isEnhanced, Done onDone) override {
    Report(isEnhanced ? "enhanced league" : "league", onDone);
  }
  void Show(ResultScreenKind screen) override { calls += ToText(screen); }

  BareRace session;
  Weekly weekly{*this};
  Daily daily{*this};
  std::string calls;
};

TEST_F(HandOver, GoesToTheManagerOfTheModeAndThenToItsScreen) {
  using enum schema::TRaceMode;
  using Goal = schema::TRaceGoalType;
  // The defaults describe the usual race, so a case names only what differs from it.
  struct Case {
    schema::TRaceMode mode;
    Goal goal;
    const char* expected;
    bool isWeekly = false, isInstantWin = false, showLeaderboard = true;
  };
  for (const Case& each : std::initializer_list<Case>{
           {Campaign, Goal::FinishFirst, "campaign Campaign"},
           {Event, Goal::TimeTrial, "event EventsRaceReward"},
           {.mode = Event, .goal = Goal::TimeTrial, .expected = "weekly WeeklyChallenge", .isWeekly = true},
           {.mode = DailyChallenge,
           .goal = Goal::DriftTrial,
           .expected = "daily DailyChallenge",
           .isInstantWin = true},
           {League, Goal::RaceCup, "LeagueSolo"},
           {League, Goal::RaceCup_MP, "LeagueTeam"},
           {.mode = League,
           .goal = Goal::ScoreTrial,
           .expected = "enhanced league Reward",
           .isInstantWin = true,
           .showLeaderboard = false}}) {
    RaceEndController::SetMode(each.mode);
    session.definition->goal.showLeaderboard = each.showLeaderboard;
    session.SetGoal(each.goal);
    // Set for every case, so a weekly challenge does not carry over to the cases after it.
    weekly.isActive = each.isWeekly;
    (each.isInstantWin ? RaceResult::EndRaceInstantWin : RaceResult::EndRace)();
    // At 0.02 seconds a frame, 95 frames are 1.9 seconds and the 10 below make it 2.1, so the two
    // checks lie on either side of the wait.
    Frames(95);
    EXPECT_EQ(calls.empty(), RaceEndController::IsMultiplayer());  // league screens wait two seconds
    Frames(10);
    // Reads and clears the string in one step, so that each case starts with an empty one.
    EXPECT_EQ(std::exchange(calls, {}), each.expected);
  }
}

}  // namespace
}  // namespace zr
