/*
 * Paints the player's tickets and offers more through an ad or the shop, in one of two guises:
 * over the garage or over a race result. Both ways in go through OpenAs, which stores the origin
 * that the painting, the choice of ad button and the refill action all read afterwards. An ad that
 * was shown leads to a server call, and a good reply to logging and a flight of tickets. A
 * callback from the result screen waits in a member until the popup is disabled. Between
 * paintings, OnFrame keeps the countdown going.
 */
#include "ui/screens/race_entry/fuel_popup.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/late_callback.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "schema/types/ads.h"
#include "schema/types/prefabs.h"
#include "schema/types/progress_calls.h"
#include "server/calls/shop_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "server/rules/currencies.h"
#include "services/events/economy/analytic_event_income.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/enhancement/enhancement_info_popup.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/widgets/buttons/watch_ad_buttons.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/kit/collections_shield.h"
#include "ui/widgets/resources/item_movement_launcher.h"

namespace zr {

template struct Registered<FuelPopup>;

namespace {

// The label, the analytics and the flight all take their number from here, so they agree with each
// other. The server's reply isn't asked for an amount.
int TicketsForAnAd() {
  return CapAmount(RemotePrefabsManager::Prefabs().adsRewardsSettings->ticketsToRestore);
}

}  // namespace

void FuelPopup::Open(bool) { SimpleScreen::Open()->OpenAs(OpenFrom::Garage, {}); }

void FuelPopup::OpenFromResultScreen(std::function<void()> onTicketsRefilled, int raceCostInTickets) {
  const Ref<FuelPopup> popup = SimpleScreen::Open();
  // Has to be set before OpenAs, whose Repaint writes the cost into the label.
  popup->_raceCostInTickets = raceCostInTickets;
  popup->OpenAs(OpenFrom::ResultScreen, std::move(onTicketsRefilled));
}

void FuelPopup::OpenAs(OpenFrom openFrom, std::function<void()> onTicketsRefilled) {
  // Comes first, because ActivateAdsButton, Repaint and AdsButton below all choose by it.
  _openFrom = openFrom;
  ActivateAdsButton();
  Repaint();
  AdsButton()->Init(
      AdsManager::ShowFor::Tickets,
      [self = Ref(this), onTicketsRefilled = std::move(onTicketsRefilled)](AdsManager::Done done) {
        // The ad may outlast the popup. The ad manager still gets its answer then, but no tickets
        // are asked for.
        if (!self) return done(nullptr);
        self->OnAdSuccessShown(done, onTicketsRefilled);
      });
}

Ref<WatchAdButton> FuelPopup::AdsButton() const {
  return _openFrom == OpenFrom::Garage ? _refillForAdButton : _refillForAdOnResultButton;
}

void FuelPopup::ActivateAdsButton() {
  SetActiveSafe(_refillForAdButton, _openFrom == OpenFrom::Garage);
  SetActiveSafe(_refillForAdOnResultButton, _openFrom == OpenFrom::ResultScreen);
}

void FuelPopup::Repaint() {
  RepaintStateDependentStuff();
  _collectionBonusesInfoIcon->Init([this] { OnClickCollectionBonusesInfoIcon(); });
  RepaintTimer(std::chrono::seconds(Profile::Instance()->Tickets().TimeRemainSingle()));
  SetActiveSafe(_boostersLabel, false);
  _refillForAdAmountLabel->text = Format(Localize(_ticketsText), TicketsForAnAd());
}

void FuelPopup::RepaintStateDependentStuff() {
  const bool isOnResult = _openFrom == OpenFrom::ResultScreen;
  SetActiveSafe(_ticketsForRace, isOnResult);
  if (isOnResult) _ticketsForRace->text = Format(Localize(_raceCostText), _raceCostInTickets);
  // The action is fixed at painting time from the captured origin, so a change of _openFrom needs
  // another Repaint. Over a result the way to the shop leads through the garage; in the garage the
  // shop opens directly.
  UIHelper::SetAction(_btnRefill, this,
                      [this, isOnResult] { isOnResult ? GoToTicketsSectionInShop() : Refill(); });
}

void FuelPopup::RepaintTimer(TimeSpan span) {
  const RefillableResource& tickets = Profile::Instance()->Tickets();
  // With 3 of 5 tickets the countdown is shown; with 5 of 5, or more than the maximum, it is
  // hidden and its text is left as it was.
  const bool isRefilling = tickets.Current() < tickets.Max();
  if (isRefilling) _timerLabel->text = UITimer::GetText(_timerText, span, false);
  SetActiveSafe(_timerLabel, isRefilling);
}

void FuelPopup::OnFrame() {
  if (!_timerLabel->Object().IsActive()) return;
  const int seconds = Profile::Instance()->Tickets().TimeRemainSingle();
  // Paints once per second instead of once per frame: at 42 with 42 already painted it returns, at
  // 41 it paints and remembers 41. Zero is let through on each frame, so that the label disappears
  // as soon as the tickets are full.
  if (seconds != 0 && seconds == _nextTime) return;
  _nextTime = seconds;
  RepaintTimer(std::chrono::seconds(seconds));
}

void FuelPopup::Refill() {
  Close();
  ShopScreenWithTabs::Open(ShopScreens::CenteredOn::Tickets);
}

void FuelPopup::GoToTicketsSectionInShop() {
  // Blocks further taps while the game leaves for the garage.
  SetAcceptInput(false);
  CommonScreensManager::Instance()->GotoGarage(
      "ShopScreenWithTabs", ShopScreens::ContextData{.centeredOn = ShopScreens::CenteredOn::Tickets});
}

void FuelPopup::OnClickCollectionBonusesInfoIcon() { EnhancementInfoPopUp::ShowEconomyInfo(); }

void FuelPopup::OnAdSuccessShown(const AdsManager::Done& done,
                                 const std::function<void()>& onTicketsRefilled) {
  // Goes before the request, as the first half of a pair: AnalyticsOnClaim follows when the reply
  // has come.
  AnalyticsBeforeClaim();
  server::RestoreTickets({})
      .OnResult([done] { done(nullptr); })
      .OnResult(this,
                [this, onTicketsRefilled](const schema::TRestoreTicketsResponse& reply) {
                  // Any other code ends here: nothing is logged, nothing flies, and no callback is
                  // stored for OnDisabled to run.
                  if (reply.code != schema::TRestoreTicketsResult::ok) return;
                  const bool isOnResult = _openFrom == OpenFrom::ResultScreen;
                  AnalyticsOnClaim(TicketsForAnAd(), isOnResult ? AdsManager::Placement::TicketsOnResult
                                                                : AdsManager::Placement::Tickets);
                  ItemMovementLauncher::Options flight;
                  // Only the popup over a result closes itself after the flight. In the garage it
                  // stays open.
                  if (isOnResult) flight.onEnd = LateCallback<>(this, [this] { OnRefillAnimationIsOver(); });
                  // Stored before the flight starts, so a player who closes the popup while the
                  // tickets still fly gets the callback too.
                  _onTicketsRefilled = onTicketsRefilled;
                  ItemMovementLauncher::Launch(Ref<BaseScreen>(this), AdsButton()->Object(), "refill_ticket",
                                               TicketsForAnAd(), std::move(flight));
                })
      .OnError([done](const std::exception& error) { done(&error); });
}

void FuelPopup::OnRefillAnimationIsOver() {
  // The player may have closed the popup during the flight.
  if (IsActive()) Close();
}

void FuelPopup::AnalyticsBeforeClaim() { AnalyticEventIncome::BeforeIncome(); }

void FuelPopup::AnalyticsOnClaim(int tickets, AdsManager::Placement placement) {
  AnalyticEventIncome::LogOnReward(AnalyticEventIncome::SourceType::Ad_Reward, ToText(placement),
                                   {Format("ticket#{0}", tickets)});
}

void FuelPopup::OnEnabled() {
  UIHelper::SetAction({_btnClose, _areaClose}, this, [] { Close(); });
}

void FuelPopup::OnDisabled() {
  if (_collectionBonusesInfoIcon) _collectionBonusesInfoIcon->ResetView();
  // The member is emptied before the call, so the callback runs once per refill, even if it opens
  // or closes this popup again. Without a refill it is empty and nothing runs.
  if (const auto onRefilled = std::exchange(_onTicketsRefilled, {})) onRefilled();
}

void FuelPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("btnClose", &FuelPopup::_btnClose);
  table.Field("areaClose", &FuelPopup::_areaClose);
  table.Field("btnRefill", &FuelPopup::_btnRefill);
  table.Field("timerLabel", &FuelPopup::_timerLabel);
  table.Field("collectionBonusesInfoIcon", &FuelPopup::_collectionBonusesInfoIcon);
  table.Field("boostersLabel", &FuelPopup::_boostersLabel);
  table.Field("refillForAdButton", &FuelPopup::_refillForAdButton);
  table.Field("refillForAdAmountLabel", &FuelPopup::_refillForAdAmountLabel);
  table.Field("ticketsForRace", &FuelPopup::_ticketsForRace);
  table.Field("refillForAdOnResultButton", &FuelPopup::_refillForAdOnResultButton);
  table.Field("timerText", &FuelPopup::_timerText);
  table.Field("ticketsText", &FuelPopup::_ticketsText);
  table.Field("raceCostText", &FuelPopup::_raceCostText);
}

}  // namespace zr
