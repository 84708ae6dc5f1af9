/*
 * Announces a pass level and its rewards. Open may first store instant rewards in the screen;
 * GetViewModel rebuilds the model from these and from the SeasonsManager, and RepaintAsync hands
 * it to the view. The model's three lists run in parallel, so index i means the same reward in
 * each.
 */
#include "ui/screens/race_pass/popups/level_up_popup.h"

#include <utility>

#include "meta/seasons/seasons_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/race_pass/race_pass_widget.h"
#include "ui/widgets/reward_lists/base_reward_list.h"

namespace zr {

template struct Registered<SeasonsLevelUpView>;
template struct Registered<SeasonsLevelUpPopup>;

void SeasonsLevelUpViewModelHelper::UpdateModel(SeasonsLevelUpViewModel& model,
                                                const ItemList& instantRewards) {
  const SeasonsManager& seasons = *SeasonsManager::Instance();
  // The same model is filled again on each call, so without this reset the push_back calls below
  // would append to the previous rewards.
  model = {};
  model.level = seasons.PassLevel();
  // On a plus level the rewards are those passed to Open, none of them locked or premium: two
  // rewards give {false, false} in both flag lists. On other levels instantRewards is ignored and
  // the rewards come from the season's level data.
  if (seasons.IsPlusLevelPass()) {
    model.isInstantRewards = !instantRewards.empty();
    model.rewards = instantRewards;
    model.lockedRewards = model.premiumRewards = std::vector<bool>(instantRewards.size());
    return;
  }
  for (const SeasonLevels::Reward& reward : seasons.LevelsInfo().GetCurrentRewards()) {
    model.rewards.push_back(reward.reward);
    model.lockedRewards.push_back(reward.isLocked);
    model.premiumRewards.push_back(reward.premium);
  }
}

void SeasonsLevelUpView::Init(std::function<void()> onOk) {
  if (!std::exchange(_isInitialized, true)) UIHelper::SetAction(_btnOk, this, std::move(onOk));
}

void SeasonsLevelUpView::Repaint(const SeasonsLevelUpViewModel& model) {
  _racePassLevelView->Set(model.level);
  SetActiveSafe(_uiRewardsList, true);
  _uiRewardsList->RepaintReward(model.rewards, false,
                                true);  // unstacked, because both tracks may give one currency
  // Card i has to stand for reward i. If two equal currencies were stacked into one card, the
  // flags after it would land on the wrong cards.
  for (int i = 0; i < std::ssize(model.rewards); i++) {
    const Ref<BaseUIReward> card = _uiRewardsList->GetUIReward(i);
    if (!card) continue;
    card->SetLock(model.lockedRewards[i]);
    card->SetPremium(model.premiumRewards[i]);
  }
}

void SeasonsLevelUpView::Describe(FieldTable& table) {
  using T = SeasonsLevelUpView;
  table.Field("racePassLevelView", &T::_racePassLevelView).Field("uiRewardsList", &T::_uiRewardsList);
  table.Field("btnOk", &T::_btnOk);
}

void SeasonsLevelUpPopup::Open(ItemList instantRewards) {
  // Has to precede the opening, because the model is built from this list. The Open without
  // arguments leaves the stored list alone.
  ScreenController::Instance().GetScreen<SeasonsLevelUpPopup>()->_instantRewards = std::move(instantRewards);
  OpenAsync();
}

void SeasonsLevelUpPopup::OnShow() { _view->Init(&Hide); }

void SeasonsLevelUpPopup::OnHide() {
  // Lets the next OnShow bind the button again, as Init does nothing while its flag is set.
  _view->ResetView();
  if (!InStack()) _instantRewards.clear();  // otherwise it is only covered
}

IScreenEntityViewModel* SeasonsLevelUpPopup::GetViewModel() {
  // The model is rebuilt on each request, so the pointer stays the same but references into its
  // lists don't outlive the next call.
  SeasonsLevelUpViewModelHelper::UpdateModel(_viewModel, _instantRewards);
  return &_viewModel;
}

Routine SeasonsLevelUpPopup::RepaintAsync() {
  // The qualification is needed because the override in this class hides the base's template of
  // the same name.
  _view->Repaint(*BaseScreen::GetViewModel<SeasonsLevelUpViewModel>());
  co_return;
}

void SeasonsLevelUpPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &SeasonsLevelUpPopup::_view);
}

}  // namespace zr
