/*
 * Runs the investment tab of the running global event, from showing targets to claiming them.
 * Enabling the tab finds the controller, paints what is already known, then asks the controller
 * for a check and paints again. A claim goes to the controller, its reply opens the rewards
 * screen, and collecting there leads to another check and repaint. Each frame also watches for a
 * change of date and for a dragged strip slowing down, which then snaps to a card. Methods that
 * use the controller rely on a null check here or in their caller, as it is null without an event.
 */
#include "ui/screens/global_events/investment/global_event_invest_view.h"

#include "foundation/containers/lists.h"
#include "foundation/time/calendar.h"
#include "foundation/time/late_callback.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/canvas/layout.h"
#include "platform/core/log.h"
#include "server/profile/late_server_half.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/global_events/investment/global_event_invest_cards.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/screens/shop/items/shop_item_box.h"
#include "ui/screens/shop/packs/shop_currency_pack.h"

namespace zr {

template struct Registered<InvestPopup>;
template struct Registered<GlobalEventInvestView>;

void InvestPopup::OnShow() { UIHelper::SetAction(_closeButtons, this, Hide); }

void InvestPopup::OnHide() {
  // Takes off the handlers that OnShow set, so that showing the popup again doesn't stack them.
  for (const Ref<Button>& button : _closeButtons) button->onClick.RemoveAll();
}

void InvestPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("closeButtons", &InvestPopup::_closeButtons);
}

void GlobalEventInvestView::OnEnabled() {
  InvestStripView::OnEnabled();
  // The tab outlives an event, so it looks for the running one each time.
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveEvent();
  _controller = event ? &event->Invest() : nullptr;
  // Paints the known state at once, without waiting for the check that follows.
  Repaint();
  CheckAndRepaint();
  UIHelper::SetAction(_infoPopupBtn, this, InvestPopup::Show);
  // The pack is bought behind a popup, which doesn't show the tab anew.
  Profile::onProfileUpdate.Add(this, &GlobalEventInvestView::Repaint);
}

void GlobalEventInvestView::OnDisabled() {
  InvestStripView::OnDisabled();
  if (_infoPopupBtn) _infoPopupBtn->onClick.RemoveAll();
  Profile::onProfileUpdate.Remove(this, &GlobalEventInvestView::Repaint);
}

void GlobalEventInvestView::CheckAndRepaint() {
  constexpr float delay = 0.25f;  // seconds
  if (!_controller) return;
  _controller->Check(LateCallback<>(this, [this] {
    Repaint();
    // The controller is tested again because the tab may have been enabled anew, without an event,
    // before the check ended.
    if (_controller) DelayedCenterOn(DayToShow(), true, delay);
  }));
}

int GlobalEventInvestView::DayToShow() const {
  const int today = _controller->CurrentDayNum();
  // Looks for the oldest completed but unclaimed day. With today at 3 and only day 1 unclaimed it
  // returns 1. Today needs no test, as it is the fallback anyway.
  for (int day = 0; day < today; ++day)
    for (const InvestTypes type : {InvestTypes::Small, InvestTypes::Big})
      if (const auto state = _controller->GetDailyInvestmentState(type, day);
          state.completed && !state.rewardTaken)
        return day;
  return today;
}

void GlobalEventInvestView::CheckAfterClaim() {
  // Unlike CheckAndRepaint this doesn't move the strip, so the player stays at the card just
  // claimed.
  if (_controller) _controller->Check(LateCallback<>(this, [this] { Repaint(); }));
}

void GlobalEventInvestView::Repaint() {
  _taskBig->Clear();
  _taskSmall->Clear();
  // Cards are hidden, not destroyed. RepaintDays shows again as many as it needs, so surplus cards
  // of a longer event stay out of sight.
  SetActiveSafe(_dayCardsCache, false);
  // Comes before the controller check, so that the pack is hidden when there is no event.
  RepaintPack();
  if (!_controller) return;
  RepaintChain(*_taskBig, InvestTypes::Big);
  RepaintChain(*_taskSmall, InvestTypes::Small);
  RepaintDays();
  LayoutGroup::Rebuild(*_scroll->content);
}

void GlobalEventInvestView::RepaintChain(GlobalEventInvestTaskView& view, InvestTypes type) {
  const GlobalEventInvestController::Rows rows = _controller->GetInvestmentTaskPrefabs(type);
  const int reached = _controller->GetInvestmentTaskCount(type);
  const std::vector<std::string> rewarded = _controller->GetRewardedInvestmentTasks();
  // The limit keeps the index within the places of the task view, whose lookup throws beyond its
  // end. Further rows are not shown.
  for (size_t i = 0; i < std::min(rows.size(), GlobalEventInvestController::chainTargetsPerSize); ++i) {
    const auto& row = rows[i];
    // Only the first reward of a row is shown, though a claim converts and presents the whole
    // list.
    view.SetReward(i, At(*row->reward, 0), reached, row->count, Contains(rewarded, *row->id),
                   LateCallback<schema::CarModel>(
                       this, [this, row](schema::CarModel model) { OnCollectChainReward(*row, model); }));
  }
}

void GlobalEventInvestView::RepaintDays() {
  // Marks the date of this painting. OnFrame compares it with the calendar, so one refresh after a
  // change of date is enough.
  _rebuildTimeStamp = UnbiasedTime::ToUnixSeconds();
  const auto targetOf = [this](InvestTypes type, int day) -> GlobalEventInvestDayView::Target {
    const auto row = _controller->GetDailyInvestmentPrefabs(type)[size_t(day)];
    return {row->count, _controller->GetDailyInvestmentState(type, day).rewardTaken, row->reward,
            [this, type, day, row] { OnCollectDailyReward(type, day, row->reward); }};
  };
  // Each card needs a target of both sizes, so the shorter list decides: 7 big and 5 small rows
  // give 5 cards, and indexing stays in range.
  const int days = int(std::min(_controller->GetDailyInvestmentPrefabs(InvestTypes::Big).size(),
                                _controller->GetDailyInvestmentPrefabs(InvestTypes::Small).size()));
  for (int day = 0; day < days; ++day) {
    // Grows the cache only past its end. With 5 cached cards and 7 days, copies are made at days 5
    // and 6 and the rest are reused.
    if (day == std::ssize(_dayCardsCache))
      _dayCardsCache.push_back(Copy(_dayViewProto, _dayViewProto->Object().Parent()));
    const Ref<GlobalEventInvestDayView> card = _dayCardsCache[size_t(day)];
    const auto state = _controller->GetVaziruruInvestmentState(day);
    SetActiveSafe(card, true);
    // A day without a recorded investment counts as nothing bought.
    card->Repaint(day, day == _controller->CurrentDayNum(), state ? *state->vaziruruBought : 0,
                  targetOf(InvestTypes::Small, day), targetOf(InvestTypes::Big, day));
  }
}

void GlobalEventInvestView::RepaintPack() {
  // No controller and no pack on offer end alike, with the shop item hidden.
  const ShopItemPtr pack = _controller ? _controller->GetShopItem() : nullptr;
  SetActiveSafe(_shopItem, pack != nullptr);
  if (!pack) return;
  constexpr auto coin = schema::TCashType::Coin;
  const int amount = DropItemsInfo::GetCurrencyDrop(pack->dropItemsIds).GetByCashType(coin);
  _shopItem->Repaint(pack, coin, amount, 0);
  // The bonus is as large as the pack itself: a pack of 500 shows a bonus of 500, or 0 when no
  // bonus applies.
  _shopItem->ShowBonus(ShopCurrencyPack::HasBonus(coin) ? amount : 0);
}

void GlobalEventInvestView::OnCollectDailyReward(InvestTypes type, int day,
                                                 const std::vector<std::string>& rewards) {
  LogInfo("OnCollectDailyReward");
  if (!_controller) return;
  const LateCallback<> check(this, [this] { CheckAfterClaim(); });
  // A daily reward is claimed without a car model, and its list is shown unconverted.
  _controller->RewardDailyTask(type, _controller->GetDayByNum(day), schema::CarModel::None, [rewards, check] {
    RewardsScreen::Open(
        {.rewards = rewards, .rewardType = RewardsScreen::RewardType::Events, .onCollect = check});
  });
}

void GlobalEventInvestView::OnCollectChainReward(const schema::TGEInvestmentTask& row,
                                                 schema::CarModel model) {
  if (!_controller) return;
  const LateCallback<> check(this, [this] { CheckAfterClaim(); });
  // Converted with the chosen model before the request, so the rewards screen shows the parts for
  // that car.
  const ItemList rewards = RewardsManager::ConvertRevardsWithUVP(row.reward, model);
  _controller->RewardTask(row.id, model, [rewards, check](auto profile, std::function<void()> onComplete) {
    // The new profile is held back until the player collects. Then it is applied first, so that
    // the check and the completion callback run after the claim is in place.
    const auto onCollect = [applyProfile = SetServerHalfLater(profile), check, onComplete] {
      applyProfile();
      check();
      onComplete();
    };
    RewardsScreen::Open(
        {.rewards = rewards, .rewardType = RewardsScreen::RewardType::Events, .onCollect = onCollect});
  });
}

void GlobalEventInvestView::OnFrame() {
  _updateTimer += Time::Delta();
  if (_updateTimer > NewDayCheckDelay) {
    _updateTimer = 0;
    // A false result is what calls for the refresh. The test runs about every ten seconds, not
    // each frame.
    if (!IsNewDayTimestamp(_rebuildTimeStamp)) CheckAndRepaint();
  }
  // Drag inertia is left to run out first: at the default _snapSpeed of 200, a strip moving at 350
  // glides on and one at 150 snaps.
  if (_waitForSnap && !_skipSnap && std::abs(_scroll->velocity.x) < _snapSpeed) {
    constexpr float delay = 0.01f;  // seconds
    // Cleared at once, so one drag leads to one snap.
    _waitForSnap = false;
    // The nearest card is found from the offset: with an _itemWidth of 316, an offset of 700 gives
    // 2.2, so day 2.
    DelayedCenterOn(RoundToInt(std::abs(_scroll->content->anchoredPosition.x / _itemWidth)), true, delay);
  }
}

void GlobalEventInvestView::OnBeginDrag(PointerEvent& event) {
  InvestStripView::OnBeginDrag(event);
  // The first flag asks for a snap, and the second holds it back while the finger still drags.
  // OnEndDrag lifts only the second.
  _waitForSnap = _skipSnap = true;
}

void GlobalEventInvestView::OnEndDrag(PointerEvent& event) {
  InvestStripView::OnEndDrag(event);
  _skipSnap = false;
}

void GlobalEventInvestView::DelayedCenterOn(int day, bool smooth, float delaySeconds) {
  if (_dayCardsCache.empty() || !IsActiveAndEnabled()) return;
  StartRoutine(AfterLayout(delaySeconds, [this, day, smooth] {
    // Measured after layout, when the card has its real size, and again on each call. CenterOn and
    // the snap in OnFrame both divide the strip by this width.
    _itemWidth = _dayCardsCache.front()->Get<AnchoredRect>()->Size().x + _spaceWidth;
    CenterOn(day, smooth);
  }));
}

void GlobalEventInvestView::CenterOn(int day, bool smooth) {
  // Later cards stop one gap short, so a bit of space shows before them. With cards of 300 and a
  // gap of 16, day 0 goes to 0 and day 2 to 16 - 632 = -616.
  MoveTo((day < 1 ? 0 : _spaceWidth) - _itemWidth * float(day), smooth ? 1 / _snapDuration : 0);
}

void GlobalEventInvestView::Describe(FieldTable& table) {
  using T = GlobalEventInvestView;
  InvestStripView::Describe(table);
  table.Field("dayViewProto", &T::_dayViewProto)
      .Field("taskSmall", &T::_taskSmall)
      .Field("taskBig", &T::_taskBig);
  table.Field("infoPopupBtn", &T::_infoPopupBtn).Field("shopItem", &T::_shopItem);
  table.Field("spaceWidth", &T::_spaceWidth).Field("snapSpeed", &T::_snapSpeed);
}

}  // namespace zr
