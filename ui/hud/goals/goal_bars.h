#pragma once

#include <string>
#include <vector>

#include "foundation/settings/race_stats_type.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "race/session/definitions/race_goal.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

class Animator;
class Image;
class Label;
class Participant;

// Listens to whatever can move the race's goal and hands plain numbers to the goal bars beside it.
class HUDGoalBarViewModel : public Component {
 public:
  Notification<int /*points*/, int /*minPoints*/, int /*maxPoints*/, bool /*playAnim*/> onUpdateGoalBarView;
  Notification<int /*points1*/, int /*points2*/, int /*minPoints*/, int /*maxPoints*/>
      onUpdateTeamGoalBarView;

  void UpdatePlayerView(int score = -1) const;  // -1: as the score manager has it
  void UpdateTeamView() const;

  void OnCreated() override;
  void OnStarted() override;

 private:
  void AddListeners(GoalType type);
  void AddEventListeners();
  void OnStatsChange(const std::string& participantId, RaceStatsType type, int count);
  void OnParticipantScoreChange(Participant& participant, int score);

  RaceStatsType _goalStat = RaceStatsType::Unknown;
};

// A bar whose first part is red.
class HUDGoalBarView : public Component {
 public:
  static constexpr float minPointsBarPercent = 0.4f;

  Ref<HUDGoalBarViewModel> hudGoalBarViewModel;
  Ref<Image> goalBarForeground, goalBarRedForeground;

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

// One bar with a count, or in a multiplayer race one for each team.
class HUDGoalBarViewV2 : public Component {
 public:
  struct Bar {
    Ref<SceneObject> container;
    Ref<Image> bar;
    Ref<Label> count, goal;
    static void Describe(FieldTable& table);
  };

  Ref<HUDGoalBarViewModel> hudGoalBarViewModel;
  std::string pointsGoalText, destructionsGoalText, driftGoalText, airGoalText;
  Bar barSingle, barTeam1, barTeam2;

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnPlayerUpdate(int points, int minPoints, int maxPoints, bool playAnim);
  void OnTeamUpdate(int points1, int points2, int minPoints, int maxPoints);
};

// The goal as a line of text that celebrates when it is reached. In an event it goes through the open goals in turn.
class HUDGoalBarViewV3 : public Component {
 public:
  Ref<HUDGoalBarViewModel> hudGoalBarViewModel;
  Ref<SceneObject> goalMessageHolder;
  Ref<Label> goalLabel;
  Ref<Animator> goalMessageAnimation;
  float hideAnimationLength = 1.5f, eventGoalDelayInSeconds = 3;  // seconds

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  static bool IsEventMode();
  void OnPlayerUpdate(int points, int minPoints, int maxPoints, bool playAnim);
  bool ShowText(const std::string& text) const;  // false for an empty one, which hides the holder
  void ShowOpenGoals();                          // from the first, in the line's ordinary look
  void RefreshEventGoal();
  Routine CycleEventGoals();
  Routine ShowNextEventGoal();

  std::vector<RaceGoal> _activeEventGoals;  // still open
  size_t _curEventGoal = 0;
  bool _isListening = false;
};

}  // namespace zr
