/*
 * Paints the result of a daily challenge as one of two views, chosen by isWin. A win goes through
 * the reward state, which decides whether the player sees an ad offer, the tripling animation or
 * the plain rewards; a loss shows the goal, advice and the row of restart, ad and next. Init wires
 * the buttons once per showing and must come before Repaint, and ResetView makes the next Init
 * count. The views keep no result of their own apart from the model copy that the delayed end of
 * the animation needs.
 */
#include "ui/screens/results/challenges/daily_challenge_result_views.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_lists/claim_list_with_ads.h"
#include "ui/widgets/reward_lists/pooled_reward_lists.h"

namespace zr {

template struct Registered<DailyChallengeResultScreenWinView>;
template struct Registered<DailyChallengeResultScreenFailView>;
template struct Registered<DailyChallengeResultView>;

namespace {

// Plays the clip forwards, then backwards, waiting Length() after each start; if that is 0.5 both
// times, the whole takes about 1 second. The player is tested again on the second pass because it
// may have gone during the wait.
Routine PlayThereAndBack(Ref<ClipPlayer> player) {
  for (const float speed : {1.0f, -1.0f}) {
    if (!player) break;
    player->speed = speed;
    player->Play();
    co_await Seconds(player->Length());
  }
}

}  // namespace

// --- won ---

void DailyChallengeResultScreenWinView::Init(WatchAdActionButton::Actions adActions,
                                             std::function<void()> onNext, std::function<void()> onSkip) {
  if (std::exchange(_isInitialized, true)) return;
  // onNext is moved from here, so the lines below must use the member and not the parameter.
  _onClickNext = std::move(onNext);
  UIHelper::SetAction(_tapToContinueButton, this, _onClickNext);
  // One set of actions serves two buttons that differ in what a cancelled ad means. onAdCancel is
  // therefore set anew before each Init: without a triple bonus it goes on like next, with one it
  // counts as skipping the bonus.
  adActions.onAdCancel = _onClickNext;
  _watchAdNoTripleBonusButton->Init(adActions);
  adActions.onAdCancel = std::move(onSkip);
  _tripleRewardForAdState->Init(adActions);
}

void DailyChallengeResultScreenWinView::ResetView() {
  // Lets the next Init bind fresh callbacks.
  _isInitialized = false;
  _tripleRewardForAdState->ResetView();
}

void DailyChallengeResultScreenWinView::Repaint(const Model& model) {
  _raceGoalResultLabel->text = model.raceGoalResult;
  RepaintCurrentState(model);
}

void DailyChallengeResultScreenWinView::RepaintCurrentState(const Model& model) {
  using enum Model::RewardState;
  const Model::RewardState state = model.currentState;
  SetActiveSafe(_watchAdNoTripleBonusButton, state == NoTripleBonus);
  SetActiveSafe(_tripleRewardForAdState, state == TripleBonus);
  SetActiveSafe(_tripleRewardAnimationHolder, state == TripleBonusReceived);
  // The list and the continue button are hidden before the switch, and the handler for the state
  // turns on what it needs. Hiding them afterwards would undo its work.
  SetActiveSafe(_uiRewardsList, false);
  SetActiveSafe(_tapToContinueButton, false);
  switch (state) {
    case NoTripleBonus: return RepaintNoTripleBonus(model);
    case TripleBonus: return RepaintTripleBonus(model);
    case TripleBonusReceived: return RepaintTripleBonusReceived(model);
    case TripleBonusSkipped: return RepaintTripleBonusSkipped(model);
    // A win without a reward state shows no rewards and no button.
    case None: return;
  }
}

void DailyChallengeResultScreenWinView::RepaintRewards(const ItemList& rewards) {
  SetActiveSafe(_uiRewardsList, true);
  _uiRewardsList->RepaintReward(rewards);
}

void DailyChallengeResultScreenWinView::RepaintNoTripleBonus(const Model& model) {
  RepaintRewards(model.raceRewards);
  _watchAdNoTripleBonusButton->SetActionButtonLabel(model.buttonsModel.adsBtnLabel, false);
  _watchAdNoTripleBonusButton->SetInteractable(model.buttonsModel.isAdsBtnInteractable);
  // Tapping to continue is possible once the ad can't be pressed, either because it has been
  // claimed or because there is no reward to offer. Until then the way on leads through the ad
  // button's cancel action.
  SetActiveSafe(_tapToContinueButton, !model.buttonsModel.isAdsBtnInteractable);
}

void DailyChallengeResultScreenWinView::RepaintTripleBonus(const Model& model) {
  _tripleRewardForAdState->SetWatchAdButtonActive(true);
  _tripleRewardForAdState->Repaint(model.raceRewards);
}

void DailyChallengeResultScreenWinView::RepaintTripleBonusReceived(const Model& model) {
  // Starts from the race's own rewards, the values from which the counter later runs up.
  RepaintRewards(model.raceRewards);
  CoroutineStarter::StartCoroutine(PlayThereAndBack(_tripleRewardAnimation));
  // The final list appears after a set fraction of the clip: a length of 2 seconds and a factor of
  // 0.5 give 1 second. The model is captured by value because the caller's may have changed by the
  // time the callback runs.
  CoroutineStarter::InvokeAfterDelay(
      this, _tripleRewardAnimation->Length() * _tripleRewardListAnimationClipLengthMod,
      [this, model] { ShowFinalRewards(model); });
}

void DailyChallengeResultScreenWinView::ShowFinalRewards(const Model& model) {
  SetActiveSafe(_tripleRewardAnimationHolder, false);
  // Counts from the race's rewards up to the list that includes the ad's. The continue button
  // comes only now, so it isn't on offer while the tripling plays.
  _uiRewardsList->RepaintRewardAndAnimateCounter(model.raceRewards, model.rewardsWithTripleBonus);
  SetActiveSafe(_tapToContinueButton, true);
}

void DailyChallengeResultScreenWinView::RepaintTripleBonusSkipped(const Model& model) {
  RepaintRewards(model.raceRewards);  // while the garage loads
}

void DailyChallengeResultScreenWinView::Describe(FieldTable& table) {
  using View = DailyChallengeResultScreenWinView;
  table.Field("raceGoalResultLabel", &View::_raceGoalResultLabel);
  table.Field("uiRewardsList", &View::_uiRewardsList);
  table.Field("tripleRewardAnimationHolder", &View::_tripleRewardAnimationHolder);
  table.Field("tripleRewardAnimation", &View::_tripleRewardAnimation);
  table.Field("tripleRewardListAnimationClipLengthMod", &View::_tripleRewardListAnimationClipLengthMod);
  table.Field("tripleRewardForAdState", &View::_tripleRewardForAdState);
  table.Field("watchAdNoTripleBonusButton", &View::_watchAdNoTripleBonusButton);
  table.Field("tapToContinueButton", &View::_tapToContinueButton);
}

// --- lost ---

void DailyChallengeResultScreenFailView::Init(std::function<void()> onShop) {
  if (std::exchange(_isInitialized, true)) return;
  UIHelper::SetAction(_shopBtn, this, std::move(onShop));
}

void DailyChallengeResultScreenFailView::Repaint(const DailyChallengeResultViewModel& model) {
  _raceGoalResultLabel->text = model.raceGoalResult;
  // The icon arrives asynchronously, so the texts below don't wait for it.
  IconManager::GetCampaignGoalIconAsync(model.goalIconName, IconInto(_raceGoalIcon));
  _raceGoalDescriptionLabel->text = model.goalDescription;
  SetActiveSafe(_strongerCarAdvice, model.isCarTooWeak);
}

void DailyChallengeResultScreenFailView::Describe(FieldTable& table) {
  using View = DailyChallengeResultScreenFailView;
  table.Field("raceGoalResultLabel", &View::_raceGoalResultLabel);
  table.Field("raceGoalIcon", &View::_raceGoalIcon);
  table.Field("raceGoalDescriptionLabel", &View::_raceGoalDescriptionLabel);
  table.Field("shopBtn", &View::_shopBtn);
  table.Field("strongerCarAdvice", &View::_strongerCarAdvice);
}

// --- both ---

void DailyChallengeResultView::Init(const Actions& actions) {
  if (std::exchange(_isInitialized, true)) return;
  // Each view gets the same ad actions. The win view replaces the cancel action in its copies,
  // while the button row uses the one passed in.
  _winView->Init(actions.ads, actions.onNext, actions.onSkipTripleBonus);
  _failView->Init(actions.onShop);
  _buttonsView->Init(actions.onRestart, actions.onNext, actions.ads);
}

void DailyChallengeResultView::Repaint(const DailyChallengeResultViewModel& model) {
  RepaintState(model);
  // The row is painted after a win too, although RepaintState has hidden it then.
  _buttonsView->Repaint(model.buttonsModel);
}

void DailyChallengeResultView::RepaintState(const DailyChallengeResultViewModel& model) {
  SetActiveSafe(_winView, model.isWin);
  SetActiveSafe(_failView, !model.isWin);
  // Restart and next belong to a loss; the win view has its own ad and continue buttons.
  SetActiveSafe(_buttonsView, !model.isWin);
  model.isWin ? _winView->Repaint(model) : _failView->Repaint(model);
}

void DailyChallengeResultView::ResetView() {
  // Does nothing unless Init has run since the last reset, so a repeated call is harmless.
  // Clearing the flag also opens the way for the next Init.
  if (!std::exchange(_isInitialized, false)) return;
  _winView->ResetView();
  _failView->ResetView();
  _buttonsView->ResetView();
}

void DailyChallengeResultView::Describe(FieldTable& table) {
  table.Field("winView", &DailyChallengeResultView::_winView);
  table.Field("failView", &DailyChallengeResultView::_failView);
  table.Field("buttonsView", &DailyChallengeResultView::_buttonsView);
}

}  // namespace zr
