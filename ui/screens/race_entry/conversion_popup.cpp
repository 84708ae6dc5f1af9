/*
 * Asks the player to confirm a conversion of universal parts for one car, then claims them through
 * the server call that belongs to their source. Open stores the request and lets the controller
 * work out the parts and the currency to show. Convert blocks input and has the controller choose
 * the call by conversion type. Success and failure both come back to one closing step, which frees
 * the popup, decides whether it closes and reports to the caller. For the two kinds of purchase,
 * the item and the event are read from shared state, which must be filled before the player
 * confirms.
 */
#include "ui/screens/race_entry/conversion_popup.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/text/reward_strings.h"
#include "meta/leagues/league_progress_bar_service.h"
#include "meta/registry/services_manager.h"
#include "meta/rewards/item_handlers.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/shop/daily_deals.h"
#include "meta/shop/shop_discount_data.h"
#include "meta/timers/timer_kinds.h"
#include "meta/upgrades/upgrade_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/enumerations/economy.h"
#include "schema/types/economy_calls.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/shop_calls.h"
#include "server/calls/event_calls.h"
#include "server/calls/league_calls.h"
#include "server/calls/shop_calls.h"
#include "server/facade/behind_wait_popup.h"
#include "server/profile/owned_car.h"
#include "server/upward/reward_screens.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/reward_views/reward_item_views.h"

namespace zr {

template struct Registered<ConversionPopup>;

namespace {

// This lives in WorldState and not in the popup, because Open has no parameters for it. The
// accessors below return references, so they serve for writing as well as reading.
struct PartsOnSale {
  std::string itemId;
  int globalEventId = 0;
};

// Ends a conversion by a reply whose code is 0 for success.
template <class Reply>
void EndByCode(const ServerCall<Reply>& call, const Living* owner, const std::function<void()>& onSuccess,
               const std::function<void()>& onError) {
  // A reply with any other code ends like a call that failed. The callbacks are copied because the
  // reply may come after this function has returned.
  call.OnResult(owner, [=](const Reply& reply) { int(*reply.code) == 0 ? onSuccess() : onError(); })
      .OnError(owner, onError);
}

}  // namespace

std::string& ConversionPopupController::BuyItemId() { return WorldState<PartsOnSale>().itemId; }
int& ConversionPopupController::BuyForGlobalEventId() { return WorldState<PartsOnSale>().globalEventId; }

void ConversionPopupController::Update(std::shared_ptr<OwnedCar> car, int count,
                                       UvpConversionTypes conversionType) {
  // The car must be stored first, since the conversion below reads it through the field. It must
  // not be null.
  _car = std::move(car);
  _conversionType = conversionType;
  const auto [parts, gears] = UpgradeManager::ConvertParts(*_car, count);
  _maxParts = parts;
  _convertCount = gears;
}

void ConversionPopupController::Convert(const Action& onSuccess, const Action& onError) {
  using enum UvpConversionTypes;
  // Each branch has to end in one of the two callbacks, because the popup takes no input until one
  // of them runs.
  switch (_conversionType) {
    case Leagues: return ConvertForLeagues(onSuccess, onError);
    case DailyDeals: return ConvertForDeals(onSuccess, onError);
    case Crates: return ConvertForCrates(onSuccess, onError);
    case BuyUVPParts: return ConvertForBuying(onSuccess, onError);
    case BuyGlobalEventUVPParts: return ConvertForGEBuying(onSuccess, onError);
    // These two types claim nothing here and succeed at once, before Convert returns. The caller
    // learns the chosen car from the popup's action.
    case HalloweenInvest:
    case Mail: return onSuccess();
    default: return onError();
  }
}

bool ConversionPopupController::ClaimsParts() const {
  // These must stay the same two types that Convert ends without a server call. For them the popup
  // opens no reward screen.
  return !Contains({UvpConversionTypes::HalloweenInvest, UvpConversionTypes::Mail}, _conversionType);
}

bool ConversionPopupController::IsOver() const {
  // Other conversion types never count as over, so after a failure their popup stays open.
  return _conversionType == UvpConversionTypes::DailyDeals &&
         !IsSpecialDealReady(TimerShopDailyPack::CurrentPack());
}

void ConversionPopupController::ConvertForLeagues(const Action& onSuccess, const Action& onError) {
  // The reply reports a result and not a code, so EndByCode cannot be used.
  server::PickUpLeagueDailyReward({.carForUVP = _car->ModelId()})
      .OnResult(this,
                [=](const schema::TPickUpLeagueDailyRewardResponse& reply) {
                  if (reply.result != schema::TPickUpLeagueDailyRewardResult::success) return onError();
                  // Set before onSuccess, so whatever that opens already finds the bar marked for
                  // an update.
                  ServicesManager::GetLeagueProgressBarService()->needUpdate = true;
                  onSuccess();
                })
      .OnError(this, onError);
}

void ConversionPopupController::ConvertForDeals(const Action& onSuccess, const Action& onError) {
  // The deal may have run out while the popup was open. The popup's closing step then asks IsOver
  // again and tells the player about the inbox.
  if (IsOver()) return onError();
  const std::vector<DailyDeal> deals = ListDailyDeals(TimerShopDailyPack::CurrentPack());
  const auto special = std::ranges::find_if(deals, &DailyDeal::IsSpecial);
  if (special == deals.end()) {
    LogError("ConvertForDeals Error: not found item '{0}'", "SpecialDailyDeal");
    return onError();
  }
  // The server is given the deal's own itemIdx, not its position in the list.
  const auto call =
      BehindWaitPopup(server::BuyDailyItem({.itemIdx = special->itemIdx, .carModel = _car->ModelId()}));
  // These handlers only write to the log. EndByCode adds a second pair to the same call, and that
  // pair ends the conversion.
  call.OnResult([](const schema::TBuyDailyItemResponse& reply) {
        if (reply.code != schema::TBuyDailyItemResultCode::ok)
          LogError("ConvertForDeals Error: response.Code={0}", reply.code);
      })
      .OnError([](const std::exception& error) {
        LogError("ConvertForDeals Error: exception={0}", error.what());
      });
  EndByCode(call, this, onSuccess, onError);
}

void ConversionPopupController::ConvertForCrates(const Action& onSuccess, const Action& onError) {
  const auto call = server::BuyCrateReward({.carForUVP = _car->ModelId()});
  call.OnResult(&ShopDiscountData::Update);  // it knows what the next crate holds
  EndByCode(call, this, onSuccess, onError);
}

void ConversionPopupController::ConvertForBuying(const Action& onSuccess, const Action& onError) {
  // The item is read when the player confirms, not when the popup opens, so it must not be changed
  // in between.
  EndByCode(server::BuyUVPItem({.shopItemId = BuyItemId(), .carForUVP = _car->ModelId()}), this, onSuccess,
            onError);
}

void ConversionPopupController::ConvertForGEBuying(const Action& onSuccess, const Action& onError) {
  // The event id is read at the same late moment as the item, so both have to belong to the same
  // offer.
  EndByCode(server::GEBuy({.item = BuyItemId(),
                           .event = schema::GlobalEvent(BuyForGlobalEventId()),
                           .carForUVP = _car->ModelId()}),
            this, onSuccess, onError);
}

void ConversionPopup::Open(std::shared_ptr<OwnedCar> car, int count, std::string partId,
                           UvpConversionTypes conversionType, OnConverted action) {
  const Ref<ConversionPopup> popup = SimpleScreen::Open();
  popup->_action = std::move(action);
  // The car is copied here because the controller needs it too, and it is moved there in its last
  // use. Repaint comes last, as it reads the car and the controller's counts.
  popup->_car = car;
  popup->_count = count;
  popup->_partId = std::move(partId);
  popup->_controller.Update(std::move(car), count, conversionType);
  popup->Repaint();
}

void ConversionPopup::Repaint() {
  // With a currency count of 0, the warning and the currency item are both hidden, and the parts
  // stand alone.
  _currencyWarning->SetActive(_controller.CurrencyCount() > 0);
  SetActiveSafe(_rewardItemCurrency, _controller.CurrencyCount() > 0);
  _rewardItemCurrency->Repaint(ToText(schema::TCashType::Gear), _controller.CurrencyCount());
  _rewardItemCarParts->Repaint(RewardItemCarData(_car->id, _controller.MaxParts()));
  _titleLabel->text = Format(Localize(_titleText), _count, _car->data->title);
  _uvp->Repaint(_partId, _count, _car->data->tier);
}

void ConversionPopup::Convert() {
  // Stays off until the closing step, so a second tap cannot send the conversion again.
  SetAcceptInput(false);
  // Worked out before the claim, because the car's parts may have changed afterwards and the same
  // count could then convert differently.
  const ItemList gained =
      RewardsManager::ConvertRevardsWithUVP({ComposeIdCountString(_partId, _count)}, _car->ModelId());
  // The car, the action and the gains are copied, since the reply may arrive when the popup's
  // fields already hold another request.
  const auto end = [this, car = _car, action = _action, gained](bool success) {
    if (success) AnalyticEventContentUnlock::PickUpWildcard(car->BaseId());
    SetAcceptInput(true);
    // Three endings follow. Success closes the popup and may show the rewards. A failure because
    // the deal is over closes it with a message. Any other failure leaves it open, so the player
    // can try again.
    const bool isOver = !success && _controller.IsOver();
    if (isOver) NotificationService::Instance()->ShowMessage("Your bonus is in the inbox.", true);
    if (success || isOver) Close();
    if (success && _controller.ClaimsParts())
      Upward<RewardScreens>::Get().Open({.rewards = gained, .rewardType = RewardScreens::RewardType::Events});
    // Comes last, so the caller acts after the popup has closed and the rewards have been opened.
    // It hears of failures too.
    if (action) action(success, car->ModelId());
  };
  // Must precede the conversion, because some types succeed within the call and the matching
  // pick-up event is sent at once.
  AnalyticEventContentUnlock::BeforePickUpWildcard(
      int(UniversalPartHandler::UniversalPartsTierToRegular(_partId)));
  _controller.Convert([end] { end(true); }, [end] { end(false); });
}

void ConversionPopup::Cancel() {
  Close();
  // The action is taken out of the field before it runs, so a repeated cancel does not report
  // twice. The popup is closed first, which leaves the action free to open something else.
  if (const OnConverted action = std::exchange(_action, {})) action(false, _car->ModelId());
}

void ConversionPopup::HandleBackPressed(OnComplete onComplete) {
  // Going back counts as a refusal, so the caller is told just as it is after a tap on a cancel
  // button.
  Cancel();
  if (onComplete) onComplete();
}

void ConversionPopup::OnEnabled() {
  UIHelper::SetAction(_btnsCancel, this, [this] { Cancel(); });
  UIHelper::SetAction(_btnConvert, this, [this] { Convert(); });
}

void ConversionPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("titleLabel", &ConversionPopup::_titleLabel);
  table.Field("btnsCancel", &ConversionPopup::_btnsCancel);
  table.Field("btnConvert", &ConversionPopup::_btnConvert);
  table.Field("uvp", &ConversionPopup::_uvp);
  table.Field("rewardItemCurrency", &ConversionPopup::_rewardItemCurrency);
  table.Field("rewardItemCarParts", &ConversionPopup::_rewardItemCarParts);
  table.Field("currencyWarning", &ConversionPopup::_currencyWarning);
  table.Field("titleText", &ConversionPopup::_titleText);
}

}  // namespace zr
