#pragma once

#include <memory>
#include <string>
#include <vector>

#include "meta/events/game_event_goals.h"
#include "services/ads/ads_manager.h"
#include "ui/screens/results/challenges/challenge_result_screen.h"

namespace zr {

namespace schema {
struct TGameEventPrefab;
struct TGameEventRaceGoal;
}  // namespace schema
class ActiveGameEvent;
class Button;
class EventRaceRewardTaskItem;
class EventRewardItem;
class Label;
class RaceResultLocaleData;
class WatchAdActionButton;

// What the race of a game event has brought: its statistics and the event's goals, with those that it reached first.
// It leads back to the event, into the same race again, or through an ad to one more reward.
class EventsRaceRewardScreen : public ChallengeResultScreen<EventsRaceRewardScreen> {
 public:
  struct StatItem {
    int sortIndex = 0;
    std::string statName;
    int statValue = 0;
    bool highlighted = false;  // it counts for a goal
    std::string postfix = {};  // a key of the text table
    float factor = 1;          // from the counted value to the shown one
  };

  void Repaint();
  void OnShowCar();
  void OnRestart();
  void OnNext();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnBackKey() override { OnNext(); }
  void OnNotRestarted() override { SetRestartInteractable(true); }
  void OnAdSuccessShown(AdsManager::Done done) override;

  static int OpenRewardsCount();
  static bool IsOver(const ActiveGameEvent& event);
  static bool IsTutorialRace();  // judged and paid without the server's event
  void RepaintEventLabels(const ActiveGameEvent& event);
  void RepaintName(const schema::TGameEventPrefab& record);
  void RepaintBoosters();
  void RepaintButtons();
  void EnableNonAdButtons(bool instant);
  void SetNonAdButtonsInteractable(bool interactable);
  void SetRestartInteractable(bool interactable);

  // --- the two lists: events_race_reward_lists.cpp ---
  std::vector<StatItem> CollectStats() const;
  void RepaintTasks();
  void RepaintRewards();
  void RepaintProgressRewards(const GoalProgressList& progresses);
  void RepaintTutorialRewards();
  void RepaintChampionshipReward(const ActiveGameEvent& event);
  void AddReward(const schema::TGameEventRaceGoal& goal, const ActiveGameEvent& event,
                 const std::string& reward, bool isNew);
  void HideRestart();

  // --- settings ---
  Ref<Label> _ticketsLabel, _raceTimeLabel, _eventTypeLabel, _eventTasksCountLabel, _boostersLabel,
      _restartPriceLabel, _rewardsTitleLabel;
  Ref<Button> _showCarBtn, _restartBtn, _nextBtn;
  Ref<WatchAdActionButton> _watchAdActionBtn;
  Ref<EventRaceRewardTaskItem> _taskItemPrefab;
  Ref<EventRewardItem> _rewardItemPrefab, _rewardChampItemPrefab;
  Ref<SceneObject> _rewardContent, _tickets, _boostersContainer;
  std::vector<Ref<SceneObject>> _objectToHide;  // while the car is shown
  Color _tasksColor, _tasksCompletedColor;
  std::shared_ptr<RaceResultLocaleData> _raceResultLocaleData;
  std::string _replaceSimbol = "#", _tasksText = "Rewards left: #",
              _tasksCompletedText = "All rewards collected!";
  std::string _rewardsText = "Rewards", _endEventRewardText = "Your reward when the event ends";
  std::string _adClaimText = "CLAIM", _adClaimedText = "CLAIMED", _secText = " s";
  std::string _statPosition = "Position", _statTokens = "Tokens", _statNearMisses = "Near misses",
              _statAirTime = "Air time", _statTakedown = "Takedowns", _statNiceDrifts = "Nice drifts",
              _statGreatDrifts = "Great drifts", _statPerfectDrifts = "Perfect drifts",
              _statTripleNitro = "Triple nitros", _statNitroFlash = "Nitro flashes";

  // --- state ---
  std::vector<Ref<EventRewardItem>> _rewards;
  std::vector<Ref<EventRaceRewardTaskItem>> _tasks;
  bool _hidden = false;  // the car is being shown
  Routine _nonAdButtonsAnimateTween;
  bool _isNonAdButtonsAnimated = false;
};

}  // namespace zr
