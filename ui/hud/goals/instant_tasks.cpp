/*
 * Shows the player's timed side task as a card that goes away by itself and a counter that stays
 * until the task ends. OnStarted subscribes to the task manager. A new task fills both parts and
 * notes the time, after which OnFrame runs the slider down and hides the card. The active state of
 * the counter's root doubles as the sign that a task is running.
 */
#include "ui/hud/goals/instant_tasks.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/settings/score_settings.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/slider.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "race/session/participants/player_context.h"
#include "race/session/tasks/instant_tasks_manager.h"

namespace zr {

template struct Registered<HudInstantTasks>;

void HudInstantTasks::OnStarted() {
  // Hidden until a task comes, which also keeps OnFrame idle.
  taskCounterRoot->SetActive(false);
  InstantTasksManager& tasks = *InstantTasksManager::Instance();
  tasks.onTaskReceive.Add(this, &HudInstantTasks::OnTaskReceive);
  // Success, time running out and failure all clear the display in the same way.
  for (auto* end : {&tasks.onTaskComplete, &tasks.onTimeUp, &tasks.onTaskFail})
    end->Add(this, &HudInstantTasks::OnTaskEnd);
  tasks.onPlayerTaskActionExecuted.Add(this,
                                       [this](int count) { taskCounterDone->text = std::to_string(count); });
}

void HudInstantTasks::OnTaskReceive(Participant& participant, const InstantTaskSettings& task) {
  if (!PlayerContext::IsPlayer(participant)) return;
  _taskReceiveTime = Time::Now();
  _taskDuration = task.durationSec;
  _isCardShown = true;
  // A single action leaves the number out by skipping {1}. With "Smash" and "cars" as the
  // localized parts, three actions read "Smash 3 cars" and one reads "Smash cars".
  taskText->text = Format(task.actionsCount > 1 ? "{0} {1} {2}" : "{0} {2}", Localize(task.descriptionPrefix),
                          task.actionsCount, Localize(task.descriptionPostfix));
  taskScreenAnimator->SetTrigger("Show");
  taskCounterDone->text = std::to_string(0);
  taskCounterGoal->text = ToText(task.actionsCount);
  taskCounterRoot->SetActive(true);
  // Full from the start, as OnFrame sets the slider only from the next frame on.
  taskSlider->SetValue(1);
  // For a type without an entry both images keep the sprites they had.
  if (const auto* icon = FindEntry(iconsForTasks, &IdSpritePair::type, task.type))
    taskForeground->sprite = taskCounterForeground->sprite = icon->sprite;
  for (const Ref<Image>& background : {taskBackground, taskCounterBackground})
    background->SetEnabled(Contains(tasksWithBackground, task.type));
}

void HudInstantTasks::OnTaskEnd(Participant& participant, const InstantTaskSettings&) {
  if (!PlayerContext::IsPlayer(participant)) return;
  taskCounterRoot->SetActive(false);
  HideCard();
}

void HudInstantTasks::HideCard() {
  // The flag lets the trigger fire once for each card. OnFrame calls this on every frame after the
  // card's time is up, and the task's end may call it yet again.
  if (std::exchange(_isCardShown, false)) taskScreenAnimator->SetTrigger("Hide");
}

void HudInstantTasks::OnFrame() {
  if (!taskCounterRoot->IsActive()) return;
  // Subtracted as doubles and only then narrowed, so a long game time costs no precision.
  const auto passed = float(Time::Now() - _taskReceiveTime);
  // The ends are given in reverse so that the slider falls: 5 s into a task of 20 s it stands at
  // 0.75.
  taskSlider->SetValue(InverseLerp(_taskDuration, 0, passed));
  // Only the card goes; the counter stays until OnTaskEnd.
  if (passed > screenShowDuration) HideCard();
}

void HudInstantTasks::IdSpritePair::Describe(FieldTable& table) {
  table.Field("type", &IdSpritePair::type);
  table.Field("sprite", &IdSpritePair::sprite);
}

void HudInstantTasks::Describe(FieldTable& table) {
  table.Field("taskScreenAnimator", &HudInstantTasks::taskScreenAnimator);
  table.Field("taskBackground", &HudInstantTasks::taskBackground);
  table.Field("taskForeground", &HudInstantTasks::taskForeground);
  table.Field("taskText", &HudInstantTasks::taskText);
  table.Field("screenShowDuration", &HudInstantTasks::screenShowDuration);
  table.Field("taskCounterRoot", &HudInstantTasks::taskCounterRoot);
  table.Field("taskCounterDone", &HudInstantTasks::taskCounterDone);
  table.Field("taskCounterGoal", &HudInstantTasks::taskCounterGoal);
  table.Field("taskSlider", &HudInstantTasks::taskSlider);
  table.Field("taskCounterBackground", &HudInstantTasks::taskCounterBackground);
  table.Field("taskCounterForeground", &HudInstantTasks::taskCounterForeground);
  table.Field("iconsForTasks", &HudInstantTasks::iconsForTasks);
  table.Field("tasksWithBackground", &HudInstantTasks::tasksWithBackground);
}

}  // namespace zr
