/*
 * Shows claimable rewards beside an ad button and switches the list between the plain rewards and
 * the totals after the ad. Init hands the button its actions once, and ResetView clears the list
 * and allows a new Init.
 */
#include "ui/widgets/reward_lists/claim_list_with_ads.h"

#include "ui/widgets/reward_lists/base_reward_list.h"

namespace zr {

template struct Registered<UIClaimRewardListWithAds>;

void UIClaimRewardListWithAds::Init(WatchAdActionButton::Actions actions) {
  if (!std::exchange(_isInitialized, true)) _watchAdActionButton->Init(std::move(actions));
}

void UIClaimRewardListWithAds::SetWatchAdButtonActive(bool active) {
  SetActiveSafe(_watchAdActionButton, active);
}

void UIClaimRewardListWithAds::Repaint(const ItemList& rewards, const std::optional<ItemList>& adRewards,
                                       bool isAdSuccessShown) {
  // Once the ad success has been shown without new totals, the list is hidden and left unpainted.
  // With totals, the counters start from the plain rewards.
  SetActiveSafe(_uiRewardList, !isAdSuccessShown || adRewards);
  if (!isAdSuccessShown)
    _uiRewardList->RepaintReward(rewards);
  else if (adRewards)
    _uiRewardList->RepaintRewardAndAnimateCounter(rewards, *adRewards);
  _watchAdActionButton->Repaint(true);
}

void UIClaimRewardListWithAds::ResetView() {
  _uiRewardList->Clear();
  SetWatchAdButtonActive(true);
  _watchAdActionButton->ResetView();
  // Without this, the next Init would be ignored and the button would keep its old actions.
  _isInitialized = false;
}

void UIClaimRewardListWithAds::Describe(FieldTable& table) {
  table.Field("uiRewardList", &UIClaimRewardListWithAds::_uiRewardList);
  table.Field("watchAdActionButton", &UIClaimRewardListWithAds::_watchAdActionButton);
}

}  // namespace zr
