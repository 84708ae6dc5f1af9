#pragma once

#include <string>

#include "platform/scene/routine.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/events.h"

namespace zr {

// Races for the examples and tests of the result screens. Each is entered through its mode's manager, against the game
// server, and cut short a moment after its start. The routines end when the result is on the screen.
struct ExampleRaces {
  enum class Outcome { Win, Loss };

  static void SelectLeagueRace(schema::TRaceGoalType goal);  // the first slot offers it from now on
  static Routine RaceLeague(schema::TRaceGoalType goal, Outcome outcome);
  static Routine RaceDailyChallenge(Outcome outcome);
  static Routine RaceWeeklyChallenge(Outcome outcome);
  static Routine RaceChampionship(Outcome outcome);  // the one game event that runs on every day
  static Routine CollectChampionshipGoals();         // without a race, until none has a reward left
  // Takes the best time without a race, and moves the test's calendar to the week after.
  static Routine WinChampionship();
  static Routine RaceForPoints();  // a win, with some statistics booked for the player
  static Routine DriveCarOfClass(schema::CarClass carClass);
  static Routine DriveCarOfTier(schema::CarTier tier);
  static Routine FillBoxSlots();

  // For a league race that is being started. In a win the last two racers stay on the track.
  static Routine FinishLeagueRace(Outcome outcome);
  static Routine FinishEventRace(Outcome outcome);
  static Routine FinishRace(Outcome outcome, std::string resultScreen);
  static Routine UntilTopScreen(std::string className);
  static Routine UntilServerAnswered();
};

}  // namespace zr
