#pragma once

#include <functional>
#include <string>

#include "platform/scene/object.h"

// The season's corner of the main menu: ui/race_pass/garage_widget.
namespace zr {

class Button;
class FormatLabel;
class Image;
class Label;
class NotificationLayerView;
class UITimer;

// The badge with the pass level, which the season's screen and the level-up popup show too.
class RacePassLevelView : public Component {
 public:
  void Set(int level);
  void Set(int level, int expUntilNextLevel);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _levelLabel;
  Ref<FormatLabel> _expLabel;  // may be missing
};

class RacePassWidgetMainUnlockedView : public Component {
 public:
  void Repaint(bool unlocked, std::function<void()> onSeasonEnd);

  static void Describe(FieldTable& table);

 private:
  Ref<UITimer> _endsTimer;
  Ref<Image> _progressBarFiller;
  Ref<FormatLabel> _progressNumbers;
  Ref<NotificationLayerView> _notificationLayerView;
};

class RacePassWidgetMainLockedView : public Component {
 public:
  void Repaint(bool unlocked);

  static void Describe(FieldTable& table);

 private:
  Ref<FormatLabel> _lockedLabel;
};

class RacePassWidgetLevelUnlockedView : public Component {
 public:
  void Repaint(bool unlocked);

  static void Describe(FieldTable& table);

 private:
  Ref<RacePassLevelView> _levelView;
};

// Shows the progress on the race pass and leads there, or tells how many races it takes to unlock it.
class RacePassWidget : public Component {
 public:
  void Repaint(std::function<void()> onSeasonEnd);

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnClick();

  Ref<Button> _button;
  Ref<RacePassWidgetMainUnlockedView> _unlockedMainView;
  Ref<RacePassWidgetMainLockedView> _lockedMainView;
  Ref<RacePassWidgetLevelUnlockedView> _unlockedLevelView;
  Ref<SceneObject> _lockedLevelView;
  std::string _lockedFormatText = "Races left until the Race Pass opens: {0}";  // a text key
};

// Leads to the season's tasks, and counts their rewards that wait.
class SeasonTasksWidget : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintNotifications();
  static void OnClick();

  Ref<Button> _button;
  Ref<NotificationLayerView> _notificationLayerView;
};

// Shows both widgets while a season runs.
class RacePassWidgetController : public Component {
 public:
  void RepaintActivity();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<RacePassWidget> _racePassWidget;
  Ref<SeasonTasksWidget> _seasonTasksWidget;
};

}  // namespace zr
