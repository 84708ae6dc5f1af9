/*
 * Runs the result screen of a daily race: it joins the model helper, which does the reckoning, to
 * the view, which paints. OnShow gives both the current race and the button actions, and
 * RepaintAsync carries the model from one to the other. Clicks and the ad's reply change the model
 * first and then ask for a repaint. OnHide resets both sides, because their Init ignores further
 * calls until then.
 */
#include "ui/screens/results/challenges/daily_challenge_result_screen.h"

#include "meta/challenges/daily_challenge_manager.h"
#include "schema/types/events.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/screens/challenges/daily/daily_challenge_race_data.h"
#include "ui/screens/results/challenges/daily_challenge_result_views.h"
#include "ui/screens/results/common/race_result_locale_data.h"

namespace zr {

template struct Registered<DailyChallengeResultScreen>;

void DailyChallengeResultScreen::OnShow() {
  _dcRace = DailyChallengeManager::Instance()->CurrentRace();
  _view->Init({.onRestart = [this] { OnRestart(); },
               .onNext = [this] { ReturnToDailyChallengeScreenInGarage(); },
               .onShop = [this] { OnShop(); },
               .onSkipTripleBonus = [this] { SkipAdForTripleBonus(); },
               .ads = AdActions()});
  _viewModelHelper.Init(_dcRace);
}

void DailyChallengeResultScreen::OnHide() {
  _view->ResetView();
  _viewModelHelper.Reset();
}

Routine DailyChallengeResultScreen::RepaintAsync() {
  _viewModelHelper.UpdateModel(_viewModel, *_localization, *_raceResultLocaleData);
  _view->Repaint(_viewModel);
  // Must follow the paint, which would otherwise never see needShowTripleRewardsAnim set.
  _viewModelHelper.ResetModelOnRepainted(_viewModel);
  co_return;
}

void DailyChallengeResultScreen::OnRestart() {
  const int cost = _viewModel.buttonsModel.costInTickets;
  // The cost is the one last painted, but the balance is read at the click. With a cost of 2 and 1
  // ticket left, the popup opens for 2 and no restart is tried.
  if (Profile::Instance()->Tickets().Current() < cost) return OfferTickets(cost);
  DailyChallengeManager::Instance()->TryToRestartRace(AwaitRestart());
}

void DailyChallengeResultScreen::ReturnToDailyChallengeScreenInGarage() {
  // The class and difficulty let the garage's screen open for the race just run; without a race it
  // gets default data.
  LeaveForGarage("DailyChallengeScreen", _dcRace
                                             ? DailyChallengeRaceData{_dcRace->Class(), _dcRace->difficulty}
                                             : DailyChallengeRaceData{});
}

void DailyChallengeResultScreen::SkipAdForTripleBonus() {
  // The state changes before the repaint, so the ad offer is gone and the plain rewards show while
  // the garage loads.
  _viewModelHelper.SkipAdForTripleBonus(_viewModel);
  StartRepaintAsync();
  ReturnToDailyChallengeScreenInGarage();
}

void DailyChallengeResultScreen::OnAdSuccessShown(AdsManager::Done done) {
  ClaimRaceAdRewards(_dcRace->gameEventPrefab->id, AdsManager::Placement::DailyEventResult, done,
                     [this](const AdReply& reply) {
                       // Set for any granted claim: the next update disables the ad button and
                       // shows the claimed caption. Only a triple reward also changes the reward
                       // state.
                       _viewModel.buttonsModel.isAdSuccessShown = true;
                       if (reply.dailyChallengeTripleReward) ProcessTripleRewardResponse(reply);
                       StartRepaintAsync();
                     });
}

void DailyChallengeResultScreen::ProcessTripleRewardResponse(const AdReply& response) {
  _viewModelHelper.AddTripleReward(_viewModel, response.rewards);
  // The reply may come without a new challenge state, and then the manager's progress stays
  // untouched.
  if (response.dailyChallegeState)
    DailyChallengeManager::Instance()->UpdateProgress(response.dailyChallegeState);
}

void DailyChallengeResultScreen::Describe(FieldTable& table) {
  ChallengeResultScreen::Describe(table);
  table.Field("view", &DailyChallengeResultScreen::_view);
  table.Field("raceResultLocaleData", &DailyChallengeResultScreen::_raceResultLocaleData);
}

}  // namespace zr
