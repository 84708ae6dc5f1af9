/*
 * Registers two examples with the screen examples from a static initialiser: one shows the tasks
 * screen and waits until it is on top, the other asks the login reward service for its popup.
 */
#include "meta/login/first_days_login_reward_service.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/results/examples/example_races.h"
#include "ui/screens/tasks/new_user_tasks_screen.h"

namespace zr {
namespace {

Routine ShowNewUserTasks() {
  NewUserTasksScreen::Show();
  co_await ExampleRaces::UntilTopScreen("NewUserTasksScreen");
}

const bool taskExamplesAdded = AddScreenExamples({
    {"UserTasksScreen", "", &ShowNewUserTasks},
    {"LoginReward7Days_PopUp", "", []() -> Routine { co_return FirstDaysLoginRewardService::ShowPopup(); }},
});

}  // namespace
}  // namespace zr
