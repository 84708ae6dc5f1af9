#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class AchievementMechanic;
class Button;
class ClipPlayer;
class Image;
class Label;
class UIGrayscale;
class UIIconCurrency;
class UniqueGlobalEvent;

// One task of a bingo card, with its count. It is grey until the task is finished.
class BingoCell : public Component {
 public:
  using TaskPtr = std::shared_ptr<AchievementMechanic>;

  const TaskPtr& Task() const { return _task; }  // none for a gap in the configuration
  void Blink();

  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 protected:
  void Show(std::function<void()> onClick);
  void PaintTask(std::string goal, bool isColored);

  TaskPtr _task;

 private:
  Ref<UIGrayscale> _grayscale;
  Ref<Label> _goal, _number;
  Ref<Image> _icon;             // of the task
  Ref<SceneObject> _animation;  // blinks whenever it is shown
  Ref<Button> _button;
  // {0} is the count and {1} the target. They are not translated.
  std::string _inProgressFormat = "{0}/{1}", _completedFormat = "<color=#7CE23A>{0}/{1}</color>";
};

// A cell of the global event's card, which also shows its own reward and pulses while that can be claimed.
class UIBingoTaskCell : public BingoCell {
 public:
  void Set(TaskPtr task, Ref<UniqueGlobalEvent> event, std::function<void()> onClick);
  void Repaint(TaskPtr task, Ref<UniqueGlobalEvent> event);
  void Repaint();
  static void Describe(FieldTable& table);

 private:
  void LoadReward();

  Ref<SceneObject> _doneMark;
  std::vector<Ref<SceneObject>> _doneMarkHideObjects;
  Ref<UIIconCurrency> _rewardCurrency;
  Ref<ClipPlayer> _animationReady;

  Ref<UniqueGlobalEvent> _event;
};

class HalloweenBingoTaskCell : public BingoCell {
 public:
  void Set(TaskPtr task, std::function<void()> onClick);
  void Repaint(TaskPtr task);
};

}  // namespace zr
