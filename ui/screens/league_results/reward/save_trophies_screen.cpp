/*
 * Offers back the trophies of a lost race, either for watching an ad or for gears. Open stores the
 * count and the callback, and OnFrame withdraws the offer once the league's state no longer
 * matches that count. Both ways animate the popup out, switch input off and send the same server
 * call, which differs only in its payment flag. A reply of ok leads to OnRestored, which informs
 * the opener, refreshes the league and closes.
 */
#include "ui/screens/league_results/reward/save_trophies_screen.h"

#include "foundation/localization/localization.h"
#include "foundation/time/late_callback.h"
#include "meta/leagues/league_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "schema/types/ads.h"
#include "schema/types/prefabs.h"
#include "schema/types/progress_calls.h"
#include "server/calls/league_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/behind_wait_popup.h"
#include "server/rules/currencies.h"
#include "services/events/economy/analytic_event_expense.h"
#include "services/events/economy/analytic_event_income.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/race_entry/price_text.h"

namespace zr {

template struct Registered<SaveTrophiesScreen>;

namespace {

// Each use reads the prefabs anew, so the price on the label, the check for the button and the
// logged expense come from one place. The settings must be present, since they are dereferenced
// here.
const schema::TAdsRewardsSettings& InsuranceSettings() {
  return *RemotePrefabsManager::Prefabs().adsRewardsSettings;
}
int InsuranceCost() { return CapAmount(InsuranceSettings().trophyInsuranceCostSoft); }

}  // namespace

void SaveTrophiesScreen::Open(int trophiesCount, std::function<void()> onRecover) {
  const Ref<SaveTrophiesScreen> screen = ScreenController::Instance().GetScreen<SaveTrophiesScreen>();
  // The state goes in before Show, because Repaint and OnFrame read the count.
  screen->_trophiesCount = trophiesCount;
  screen->_onRecover = std::move(onRecover);
  Show();
}

void SaveTrophiesScreen::OnEnabled() {
  UIHelper::SetAction(_btnWatchAd, this, [this] { OnWatchAd(); });
  UIHelper::SetAction(_btnRestore, this, [this] { OnRestore(); });
  UIHelper::SetAction(_closeBtns, this, [this] { OnCancel(); });
  Repaint();
}

void SaveTrophiesScreen::OnFrame() {
  // Once another race has ended, its trophies would come back in place of these.
  const bool isOnOffer =
      LeagueManager::CanRestoreTrophies() && Profile::Server().league->lastTrophyChange == -_trophiesCount;
  // A loss of 12 trophies is held as a change of -12, hence the minus sign above. While input is
  // off, an ad or a server call may be running, and the popup must not be cancelled under it.
  if (!AcceptInput() || isOnOffer) return;
  NotificationService::Instance()->ShowMessage("It is too late to get these trophies back.", true);
  OnCancel();
}

void SaveTrophiesScreen::Repaint() {
  // Attempts limit both ways, so gears alone do not enable the second button when none are left.
  // Having exactly the cost is enough.
  const int attempts = AdsManager::GetRemainingAttempts(AdsManager::ShowFor::TrophiesInsurance);
  _btnWatchAd->interactable = attempts > 0;
  _priceLabel->text = PriceText(Localize(_priceText), InsuranceCost(), schema::TCashType::Gear);
  _btnRestore->interactable = attempts > 0 && Profile::Gears() >= InsuranceCost();
  _triesLabel->text = Format(Localize(_triesText), attempts,
                             InsuranceSettings().commonTrophyInsuranceAttempts, UIColor::White);
  _messageLabel->text = Format(Localize(_messageText), _trophiesCount);
}

void SaveTrophiesScreen::OnWatchAd() {
  AnimateOut([this] {
    SetAcceptInput(false);
    // The first callback brings the popup back whatever its result is; the second restores the
    // trophies and has to answer through done.
    AdsManager::PlayAd(
        AdsManager::Placement::TrophyRestore,
        LateCallback<const AdVideoResult&>(this, [this](const AdVideoResult&) { ComeBack(); }),
        LateCallback<AdsManager::Done>(this, [this](AdsManager::Done done) { RestoreForAd(done); }));
  });
}

void SaveTrophiesScreen::RestoreForAd(const AdsManager::Done& done) {
  AnalyticsBeforeClaim();
  // The handlers copy done, because the reference ends with the caller's lambda. It gets null for
  // a reply, whatever its code, and the error if the call fails.
  server::RestoreLostTrophies({.withVaziruru = false})
      .OnResult([done] { done(nullptr); })
      .OnResult(
          this,
          [this, cupsBefore = LeagueManager::Cups()](const schema::TRestoreLostTrophiesResponse& reply) {
            if (reply.code != schema::TRestoreLostTrophiesResult::ok) return;
            // cupsBefore was taken when the handler was set up, so the difference is what came
            // back: 188 before and 200 now logs 12.
            AnalyticsOnClaim(LeagueManager::Cups() - cupsBefore);
            OnRestored();
          })
      .OnError([done](const std::exception& error) { done(&error); });
}

void SaveTrophiesScreen::OnRestore() {
  AnimateOut([this] {
    SetAcceptInput(false);
    // Both of these come ahead of the request, so they run before a reply can change the balance.
    AnalyticEventContentUnlock::BeforePickUpTrophyRestoration();
    AnalyticEventExpense::BeforeExpense();
    BehindWaitPopup(server::RestoreLostTrophies({.withVaziruru = true}))
        .OnResult(this,
                  [this](const schema::TRestoreLostTrophiesResponse& reply) {
                    // A refusal brings the popup back just as an error does, so the player can
                    // choose again.
                    if (reply.code != schema::TRestoreLostTrophiesResult::ok) return ComeBack();
                    OnRestored();
                    // OnRestored has closed the popup by now, and these calls use none of its
                    // members.
                    AnalyticEventContentUnlock::PickUpTrophyRestoration();
                    AnalyticEventExpense::Expense(AnalyticEventExpense::SourceType::trophy_restore,
                                                  std::to_string(LeagueManager::Cups()),
                                                  schema::TCashType::Gear, InsuranceCost());
                  })
        .OnError(this, [this] { ComeBack(); });
  });
}

void SaveTrophiesScreen::OnRestored() {
  // The callback may be empty. It runs before the status update is asked for and before the popup
  // closes.
  if (_onRecover) _onRecover();
  LeagueManager::Instance()->UpdateStatus();
  Close();
}

void SaveTrophiesScreen::AnalyticsBeforeClaim() { AnalyticEventIncome::BeforeIncome(); }

// The amount is packed into an item text, so 12 trophies become leaguetrophies#12.
void SaveTrophiesScreen::AnalyticsOnClaim(int cups) {
  AnalyticEventIncome::LogOnReward(AnalyticEventIncome::SourceType::Ad_Reward,
                                   ToText(AdsManager::Placement::TrophyRestore),
                                   {Format("leaguetrophies#{0}", cups)});
}

void SaveTrophiesScreen::Describe(FieldTable& table) {
  AnimatedPopup::Describe(table);
  table.Field("btnWatchAd", &SaveTrophiesScreen::_btnWatchAd);
  table.Field("btnRestore", &SaveTrophiesScreen::_btnRestore);
  table.Field("closeBtns", &SaveTrophiesScreen::_closeBtns);
  table.Field("priceLabel", &SaveTrophiesScreen::_priceLabel);
  table.Field("triesLabel", &SaveTrophiesScreen::_triesLabel);
  table.Field("messageLabel", &SaveTrophiesScreen::_messageLabel);
  table.Field("messageText", &SaveTrophiesScreen::_messageText);
  table.Field("priceText", &SaveTrophiesScreen::_priceText);
  table.Field("triesText", &SaveTrophiesScreen::_triesText);
}

}  // namespace zr
