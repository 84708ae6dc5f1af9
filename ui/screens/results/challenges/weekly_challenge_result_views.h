/*
 * Splits the weekly result into a root view, a win branch with three pages and a fail branch with
 * the goals alone. Data flows one way: the root hands the model down through Repaint, and each
 * leaf receives only the values it paints. Player actions come in through Init and are passed to
 * the buttons that trigger them. The goals view is used by both branches, each holding its own
 * reference.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/lists/ui_pool.h"
#include "ui/screens/results/challenges/weekly_challenge_result_model.h"

namespace zr {

class UIRewardsList;

// The points that the race has earned.
class WeeklyChallengeResultTitleView : public Component {
 public:
  void Repaint(int racePoints, int bonusPoints);
  static void Describe(FieldTable& table);

 private:
  Ref<FormatLabel> _pointsLabel;  // {0} the points, {1} the bonus text
  Ref<SceneObject> _pointsBonusView;
  // Here {0} is the bonus amount. The finished text fills {1} of the points label, and the leading
  // space keeps it apart from the points.
  std::string _pointsBonusFormatText = " +{0}";
};

// The week's total, counting up.
class WeeklyChallengeResultScoreView : public Component {
 public:
  void Repaint(int from, int to);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _totalPointsLabel;
  float _totalPointsAnimationDuration = 1;  // seconds
};

// The rewards of the race, together with what some of them were converted into, so that the list
// can play the replacement.
class WeeklyChallengeResultRewardsView : public Component {
 public:
  void Repaint(const ItemList& rewards, const std::vector<ItemList>& convertedRewards);
  static void Describe(FieldTable& table);

 private:
  Ref<UIRewardsList> _rewardsList;
};

// The goal rows, drawn from a pool. Init must come before the first Repaint and may be called
// repeatedly.
class WeeklyChallengeResultGoalsView : public Component {
 public:
  void Init();
  void Repaint(const std::vector<WeeklyChallengeGoalModel>& goals);
  static void Describe(FieldTable& table);

 private:
  Ref<WeeklyChallengeGoalView> _goalViewProto;
  Ref<SceneObject> _goalsHolder;
  UIPool<WeeklyChallengeGoalView> _goalViewPool;
};

// Shows one page of a win at a time.
class WeeklyChallengeResultWinView : public Component {
 public:
  void Init() { _goalsView->Init(); }
  void Repaint(const WeeklyChallengeResultModel& model);
  static void Describe(FieldTable& table);

 private:
  Ref<WeeklyChallengeResultScoreView> _scoreView;
  Ref<WeeklyChallengeResultRewardsView> _rewardsView;
  Ref<WeeklyChallengeResultGoalsView> _goalsView;
};

// The goals after a loss, with a way to the shop. It ignores winState, since a loss has no pages.
class WeeklyChallengeResultFailView : public Component {
 public:
  void Init(std::function<void()> onShop);
  void Repaint(const WeeklyChallengeResultModel& model) { _goalsView->Repaint(model.goalModels); }
  static void Describe(FieldTable& table);

 private:
  Ref<WeeklyChallengeResultGoalsView> _goalsView;
  Ref<Button> _btnShop;
};

class WeeklyChallengeResultView : public Component {
 public:
  struct Actions {
    std::function<void()> onRestart, onNext, onShop;
    WatchAdActionButton::Actions ads;
  };

  void Init(const Actions& actions);  // only the first call after a reset counts
  void Repaint(const WeeklyChallengeResultModel& model);
  void ResetView();
  static void Describe(FieldTable& table);

 private:
  Ref<WeeklyChallengeResultTitleView> _winTitleView;
  Ref<WeeklyChallengeResultWinView> _winView;
  // A plain object, because it is only switched on and off and takes no data from the model.
  Ref<SceneObject> _failTitleView;
  Ref<WeeklyChallengeResultFailView> _failView;
  Ref<Button> _btnTapArea;
  Ref<ChallengeResultButtonsView> _buttonsView;
  // Set by the first Init and cleared by ResetView, so actions given in between are ignored.
  bool _isInitialized = false;
};

}  // namespace zr
