/*
 * Declares the view of a campaign race's end and the part of it that shows a lost race. The screen
 * hands over its handlers as one Actions bundle, and the outer view passes the inner parts on to
 * its children. After that, all it needs is a model for each Repaint.
 */
#pragma once

#include <functional>
#include <string>

#include "ui/screens/campaign/result/campaign_result_rewards.h"
#include "ui/widgets/buttons/watch_ad_action_button.h"

namespace zr {

// Forward declarations are enough here, because the classes below hold these widgets just through
// Ref; the source file includes the full types.
class CampaignGoalView;
class UIClaimRewardListWithAds;
class UIGrayscale;
class UIThreeStars;

// A lost race: its goals with what has been reached, and the ways on.
class CampaignResultScreenFailView : public Component {
 public:
  struct Actions {
    std::function<void()> onContinue, onRestart, onShop, onUpgrade;
  };

  void Init(Actions actions);
  void Repaint(const CampaignResultScreenViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<UIGrayscale> _hiddenObjectIconGrayscale, _tricksIconGrayscale;
  Ref<Label> _hiddenObjectDesc, _tricksDesc, _ticketsLabel;
  Ref<CampaignGoalView> _oneStarGoalView, _twoStarGoalView, _threeStarGoalView, _addGoal;
  Ref<SceneObject> _hiddenObjectDone, _tricksDone;  // ticks
  Ref<SceneObject> _mainRaceHolder, _addRaceHolder;
  Ref<Button> _restartBtn, _continueBtn;
  Ref<Button> _shopBtn, _upgradeBtn;  // one of the two at most
  std::string _ticketsText = "{0}";   // the price of a restart
};

// Switches between the reward pages, the offer and the lost race, and keeps the little state that
// must last from one repaint to the next.
class CampaignResultScreenView : public Component {
 public:
  struct Actions {
    WatchAdActionButton::Actions ad;
    // Serves both the tap button and the offer's view, so going on from either takes the same
    // path.
    std::function<void()> onClickNext;
    CampaignResultScreenFailView::Actions fail;
    std::function<void(schema::TOfferType)> onOfferShop;
  };

  void Init(Actions actions);  // only the first call after ResetView counts
  Routine Repaint(CampaignResultScreenViewModel model);
  // To be called before Init can take another set of handlers; it does not make the stars be drawn
  // again.
  void ResetView();
  void ResetStars() { _starsDrawn = false; }  // for another race
  void OnClickNext();

  static void Describe(FieldTable& table);

 private:
  void RepaintTitle(const CampaignResultScreenViewModel& model);
  void RepaintContent(const CampaignResultScreenViewModel& model);
  void RepaintStars(const CampaignResultScreenViewModel& model);
  void RepaintRewards(const CampaignResultScreenViewModel::RewardsData& page);

  // --- settings ---
  Ref<Label> _raceGoalResultLabelWin, _raceGoalResultLabelFail;
  Ref<UIThreeStars> _uiThreeStars;
  Ref<UICampaignResult::RewardsListDescView> _rewardListDescView;
  Ref<UICampaignResult::RewardsList> _rewardList;
  Ref<UIClaimRewardListWithAds> _uiClaimRewardListWithAds;  // fills the same list
  Ref<SceneObject> _emptyRewardListLabel;
  Ref<Button> _tapToContinueButton;
  Ref<SceneObject> _winState, _winStateWinHeaderContainer, _winStateFailHeaderContainer;
  Ref<CampaignResultScreenFailView> _failView;
  Ref<UICampaignResult::GetGrowInvestView> _getGrowInvestView;

  // --- state ---
  bool _isInitialized = false, _starsDrawn = false;
  // Empty before Init and after ResetView; OnClickNext then does nothing.
  std::function<void()> _onClickNext;
};

}  // namespace zr
