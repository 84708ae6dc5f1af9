#pragma once

#include <functional>

#include "ui/screens/results/challenges/daily_challenge_result_model.h"

namespace zr {

class ClipPlayer;
class Image;
class UIClaimRewardListWithAds;
class UIRewardsList;

// The rewards of a won race, with the ad that triples them or, once the day's triples are used up, adds to them.
class DailyChallengeResultScreenWinView : public Component {
 public:
  using Model = DailyChallengeResultViewModel;

  void Init(WatchAdActionButton::Actions adActions, std::function<void()> onNext,
            std::function<void()> onSkip);
  void Repaint(const Model& model);
  void ResetView();
  static void Describe(FieldTable& table);

 private:
  void RepaintCurrentState(const Model& model);
  void RepaintNoTripleBonus(const Model& model);
  void RepaintTripleBonus(const Model& model);
  void RepaintTripleBonusReceived(const Model& model);
  void RepaintTripleBonusSkipped(const Model& model);
  void RepaintRewards(const ItemList& rewards);
  void ShowFinalRewards(const Model& model);

  // --- settings ---
  Ref<Label> _raceGoalResultLabel;
  Ref<UIRewardsList> _uiRewardsList;
  Ref<SceneObject> _tripleRewardAnimationHolder;
  Ref<ClipPlayer> _tripleRewardAnimation;
  float _tripleRewardListAnimationClipLengthMod = 1;  // share of the clip after which the rewards count up
  Ref<UIClaimRewardListWithAds> _tripleRewardForAdState;
  Ref<WatchAdActionButton> _watchAdNoTripleBonusButton;
  Ref<Button> _tapToContinueButton;

  // --- state ---
  bool _isInitialized = false;
  std::function<void()> _onClickNext;
};

// The goal that was missed.
class DailyChallengeResultScreenFailView : public Component {
 public:
  void Init(std::function<void()> onShop);
  void Repaint(const DailyChallengeResultViewModel& model);
  void ResetView() { _isInitialized = false; }
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _raceGoalResultLabel, _raceGoalDescriptionLabel;
  Ref<Image> _raceGoalIcon;
  Ref<Button> _shopBtn;
  Ref<SceneObject> _strongerCarAdvice;
  bool _isInitialized = false;
};

class DailyChallengeResultView : public Component {
 public:
  struct Actions {
    std::function<void()> onRestart, onNext, onShop, onSkipTripleBonus;
    WatchAdActionButton::Actions ads;
  };

  void Init(const Actions& actions);  // only the first call after a reset counts
  void Repaint(const DailyChallengeResultViewModel& model);
  void ResetView();
  static void Describe(FieldTable& table);

 private:
  void RepaintState(const DailyChallengeResultViewModel& model);

  Ref<DailyChallengeResultScreenWinView> _winView;
  Ref<DailyChallengeResultScreenFailView> _failView;
  Ref<ChallengeResultButtonsView> _buttonsView;
  bool _isInitialized = false;
};

}  // namespace zr
