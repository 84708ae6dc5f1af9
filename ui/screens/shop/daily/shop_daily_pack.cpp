/*
 * Runs the section of daily deals: it fills the cards from the profile, counts down to the end of
 * the day and sends purchases to the server. Enabling it takes a timer, and when that ends, a new
 * timer is taken and new deals are asked for, with the cards locked until the answer. A card's tap
 * comes back to OnBuy, which checks the deal against the profile, sends its index, then repaints
 * and shows the reward. The timer and the renewing flag together decide whether deals are shown at
 * all.
 */
#include "ui/screens/shop/daily/shop_daily_pack.h"

#include "foundation/saves/local_saves.h"
#include "foundation/time/calendar.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/shop/pending_purchase.h"
#include "meta/timers/timer_kinds.h"
#include "schema/types/shop_calls.h"
#include "schema/types/sync.h"
#include "server/calls/shop_calls.h"
#include "server/upward/wait_popup.h"
#include "services/events/economy/analytic_event_expense.h"
#include "services/events/economy/analytic_event_income.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/screens/shop/items/shop_item_box.h"
#include "ui/widgets/controls/touch_controls.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<ShopDailyPack>;

namespace {

// Runs after a successful purchase, while OnBuy makes the matching BeforeExpense and BeforeIncome
// calls ahead of the request. The income names the ad placement for a free deal and the reward
// itself for a paid one.
void ReportDailyDeal(const ShopDailyPackModel::DailyItem& deal, bool isAdReward,
                     AdsManager::Placement placement) {
  using Income = AnalyticEventIncome;
  AnalyticEventExpense::Expense(AnalyticEventExpense::SourceType::shop_dailyDeals, deal.rewardId, deal.price);
  Income::LogOnIncome(Income::EventType::IngamePurchase,
                      isAdReward ? Income::SourceType::Ad_Reward : Income::SourceType::ShopDailyDeals,
                      isAdReward ? ToText(placement) : deal.rewardId, {deal.rewardId});
}

}  // namespace

std::vector<DailyDeal> ShopDailyPack::GetDailyPacks() {
  return ListDailyDeals(TimerShopDailyPack::CurrentPack());
}

void ShopDailyPack::Repaint() {
  _model.Update();
  // Without a timer, or while new deals are on their way, this is 0 and all cards are locked.
  // Otherwise surplus cards are: with 6 cards and 5 deals, the card at index 5 is locked.
  const size_t shown = _timer && !_isRenewing ? _model.items.size() : 0;
  for (size_t i = 0; i < _items.size(); ++i) {
    if (i >= shown) {
      _items[i]->SetStateLocked();
      continue;
    }
    _items[i]->SetBuyAction(std::bind_front(&ShopDailyPack::OnBuy, this));
    _items[i]->Repaint(_model.items[i]);
  }
  _specialItem->Repaint(_model.special);
}

// The time is saved to disk at once, and the flag then tells whoever asks NeedNotificationsUpdate
// that the badges are out of date.
void ShopDailyPack::OnViewed() {
  LocalSaves::Saves().dailyDelasViewedTimestamp = CommonScreensManager::TimeSecondsNow();
  LocalSaves::Save();
  _needNotificationsUpdate = true;
}

// --- buying ---

void ShopDailyPack::OnBuy(ShopDailyItem& cell, const ShopDailyPackModel::DailyItem& deal,
                          AdsManager::Done onComplete, bool isAdReward, AdsManager::Placement placement) {
  constexpr float waitPopupDelay = 2;  // seconds
  // Comes first, so that a second tap can't send the same purchase again while this one runs.
  cell.SetButtonEnabled(false);
  AnalyticEventExpense::BeforeExpense();
  AnalyticEventIncome::BeforeIncome();
  // Midnight may have passed while the player was asked, and another deal would be bought.
  if (!deal.IsStillOffered()) {
    if (onComplete) onComplete(nullptr);
    // Repaint also sets the button again, from the deal that now stands in this card's place.
    return Repaint();
  }

  // Bundles what must end with the request, whether it succeeds or fails: the ad's callback, the
  // wait popup and the pending mark. Its handlers are added without an owner, unlike the others,
  // so they don't depend on the section or the card.
  const auto endWait = [onComplete, hidePopup = Upward<WaitPopup>::Get().TimeoutAware(waitPopupDelay),
                        endPurchase =
                            PendingPurchase::Begin(deal.PurchaseId())](const std::exception* error) {
    if (onComplete) onComplete(error);
    hidePopup();
    endPurchase();
  };
  server::BuyDailyItem({.itemIdx = deal.index})
      .OnResult([endWait] { endWait(nullptr); })
      .OnResult(this,
                [=, this, cell = Ref(&cell)](const schema::TBuyDailyItemResponse& reply) {
                  // Must precede Repaint, which disables the button again for a deal now
                  // purchased. In the other order a bought deal would keep an enabled button.
                  cell->SetButtonEnabled(true);
                  cell->RunAnimation();
                  Repaint();
                  // The card is brought up to date for any reply, but only ok gives the reward and
                  // the report.
                  if (reply.code != schema::TBuyDailyItemResultCode::ok) return;
                  RewardProcessing(*cell, deal.rewardId);
                  ReportDailyDeal(deal, isAdReward, placement);
                })
      .OnError([endWait](const std::exception& error) { endWait(&error); })
      .OnError(&cell, [&cell] { cell.SetButtonEnabled(true); });
}

// Coins and gears fly from the card to their counters, and a reward with neither opens the rewards
// screen. For 100 coins and 0 gears hasFlown becomes true with the coins and stays so, and no
// screen opens.
void ShopDailyPack::RewardProcessing(ShopDailyItem& cell, const std::string& rewardId) {
  const Currencies amounts = DropItemsInfo::GetCurrencyDrop({rewardId});
  bool hasFlown = false;
  for (const auto type : {schema::TCashType::Coin, schema::TCashType::Gear}) {
    FlyToCounter(cell.Object(), type, amounts.GetByCashType(type));
    hasFlown |= amounts.GetByCashType(type) > 0;
  }
  if (!hasFlown) RewardsScreen::Open({.rewards = {rewardId}});
}

// --- the wait for midnight ---

void ShopDailyPack::OnCreated() {
  if (const auto viewed = Get<UIViewedNotification>()) viewed->onViewed.Add(this, &ShopDailyPack::OnViewed);
}

void ShopDailyPack::OnEnabled() {
  // Until the time is known there is no timer, and so Repaint keeps the cards locked.
  if (!UnbiasedTime::IsInitialized()) return;
  TakeTimer();
  // Catches a day that ended while the section was hidden and had no timer to tell it.
  if (!IsNewDayTimestamp(TimerShopDailyPack::CurrentPack().updateTimestamp)) AskForNewDeals();
}

// Any earlier timer has to be dropped first, or it would keep its handlers. The direct call of
// OnTick shows the time left without waiting for the first tick.
void ShopDailyPack::TakeTimer() {
  _timer = TimerShopDailyPack::CreateTimer();
  _timer->onTimeElapsed.Add(this, &ShopDailyPack::OnTick);
  _timer->onFinish.Add(this, &ShopDailyPack::OnFinish);
  OnTick(*_timer);
}

void ShopDailyPack::DropTimer() {
  if (!_timer) return;
  _timer->onTimeElapsed.Remove(this, &ShopDailyPack::OnTick);
  _timer->onFinish.Remove(this, &ShopDailyPack::OnFinish);
  _timer = nullptr;
}

void ShopDailyPack::OnTick(TimerAbstract& timer) { _timerWidget->SetTime(ToInt(timer.TimeLeft())); }

void ShopDailyPack::OnFinish(TimerAbstract&) {
  DropTimer();
  TakeTimer();
  AskForNewDeals();
}

// Locks the cards until the server answers. An error unlocks them as well, so after a failed
// request they show whatever deals the profile holds.
void ShopDailyPack::AskForNewDeals() {
  LogInfo("The day has ended: asking for new daily deals");
  const auto show = [this] {
    _isRenewing = false;
    Repaint();
  };
  _isRenewing = true;
  Repaint();
  server::UpdateDailyItems({}).OnResult(this, show).OnError(this, show);
}

void ShopDailyPack::Describe(FieldTable& table) {
  table.Field("timerWidget", &ShopDailyPack::_timerWidget).Field("items", &ShopDailyPack::_items);
  table.Field("specialItem", &ShopDailyPack::_specialItem);
}

}  // namespace zr
