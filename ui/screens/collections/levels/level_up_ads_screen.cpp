/*
 * Offers the player one more reward, for a video, once a collector level has been claimed. OnShow
 * wires the ad button, fills the model and starts the repaint. A successful video sends the claim
 * to the server, and an ok reply leads to PresentReward; that way and a cancel both end in
 * ExitScreen. The exit callback is shared by these paths: it survives while another screen covers
 * this one and is dropped when this one leaves the stack.
 */
#include "ui/screens/collections/levels/level_up_ads_screen.h"

#include "foundation/time/late_callback.h"
#include "meta/collections/collections_manager.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/rewards/drop_items_info.h"
#include "schema/enumerations/common.h"
#include "schema/types/ads.h"
#include "schema/types/ads_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/car_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "services/events/economy/analytic_event_income.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/profile/token_info_popup.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<CollectionsProfileLevelUpAdsView>;
template struct Registered<CollectionsProfileLevelUpAdsScreen>;

void CollectionsProfileLevelUpAdsViewModelHelper::InitModel(CollectionsProfileLevelUpAdsViewModel& model) {
  model.level = CollectionsManager::Instance().CollectorLevels().CollectorLevel();
  model.rewardId = *RemotePrefabsManager::Prefabs().adsRewardsSettings->levelUpRewardLootboxId;
  // Worked out from the id just once; the icon and the way the reward is presented both follow it,
  // so the two fields must change together.
  model.dropType = DropItemsInfo::GetDropItemType(model.rewardId);
}

void CollectionsProfileLevelUpAdsViewModelHelper::UpdateModel(CollectionsProfileLevelUpAdsViewModel& model) {
  // Compares the reward id, so InitModel must have run. The flags are opposites: while the token
  // popup is due, the button is told not to offer a cancel.
  model.needShowTarnelTokenInfoPopup =
      DropItemsInfo::IsRewardEqualItem(model.rewardId, ToText(schema::TCashType::TarnelToken)) &&
      TarnelTokenInfoPopup::NeedShow();
  model.needShowAdsCancel = !model.needShowTarnelTokenInfoPopup;
}

// --- the view ---

void CollectionsProfileLevelUpAdsView::Init(WatchAdActionButton::Actions actions) {
  // The exchange sets the flag and returns its old value, so a second call before ResetView drops
  // its actions.
  if (!std::exchange(_isInitialized, true)) _watchAdActionButton->Init(std::move(actions));
}

void CollectionsProfileLevelUpAdsView::ResetView() {
  _watchAdActionButton->ResetView();
  _isInitialized = false;
}

void CollectionsProfileLevelUpAdsView::Repaint(const CollectionsProfileLevelUpAdsViewModel& model) {
  _levelLabel->text = std::to_string(model.level);
  RepaintReward(model);
  _watchAdActionButton->Repaint(model.needShowAdsCancel);
}

void CollectionsProfileLevelUpAdsView::RepaintReward(const CollectionsProfileLevelUpAdsViewModel& model) {
  // Both icons are switched on each repaint, which hides one left from another kind of reward; for
  // an unknown kind neither is shown.
  SetActiveSafe(_uiLootbox, model.dropType == DropType::Lootbox);
  SetActiveSafe(_uiCurrency, model.dropType == DropType::Currency);
  if (model.dropType == DropType::Lootbox) _uiLootbox->Set(model.rewardId);
  if (model.dropType == DropType::Currency) _uiCurrency->Set(model.rewardId);
}

void CollectionsProfileLevelUpAdsView::Describe(FieldTable& table) {
  using T = CollectionsProfileLevelUpAdsView;
  table.Field("levelLabel", &T::_levelLabel).Field("uiLootbox", &T::_uiLootbox);
  table.Field("uiCurrency", &T::_uiCurrency).Field("watchAdActionButton", &T::_watchAdActionButton);
}

// --- the screen ---

Ref<CollectionsProfileLevelUpAdsScreen> CollectionsProfileLevelUpAdsScreen::Show(
    OnScreen onOpened, std::function<void()> onExit) {
  const Ref<CollectionsProfileLevelUpAdsScreen> screen = OpenAsync([onOpened] { OnOpened(onOpened); });
  // Set after OpenAsync has returned, so code that runs inside that call can't count on it. If
  // there is no screen, onExit is dropped uncalled.
  if (screen) screen->_onExit = std::move(onExit);
  return screen;
}

void CollectionsProfileLevelUpAdsScreen::OnOpened(const OnScreen& onOpened) {
  const auto screen = ScreenController::Instance().GetScreen<CollectionsProfileLevelUpAdsScreen>();
  if (onOpened) onOpened(*screen);
  if (screen->_viewModel.needShowTarnelTokenInfoPopup) TarnelTokenInfoPopup::Show(screen);
}

void CollectionsProfileLevelUpAdsScreen::OnShow() {
  _view->Init({.onAdShow = [this] { OnAdShow(); },
               .onAdShown = LateCallback<const AdVideoResult&>(
                   this, [this](const AdVideoResult& result) { OnAdShown(result); }),
               .onAdSuccessShown = LateCallback<AdsManager::Done>(
                   this, [this](AdsManager::Done done) { OnAdSuccessShown(done); }),
               .onAdCancel = [this] { OnAdCancel(); }});
  // Has to precede the repaint, whose UpdateModel reads the reward id.
  _viewModelHelper.InitModel(_viewModel);
  if (!IsRepaint()) StartRepaintAsync();
}

Routine CollectionsProfileLevelUpAdsScreen::RepaintAsync() {
  _viewModelHelper.UpdateModel(_viewModel);
  _view->Repaint(_viewModel);
  co_await NextFrame();
}

void CollectionsProfileLevelUpAdsScreen::OnAdSuccessShown(const AdsManager::Done& done) {
  AnalyticEventIncome::BeforeIncome();
  // The first handler reports the end of the request for any reply, whatever its code; the second
  // is tied to this screen and presents the reward only for ok. The lambdas copy done, as the
  // reference may be gone when the answer comes.
  server::ClaimAdRewardForCollectorLevel({})
      .OnResult([done] { done(nullptr); })
      .OnResult(this,
                [this](const schema::TClaimCollectorLevelAdRewardResponse& reply) {
                  if (reply.code == schema::TClaimCollectorLevelAdRewardResponseCode::ok) PresentReward();
                })
      .OnError([done](const std::exception& error) { done(&error); });
}

void CollectionsProfileLevelUpAdsScreen::PresentReward() {
  // Handed to whichever screen presents the reward, so this one stays beneath it until the player
  // has finished there.
  const LateCallback<> exit(this, [this] { ExitScreen(); });
  if (_viewModel.dropType == DropType::Currency) {
    AnalyticEventIncome::LogOnReward(AnalyticEventIncome::SourceType::Ad_Reward,
                                     ToText(AdsManager::Placement::LevelUp), {_viewModel.rewardId});
    RewardsScreen::Request request;
    request.rewards = {_viewModel.rewardId};
    request.onCollect = exit;
    request.filterCars = false;
    RewardsScreen::Open(std::move(request));
  } else if (_viewModel.dropType == DropType::Lootbox) {
    // With no box to open nothing would call exit later, so the screen leaves at once.
    if (LootboxService::IsHaveInstantLootbox())
      LootboxOpeningScreen::OpenIfHaveInstantBox(false, exit);
    else
      ExitScreen();
  }
}

void CollectionsProfileLevelUpAdsScreen::ExitScreen() {
  SetAcceptInput(false);
  // Taken out of the member before the call, so it runs at most once even if it leads back here.
  // It runs before Close, while this screen is still open.
  if (const auto onExit = std::exchange(_onExit, {})) onExit();
  Close();
  ScreenController::Instance().DestroyScreen<CollectionsProfileLevelUpAdsScreen>();
}

void CollectionsProfileLevelUpAdsScreen::HandleBackPressed(OnComplete onComplete) {
  if (onComplete) onComplete();
}

void CollectionsProfileLevelUpAdsScreen::OnHide() {
  // Done even when the screen is only covered; OnShow then gives the button its actions again.
  _view->ResetView();
  if (!InStack()) _onExit = {};  // otherwise it is only covered
}

void CollectionsProfileLevelUpAdsScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &CollectionsProfileLevelUpAdsScreen::_view);
}

}  // namespace zr
