/*
 * Joins the started race, the model helper and the view for the time the screen is shown. OnShow
 * wires the actions and fills the model, and RepaintAsync refreshes the model and then paints it.
 * OnNext changes the page in the model and asks for a repaint, or leaves when no page is left.
 */
#include "ui/screens/results/challenges/weekly_challenge_result_screen.h"

#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/upward/shop_screens.h"
#include "schema/types/events.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/screens/results/challenges/weekly_challenge_result_views.h"

namespace zr {

template struct Registered<WeeklyChallengeResultScreen>;

void WeeklyChallengeResultScreen::OnShow() {
  _race = WeeklyChallengeManager::Instance()->StartedRace();
  _view->Init({.onRestart = [this] { OnRestart(); },
               .onNext = [this] { OnNext(); },
               .onShop = [this] { OnShop(); },
               .ads = AdActions()});
  _viewModelHelper.Init(_race);
  _viewModelHelper.UpdateModel(_viewModel, *_localization);
}

void WeeklyChallengeResultScreen::OnHide() {
  // View and helper both ignore a second Init until they are reset. Without these calls the next
  // showing would keep the previous race.
  _view->ResetView();
  _viewModelHelper.Reset();
}

Routine WeeklyChallengeResultScreen::RepaintAsync() {
  // The update keeps the current page, so a repaint shows the page that OnNext has just chosen.
  _viewModelHelper.UpdateModel(_viewModel, *_localization);
  _view->Repaint(_viewModel);
  co_return;
}

void WeeklyChallengeResultScreen::OnNext() {
  // A loss has no pages to switch to, so the first call leaves the screen.
  _viewModelHelper.TrySwitchWinState(_viewModel) ? StartRepaintAsync() : ExitScreen();
}

bool WeeklyChallengeResultScreen::ReturnsToChallenge() {
  const WeeklyChallengeManager& challenge = *WeeklyChallengeManager::Instance();
  // Both must hold: a race started elsewhere, or a challenge that has ended meanwhile, leads to
  // the garage instead.
  return challenge.IsChallengeActive() && challenge.raceStartedFromWeeklyChallengeScreen;
}

void WeeklyChallengeResultScreen::OnShop() {
  ReturnsToChallenge() ? GoToShopWithReturnToWeeklyChallengeScreen() : GoToShop();
}

void WeeklyChallengeResultScreen::GoToShopWithReturnToWeeklyChallengeScreen() {
  LeaveForGarage("ShopScreenWithTabs",
                 ShopScreens::ContextData{.centeredOn = ShopScreens::CenteredOn::MaterialLootbox,
                                          .backScreens = {"EventHUBScreen", "WeeklyChallengeScreen"}});
}

void WeeklyChallengeResultScreen::OnRestart() {
  WeeklyChallengeManager& challenge = *WeeklyChallengeManager::Instance();
  const int cost = _viewModel.buttonsModel.costInTickets;
  if (Profile::Instance()->Tickets().Current() < cost || !challenge.IsChallengeActive())
    return OfferTickets(cost);
  challenge.TryToRestartRace(AwaitRestart());
}

void WeeklyChallengeResultScreen::OnAdSuccessShown(AdsManager::Done done) {
  ClaimRaceAdRewards(_race->EventPrefab()->id, AdsManager::Placement::WeeklyEventResult, done,
                     [this](const AdReply&) {
                       // The flag is set only when the claim is answered, and the repaint then
                       // brings it to the buttons.
                       _viewModel.buttonsModel.isAdSuccessShown = true;
                       StartRepaintAsync();
                     });
}

void WeeklyChallengeResultScreen::Describe(FieldTable& table) {
  ChallengeResultScreen::Describe(table);
  table.Field("view", &WeeklyChallengeResultScreen::_view);
}

}  // namespace zr
