#include "ui/screens/global_events/bingo/bingo_cells.h"

#include "meta/achievements/achievement_mechanic.h"
#include "meta/global_events/bingo/global_event_bingo.h"
#include "meta/global_events/engine/unique_global_event.h"
#include "platform/animation/animator.h"
#include "schema/types/global_events.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<UIBingoTaskCell>;
template struct Registered<HalloweenBingoTaskCell>;

void BingoCell::Show(std::function<void()> onClick) {
  if (_button && onClick) {
    _button->onClick.RemoveAll();
    _button->onClick.Add(this, std::move(onClick));
  }
  Object().SetActive(true);
}

void BingoCell::PaintTask(std::string goal, bool isColored) {
  _goal->text = std::move(goal);
  _grayscale->SetGrayscale(isColored ? 0.0f : 1.0f);
  _number->text.clear();
  const OnIcon showIcon = IconInto(_icon);
  if (!_task) return;
  _number->text =
      Format(_task->IsFinished() ? _completedFormat : _inProgressFormat, _task->Current(), _task->Count());
  IconManager::GetDailyTasksIconAsync(_task->Icon(), showIcon);
}

void BingoCell::Blink() {
  _animation->SetActive(false);
  _animation->SetActive(true);
}

void BingoCell::OnDestroyed() {
  if (_button) _button->onClick.RemoveAll();
}

void BingoCell::Describe(FieldTable& table) {
  table.Field("grayscale", &BingoCell::_grayscale);
  table.Field("goal", &BingoCell::_goal);
  table.Field("number", &BingoCell::_number);
  table.Field("icon", &BingoCell::_icon);
  table.Field("animation", &BingoCell::_animation);
  table.Field("button", &BingoCell::_button);
  table.Field("inProgressFormat", &BingoCell::_inProgressFormat);
  table.Field("completedFormat", &BingoCell::_completedFormat);
}

// --- the global event's ---

void UIBingoTaskCell::Set(TaskPtr task, Ref<UniqueGlobalEvent> event, std::function<void()> onClick) {
  Show(std::move(onClick));
  Repaint(std::move(task), event);
}

void UIBingoTaskCell::Repaint(TaskPtr task, Ref<UniqueGlobalEvent> event) {
  _task = std::move(task);
  _event = event;
  Repaint();
}

void UIBingoTaskCell::Repaint() {
  if (!_event) return;
  LoadReward();
  bool wasCollected = false;
  if (_event->Bingo().CanCollectTaskReward(_task, wasCollected)) {
    _animationReady->Play();
  } else {
    _animationReady->Stop();
    _animationReady->SetTime(0);
  }
  PaintTask(_task ? Localize(_task->Name()) : std::string(), wasCollected || (_task && _task->IsFinished()));
  SetActiveSafe(_doneMark, wasCollected);
  SetActiveSafe(_doneMarkHideObjects, !wasCollected);
}

void UIBingoTaskCell::LoadReward() {
  const GlobalEventBingo::CellReward reward = _event->Bingo().GetRewardForTask(_task);
  const bool hasReward = reward && !reward->rewards.empty();
  SetActiveSafe(_rewardCurrency, hasReward);
  if (hasReward) _rewardCurrency->Set(reward->rewards[0]);
}

void UIBingoTaskCell::Describe(FieldTable& table) {
  BingoCell::Describe(table);
  table.Field("doneMark", &UIBingoTaskCell::_doneMark);
  table.Field("doneMarkHideObjects", &UIBingoTaskCell::_doneMarkHideObjects);
  table.Field("rewardCurrency", &UIBingoTaskCell::_rewardCurrency);
  table.Field("animationReady", &UIBingoTaskCell::_animationReady);
}

// --- the seasonal event's ---

void HalloweenBingoTaskCell::Set(TaskPtr task, std::function<void()> onClick) {
  Show(std::move(onClick));
  Repaint(std::move(task));
}

void HalloweenBingoTaskCell::Repaint(TaskPtr task) {
  _task = std::move(task);
  PaintTask(_task ? Format(_task->Description(), _task->Count()) : std::string(),
            _task && _task->IsFinished());
}

}  // namespace zr
