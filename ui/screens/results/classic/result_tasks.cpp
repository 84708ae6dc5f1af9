/*
 * Shows the tasks as rows that fill up to the player's amounts. The controller hands each row its
 * task with SetTasks, which has to come before Reapint, because a row's statistic and steps come
 * from there. Reapint then gives the rows their amounts in turn, and each row runs its own routine
 * for the effect, the bar, the sound and the mark. Rows report their end through a flag, which the
 * controller polls; the skip flag is passed down to them and read while they run.
 */
#include "ui/screens/results/classic/result_tasks.h"

#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/content/resources.h"
#include "platform/controls/slider.h"
#include "platform/core/log.h"
#include "platform/sound/audio_source.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_stats.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/results/classic/result_animation.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

// --- one task ---

void UIResultTask::OnCreated() {
  // Measuring hides both objects as well; Fill later waits for these lengths.
  _waitClipFx = CurrentClipLength(*_fxOnAppear);
  _waitClipComplete = CurrentClipLength(*_iconComplete);
}

void UIResultTask::SetUp(const TaskInfo::Data& data) {
  ShowIcon(_iconTask, Resources::Load<Sprite>(data.icon));
  _counterGear->text = std::to_string(data.rewardAmount);
  _rewardAmount = data.rewardAmount;
  // A negative number of steps becomes 0, which Fill treats as a task that is reached at once. The
  // counter below reads _steps, so this has to come first.
  _steps = std::max(data.steps, 0);
  _statType = data.stat;
  _rewardType = data.rewardType;
  _progressBar->SetValue(0);
  ShowProgress(0);
  SetActiveSafe(std::vector{_fxOnAppear, _iconComplete, _progressGreen}, false);
  _iconCoin->SetActive(_rewardType == schema::TCashType::Coin);
  // One of the two icons is on at a time; any reward other than coins shows the gear.
  _iconGear->SetActive(_rewardType != schema::TCashType::Coin);
}

void UIResultTask::ShowProgress(int amount) { _counterProgress->text = Format("{0}/{1}", amount, _steps); }

// An amount of 0 or less leaves the row untouched with its finished flag as it was, so nobody
// waits for a fill that never starts. The flag is cleared before the routine starts, so that a
// waiter can't take the row for finished.
void UIResultTask::SetAmount(int amount) {
  if (amount <= 0) return;
  _isAnimationFinished = false;
  StartRoutine(Fill(std::min(amount, _steps)));
}

Routine UIResultTask::Fill(int amount) {
  // With 0 steps the goal is a full bar, which avoids a division by zero. An amount of 10 out of
  // 25 gives 0.4.
  const float goal = _steps > 0 ? float(amount) / float(_steps) : 1;
  if (!_skipAnimation) {
    ShowAnew(*_fxOnAppear);
    co_await Seconds(_waitClipFx);
  }
  if (!_skipAnimation) {
    _fxOnProgress->SetActive(true);
    co_await NextFrame();
  }
  // The sound runs beside the bar and ends by itself once the bar reaches the same goal.
  StartRoutine(PlayFillSound(goal));
  // At 0.01 a frame a goal of 0.4 takes about 40 frames. After a skip the rest of the loop runs
  // within one frame, so _barFillSpeed has to be above 0, or it would never return.
  while (_progressBar->Value() < goal) {
    _progressBar->SetValue(std::min(_progressBar->Value() + _barFillSpeed, goal));
    ShowProgress(RoundToInt(_progressBar->Value() * float(_steps)));
    if (!_skipAnimation) co_await NextFrame();
  }
  _fxOnProgress->SetActive(false);
  // The counter ends on the exact amount, whatever the rounding of the bar's value gave.
  ShowProgress(amount);
  // The amount was capped at _steps, so equality also covers players who did more than the task
  // asks.
  if (amount == _steps) {
    ShowAnew(*_iconComplete);
    const Ref<Animator> mark = _iconComplete->Get<Animator>();
    if (_skipAnimation) mark->Play(std::string(mark->CurrentState()), 1);  // at once in its full size
    _progressGreen->SetActive(true);
  }
  if (!_skipAnimation) co_await Seconds(_waitClipComplete);
  // Set last, so those who poll the flag also wait for the effects above.
  _isAnimationFinished = true;
}

Routine UIResultTask::PlayFillSound(float goal) {
  constexpr float emptyPitch = 0.8f, fullPitch = 1.2f;
  _sfxOnProgress->Play();
  while (!_skipAnimation && _progressBar->Value() < goal) {
    // The pitch follows the share of the goal, not of the whole bar: with a goal of 0.4 and the
    // bar at 0.2 it is 1.0. Every fill thus rises over the same range.
    _sfxOnProgress->pitch = Lerp(emptyPitch, fullPitch, _progressBar->Value() / goal);
    co_await NextFrame();
  }
  _sfxOnProgress->Stop();
}

// Each item that arrives adds one unit of the task's currency to the fictive cash.
void UIResultTask::OnItemMoved() const { Profile::ChangeFictiveCash(_rewardType, 1); }

// --- all tasks ---

int UIResultTaskProgressController::AmountOf(RaceStatsType stat, const Cars& cars) {
  // A value of 40 with 3 cars gives 120; without cars it is 0, and SetAmount then leaves the row
  // alone.
  return RaceStats::GetValueByAllCars(PlayerContext::PlayerId(), stat) * int(cars.size());
}

void UIResultTaskProgressController::SetTasks() {
  const std::vector<TaskInfo::Data> tasks = TaskInfo::Tasks();
  // The shorter of the two lists decides, so surplus tasks aren't shown.
  for (size_t i = 0; i < std::min(tasks.size(), _resultTaskComponents.size()); ++i)
    _resultTaskComponents[i]->SetUp(tasks[i]);
}

// The controller's own flag ends the pause between two rows, and the rows' flags shorten their
// fills.
void UIResultTaskProgressController::SetSkipAnimation(bool skip) {
  _skipAnimation = skip;
  for (const Ref<UIResultTask>& row : _resultTaskComponents) row->SetSkipAnimation(skip);
}

void UIResultTaskProgressController::Reapint(const Cars& cars, std::function<void()> onFinished) {
  _isAnimationFinished = false;
  StartRoutine(FillRows(cars, std::move(onFinished)));
}

// The cars are taken by value, since the routine outlives the call that passed them.
Routine UIResultTaskProgressController::FillRows(Cars cars, std::function<void()> onFinished) {
  for (const Ref<UIResultTask>& row : _resultTaskComponents) {
    row->SetAmount(AmountOf(row->StatType(), cars));
    if (!_waitUntilPreviousFinished) co_await WaitUnlessSkipped(_animationDelay, _skipAnimation);
    while (_waitUntilPreviousFinished && !_skipAnimation && !row->IsAnimationFinished()) co_await NextFrame();
  }
  // Without _waitUntilPreviousFinished, or after a skip, this says only that all rows have been
  // started; they may still be filling. CollectCash is the one that waits for them.
  _isAnimationFinished = true;
  if (onFinished) onFinished();
}

void UIResultTaskProgressController::CollectCash(std::function<void()> onFinished) {
  StartRoutine(WaitForRows(std::move(onFinished)));
}

// Waiting for the rows in turn takes as long as the slowest, because they run on meanwhile.
Routine UIResultTaskProgressController::WaitForRows(std::function<void()> onFinished) {
  for (const Ref<UIResultTask>& row : _resultTaskComponents)
    while (!row->IsAnimationFinished()) co_await NextFrame();
  if (onFinished) onFinished();
}

void TaskInfo::Data::Describe(FieldTable& table) {
  using T = TaskInfo::Data;
  table.Field("stat", &T::stat).Field("icon", &T::icon).Field("steps", &T::steps);
  table.Field("rewardType", &T::rewardType).Field("rewardAmount", &T::rewardAmount);
}
void TaskInfo::Describe(FieldTable& table) { table.Field("tasks", &TaskInfo::_tasks); }
template struct Registered<TaskInfo>;
void UIResultTask::Describe(FieldTable& table) {
  using T = UIResultTask;
  table.Field("progressBar", &T::_progressBar).Field("counterProgress", &T::_counterProgress);
  table.Field("counterGear", &T::_counterGear).Field("iconTask", &T::_iconTask);
  table.Field("iconGear", &T::_iconGear).Field("iconCoin", &T::_iconCoin);
  table.Field("fxOnProgress", &T::_fxOnProgress).Field("progressGreen", &T::_progressGreen);
  table.Field("fxOnAppear", &T::_fxOnAppear).Field("iconComplete", &T::_iconComplete);
  table.Field("sfxOnProgress", &T::_sfxOnProgress).Field("barFillSpeed", &T::_barFillSpeed);
}
template struct Registered<UIResultTask>;
void UIResultTaskProgressController::Describe(FieldTable& table) {
  table.Field("resultTaskComponents", &UIResultTaskProgressController::_resultTaskComponents);
  table.Field("waitUntilPreviousFinished", &UIResultTaskProgressController::_waitUntilPreviousFinished);
  table.Field("animationDelay", &UIResultTaskProgressController::_animationDelay);
}
template struct Registered<UIResultTaskProgressController>;

}  // namespace zr
