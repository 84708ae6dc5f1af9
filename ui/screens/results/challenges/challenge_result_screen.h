/*
 * Gives challenge result screens their common handling of tickets and reward ads. A derived screen
 * hands AdActions to its ad buttons; a video watched to success arrives at its OnAdSuccessShown,
 * which can call ClaimRaceAdRewards to have the server grant the reward. The claim reports back to
 * the ad flow through `done` and to the screen through `onClaimed`. OfferTickets covers the case
 * of too few tickets and repaints afterwards.
 */
#pragma once

#include <memory>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/late_callback.h"
#include "race/session/definitions/race_event.h"
#include "race/session/flow/race_end_controller.h"
#include "schema/types/ads_calls.h"
#include "server/calls/race_calls.h"
#include "server/facade/network_service_manager.h"
#include "services/events/economy/analytic_event_income.h"
#include "ui/screens/race_entry/fuel_popup.h"
#include "ui/screens/results/challenges/challenge_result_buttons.h"
#include "ui/screens/results/common/race_result_screen.h"

namespace zr {

// What the results of the daily and the weekly challenge and of game events share: the tickets, and the ad that adds to the reward.
template <class T>
class ChallengeResultScreen : public RaceResultScreen<T> {
 public:
  static void Describe(FieldTable& table) {
    BaseScreen::Describe(table);
    table.Field("localization", &ChallengeResultScreen::_localization);
  }

 protected:
  using AdReply = schema::TClaimRaceAdRewardsResponse;

  // The implementer takes over `done` and must see that it gets called; passing it to
  // ClaimRaceAdRewards does that.
  virtual void OnAdSuccessShown(AdsManager::Done done) = 0;

  WatchAdActionButton::Actions AdActions(std::function<void()> onCancel = {}) {
    // Input is blocked when the ad starts and accepted again once it has been shown, whatever the
    // AdVideoResult says.
    return {.onAdShow = [this] { this->SetAcceptInput(false); },
            .onAdShown = LateCallback<const AdVideoResult&>(
                this, [this](const AdVideoResult&) { this->SetAcceptInput(true); }),
            .onAdSuccessShown = LateCallback<AdsManager::Done>(
                this, [this](AdsManager::Done done) { OnAdSuccessShown(std::move(done)); }),
            .onAdCancel = std::move(onCancel)};
  }

  // `onClaimed` runs only when the server has granted the rewards.
  void ClaimRaceAdRewards(const std::string& raceId, AdsManager::Placement placement,
                          const AdsManager::Done& done, std::function<void(const AdReply&)> onClaimed) {
    AnalyticsBeforeClaim();
    // `done` gets nullptr for any reply, even a refusal, because it reports whether the call went
    // through, not whether a reward was granted. A failed call passes the error's address, which
    // is good only during the callback.
    server::ClaimRaceAdRewards({.raceId = raceId})
        .OnResult([done] { done(nullptr); })
        .OnResult(this,
                  [placement, onClaimed = std::move(onClaimed)](const AdReply& reply) {
                    // A refused claim stops here, so neither income is logged nor the screen's
                    // model changed.
                    if (reply.code != schema::TClaimRaceAdRewardsResponseCode::ok) return;
                    AnalyticsOnClaim(placement, reply.rewards);
                    onClaimed(reply);
                  })
        .OnError([done](const std::exception& error) { done(&error); });
  }

  void OfferTickets(int raceCost) {
    FuelPopup::OpenFromResultScreen(LateCallback<>(this,
                                                   [this] {
                                                     // The popup may close when this screen is no longer
                                                     // shown. If it is, the repaint picks up the new
                                                     // ticket balance.
                                                     if (this->IsActiveAndEnabled())
                                                       this->StartRepaintAsync();
                                                   }),
                                    raceCost);
  }

  std::shared_ptr<ChallengeResultScreenLocalization> _localization;

 private:
  static void AnalyticsBeforeClaim() { AnalyticEventIncome::BeforeIncome(); }
  static void AnalyticsOnClaim(AdsManager::Placement placement, const std::vector<std::string>& rewards) {
    AnalyticEventIncome::LogOnReward(AnalyticEventIncome::SourceType::Ad_Reward, ToText(placement), rewards);
  }
};

}  // namespace zr
