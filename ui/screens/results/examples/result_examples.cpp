/*
 * Registers examples of the screens around a race, each under a screen's name and a variant, with
 * a routine that brings the screen up. Some routines run a whole race through ExampleRaces and
 * then press on from its result to a later screen. Others prepare just the slots or the race that
 * a popup looks at and open it directly. The table at the end is registered during static
 * initialisation, while the routines run only when an example is asked for.
 */
#include "meta/challenges/daily_challenge_table.h"
#include "meta/leagues/league_manager.h"
#include "meta/lootboxes/lootbox_status.h"
#include "platform/controls/button.h"
#include "race/session/flow/race_end_controller.h"
#include "server/profile/profile.h"
#include "ui/examples/screen_examples.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/screens/league_results/info/league_info.h"
#include "ui/screens/league_results/reward/league_reward_screen.h"
#include "ui/screens/league_results/standings/league_solo_result_screen.h"
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/screens/race_entry/conversion_popup.h"
#include "ui/screens/race_entry/fuel_popup.h"
#include "ui/screens/race_entry/matching_screen.h"
#include "ui/screens/race_entry/no_free_slot_popups.h"
#include "ui/screens/results/challenges/weekly_challenge_result_screen.h"
#include "ui/screens/results/examples/example_races.h"

namespace zr {

namespace {

using enum ExampleRaces::Outcome;
using Goal = schema::TRaceGoalType;

// The reference comes straight from the controller, so callers first wait until the screen is up.
template <class T>
T& Shown() {
  return *ScreenController::Instance().GetScreen<T>();
}

// The slots are filled before the race, so that they are already full when its reward arrives.
Routine LeagueReward(ExampleRaces::Outcome outcome, bool withFullSlots) {
  if (withFullSlots) co_await ExampleRaces::FillBoxSlots();
  co_await ExampleRaces::RaceLeague(Goal::RaceCup, outcome);
  // RaceLeague has returned with this screen on top, because a RaceCup race has no teams.
  Shown<LeagueSoloResultScreen>().OnNext();
  co_await ExampleRaces::UntilTopScreen("LeaguesRewardScreen_V2");
  co_await Seconds(1.5f);  // the trophies count up
}

// Presses two buttons in turn. The second belongs to a popup that the first one brings up, so each
// press is followed by a wait for the server and half a second for the screen.
Routine OpenBoxWithoutSlot() {
  co_await LeagueReward(Win, true);
  for (const char* button : {"LeaguesRewardScreen_V2.openNowButton", "NoFreeSlotAfterRacePopup.openBtn"}) {
    NamedControls::Find(button)->Get<Button>()->onClick.SafetyInvoke();
    co_await ExampleRaces::UntilServerAnswered();
    co_await Seconds(0.5f);
  }
}

Routine SaveTrophies() {
  co_await LeagueReward(Loss, false);
  Shown<LeaguesRewardScreen_V2>().ShowMeOrTrophyRoad();
  co_await ExampleRaces::UntilTopScreen("SaveTrophiesScreen");
}

// Playing again leads to the warning popup only because the slots were filled before the first
// race.
Routine RaceAgainWithFullSlots() {
  co_await LeagueReward(Win, true);
  Shown<LeaguesRewardScreen_V2>().PlayAgainPressed();
  co_await ExampleRaces::UntilTopScreen("NoFreeSlotBeforeRacePopup");
}

// Each tap moves the result on by one step: 0 leaves it at its start, and the variant with the
// goals takes 2.
Routine WeeklyPage(int taps) {
  co_await ExampleRaces::RaceWeeklyChallenge(Win);
  for (int i = 0; i < taps; i++) Shown<WeeklyChallengeResultScreen>().OnNext();
  co_await Seconds(0.5f);
}

// Takes a plain function pointer, which captures nothing and so stays valid across the wait.
// Lambdas without captures convert to it.
Routine WithFullSlots(void (*open)()) {
  co_await ExampleRaces::FillBoxSlots();
  open();
}

// No race is started here, so the mode and the target event, which a start would provide, are set
// by hand. The event is read after SelectLeagueRace, as that decides what the current slot holds.
Routine Matching(Goal goal) {
  ExampleRaces::SelectLeagueRace(goal);
  RaceEndController::SetMode(schema::TRaceMode::League);
  RaceEndController::SetTargetEvent(LeagueManager::Instance()->GetLeagueSlotManager().GetCurrentRaceEvent());
  co_return MatchingScreen::Show();
}

// A race built by hand, in which only the allowed rank is set and the rest keeps its defaults. It
// never starts, so the callback is empty.
Routine LowRank() {
  ActiveDailyChallengeRace race;
  race.carLimitation.allowedCarRank = 900;
  co_return BeforeRacePopup::CheckDailyChallengeRace(race, [] {});
}

// Entries with the same name are told apart by their second string. A lambda that merely returns a
// routine can leave its type to be deduced, but one with co_return is itself a coroutine and has
// to name Routine.
const bool resultExamplesAdded = AddScreenExamples({
    {"ResultScreen_V7_solo", "", [] { return ExampleRaces::RaceLeague(Goal::RaceCup, Win); }, true},
    {"ResultScreen_V7_solo", "lost", [] { return ExampleRaces::RaceLeague(Goal::RaceCup, Loss); }, true},
    {"ResultScreen_V7_teams", "", [] { return ExampleRaces::RaceLeague(Goal::RaceCup_MP, Win); }, true},
    {"ResultScreen_V7_teams", "lost", [] { return ExampleRaces::RaceLeague(Goal::RaceCup_MP, Loss); }, true},
    {"LeagueReward", "", [] { return LeagueReward(Win, false); }, true},
    {"LeagueReward", "lost_without_slot", [] { return LeagueReward(Loss, true); }, true},
    {"RewardsScreen", "paid_box", OpenBoxWithoutSlot, true},
    {"SaveTrophiesPopUp", "", SaveTrophies},
    {"LeagueRaceRestart", "", RaceAgainWithFullSlots},
    {"ExcessiveBoxPopUp", "",
     []() -> Routine { co_return NoFreeSlotAfterRacePopup::Open(LootboxStatus::ConfigFor("large_box_3")); }},
    {"LeagueNoFreeSlotWarning", "", [] { return WithFullSlots(LeagueNoFreeSlotWarning::Show); }},
    {"LeaguesRewardInfo", "", []() -> Routine { co_return LeaguesRewardInfoScreen::Show(); }},
    {"DailyChallenge_Result", "", [] { return ExampleRaces::RaceDailyChallenge(Win); }, true},
    {"DailyChallenge_Result", "lost", [] { return ExampleRaces::RaceDailyChallenge(Loss); }, true},
    {"WeeklyChallenge_Result", "", [] { return WeeklyPage(0); }, true},
    {"WeeklyChallenge_Result", "goals", [] { return WeeklyPage(2); }, true},
    {"WeeklyChallenge_Result", "lost", [] { return ExampleRaces::RaceWeeklyChallenge(Loss); }, true},
    {"LeagueRaceStart", "", [] { return WithFullSlots([] { BeforeRacePopup::CheckLeagueRace([] {}); }); }},
    {"LeagueRaceStart", "low_rank", LowRank},
    {"FuelRefill", "", []() -> Routine { co_return FuelPopup::Open(); }},
    {"MatchingScreen", "", [] { return Matching(Goal::RaceCup); }},
    {"MatchingScreen", "teams", [] { return Matching(Goal::RaceCup_MP); }},
    {"VehiclePartsConvertationPopUp", "",
     []() -> Routine {
       // The selected car is looked up when the example runs; at registration there is no profile
       // to ask yet.
       co_return ConversionPopup::Open(Profile::Instance()->GetPlayerSelectedCar(), 5000, "UVP",
                                       UvpConversionTypes::Leagues, {});
     }},
});

}  // namespace

}  // namespace zr
