/*
 * Shows an offer that is taken once and then pays out a reward day by day, and folds its place in
 * the shop when there is no such offer. The helper reads the offer into a model, the view shows
 * one of three statuses from it, and the widget sends the requests. One button serves both taking
 * and claiming, with the status deciding which. Changes of the offers and the end of either
 * countdown lead to a repaint, so the status is read anew from the offer rather than worked out
 * from the timers.
 */
#include "ui/screens/shop/daily/shop_daily_vaziruru_widget.h"

#include "meta/offers/offers_helper.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/canvas/layout.h"
#include "schema/types/progress_calls.h"
#include "server/calls/shop_calls.h"
#include "server/facade/behind_wait_popup.h"
#include "services/events/economy/analytic_event_income.h"
#include "services/notifications/local_notifications_manager.h"
#include "ui/framework/popups/warning_popup.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/screens/shop/items/shop_item_box.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<ShopDailyVaziruruView>;
template struct Registered<ShopDailyVaziruruWidget>;

void ShopDailyVaziruruViewModelHelper::UpdateModel(ShopDailyVaziruruViewModel& model) {
  using enum ShopDailyVaziruruViewModel::Status;
  const Ref<DailyVaziruruOffer> offer = OffersHelper::GetDailyVaziruruOffer();
  // Clears the previous offer's values first, so both early returns below leave defaults and
  // nothing stale.
  model = {};
  if (!offer) return;
  model.dailyRewardVaziruru = offer->DailyRewardVaziruru();
  model.currentRewardVaziruru = offer->CurrentRewardVaziruru();
  model.dailyRewardVaziruruTotal = offer->DailyRewardVaziruruTotal();
  model.countDays = offer->CountDays();
  // The amounts above are filled even for an offer that isn't active, so that the card can tell
  // what it would give. Times and status need a running offer.
  if (!offer->IsActive()) return;
  model.secToClaim = offer->TimeInSecToClaim();
  model.secToExpiration = offer->TimeInSecToExpiration();
  model.status = offer->CanClaim() ? Ready : Claimed;
}

// --- the view ---

void ShopDailyVaziruruView::Init(std::function<void()> onClaim, std::function<void()> onInfoPopup,
                                 const std::function<void()>& onTimerEnd) {
  UIHelper::SetAction(_claimButton, this, std::move(onClaim));
  UIHelper::SetAction(_infoPopupButton, this, std::move(onInfoPopup));
  // Both countdowns end in the same action, for which the widget passes a repaint. A finished wait
  // thus turns into a claimable reward without a tap.
  _remainingTimer->SetCompleteAction(onTimerEnd);
  _nextRewardTimer->SetCompleteAction(onTimerEnd);
}

void ShopDailyVaziruruView::Repaint(const ShopDailyVaziruruViewModel& model) {
  using enum ShopDailyVaziruruViewModel::Status;
  _getVaziruruByDaysText->SetText(model.dailyRewardVaziruru, model.countDays);
  _totalAmountText->SetText(model.dailyRewardVaziruruTotal);
  _rewardText->SetText(model.currentRewardVaziruru);
  // A current reward of 0 is hidden rather than shown as a number.
  SetActiveSafe(_rewardText, model.currentRewardVaziruru > 0);

  // Both conditions are needed: an offer not yet taken has no end to count down to, and a time of
  // 0 has nothing left to count.
  const bool isRunning = model.status != NotBought && model.secToExpiration > 0;
  SetActiveSafe(_remainingTimer, isRunning);
  if (isRunning) _remainingTimer->SetTime(model.secToExpiration);

  // Exactly one of these three is on, as each stands for one status. The countdown to the end
  // above is separate and can run beside the claim button or the next reward's timer.
  SetActiveSafe(_notBoughtStatus, model.status == NotBought);
  SetActiveSafe(_claimStatus, model.status == Ready);
  SetActiveSafe(_nextRewardTimer, model.status == Claimed);
  // The seconds are rounded down, so it may end just before midnight; a timer of 0 would never end again.
  if (model.status == Claimed) _nextRewardTimer->SetTime(std::max(model.secToClaim, 1));
}

// The place from which ClaimReward lets the coins fly.
SceneObject& ShopDailyVaziruruView::ChromerPoint() const { return _rewardText->Object(); }

void ShopDailyVaziruruView::Describe(FieldTable& table) {
  using Self = ShopDailyVaziruruView;
  table.Field("claimButton", &Self::_claimButton).Field("infoPopupButton", &Self::_infoPopupButton);
  table.Field("remainingTimer", &Self::_remainingTimer);
  table.Field("getVaziruruByDaysText", &Self::_getVaziruruByDaysText);
  table.Field("totalAmountText", &Self::_totalAmountText).Field("rewardText", &Self::_rewardText);
  table.Field("notBoughtStatus", &Self::_notBoughtStatus).Field("claimStatus", &Self::_claimStatus);
  table.Field("nextRewardTimer", &Self::_nextRewardTimer);
}

// --- the widget ---

void ShopDailyVaziruruWidget::Setup() {
  View()->Init([this] { OnClaim(); }, [this] { OnInfoPopup(); }, [this] { StartRepaintAsync(); });
}

// Updates once by hand before it subscribes, because changes of the offers while the widget was
// disabled didn't reach it.
void ShopDailyVaziruruWidget::OnEnabled() {
  BaseAutoInitWidget::OnEnabled();
  UpdateExpand();
  OffersHelper::onUpdateOffers.Add(this, &ShopDailyVaziruruWidget::UpdateExpand);
}

void ShopDailyVaziruruWidget::OnDisabled() {
  OffersHelper::onUpdateOffers.Remove(this, &ShopDailyVaziruruWidget::UpdateExpand);
}

void ShopDailyVaziruruWidget::UpdateExpand() {
  const Ref<DailyVaziruruOffer> offer = OffersHelper::GetDailyVaziruruOffer();
  const bool isExpanded = offer && offer->IsEnabled();
  // Minimum and preferred width are set together, so that the layout can't squeeze an expanded
  // card or leave a folded one its old width.
  _content->preferred.x = _content->minimum.x = isExpanded ? _expandWidth : _foldWidth;
  SetActiveSafe(View(), isExpanded);
  // A folded widget has its view switched off, so it isn't repainted.
  if (isExpanded) StartRepaintAsync();
}

void ShopDailyVaziruruWidget::UpdateExpandDelayed() {
  // A hidden widget needs no routine, since OnEnabled updates the width when it is shown again.
  if (Object().IsActiveInHierarchy()) StartRoutine(UpdateExpandAfterPause());
}

Routine ShopDailyVaziruruWidget::UpdateExpandAfterPause() {
  co_await Seconds(1);  // while the icons fly
  UpdateExpand();
}

void ShopDailyVaziruruWidget::OnInfoPopup() {
  WarningPopup::Open({.title = Localize(_titlePopupLocale),
                      .message = Format(Localize(_descriptionPopupLocale), ViewModel().dailyRewardVaziruru,
                                        ViewModel().countDays),
                      .okBtn = Localize(_okPopupLocale)});
}

// The view's single button ends up here. While a request runs, further taps are ignored; a claimed
// reward matches neither status, so nothing is sent for it. BeforeIncome precedes both requests,
// whose results are then logged as income.
void ShopDailyVaziruruWidget::OnClaim() {
  if (_isAsking) return;
  AnalyticEventIncome::BeforeIncome();
  if (ViewModel().status == ShopDailyVaziruruViewModel::Status::NotBought) TakeOffer();
  if (ViewModel().status == ShopDailyVaziruruViewModel::Status::Ready) ClaimReward();
}

void ShopDailyVaziruruWidget::TakeOffer() {
  const OfferPtr offer = OffersHelper::GetOfferByType(schema::TOfferType::daily_hc);
  // An offer that is missing or has a price leaves before _isAsking is set, so the button stays
  // usable.
  if (!offer || !offer->IsFree()) return;
  _isAsking = true;
  // The result handler holds the offer itself and has no owner, so the log and the rewards screen
  // don't depend on this widget. Only the reset of the flag belongs to it.
  BehindWaitPopup(server::AddOneTimeReward(offer->Id()))
      .OnResult([offer] {
        AnalyticEventIncome::LogOnOfferReward(ShopSection::Vaziruru, offer->Id(), offer->Rewards());
        if (!offer->Rewards().empty()) RewardsScreen::Open({.rewards = offer->Rewards()});
      })
      .OnComplete(this, [this] { _isAsking = false; });
}

void ShopDailyVaziruruWidget::ClaimReward() {
  // Released in OnComplete and not with the result, so a reply that isn't ok, which returns early
  // below, doesn't block the button.
  _isAsking = true;
  server::ClaimDailyVaziruruOfferReward()
      .OnResult(this,
                [this](const schema::TClaimDailyHcResponse& reply) {
                  if (reply.code != schema::TClaimDailyHcResponseCode::ok) return;
                  ViewModel().status = ShopDailyVaziruruViewModel::Status::Claimed;  // for a second tap
                  AnalyticEventIncome::LogOnOfferReward(ShopSection::Vaziruru,
                                                        OffersHelper::GetDailyVaziruruOffer()->ShopItemId(),
                                                        reply.rewards);
                  constexpr auto coin = schema::TCashType::Coin;
                  // Only the coins of the reward fly, and their number comes from the server's
                  // reply, not from the model shown before.
                  FlyToCounter(View()->ChromerPoint(), coin,
                               DropItemsInfo::GetCurrencyDrop(reply.rewards).GetByCashType(coin));
                  LocalNotificationsManager::UpdateDailyVaziruruNotification();
                  // Folding at once would hide the point from which the coins have just set off,
                  // so the width follows a second later.
                  UpdateExpandDelayed();
                  OffersHelper::TryUpdateOffers();  // the last claim makes room for the next delivery
                })
      .OnComplete(this, [this] { _isAsking = false; });
}

void ShopDailyVaziruruWidget::Describe(FieldTable& table) {
  using Self = ShopDailyVaziruruWidget;
  // The base class adds its own fields first; the ones below belong to this widget alone.
  BaseAutoInitWidget::Describe(table);
  table.Field("content", &Self::_content);
  table.Field("foldWidth", &Self::_foldWidth).Field("expandWidth", &Self::_expandWidth);
  table.Field("titlePopupLocale", &Self::_titlePopupLocale);
  table.Field("descriptionPopupLocale", &Self::_descriptionPopupLocale);
  table.Field("okPopupLocale", &Self::_okPopupLocale);
}

}  // namespace zr
