/*
 * Builds the two lessons of the race pass: one goes on from the pass tab through three taps, the
 * other is over once the player has looked at the daily tasks.
 */
#include "ui/screens/race_pass/seasons_screen.h"
#include "ui/tutorial/lessons/lesson_builder.h"
#include "ui/tutorial/lessons/lessons.h"

namespace zr {

LessonBuilder::Description DynamicTutorialInitializerSeasons::InitializeSeasonPassScreen() {
  LessonBuilder lesson(DynamicTutorialBlockType::SeasonsPass);
  lesson.AddReturnStep<DynamicTutorialStepWaitScreenAndCatchTap<SeasonsScreen>>(
      "seasons_pass_screen", {}, SeasonsScreen::GetTabName(SeasonsScreen::Tab::BattlePass));
  // The steps come up in this order. Each uid needs a tap zone in a layout, or the content test
  // fails.
  for (const char* uid : {"seasons_free_reward", "seasons_pass_reward", "seasons_pass"})
    lesson.Add<DynamicTutorialStepCatchTap>(uid);
  return lesson.Finish();
}

LessonBuilder::Description DynamicTutorialInitializerSeasons::InitializeDailyTasks() {
  LessonBuilder lesson(DynamicTutorialBlockType::DailyTasks);
  lesson.AddReturnStep<DynamicTutorialStepWaitScreenAndCatchTap<SeasonsScreen>>(
      "daily_tasks", {}, SeasonsScreen::GetTabName(SeasonsScreen::Tab::DailyTasks));
  return lesson.Finish();
}

}  // namespace zr
