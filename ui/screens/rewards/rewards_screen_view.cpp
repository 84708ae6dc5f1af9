/*
 * Paints the rewards screen from a view model: the rewards one at a time while they are being
 * opened, then a summary with a collect button or an offer to watch an ad. Init wires the buttons,
 * and each Repaint then sets texts, buttons and list from the model. Ad rewards are painted
 * through _uIClaimRewardListWithAds, and for the AdsX3 type the totals wait until an animation has
 * played. That wait is a routine, which the next Repaint cancels before it draws.
 */
#include "ui/screens/rewards/rewards_screen_view.h"

#include "foundation/objects/animation_extensions.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_lists/claim_list_with_ads.h"
#include "ui/widgets/reward_lists/copied_reward_lists.h"

namespace zr {

template struct Registered<RewardsScreenView>;

void RewardsScreenView::Init(std::function<void()> onProceed, WatchAdActionButton::Actions adActions) {
  // The cancel action has to be copied here, before adActions is moved away below.
  UIHelper::SetAction(_collectBtn, this, adActions.onAdCancel);
  UIHelper::SetAction(_proceedBtn, this, std::move(onProceed));
  _uIClaimRewardListWithAds->Init(std::move(adActions));
}

void RewardsScreenView::ResetView() { _uIClaimRewardListWithAds->ResetView(); }

const std::vector<UIRewardItemInfo>& RewardsScreenView::ShownRewards() const {
  return _rewardList->RewardItemsInfo();
}

void RewardsScreenView::Repaint(const RewardsScreenViewModel& model) {
  _titleLabel->text = Localize(model.title);
  RepaintButtons(model);
  RepaintAdditionalText(model);
  RepaintRewards(model);
}

void RewardsScreenView::RepaintButtons(const RewardsScreenViewModel& model) {
  const bool isSummary = !model.showOpeningState;
  SetActiveSafe(_proceedBtn, !isSummary);
  SetActiveSafe(_adsGo, isSummary && model.IsRewardTypeAds());
  SetActiveSafe(_adsX2Go, model.IsRewardTypeAdsX2());
  SetActiveSafe(_adsX3Go, model.IsRewardTypeAdsX3());
  // A plain reward can be collected as soon as the summary shows. An ad reward gets this button
  // only after isAdSuccessShown; until then the way out is the ad block.
  SetActiveSafe(_collectBtn, isSummary && (!model.IsRewardTypeAds() || model.isAdSuccessShown));
}

void RewardsScreenView::RepaintAdditionalText(const RewardsScreenViewModel& model) {
  // Either the plain label or the label with an icon shows, never both. A text with a currency
  // takes the icon pair, a text without one takes the plain label, and a currency without a text
  // shows nothing.
  const bool hasText = !model.showOpeningState && !model.additionalText.empty();
  const bool hasIcon = hasText && !model.additionalCurrencyReward.empty();
  SetActiveSafe(_additionalText, hasText && !hasIcon);
  SetActiveSafe(_additionalIconText, hasIcon);
  SetActiveSafe(_additionalIcon, hasIcon);
  (hasIcon ? _additionalIconText : _additionalText)->text = model.additionalText;
  if (hasIcon) _additionalIcon->Set(model.additionalCurrencyReward);
}

void RewardsScreenView::RepaintRewards(const RewardsScreenViewModel& model) {
  // A count-up still waiting from an earlier repaint would otherwise paint its old rewards over
  // the new ones.
  StopAllRoutines();
  const bool showsX3 = !model.showOpeningState && model.IsRewardTypeAdsX3() && model.isAdSuccessShown;
  SetActiveSafe(_adsX3AnimationGo, showsX3);
  _descriptionLabel->text = model.showOpeningState ? model.descriptionByGoalIdx[size_t(model.rewardIndex)]
                                                   : Localize(model.description);
  SetActiveParent(_descriptionLabel->Object(), !_descriptionLabel->text.empty());  // the bar behind it
  // rewardIndex picks both the description above and the single reward here, so both need an entry
  // for it.
  if (model.showOpeningState) return _rewardList->RepaintReward({model.rewards[size_t(model.rewardIndex)]});
  if (!model.IsRewardTypeAds()) return _rewardList->RepaintReward(model.rewards);

  _uIClaimRewardListWithAds->SetWatchAdButtonActive(!model.isAdSuccessShown);
  // If the animation can't be seen there is nothing to wait for, and the totals are painted at
  // once.
  if (showsX3 && _adsX3AnimationGo->IsActiveInHierarchy())
    StartRoutine(CountUpAfterX3(model.rewards, model.adRewards));
  else
    _uIClaimRewardListWithAds->Repaint(model.rewards, model.adRewards, model.isAdSuccessShown);
}

// The lists are taken by value because the routine resumes after Repaint has returned, when the
// caller's model may be gone.
Routine RewardsScreenView::CountUpAfterX3(ItemList rewards, std::optional<ItemList> adRewards) {
  PlayPingPongAnimation(_adsX3Animation, 0);
  // With a clip of 2 seconds and a modifier of 0.5 the totals appear after 1 second.
  co_await Seconds(_adsX3Animation->Length() * _adsX3AnimationClipLengthMod);
  _uIClaimRewardListWithAds->Repaint(rewards, adRewards, true);
}

void RewardsScreenView::Describe(FieldTable& table) {
  table.Field("titleLabel", &RewardsScreenView::_titleLabel);
  table.Field("descriptionLabel", &RewardsScreenView::_descriptionLabel);
  table.Field("rewardList", &RewardsScreenView::_rewardList);
  table.Field("additionalText", &RewardsScreenView::_additionalText);
  table.Field("additionalIconText", &RewardsScreenView::_additionalIconText);
  table.Field("additionalIcon", &RewardsScreenView::_additionalIcon);
  table.Field("collectBtn", &RewardsScreenView::_collectBtn);
  table.Field("proceedBtn", &RewardsScreenView::_proceedBtn);
  table.Field("adsGo", &RewardsScreenView::_adsGo);
  table.Field("uIClaimRewardListWithAds", &RewardsScreenView::_uIClaimRewardListWithAds);
  table.Field("adsX2Go", &RewardsScreenView::_adsX2Go);
  table.Field("adsX3Go", &RewardsScreenView::_adsX3Go);
  table.Field("adsX3AnimationGo", &RewardsScreenView::_adsX3AnimationGo);
  table.Field("adsX3Animation", &RewardsScreenView::_adsX3Animation);
  table.Field("adsX3AnimationClipLengthMod", &RewardsScreenView::_adsX3AnimationClipLengthMod);
}

}  // namespace zr
