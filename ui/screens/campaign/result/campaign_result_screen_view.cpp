/*
 * Paints the end of a campaign race from one view model and sends taps back through the handlers
 * given to Init. Repaint waits a frame, then paints the title and just one of three contents: a
 * page of rewards, the offer, or the goals of a lost race. Turning a page is therefore another
 * Repaint with a changed model. Init must run before taps have an effect, and ResetView must run
 * before Init accepts new handlers.
 */
#include "ui/screens/campaign/result/campaign_result_screen_view.h"

#include "platform/core/format.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/campaign/goals/campaign_goal_view.h"
#include "ui/widgets/display/ui_stars.h"
#include "ui/widgets/reward_lists/claim_list_with_ads.h"

namespace zr {

// An explicit instantiation makes the compiler emit Registered for this type, although nothing
// else here refers to it.
template struct Registered<CampaignResultScreenFailView>;
template struct Registered<CampaignResultScreenView>;

void CampaignResultScreenFailView::Init(Actions actions) {
  UIHelper::SetAction(_restartBtn, this, std::move(actions.onRestart));
  UIHelper::SetAction(_continueBtn, this, std::move(actions.onContinue));
  UIHelper::SetAction(_shopBtn, this, std::move(actions.onShop));
  UIHelper::SetAction(_upgradeBtn, this, std::move(actions.onUpgrade));
}

// A main race and an optional one have separate holders. Just the goals under the visible holder
// are painted, so the texts under the other keep whatever they had.
void CampaignResultScreenFailView::Repaint(const CampaignResultScreenViewModel& model) {
  SetActiveSafe(_mainRaceHolder, model.isMainRace);
  SetActiveSafe(_addRaceHolder, !model.isMainRace);
  if (model.isMainRace) {
    _hiddenObjectIconGrayscale->SetGrayscale(!model.isHiddenObjectCompleted);
    _tricksIconGrayscale->SetGrayscale(!model.isTricksCompleted);
    SetActiveSafe(_hiddenObjectDone, model.isHiddenObjectCompleted);
    SetActiveSafe(_tricksDone, model.isTricksCompleted);
    _hiddenObjectDesc->text = model.hiddenObjectGoalDesc;
    _tricksDesc->text = model.tricksGoalDesc;
    _oneStarGoalView->Repaint(model.isOneStarCompleted, model.oneStarGoalDesc);
    _twoStarGoalView->Repaint(model.isTwoStarCompleted, model.twoStarGoalDesc);
    _threeStarGoalView->Repaint(model.isThreeStarCompleted, model.threeStarGoalDesc);
  } else {
    _addGoal->Repaint(model.isAdditionalGoalCompleted, model.additionalGoalDesc, model.additionalGoalIcon);
    _addGoal->SetGrayscale(model.isAdditionalGoalCompleted);
  }

  // With isUpgradeOfUse false both buttons are hidden. Otherwise canUpgradeCar picks one: the
  // upgrade button if it is true, the shop button if it is false.
  SetActiveSafe(_shopBtn, model.isUpgradeOfUse && !model.canUpgradeCar);
  SetActiveSafe(_upgradeBtn, model.isUpgradeOfUse && model.canUpgradeCar);
  // Too few tickets turn the price red, but the restart button is not switched off here. With the
  // default text "{0}" a cost of 5 reads "5".
  _ticketsLabel->color = model.isEnoughTickets ? Color{1, 1, 1, 1} : Color{1, 0, 0, 1};
  _ticketsLabel->text = Format(_ticketsText, model.costInTickets);
}

void CampaignResultScreenFailView::Describe(FieldTable& table) {
  using Self = CampaignResultScreenFailView;
  table.Field("hiddenObjectIconGrayscale", &Self::_hiddenObjectIconGrayscale);
  table.Field("tricksIconGrayscale", &Self::_tricksIconGrayscale);
  table.Field("hiddenObjectDone", &Self::_hiddenObjectDone).Field("tricksDone", &Self::_tricksDone);
  table.Field("hiddenObjectDesc", &Self::_hiddenObjectDesc).Field("tricksDesc", &Self::_tricksDesc);
  table.Field("oneStarGoalView", &Self::_oneStarGoalView).Field("twoStarGoalView", &Self::_twoStarGoalView);
  table.Field("threeStarGoalView", &Self::_threeStarGoalView).Field("addGoal", &Self::_addGoal);
  table.Field("mainRaceHolder", &Self::_mainRaceHolder).Field("addRaceHolder", &Self::_addRaceHolder);
  table.Field("restartBtn", &Self::_restartBtn).Field("continueBtn", &Self::_continueBtn);
  table.Field("shopBtn", &Self::_shopBtn).Field("upgradeBtn", &Self::_upgradeBtn);
  table.Field("ticketsLabel", &Self::_ticketsLabel);
  table.Field("ticketsText", &Self::_ticketsText);
}

void CampaignResultScreenView::Init(Actions actions) {
  // The exchange returns the old flag: false on the first call, which goes on, and true
  // afterwards, so later calls leave the first handlers in place.
  if (std::exchange(_isInitialized, true)) return;
  // Copied rather than moved, because the same handler is moved into the offer's view below.
  _onClickNext = actions.onClickNext;
  // The button calls the method and not the handler itself, so a tap uses what _onClickNext holds
  // at that moment, which is nothing after ResetView.
  UIHelper::SetAction(_tapToContinueButton, this, [this] { OnClickNext(); });
  _uiClaimRewardListWithAds->Init(std::move(actions.ad));
  _getGrowInvestView->Init(std::move(actions.onOfferShop), std::move(actions.onClickNext));
  _failView->Init(std::move(actions.fail));
}

// Drops the next handler and opens Init again. _starsDrawn is left alone; ResetStars clears it
// separately.
void CampaignResultScreenView::ResetView() {
  if (_uiClaimRewardListWithAds) _uiClaimRewardListWithAds->ResetView();
  _onClickNext = {};
  _isInitialized = false;
}

void CampaignResultScreenView::OnClickNext() {
  // A copy, because leaving the screen resets this view.
  if (const std::function<void()> next = _onClickNext) next();
}

// The model is taken by value because the coroutine is suspended for a frame. A reference could
// outlive the caller's object, or show changes made in the meantime.
Routine CampaignResultScreenView::Repaint(CampaignResultScreenViewModel model) {
  co_await NextFrame();
  RepaintTitle(model);
  RepaintContent(model);
}

// The header follows isWin alone, while the content follows ShowWinState. A lost race in which the
// hidden object was found thus shows reward pages under the fail header. The offer has neither
// header.
void CampaignResultScreenView::RepaintTitle(const CampaignResultScreenViewModel& model) {
  SetActiveSafe(_winStateWinHeaderContainer, !model.showGetGrowInvest && model.isWin);
  SetActiveSafe(_winStateFailHeaderContainer, !model.showGetGrowInvest && !model.isWin);
  (model.isWin ? _raceGoalResultLabelWin : _raceGoalResultLabelFail)->text = model.resultDescription;
}

void CampaignResultScreenView::RepaintContent(const CampaignResultScreenViewModel& model) {
  SetActiveSafe(_winState, model.ShowWinState());
  SetActiveSafe(_getGrowInvestView, model.showGetGrowInvest);
  SetActiveSafe(_failView, model.ShowFailState());
  // Switched off first, since just RepaintRewards turns it on again. The offer and the lost race
  // have their own buttons for going on.
  SetActiveSafe(_tapToContinueButton, false);

  if (model.ShowWinState()) {
    RepaintStars(model);
    RepaintRewards(model.currentRewardsData);
  } else if (model.showGetGrowInvest) {
    _getGrowInvestView->Repaint(model.currentGetGrowInvestModel);
  } else {
    _failView->Repaint(model);
  }
}

void CampaignResultScreenView::RepaintStars(const CampaignResultScreenViewModel& model) {
  // Each page of rewards repaints the whole view, so without this flag the stars would be set anew
  // on each page. It is set even if the race has no stars.
  if (std::exchange(_starsDrawn, true)) return;
  SetActiveSafe(_uiThreeStars, model.isStarsEnable);
  if (model.isStarsEnable) _uiThreeStars->Set(model.starsCount, true);
}

void CampaignResultScreenView::RepaintRewards(const CampaignResultScreenViewModel::RewardsData& page) {
  using enum CampaignResultScreenViewModel::RewardsState;
  // These two kinds of page explain where the rewards come from, so they alone have the icon and
  // description beside the list.
  const bool hasDescription = page.state == ExtraGoal || page.state == BonusOffer;
  SetActiveSafe(_rewardList, hasDescription || page.state == MainGoal);
  SetActiveSafe(_rewardListDescView, hasDescription);
  SetActiveSafe(_uiClaimRewardListWithAds, page.state == MainGoal);
  SetActiveSafe(_emptyRewardListLabel, page.state == Empty);
  // On the main goal's page the tap button waits until the ad has been shown; until then the ways
  // on are the claim list's own. Each other page can be tapped away at once.
  SetActiveSafe(_tapToContinueButton, page.state != MainGoal || page.isAdSuccessShown);

  if (page.state == ExtraGoal) {
    _rewardList->RepaintReward(page.rewards);
    _rewardListDescView->RepaintExtraGoal(page.iconId, page.description);
  } else if (page.state == BonusOffer) {
    _rewardList->RepaintBonusOfferReward(page.rewards);
    _rewardListDescView->RepaintBonusOffer(page.iconId, page.description);
  } else if (page.state == MainGoal) {
    _uiClaimRewardListWithAds->SetWatchAdButtonActive(!page.isAdSuccessShown);
    // Before the ad there are no ad rewards to pass, so the list gets nullopt. Afterwards it gets
    // both the page's own rewards and the totals in adRewards.
    _uiClaimRewardListWithAds->Repaint(page.rewards,
                                       page.isAdSuccessShown ? std::optional(page.adRewards) : std::nullopt,
                                       page.isAdSuccessShown);
  }
}

void CampaignResultScreenView::Describe(FieldTable& table) {
  using Self = CampaignResultScreenView;
  table.Field("raceGoalResultLabelWin", &Self::_raceGoalResultLabelWin);
  table.Field("raceGoalResultLabelFail", &Self::_raceGoalResultLabelFail);
  table.Field("uiThreeStars", &Self::_uiThreeStars).Field("rewardListDescView", &Self::_rewardListDescView);
  table.Field("rewardList", &Self::_rewardList)
      .Field("uiClaimRewardListWithAds", &Self::_uiClaimRewardListWithAds);
  table.Field("emptyRewardListLabel", &Self::_emptyRewardListLabel);
  table.Field("tapToContinueButton", &Self::_tapToContinueButton).Field("winState", &Self::_winState);
  table.Field("winStateWinHeaderContainer", &Self::_winStateWinHeaderContainer);
  table.Field("winStateFailHeaderContainer", &Self::_winStateFailHeaderContainer);
  table.Field("failView", &Self::_failView).Field("getGrowInvestView", &Self::_getGrowInvestView);
}

}  // namespace zr
