#pragma once

#include <optional>
#include <string>
#include <vector>

#include "meta/campaign/active_campaign_race.h"
#include "platform/scene/object.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

class ClipPlayer;
class Label;

// A row of stars, of which the first ones are lit.
class HUDCampaignStars : public Component {
 public:
  std::vector<Ref<ClipPlayer>> stars;
  std::string activateAnimName, deactivateAnimName, initialActiveAnimName, initialInactiveAnimName;

  void Repaint(int count);
  void OnDisabled() override { _currentStarCount = -1; }

  static void Describe(FieldTable& table);

 private:
  int _currentStarCount = -1;  // -1 until it is painted
};

// How the player stands towards the three star goals at one moment.
struct StarGoalsState {
  struct StarsGoal {
    GoalType goal = GoalType::None;
    bool isComplete = false;  // in an earlier run
    bool isReached = false;
    float currentValue = 0, requiredValue = 0;
    std::string objective;

    static StarsGoal Measure(const ActiveCampaignRaceGoal& goal);
    bool LooksLike(const StarsGoal& other) const;  // the passing of time alone changes nothing
  };

  std::vector<StarsGoal> starGoals;  // from one star to three

  int ReachedCount() const;
  int RelevantGoalIndex() const;  // the one to aim at; -1 when nothing is left
};

// In a main race of the campaign: its stars, and a line with the goal to aim at next.
class HUDCampaignMainRaceView : public Component {
 public:
  Ref<HUDCampaignStars> stars;
  float starsCenterPosition = 0;     // canvas units; where the stars go when every goal is met
  Ref<SceneObject> mainGoalCollect;  // hidden
  Ref<Label> starGoalText;
  Ref<ClipPlayer> goalAnimation;
  std::string updateGoalAnimName, reachGoalAnimName;
  std::string msgFormatInProgress;  // a key; {0} objective, {1} reached, {2} needed
  std::string msgFormatTime;        // a key; {0} the time

  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  static StarGoalsState Measure();
  void Repaint(bool isRelevantGoalChanged);
  Routine WriteLater(std::string text);
  Routine MoveStarsToCenter();

  StarGoalsState _currentState;
  Routine _pendingText;
};

// In an additional race of the campaign: its one goal.
class HUDCampaignAdditionalRaceView : public Component {
 public:
  Ref<HUDCampaignStars> stars;  // hidden, like the main goal
  Ref<SceneObject> mainGoal;
  Ref<Label> additionalGoal;
  std::string msgFormatInProgress;  // {0} goal, {1} reached, {2} needed
  std::string msgFormatTime;        // a key; {0} the time

  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);
};

// Announces that the hidden object was found or the tricks goal reached, for the first time.
class HUDCampaignSecondaryMessages : public Component {
 public:
  Ref<SceneObject> messageSecondary, messageHidden;
  Ref<Label> messageSecondaryText;

  void OnEnabled() override { HideBoth(); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  static bool IsNewlyComplete(const std::optional<ActiveCampaignRaceGoal>& goal);
  void HideBoth();
  Routine ShowForAWhile(Ref<SceneObject> message);

  bool _isHiddenObjectComplete = false, _isSecondaryObjectiveComplete = false;
};

}  // namespace zr
