#pragma once

#include <string>

#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

namespace zr {

namespace schema {
struct TGameEventRaceGoal;
}
class ActiveGameEvent;
class CanvasGroup;
class Image;
class Label;
class UICarClassIcon;
class UIResourcesIcon;
class UIRewardCurrency;
class UIUpgradePart;

// One reward of a game event, with the goal, rank or place that earns it.
class EventRewardItem : public Component {
 public:
  using GoalRecord = schema::TGameEventRaceGoal;

  // Without a goal, `value` is a percentage of the field or a place: that very one, or the last of a range.
  void Repaint(const std::string& rewardId, const GoalRecord* goal, const ActiveGameEvent& event, int value,
               bool isPlace, bool isSpecific);
  void RepaintTutorial(const std::string& rewardId, const GoalRecord* goal, const ActiveGameEvent& event,
                       int percent, bool received);
  void MarkAsNew();  // won in the race that has just ended
  void Dim();        // there is nothing to win, or it wasn't won
  bool IsFinished() const { return _finished; }
  static void Describe(FieldTable& table);

 private:
  void HideRewards();
  void RepaintReward(const std::string& rewardId);
  void RepaintUpgradePart(const std::string& rewardId);
  void ShowCurrency(schema::TCashType type, int amount);
  void RepaintComingSoon();
  void RepaintUnlockedEvent(const std::string& eventId, const ActiveGameEvent& event);
  bool RepaintGoalText(const GoalRecord& goal, const ActiveGameEvent& event);  // true when it is complete

  // --- settings ---
  Ref<UIRewardCurrency> _currency;
  Ref<UIUpgradePart> _part;
  Ref<UIResourcesIcon> _classMaterial, _tierBlueprint, _tool;
  Ref<Label> _goalLabel, _tierLabel;
  Ref<SceneObject> _finishedIcon, _frame, _background, _unlockEventPanel, _comingSoonPanel;
  Ref<CanvasGroup> _canvasGroup;
  Ref<Image> _eventIcon, _tierPanel;
  std::string _onText = "on", _beInTheTopText = "Be in the top";

  // --- state ---
  bool _finished = false;
};

// Parts of a car as the reward of a goal, on their own. Its layout is ui/events/upgrade_part.
class EventRewardUpgradePart : public Component {
 public:
  void Repaint(schema::CarModel model, int count, const schema::TGameEventRaceGoal& goal);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _carIcon, _tierBack;
  Ref<UICarClassIcon> _classIcon;
  Ref<Label> _tierLabel, _countLabel, _collectedLabel, _goalLabel;
};

// Marks the currency of a card.
class EventRewardCurrency : public Component {};

}  // namespace zr
