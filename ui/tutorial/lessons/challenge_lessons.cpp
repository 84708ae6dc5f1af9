/*
 * Describes the lessons about the daily and the weekly challenge. The daily one is a single block,
 * while the weekly one is split into five, since a race and changes of screen lie between its
 * parts. The weekly blocks follow one another through saved progress and the manager's state:
 * changing the car and racing require the finished introduction, and the two about rewards require
 * a finished race. The mark of a newly unlocked feature lets each challenge's introduction start,
 * and clearing it at the end keeps the introduction from starting again.
 */
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/features/features_locker.h"
#include "meta/tutorial/tutorial_manager.h"
#include "race/session/flow/race_end_controller.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/common/lent_car.h"
#include "ui/screens/challenges/daily/daily_challenge_screen.h"
#include "ui/screens/challenges/hub/event_hub_screen.h"
#include "ui/screens/challenges/weekly/weekly_challenge_screen.h"
#include "ui/screens/unpack/screen/unpack_screen.h"
#include "ui/tutorial/lessons/lesson_builder.h"
#include "ui/tutorial/lessons/lessons.h"

namespace zr {
namespace {

using DailyLesson = DynamicTutorialInitializerChallenges;
using WeeklyLesson = WeeklyChallengesInitializer;
using TapOnWeeklyScreen = DynamicTutorialStepWaitScreenAndCatchTap<WeeklyChallengeScreen>;

LessonBuilder::Description DescribeWeeklyIntroduction() {
  // A player who is already on the hub needn't be led there from the garage, so the first step is
  // skipped.
  const auto startsOnHub = [] {
    return WeeklyLesson::TutorialAvailable() && ScreenController::Instance().IsTop<EventHUBScreen>();
  };
  LessonBuilder lesson(DynamicTutorialBlockType::WeeklyChallenge);
  lesson.AddReturnStep<DynamicTutorialStepWaitGarageAndCatchTap>(
      "weeklych_unlock", {.canRun = &WeeklyLesson::TutorialAvailable, .canSkip = startsOnHub});
  lesson.Add<DynamicTutorialStepWaitScreenAndCatchTap<EventHUBScreen>>(
      "event_HUB", {.canRun = &WeeklyLesson::TutorialAvailable});
  lesson.Add<TapOnWeeklyScreen>("weekly_challenge_intro");
  lesson.Add<DynamicTutorialStepCatchTap>("weeklyTiers");
  // The two conditions are exact opposites: who owns a car of the needed tier skips this step, and
  // who doesn't is shown it.
  lesson.Add<DynamicTutorialStepCatchTap>("wait_another_day",
                                          {.canRun = std::not_fn(&WeeklyLesson::PlayerHasCarOfNeededTier),
                                           .canSkip = &WeeklyLesson::PlayerHasCarOfNeededTier});
  return lesson.Finish();
}

LessonBuilder::Description DescribeWeeklyCarChange() {
  // Holds only if changing the car can help: the current car doesn't fit, but the player owns one
  // that does. Once the lesson about the race is complete, the advice is no longer given.
  const auto needsOtherCar = [] {
    return DynamicTutorialHelper::IsScreenReady<WeeklyChallengeScreen>() &&
           WeeklyLesson::StepIsComplete(DynamicTutorialBlockType::WeeklyChallenge) &&
           !WeeklyLesson::StepIsComplete(DynamicTutorialBlockType::WeeklyChallengeBeforeRaceGoRace) &&
           !WeeklyLesson::CurrentCarIsOfNeededTier() && WeeklyLesson::PlayerHasCarOfNeededTier();
  };
  LessonBuilder lesson(DynamicTutorialBlockType::WeeklyChallengeBeforeRaceChangeCar);
  lesson.AddReturnStep<DynamicTutorialStepCatchScreenChange>("changeCar", {.canRun = needsOtherCar});
  return lesson.Finish();
}

LessonBuilder::Description DescribeWeeklyRace() {
  const auto carFits = [] {
    return WeeklyLesson::StepIsComplete(DynamicTutorialBlockType::WeeklyChallenge) &&
           WeeklyLesson::CurrentCarIsOfNeededTier();
  };
  const auto prepareRace = [] {
    // The step runs only with a fitting car, so the advice to change it has become pointless and
    // its block is closed.
    TutorialManager::SkipBlock(DynamicTutorialBlockType::WeeklyChallengeBeforeRaceChangeCar);
    RaceEndController::GetAdditionalRaceSettings().isTutorial = true;
  };
  LessonBuilder lesson(DynamicTutorialBlockType::WeeklyChallengeBeforeRaceGoRace);
  lesson.AddReturnStep<TapOnWeeklyScreen>("weeklyRace", {.canRun = carFits, .onActivate = prepareRace});
  // The mark of the new unlock is cleared here and not after the introduction, whose steps still
  // need it in TutorialAvailable.
  return lesson.Finish(&WeeklyLesson::OnCompleteTutorial);
}

// Builds the same condition for either tab; the tab's test comes in as a pointer to a member and
// is copied into the lambda, which outlives this call.
LessonBuilder::Behaviour AfterWeeklyRaceOnTab(bool (WeeklyChallengeScreen::*isTabShown)() const) {
  return {.canRun = [isTabShown] {
    // The cast gives null when another screen is on top, and the test of screen below then
    // prevents the call through it.
    const auto* screen = dynamic_cast<WeeklyChallengeScreen*>(ScreenController::Instance().Top().Get());
    return WeeklyChallengeManager::Instance()->RaceIsComplete() && screen && (screen->*isTabShown)();
  }};
}

LessonBuilder::Description DescribeInstantRewards() {
  LessonBuilder lesson(DynamicTutorialBlockType::WeeklyChallengeAfterRaceInstantRewards);
  lesson.AddReturnStep<TapOnWeeklyScreen>(
      "instant_rewards_tab", AfterWeeklyRaceOnTab(&WeeklyChallengeScreen::CurrentTabIsInstantRewards));
  return lesson.Finish();
}

// Has a block of its own, apart from the instant rewards, so the player can open the two tabs in
// either order.
LessonBuilder::Description DescribeWeeklyScore() {
  LessonBuilder lesson(DynamicTutorialBlockType::WeeklyChallengeAfterRaceWeeklyScore);
  lesson.AddReturnStep<TapOnWeeklyScreen>(
      "weeklyScore_tab", AfterWeeklyRaceOnTab(&WeeklyChallengeScreen::CurrentTabIsWeeklyScore));
  lesson.Add<DynamicTutorialStepCatchTap>("rankRewards");
  return lesson.Finish();
}

}  // namespace

// --- the daily challenge ---

BlockInitializationList DailyLesson::GetInitializationList() {
  LessonBuilder lesson(DynamicTutorialBlockType::Challenges);
  // The challenge is prepared as soon as this step begins, so the class and the car are settled
  // before the later steps show them.
  lesson.AddReturnStep<DynamicTutorialStepWaitScreenAndCatchTap<EventHUBScreen>>(
      "car_level_reached",
      {.canRun = &TutorialAvailable, .onActivate = &ActivateTutorialModeForDailyChallenges});
  lesson.Add<DynamicTutorialStepCatchTap>("daily_challenge_intro");
  lesson.Add<DynamicTutorialStepSilent>("classes");
  lesson.Add<DynamicTutorialStepWaitScreenAndCatchTap<DailyChallengeScreen>>("class_unlock_and_race");
  return {lesson.Finish(&OnCompleteTutorial)};
}

// Cars still waiting to be unpacked come first; the lesson starts after them.
bool DailyLesson::TutorialAvailable() {
  return !UnpackScreen::HasUnpackingCars() && FeaturesLocker::IsNewUnlock(Feature::Events);
}

void DailyLesson::ActivateTutorialModeForDailyChallenges() {
  DailyChallengeManager::Instance()->SetTutorialClass();
  RaceEndController::GetAdditionalRaceSettings().isTutorial = true;
  const Profile::CarPtr car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  // A car is lent only if there is no current one or its class is not the tutorial's. A player
  // whose car fits drives the lesson in it.
  if (!car || car->data->carClass != DailyChallengeManager::tutorialClass)
    LentCar::Lend(DailyChallengeManager::tutorialCar);
}

// Takes back the class that was set for the lesson. Clearing the mark makes TutorialAvailable
// false from now on.
void DailyLesson::OnCompleteTutorial() {
  DailyChallengeManager::Instance()->ClearTutorialClass();
  FeaturesLocker::ClearNewUnlock(Feature::Events);
}

// --- the weekly challenge ---

BlockInitializationList WeeklyLesson::GetInitializationList() {
  return {DescribeWeeklyIntroduction(), DescribeWeeklyCarChange(), DescribeWeeklyRace(),
          DescribeInstantRewards(), DescribeWeeklyScore()};
}

// Unlike the daily lesson, this one also needs a running challenge, since its steps speak of the
// active tier.
bool WeeklyLesson::TutorialAvailable() {
  return !UnpackScreen::HasUnpackingCars() && FeaturesLocker::IsNewUnlock(Feature::WeeklyChallenges) &&
         WeeklyChallengeManager::Instance()->IsChallengeActive();
}

// Asks about a whole block, not about one of its steps.
bool WeeklyLesson::StepIsComplete(DynamicTutorialBlockType block) {
  return DynamicTutorialInitializer::Manager().SaveService().IsComplete(block);
}

// An active tier of None sets no demand, so any player passes. Without an active challenge the
// answer is no, whatever the player owns.
bool WeeklyLesson::PlayerHasCarOfNeededTier() {
  const WeeklyChallengeManager& weekly = *WeeklyChallengeManager::Instance();
  return weekly.IsChallengeActive() && (weekly.ActiveTier() == schema::CarTier::None ||
                                        Profile::Instance()->HasCarTier(weekly.ActiveTier()));
}

// Follows the same rule for the current car alone. With the tier None even a missing car passes;
// with any other tier it fails.
bool WeeklyLesson::CurrentCarIsOfNeededTier() {
  const WeeklyChallengeManager& weekly = *WeeklyChallengeManager::Instance();
  const Profile::CarPtr car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  return weekly.IsChallengeActive() &&
         (weekly.ActiveTier() == schema::CarTier::None || (car && car->data->tier == weekly.ActiveTier()));
}

void WeeklyLesson::OnCompleteTutorial() { FeaturesLocker::ClearNewUnlock(Feature::WeeklyChallenges); }

}  // namespace zr
