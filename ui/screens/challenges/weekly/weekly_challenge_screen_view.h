/*
 * Declares the view of the weekly challenge screen, which holds the widgets and row pools but no
 * rules of the challenge. The owner passes its callbacks to Init, then a full view model to
 * Repaint whenever something changes.
 */
#pragma once

#include <functional>
#include <vector>

#include "ui/screens/challenges/weekly/weekly_challenge_cells.h"

namespace zr {

class ToggleBase;

class WeeklyChallengeScreenView : public ChallengeView {
 public:
  using TabTypes = WeeklyChallengeViewModel::TabTypes;

  struct Actions {
    RaceInfoPlayerCarView::GoToCars goToCars;
    std::function<void(TabTypes)> onSwitchTab;
    Action onRace, onAutorace, onRaceLocked;
    WeeklyChallengeRentalCarView::OnOffer onOffer;
    Action onRankReward, onCollectionBonucesCityInfo;
  };

  // Ties a tab to the toggle that selects it and the holder with its content. Repaint switches
  // both on for the selected tab and off for the others.
  struct TabData {
    TabTypes tabType = TabTypes::Points;
    Ref<ToggleBase> toggle;
    Ref<SceneObject> holder;

    static void Describe(FieldTable& table);
  };

  void Init(Actions actions);
  void Repaint(const WeeklyChallengeViewModel& model);

  static void Describe(FieldTable& table);

 private:
  void RepaintSelectedTab(const WeeklyChallengeViewModel& model);

  // --- settings ---
  Ref<FormatLabel> _tierLabel;
  Ref<SceneObject> _carBonusIcon, _infoPopoup;
  Ref<Button> _autoraceButton;  // may be missing
  // The three prefabs stand in the layout, as their parents become the parents of the rows.
  Ref<WeeklyChallengeBestScoreView> _bestScoreViewPrefab;
  Ref<WeeklyChallengeGoalView> _goalViewPrefab;
  Ref<WeeklyChallengeInstantRewardView> _instantRewardViewPrefab;
  Ref<WeeklyChallengeRankRewardsView> _rankRewardsView;
  Ref<WeeklyChallengeRentalView> _rentalView;
  std::vector<TabData> _tabs;

  // --- state ---
  UIPool<WeeklyChallengeBestScoreView> _bestScoreViewPool;
  UIPool<WeeklyChallengeGoalView> _pointsViewPool;
  UIPool<WeeklyChallengeInstantRewardView> _instantRewardViewPool;
  std::function<void(TabTypes)> _onSwitchTab;
};

}  // namespace zr
