#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

class Image;
class Label;

// The player's progress in one number: the place, the distance covered or the score, as the race's goal has it.
class HUDRaceGoalState : public Component {
 public:
  struct Data {
    GoalType goal = GoalType::None;
    std::string format;  // a key; {0} is the value
    static void Describe(FieldTable& table);
  };

  std::vector<Data> textSettings;
  Ref<Label> text;
  float sampleDelay = 0.1f;  // seconds

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override { OnEnabled(); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  enum class Measure { Place, Distance, Score, AirTime, None };

  Measure GetMeasure() const;
  int GetValue() const;
  std::string GetValueString(int value) const;

  const Data* _currentData = nullptr;  // one of the settings
  int _prevValue = -1;
  float _updateTimer = 0;  // seconds since the last sample
};

// The number that the player has to reach, with the icons and the text of the goal's kind.
class HUDRaceGoals : public Component {
 public:
  struct Kind {
    Ref<Label> goalCountLabel;  // the number takes the place of every % in its text
    std::vector<Ref<Image>> icons;
    static void Describe(FieldTable& table);
  };

  Ref<Label> countLabel;
  Kind points, kills, drift, raceCup;

  void Setup(GoalType type) const;
  void OnEnabled() override;
  static void Describe(FieldTable& table);
};

// Shows the icons of the race's goal and hides the others.
class HUDRaceGoalIconSwitcher : public Component {
 public:
  struct IconSwitchData {
    GoalType goalType = GoalType::None;
    Ref<SceneObject> icon;
    static void Describe(FieldTable& table);
  };

  std::vector<IconSwitchData> iconMatches;

  void SetupIcon(GoalType type) const;
  void OnEnabled() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
