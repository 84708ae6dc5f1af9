/*
 * Turns a list of granted rewards into two rows of reward cells, one for the grant and one for the
 * locked rewards of the levels reached. Open stores the list on the screen before showing it,
 * OnShow builds the model from it, and RepaintAsync passes the model to the view. OnHide resets
 * the view, so the next OnShow can bind the buttons anew.
 */
#include "ui/screens/race_pass/popups/reward_popup.h"

#include <utility>

#include "foundation/objects/object_extensions.h"
#include "meta/seasons/seasons_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/race_pass/popups/pass_offer_popup.h"

namespace zr {

template struct Registered<SeasonsRewardView>;
template struct Registered<SeasonsRewardPopup>;

void SeasonsRewardViewModelHelper::UpdateModel(SeasonsRewardViewModel& model, const ItemList& rewards) {
  SeasonsManager& seasons = *SeasonsManager::Instance();
  model = {};
  for (const std::string& reward : rewards) model.commonRewards.push_back({.rewardId = reward});
  // The break relies on levels in ascending order. With a pass level of 3, the locked rewards of
  // levels up to 3 are taken and the loop ends at 4.
  for (const SeasonLevels::Level& level : seasons.LevelsInfo().Levels()) {
    if (level.level > seasons.PassLevel()) break;
    for (const SeasonLevels::Reward& reward : level.rewards)
      if (reward.isLocked) model.premiumRewards.push_back({.rewardId = reward.reward, .premium = true});
  }
  model.showUpdateButton = !seasons.Progress().HasPremiumPass();
  model.showPremiumRewards = !model.premiumRewards.empty();
}

void SeasonsRewardView::Init(std::function<void()> onOk, std::function<void()> onUpgrade) {
  if (std::exchange(_isInitialized, true)) return;
  UIHelper::SetAction(_okBtn, this, std::move(onOk));
  UIHelper::SetAction(_upgradeBtn, this, std::move(onUpgrade));
}

void SeasonsRewardView::ResetView() {
  ClearCells();
  _isInitialized = false;
}

void SeasonsRewardView::ClearCells() {
  UIUniversalReward::ClearItems(_common);
  UIUniversalReward::ClearItems(_premium);
}

void SeasonsRewardView::Repaint(const SeasonsRewardViewModel& model) {
  // Has to run before the vectors are assigned, because overwriting them would lose the old cells
  // that ClearItems needs.
  ClearCells();
  _common = _rewardCommon->CreateRewardListItems(model.commonRewards);
  if (model.showPremiumRewards) _premium = _rewardPrem->CreateRewardListItems(model.premiumRewards);
  SetActiveSafe(_rewardPrem, model.showPremiumRewards);
  SetActiveSafe(_upgradeBtn, model.showUpdateButton);
}

void SeasonsRewardView::Describe(FieldTable& table) {
  using T = SeasonsRewardView;
  table.Field("rewardCommon", &T::_rewardCommon).Field("rewardPrem", &T::_rewardPrem);
  table.Field("okBtn", &T::_okBtn).Field("upgradeBtn", &T::_upgradeBtn);
}

void SeasonsRewardPopup::Open(ItemList rewards) {
  ScreenController::Instance().GetScreen<SeasonsRewardPopup>()->_rewards = std::move(rewards);
  OpenAsync();
}

void SeasonsRewardPopup::OnShow() {
  _view->Init(&Hide, [] {
    Close();
    SeasonsPopupScreen::Open();
  });
  SeasonsRewardViewModelHelper::UpdateModel(_viewModel, _rewards);
}

void SeasonsRewardPopup::OnEnabled() {
  // When the popup is enabled again while still in the stack, it rebuilds the model and repaints
  // by itself. Init then keeps the earlier button actions unless ResetView ran in between.
  if (IsRepaint() || !InStack()) return;
  OnShow();
  StartRepaintAsync();
}

Routine SeasonsRewardPopup::RepaintAsync() {
  _view->Repaint(_viewModel);
  co_return;
}

void SeasonsRewardPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &SeasonsRewardPopup::_view);
}

}  // namespace zr
