/*
 * Shows the contents of one box, offers a video for a better set, and picks the box up when the
 * player moves on. Open stores the box and its contents, RepaintAsync turns them into a view
 * model, and the view draws that. A watched video fetches a new pair of contents from the server
 * and repaints. _lootboxInfo ties the steps together: while it is set the box still waits to be
 * taken, and OnClickNext empties it before sending the pick-up.
 */
#include "ui/screens/boxes/opening/lootbox_select_reward_screen.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/text/reward_strings.h"
#include "meta/rewards/drop_items_info.h"
#include "schema/enumerations/common.h"
#include "schema/types/lootboxes.h"
#include "schema/types/lootboxes_calls.h"
#include "server/calls/lootbox_calls.h"
#include "services/events/economy/analytic_event_income.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/boxes/slots/lootbox_platform_carousel.h"
#include "ui/widgets/reward_lists/claim_list_with_ads.h"
#include "ui/widgets/reward_lists/copied_reward_lists.h"

namespace zr {

template struct Registered<LootboxSelectRewardView>;
template struct Registered<LootboxSelectRewardScreen>;

void LootboxSelectRewardViewModelHelper::UpdateModel(LootboxSelectRewardViewModel& model,
                                                     const schema::LootboxInfo* contents,
                                                     const schema::LootboxInfo* adContents,
                                                     bool isAdSuccessShown) {
  // Null contents fill nothing, so without this reset the rewards of an earlier repaint would stay
  // in the model.
  ResetModel(model);
  if (contents) UIRewardList::FillItemsFromLootbox(model.rewards, *contents);
  // The second set is held back until the video has counted. Until then adRewards stays empty,
  // which the view passes on as no ad rewards at all.
  if (isAdSuccessShown && adContents) UIRewardList::FillItemsFromLootbox(model.adRewards, *adContents);
  model.isAdSuccessShown = isAdSuccessShown;
}

void LootboxSelectRewardViewModelHelper::ResetModel(LootboxSelectRewardViewModel& model) {
  model.rewards.clear();
  model.adRewards.clear();
  model.isAdSuccessShown = false;
}

// --- the view ---

void LootboxSelectRewardView::Init(WatchAdActionButton::Actions adActions,
                                   std::function<void()> onClickNext) {
  // Each repaint of the screen calls Init again, but only the first call after a ResetView takes
  // effect; the handlers passed by later calls are dropped.
  if (std::exchange(_isInitialized, true)) return;
  _onClickNext = std::move(onClickNext);
  _uiClaimRewardListWithAds->Init(std::move(adActions));
  UIHelper::SetAction(_tapToContinueButton, this, [this] { OnClickNext(); });
}

void LootboxSelectRewardView::Repaint(const LootboxSelectRewardViewModel& model) {
  // The two buttons exclude each other: the video is offered until it has been watched, and only
  // then does the button for going on appear.
  SetActiveSafe(_tapToContinueButton, model.isAdSuccessShown);
  _uiClaimRewardListWithAds->SetWatchAdButtonActive(!model.isAdSuccessShown);
  _uiClaimRewardListWithAds->Repaint(model.rewards,
                                     model.adRewards.empty() ? std::nullopt : std::optional(model.adRewards),
                                     model.isAdSuccessShown);
  SetActiveSafe(_uiClaimRewardListWithAds, true);
}

void LootboxSelectRewardView::ResetView() {
  _uiClaimRewardListWithAds->ResetView();
  _onClickNext = {};
  // Lets the next opening install its own handlers; otherwise Init would return early and leave
  // the view without a click action.
  _isInitialized = false;
}

void LootboxSelectRewardView::OnClickNext() {
  if (const auto action = _onClickNext) action();  // a copy, since it resets this view
}

void LootboxSelectRewardView::Describe(FieldTable& table) {
  table.Field("uiClaimRewardListWithAds", &LootboxSelectRewardView::_uiClaimRewardListWithAds);
  table.Field("tapToContinueButton", &LootboxSelectRewardView::_tapToContinueButton);
}

// --- the screen ---

void LootboxSelectRewardScreen::Open(int platformIdx, schema::TLootboxSlotType slotType, Contents first,
                                     Contents second, std::function<void()> onPickupComplete,
                                     std::function<void(LootboxSelectRewardScreen&)> onOpenComplete) {
  const Ref<LootboxSelectRewardScreen> screen = OpenAsync([onOpenComplete] {
    ScreenController& stack = ScreenController::Instance();
    if (LootboxOpeningScreen::InStack()) stack.RemoveScreenFromStack<LootboxOpeningScreen>();
    if (onOpenComplete) onOpenComplete(*stack.GetScreen<LootboxSelectRewardScreen>());
  });
  screen->_lootboxPlatformIdx = platformIdx;
  screen->_lootboxSlotType = slotType;
  // Two sets mean that the video has already been watched. The opening screen passes null and one
  // set after its reveal, which gives false, and both sets of the server's reply after its own
  // video, which gives true. This must be read before the pointers are moved away below.
  screen->_isAdSuccessShown = first && second;
  screen->SetLootboxInfo(std::move(first), std::move(second));
  screen->_onPickupComplete = std::move(onPickupComplete);
}

void LootboxSelectRewardScreen::SetLootboxInfo(Contents first, Contents second) {
  // The main set is the first one, or the second if it stands alone: (A, B) gives A with B as the
  // ad set, while (null, B) gives B and no ad set. Both lines test the arguments, so neither may
  // be moved from here.
  _lootboxInfo = first ? first : second;
  _adLootboxInfo = first ? second : nullptr;
}

Routine LootboxSelectRewardScreen::RepaintAsync() {
  // Nothing is read until the next frame, so values that the caller sets after starting the
  // routine are still picked up.
  co_await NextFrame();
  const Ref<LootboxSelectRewardScreen> self = this;  // the ad service may call back after a change of scenes
  _view->Init(
      {.onAdShow = [this] { OnAdShow(); },
       .onAdShown = [self](const AdVideoResult&) { self ? self->OnAdShown() : void(); },
       .onAdSuccessShown =
           [self](const AdsManager::Done& done) { self ? self->OnAdSuccessShown(done) : done(nullptr); },
       .onAdCancel = [this] { OnAdCancel(); }},
      [this] { OnClickNext(); });
  LootboxSelectRewardViewModelHelper::UpdateModel(_viewModel, _lootboxInfo.get(), _adLootboxInfo.get(),
                                                  _isAdSuccessShown);
  _view->Repaint(_viewModel);
}

void LootboxSelectRewardScreen::OnAdSuccessShown(const AdsManager::Done& done) {
  AnalyticEventIncome::BeforeIncome();
  server::PreviewLootbox({.boxIdx = _lootboxPlatformIdx, .attemptIndex = 1, .slotType = _lootboxSlotType})
      .OnResult([self = Ref(this), done](const schema::TGetLootboxPreviewResponse& reply) {
        // The ad flow gets its answer before any early return, so it is never left waiting by a
        // refused preview or a screen that is gone.
        done(nullptr);
        // An empty _lootboxInfo means that the box was taken or the screen reset while the request
        // was under way; new contents would make it look untaken again.
        if (!self || !self->_lootboxInfo || reply.code != schema::TGetLootboxPreviewResultCode::ok) return;
        // The flag must be set before the repaint, since UpdateModel leaves the ad rewards out
        // without it.
        self->_isAdSuccessShown = true;
        ReportBonus(reply);
        self->SetLootboxInfo(reply.firstLootbox, reply.secondLootbox);
        self->StartRepaintAsync();
      })
      .OnError([done](const std::exception& error) { done(&error); });
}

// Logs only what the video added, not the whole box. The opening screen calls this too, for a
// video watched there, so it relies on the reply alone and not on this screen's state.
void LootboxSelectRewardScreen::ReportBonus(const schema::TGetLootboxPreviewResponse& afterVideo) {
  if (!afterVideo.firstLootbox || !afterVideo.secondLootbox) return;
  AnalyticEventIncome::LogOnReward(AnalyticEventIncome::SourceType::Ad_Reward,
                                   ToText(AdsManager::Placement::LootboxReward),
                                   GetDelta(*afterVideo.firstLootbox, *afterVideo.secondLootbox));
}

ItemList LootboxSelectRewardScreen::GetDelta(const schema::LootboxInfo& without,
                                             const schema::LootboxInfo& with) {
  ItemList delta;
  const auto addItems = [&](const ItemList& before, const ItemList& after) {
    // Items are compared by position, so lists of different lengths add nothing. An item with
    // count 3 before and 5 after is listed with 2; a position where the ids differ is skipped.
    for (size_t i = 0; i < before.size() && before.size() == after.size(); i++) {
      const auto a = DropItemsInfo::GetOneDropItemInfo(before[i]),
                 b = DropItemsInfo::GetOneDropItemInfo(after[i]);
      if (a && b && a->id == b->id)
        delta.push_back(ComposeIdCountString(DropItemsInfo::GetItemId(before[i]), b->count - a->count));
    }
  };
  const auto addCash = [&](schema::TCashType cash, int before, int after) {
    // A currency counts only if both sets hold some: 100 and 150 coins give 50, while 0 and 20
    // give no entry.
    if (before > 0 && after > 0) delta.push_back(Format("{0}#{1}", cash, after - before));
  };
  addItems(*without.upgradeClassParts, *with.upgradeClassParts);
  addItems(*without.upgradeModelParts, *with.upgradeModelParts);
  addItems(*without.otherItems, *with.otherItems);
  addCash(schema::TCashType::Coin, without.coins, with.coins);
  addCash(schema::TCashType::Gear, without.gears, with.gears);
  addCash(schema::TCashType::Ticket, without.tickets, with.tickets);
  return delta;
}

void LootboxSelectRewardScreen::OnClickNext() {
  using enum schema::TLootboxSlotType;
  const Contents contents = std::exchange(_lootboxInfo, nullptr);  // so that the box is taken once
  if (!contents) return;
  if (_lootboxSlotType == delayed) LootboxPlatformCarousel::DestroyBoxAt(_lootboxPlatformIdx);
  if (_lootboxSlotType != auxiliary) AnalyticEventContentUnlock::BeforePickUpLootbox(*contents);
  (_lootboxSlotType == auxiliary
       ? server::PickUpAuxiliaryLootbox()
       : server::PickUpLootbox(_lootboxPlatformIdx, _lootboxSlotType == instant, _isAdSuccessShown))
      .OnResult([onPickupComplete = _onPickupComplete] {
        if (onPickupComplete) onPickupComplete();
      });
  // With _lootboxInfo already empty, OnHide goes past its early return and resets the screen.
  Close();
}

void LootboxSelectRewardScreen::HandleBackPressed(OnComplete onComplete) {
  // Going back takes the box just as a tap does, even if the video was never watched. If it is
  // already taken, this does nothing and onComplete still runs.
  OnClickNext();
  if (onComplete) onComplete();
}

// A screen that merely covers this one leaves the box waiting here.
void LootboxSelectRewardScreen::OnHide() {
  if (_lootboxInfo && InStack()) return;
  _lootboxPlatformIdx = 0;
  _lootboxSlotType = {};
  _lootboxInfo = _adLootboxInfo = nullptr;
  _isAdSuccessShown = false;
  _onPickupComplete = {};
  // Also drops the view's click action, which holds a pointer to this screen.
  _view->ResetView();
  LootboxSelectRewardViewModelHelper::ResetModel(_viewModel);
}

void LootboxSelectRewardScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &LootboxSelectRewardScreen::_view);
}

}  // namespace zr
