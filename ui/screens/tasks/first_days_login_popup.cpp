/*
 * Shows a calendar of login rewards and lets the player claim the current one. The popup refills
 * its model from the reward service in OnShow, and a repaint then hands that model to the view. A
 * claim goes to the service, its reply opens the rewards screen, and collecting there refills the
 * model and, if the popup is still enabled, repaints it and starts the delayed close. The
 * presenter watches the screen stack and asks the service for the popup at most once each time it
 * is enabled.
 */
#include "ui/screens/tasks/first_days_login_popup.h"

#include <algorithm>
#include <utility>

#include "foundation/time/late_callback.h"
#include "meta/login/first_days_login_reward_service.h"
#include "meta/registry/services_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/reward_cells/framed_rewards.h"
#include "ui/widgets/reward_lists/base_reward_list.h"

namespace zr {

template struct Registered<FirstDaysLoginRewardsView>;
template struct Registered<FirstDaysLoginRewardsPopup>;
template struct Registered<FirstDaysLoginRewardsPopupPresenter>;

// --- the model ---

UIRewardClaimState FirstDaysLoginRewardsViewModel::ClaimState(int index) const {
  // With claimDayRewardIdx 2 and a reward available, cells 0 and 1 are Claimed, cell 2 is
  // ClaimReady and later cells are None. With nothing available, cell 2 is Claimed too.
  if (index > claimDayRewardIdx) return UIRewardClaimState::None;
  return index == claimDayRewardIdx && isRewardAvailable ? UIRewardClaimState::ClaimReady
                                                         : UIRewardClaimState::Claimed;
}

void FirstDaysLoginRewardsViewModelHelper::UpdateModel(FirstDaysLoginRewardsViewModel& model) {
  UpdateTime(model);
  UpdateRewards(model);
}

void FirstDaysLoginRewardsViewModelHelper::UpdateTime(FirstDaysLoginRewardsViewModel& model) {
  const FirstDaysLoginRewardService& service = *ServicesManager::GetFirstDaysLoginRewardService();
  model.needShowTimer = service.IsStartDayClaimed();
  // Without a timer timeSpanLeft keeps its old value, so readers must check needShowTimer first.
  if (model.needShowTimer)
    model.timeSpanLeft = std::chrono::seconds(service.DaysLimitTimeStamp() - UnbiasedTime::ToUnixSeconds());
}

void FirstDaysLoginRewardsViewModelHelper::UpdateRewards(FirstDaysLoginRewardsViewModel& model) {
  const FirstDaysLoginRewardService& service = *ServicesManager::GetFirstDaysLoginRewardService();
  model.rewards = FirstDaysLoginRewardService::Prefab().rewards;
  model.isRewardAvailable = service.IsRewardAvailable();
  // Turns a day number into a cell index: day 3 gives 2. Day 0 would give -1, for which every cell
  // reads None.
  model.claimDayRewardIdx = service.ClaimDayNumber() - 1;
}

// --- the view ---

void FirstDaysLoginRewardsView::Init(std::function<void()> onClickClaim, std::function<void()> onClickClose) {
  UIHelper::SetAction(_btnClaim, this, std::move(onClickClaim));
  UIHelper::SetAction(_btnClose, this, std::move(onClickClose));
}

void FirstDaysLoginRewardsView::Repaint(const FirstDaysLoginRewardsViewModel& model) {
  SetActiveSafe(_uiTimer, model.needShowTimer);
  if (model.needShowTimer) _uiTimer->Init(model.timeSpanLeft);

  _ordinalRewards = model.rewards;
  // With seven rewards and a count of 6, the list gets the first six. The min keeps resize from
  // adding blank items when there are fewer rewards.
  _ordinalRewards.resize(std::min(model.rewards.size(), size_t(_ordinalRewardsCount)));
  _uiDailyOrdinalRewardList->RepaintReward(_ordinalRewards, false, true);
  for (int i = 0; i < _ordinalRewardsCount; i++)
    if (const Ref<BaseUIReward> cell = _uiDailyOrdinalRewardList->GetUIReward(i))
      cell->SetClaimState(model.ClaimState(i));

  // The last reward has a cell of its own, after the ordinal ones: with six of those its claim
  // state is asked for index 6.
  const auto last = model.rewards.empty() ? nullptr : DropRewardItemData::GetRewardItem(model.rewards.back());
  SetActiveSafe(_uiDailyLastReward, last != nullptr);
  if (last) _uiDailyLastReward->Set(*last, _ordinalRewardsCount + 1);
  _uiDailyLastReward->SetClaimState(model.ClaimState(_ordinalRewardsCount));

  // One of the two buttons shows at a time: while a reward waits, the button on offer is the
  // claim.
  SetActiveSafe(_btnClaim, model.isRewardAvailable);
  SetActiveSafe(_btnClose, !model.isRewardAvailable);
}

void FirstDaysLoginRewardsView::Describe(FieldTable& table) {
  using T = FirstDaysLoginRewardsView;
  table.Field("uiTimer", &T::_uiTimer).Field("btnClaim", &T::_btnClaim).Field("btnClose", &T::_btnClose);
  table.Field("uiDailyOrdinalRewardList", &T::_uiDailyOrdinalRewardList);
  table.Field("uiDailyLastReward", &T::_uiDailyLastReward)
      .Field("ordinalRewardsCount", &T::_ordinalRewardsCount);
}

// --- the popup ---

namespace {

// Once today's reward is claimed, there is nothing left to do in it.
Routine CloseAfterALook() {
  constexpr float lookTime = 3;  // seconds
  co_await Seconds(lookTime);
  // Hide is static, so this routine holds no pointer to the popup across the wait.
  FirstDaysLoginRewardsPopup::Hide();
}

}  // namespace

void FirstDaysLoginRewardsPopup::OnShow() {
  // OnShow also runs from OnEnabled, from OnFrame and after a claim, so whatever is done here must
  // bear repeating.
  _view->Init([this] { OnClickClaim(); }, &Hide);
  FirstDaysLoginRewardsViewModelHelper::UpdateModel(_viewModel);
}

void FirstDaysLoginRewardsPopup::OnEnabled() {
  if (IsRepaint() || !InStack()) return;
  OnShow();
  StartRepaintAsync();
}

void FirstDaysLoginRewardsPopup::OnFrame() {
  // Only a change from no reward to a waiting one gets past this test. OnShow then copies the
  // service's flag into the model, so the next frame stops at the first condition.
  if (_viewModel.isRewardAvailable || IsRepaint() ||
      !ServicesManager::GetFirstDaysLoginRewardService()->IsRewardAvailable())
    return;
  OnShow();
  StartRepaintAsync();
}

Routine FirstDaysLoginRewardsPopup::RepaintAsync() {
  _view->Repaint(_viewModel);
  co_return;
}

void FirstDaysLoginRewardsPopup::OnClickClaim() {
  using Reply = schema::TClaimFirstDayLoginRewardsResponse;
  // A second tap during a claim is dropped. Both callbacks clear the flag, and a new way out of
  // the claim must do so too, or the button stays dead.
  if (std::exchange(_isClaiming, true)) return;
  const auto onSuccess = [this](const Reply& reply) {
    _isClaiming = false;
    RewardsScreen::Open({.rewards = reply.rewards,
                         .onCollect = LateCallback<>(this, [this] { OnRewardsScreenCollected(); })});
  };
  const auto onFail = [this] {
    _isClaiming = false;
    Close();
  };
  ServicesManager::GetFirstDaysLoginRewardService()->ClaimReward(LateCallback<const Reply&>(this, onSuccess),
                                                                 LateCallback<>(this, onFail));
}

void FirstDaysLoginRewardsPopup::OnRewardsScreenCollected() {
  OnShow();
  // The model is fresh by now even if the popup is disabled. The repaint is then left to
  // OnEnabled.
  if (!IsActiveAndEnabled()) return;
  StartRepaintAsync();
  StartRoutine(CloseAfterALook());
}

void FirstDaysLoginRewardsPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &FirstDaysLoginRewardsPopup::_view);
}

// --- the presenter ---

bool FirstDaysLoginRewardsPopupPresenter::CanFinish() const {
  const ScreenController& screens = ScreenController::Instance();
  return !screens.TransitionData().IsPrevious(TypeOf<FirstDaysLoginRewardsPopup>()) &&
         screens.IsTop<GarageScreen>();
}

void FirstDaysLoginRewardsPopupPresenter::OnEnabled() {
  _observer.Enable(true);
  _hasFinished = false;
}

void FirstDaysLoginRewardsPopupPresenter::TryToShowRewardsPopup() {
  // A call that comes too early leaves the observer on, so a later quiet moment can try again.
  if (_hasFinished || !CanFinish()) return;
  ServicesManager::GetFirstDaysLoginRewardService()->ShowPopupIfNeeded();
  // The flag is set whatever the service decides, so code that waits for HasFinished is not held
  // up when no popup is due.
  _hasFinished = true;
  _observer.Disable();
}

}  // namespace zr
