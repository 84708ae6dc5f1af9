/*
 * Drives a race of each listed goal to its end twice, once to be won and once to be lost, and
 * checks that the outcome is the intended one. The test first bends the race definition, then
 * starts the race and tips the balance by a shield, by statistics or by holding one side back.
 * After that the race runs on to its result by itself. A second, smaller test covers the perfect
 * start.
 */
#include "race/car/controller/car_startup_rpm_manager.h"
#include "race/car/input/drive_buttons.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/scoring/race_stats.h"
#include "race/tests/session_test.h"

namespace zr {
namespace {

struct GoalCase {
  const char* race;
  std::optional<RaceStatsType> deed;  // that wins it; without one the winning side gets a head start
};

// GoogleTest finds this by its name and argument type and prints the race's name in messages,
// where it would otherwise show raw bytes.
void PrintTo(const GoalCase& goal, std::ostream* out) { *out << goal.race; }

using Stat = RaceStatsType;
const GoalCase goalCases[] = {
    {"race_cup_MP"},
    {"race_cup"},
    {"takedown_cup_MP", Stat::DestroyCar},
    {"score_cup_MP", Stat::Coin},
    {"gate_cup_MP", Stat::GateScore},
    {"gate_time_cup_MP", Stat::GateTime},
    {"last_standing", Stat::GateScore},
    {"finish_first"},
    {"finish_top"},
    {"time_trial"},
    {"takedown_trial", Stat::DestroyCar},
    {"drift_trial", Stat::DriftScore},
    {"nitro_flash", Stat::NitroFlash},
    {"nitro_triple", Stat::TripleNitro},
    {"air_trial", Stat::JumpDuration},
    {"score_trial", Stat::Coin},
    {"takedown_competition", Stat::DestroyCar},
    {"gate_time"},
    {"custom_score", Stat::DriftScore},
    {"nitro_collect", Stat::Nitro},
    {"takedown_avoid"},
    {"wrecking", Stat::DestructSimpleObstacle},
    {"score_takedown", Stat::Takedown},
    {"checkpoints", Stat::GoalVolume},
    {"treasure", Stat::HiddenObject},
    {"score_gates", Stat::GateScore},
    {"top_speed", Stat::TopSpeed},
    {"triple_nitro_collect", Stat::TripleNitroCollect},
    {"perfect_start", Stat::StartPerfect},
    {"driving_school"},
};

// The parameter pairs a goal with the wanted outcome, true for a win.
class EveryGoal : public SessionTest, public testing::WithParamInterface<std::tuple<GoalCase, bool>> {
 protected:
  using Type = schema::TRaceGoalType;
  static constexpr int plenty = 100'000;  // more than any race gives

  // The player's side, or the other one.
  static std::vector<Ref<Participant>> Side(bool isOurs) {
    // In a team race the player's side includes his team mates. In any other race he stands alone
    // and all opponents are the other side.
    std::vector<Ref<Participant>> side;
    if (isOurs) side.push_back(Player());
    for (const ParticipantPtr& racer : Opponents())
      if ((RaceEndController::IsTeamRace() && racer->team == Player().team) == isOurs) side.push_back(*racer);
    return side;
  }

  // Out of everybody's way, for as long as a lap takes or until the race is over.
  void HoldBack(const std::vector<Ref<Participant>>& side) {
    constexpr float lap = 50;  // seconds, with time to spare
    for (const Ref<Participant>& racer : side) racer->currentCarController->Freeze(false);
    ASSERT_TRUE(FramesUntil([] { return RaceEndController::RaceTime() > lap || Player().isRaceEnded; }));
    // After the wait a car may have lost its controller or its racer may have ended, so both are
    // checked before it is released.
    for (const Ref<Participant>& racer : side)
      if (racer->currentCarController && !racer->isRaceEnded) racer->currentCarController->UnFreeze(false);
  }

  // What counts as won depends on the goal: the time limit for the single gate time race, the goal
  // itself for other single-player races, and the controller's verdict in multiplayer.
  bool IsWon() {
    const RaceGoal& goal = *RaceEndController::Goal();
    if (goal.type == Type::GateTimeCup_Single) return !Flow().IsTimeOver();
    if (!goal.IsMultiplayer()) return goal.IsReached();
    // The player can be home while the cars behind him still decide the points, so the test waits
    // until the winning team is known.
    if (goal.type == Type::RaceCup_MP) {  // every other result is final at once
      EXPECT_TRUE(FramesUntil([] { return RaceEndUtils::IsWinningTeamKnown().has_value(); }, 120));
    }
    return Flow().IsRaceWon();
  }
};

TEST_P(EveryGoal, IsDrivenToItsEnd) {
  const auto [goalCase, isToWin] = GetParam();
  RaceEvent& race = *Definition(goalCase.race);
  const Type type = race.goal.type;
  // Puts the goal out of reach. In single player nobody else can win by the deed, so the loss has
  // to come from the player falling short.
  if (goalCase.deed && !isToWin && !race.goal.IsMultiplayer()) race.goal.need = plenty;
  if (type == Type::TimeTrial && !isToWin) race.timeLimitInSeconds = 45;  // less than it is held back
  if (!goalCase.deed && race.timedRace && isToWin) race.timeLimitInSeconds = 120;  // the autopilot may crash
  if (type == Type::TutorialRace && !isToWin) {  // only a time limit can keep the player from its end
    race.timedRace = true;
    race.timeLimitInSeconds = 5;
  }
  if (type == Type::TakedownAvoid) race.withoutOpponents = true;
  // The definition is changed before this point, so that the race starts with the new limits and
  // needs.
  ASSERT_NO_FATAL_FAILURE(Start(goalCase.race));
  RunUntil(0.1f);

  // Here the deed is something to avoid: the shield keeps the player's car whole for a win, and
  // one added destruction makes him lose.
  if (type == Type::TakedownAvoid) {
    if (isToWin)
      PlayerContext::Car()->Destructible()->ActivateShield(true);
    else
      RaceStats::AddStatsForCar(Player(), Stat::Destroyed);
  } else if (goalCase.deed) {
    // The side that is to win gets far more than it needs. A lost takedown_cup_MP gives 100,000 to
    // each opponent, while a lost takedown_trial adds nothing and relies on the raised need.
    for (const Ref<Participant>& racer : Side(isToWin))
      if (isToWin || race.goal.IsMultiplayer()) RaceStats::AddStatsForCar(*racer, *goalCase.deed, plenty);
  } else {
    // Without a deed the race is decided by driving, so the side that is to lose waits: the
    // opponents for a win, the player's side for a loss.
    HoldBack(Side(!isToWin));
  }
  ASSERT_NO_FATAL_FAILURE(RunToResult());
  EXPECT_TRUE(Player().isRaceEnded);
  EXPECT_GT(Player().positionOnFinish, 0);
  EXPECT_EQ(IsWon(), isToWin);
}

INSTANTIATE_TEST_SUITE_P(, EveryGoal, testing::Combine(testing::ValuesIn(goalCases), testing::Bool()),
                         [](const auto& info) {
                           // Gives names such as race_cup_MP_won. GoogleTest accepts letters,
                           // digits and underscores here and wants the names unique, so the races
                           // in the table have to keep to that.
                           return std::string(std::get<0>(info.param).race) +
                                  (std::get<1>(info.param) ? "_won" : "_lost");
                         });

using PerfectStart = SessionTest;

// Presses the accelerator below 0.75 and lets go above it, which holds the needle near that value
// through the countdown. The race time is negative until the start, so the loop ends just after
// it.
TEST_F(PerfectStart, CountsWhenTheNeedleIsInItsZone) {
  ASSERT_NO_FATAL_FAILURE(Start("perfect_start"));
  const CarStartupRpmManager& launch = PlayerContext::Car()->LaunchGameStartupManager();
  while (RaceEndController::RaceTime() <= 0) {
    DriveButtons::onAccelerationButton.SafetyInvoke(launch.RpmFactor() < 0.75f);
    // Moves the game on by a frame; without it neither the needle nor the race time would change
    // and the loop wouldn't end.
    Frames(1);
  }
  EXPECT_EQ(RaceStats::GetCountByAllCars(Player().id, Stat::StartPerfect), 1);
}

}  // namespace
}  // namespace zr
