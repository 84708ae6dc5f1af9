/*
 * Leads the player through the result of a campaign race: pages of rewards, the bonus pack's
 * offer, a failure page, and the ways out to garage, shop or workshop. Open stores the race,
 * RepaintAsync joins the view's callbacks and has the helper build the model that the view paints,
 * and GoOnByItself then turns some pages without a tap. A tap goes through
 * RepaintNextRewardsOrExit, which shares the helper's page state with that routine. Ways out turn
 * input off first, so a second tap can't start another one.
 */
#include "ui/screens/campaign/result/campaign_result_screen.h"

#include "foundation/scenes/deep_link_manager.h"
#include "foundation/time/late_callback.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/upward/shop_screens.h"
#include "schema/types/ads_calls.h"
#include "server/calls/race_calls.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "services/events/economy/analytic_event_income.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/screens/campaign/result/campaign_result_screen_view.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/race_entry/fuel_popup.h"
#include "ui/screens/results/common/race_result_locale_data.h"

namespace zr {

template struct Registered<CampaignResultScreen>;

namespace {

void GoToGarageShop(ShopScreens::ContextData context) {
  // The campaign screens are set as the way back only if the race was started there; otherwise the
  // context keeps its own.
  if (CampaignManager::Instance()->raceStartedFromCampaignScreen)
    context.backScreens = {"CampaignMainScreen", "CampaignChapterScreen"};
  CommonScreensManager::Instance()->GotoGarage("ShopScreenWithTabs", std::move(context));
}

void GoToWorkshop(bool forParts) {
  DeepLinkManager::onScreenLoaded.AddForever([forParts] {
    const Ref<UpgradeScreen> screen = UpgradeScreen::Open(server::CurrentCarBaseId());
    // The screen may fail to open, hence the test. Only the request for parts goes one step
    // further, to the ways to earn them.
    if (screen && forParts) screen->WayToEarn();
  });
  CommonScreensManager::Instance()->GotoGarage();
}

}  // namespace

void CampaignResultScreen::Open() {
  const Ref<CampaignResultScreen> screen = ScreenController::Instance().GetScreen<CampaignResultScreen>();
  // The race has to be in place before OpenAsync, because RepaintAsync passes it to the view model
  // helper.
  screen->_campaignRace = CampaignManager::Instance()->CurrentRace();
  screen->_view->ResetStars();
  OpenAsync();
}

// --- painting ---

Routine CampaignResultScreen::RepaintAsync() {
  co_await NextFrame();

  // The ad service may call back after a change of scenes.
  const auto onAdSuccessShown = [self = Ref(this)](AdsManager::Done done) {
    // If the screen is gone, done is still called, so the ad service isn't left waiting for an
    // answer.
    self ? self->OnAdSuccessShown(std::move(done)) : done(nullptr);
  };
  _view->Init({.ad = {.onAdShow = [this] { OnAdShow(); },
                      .onAdShown = LateCallback<const AdVideoResult&>(
                          this, [this](const AdVideoResult& result) { OnAdShown(result); }),
                      .onAdSuccessShown = onAdSuccessShown,
                      .onAdCancel = [this] { OnAdCancel(); }},
               .onClickNext = [this] { OnClickNext(); },
               .fail = {.onContinue = [this] { OnFailContinue(); },
                        .onRestart = [this] { OnFailRestart(); },
                        .onShop = [this] { OnFailShop(); },
                        .onUpgrade = [this] { OnFailUpgrade(); }},
               .onOfferShop = [this](schema::TOfferType type) { OnOfferShop(type); }});

  // The helper must know the race before it can fill the model, and the model must be filled
  // before it is painted.
  _viewModelHelper.Init(_campaignRace, _raceResultLocaleData, _localization);
  _viewModelHelper.UpdateModel(_viewModel);
  co_await RepaintCurrent();
  StartRoutine(GoOnByItself());  // not awaited: the screen is shown once this repaint is over
}

Routine CampaignResultScreen::GoOnByItself() {
  constexpr float readingTime = 2.5f, lateTapTime = 0.7f;  // seconds
  // The exchange clears the flag as it reads it, so a page reached by a tap doesn't wait for input
  // to return.
  if (std::exchange(_hasGoneOnByItself, false)) {
    co_await Seconds(lateTapTime);  // a tap meant for the last page's button must not hit this one's
    SetAcceptInput(true);
  }

  using enum CampaignResultScreenViewModel::RewardsState;
  const auto page = _viewModel.currentRewardsData.state;
  // The remaining pages wait for the player. This test comes after input is back on; the other way
  // round, the main goal page could be left without input.
  if (!_viewModel.ShowWinState() || (page != ExtraGoal && page != BonusOffer)) co_return;
  co_await Seconds(readingTime);
  // With no further page the current one stays, and input has not been touched yet.
  if (!_viewModelHelper.TrySwitchRewardsState()) co_return;
  _hasGoneOnByItself = true;
  SetAcceptInput(false);
  StartRepaintAsync();
}

Routine CampaignResultScreen::RepaintCurrent() { return _view->Repaint(_viewModel); }

void CampaignResultScreen::OnDisabled() {
  RaceResultScreen::OnDisabled();
  if (_view) _view->ResetView();
  _viewModelHelper.Reset();
}

// Names the page on show, with the bonus pack's offer taking precedence over failure and failure
// over the reward pages.
std::string CampaignResultScreen::CurrentTabName() const {
  if (_viewModel.showGetGrowInvest) return "get_grow_invest";
  if (_viewModel.ShowFailState()) return "fail";

  // Indexed by the numeric value of the state, so the order must follow RewardsState and a new
  // state needs an entry here. An ad that was watched adds a suffix, as in "extra_goal_ads_shown".
  static constexpr const char* pageNames[] = {"None", "extra_goal", "bonus_offer", "main_goal", "empty"};
  const CampaignResultScreenViewModel::RewardsData& page = _viewModel.currentRewardsData;
  return std::string(pageNames[int(page.state)]) + (page.isAdSuccessShown ? "_ads_shown" : "");
}

// --- the pages ---

void CampaignResultScreen::RepaintNextRewardsOrExit() {
  // The order matters: the offer is tried only once no reward page is left, and leaving only when
  // both have refused.
  if (_viewModelHelper.TrySwitchRewardsState() || _viewModelHelper.TrySwitchGetGrowInvestState())
    return StartRepaintAsync();
  // A lost race in which the hidden object was completed still has a failure page to show after
  // its rewards; other results end here.
  if (_viewModel.isWin || !_viewModel.isHiddenObjectCompletedDuringRace) return ExitScreen();

  _viewModelHelper.SwitchToFailState(_viewModel);
  // Only the painting is repeated, not RepaintAsync, so the model just switched to failure isn't
  // filled anew.
  StartRoutine(RepaintCurrent());
}

void CampaignResultScreen::OnAdSuccessShown(AdsManager::Done done) {
  AnalyticEventIncome::BeforeIncome();
  server::ClaimRaceAdRewards({.raceId = _campaignRace->Id()})
      .OnResult([self = Ref(this), done](const schema::TClaimRaceAdRewardsResponse& response) {
        // The ad service is released as soon as the server answers, whatever the code; a null
        // argument means no error, while OnError passes the exception.
        done(nullptr);
        if (response.code != schema::TClaimRaceAdRewardsResponseCode::ok) return;

        // Logged before the screen is looked at, since the rewards were granted even if the player
        // has left it.
        AnalyticEventIncome::LogOnIncome(AnalyticEventIncome::EventType::Reward,
                                         AnalyticEventIncome::SourceType::Ad_Reward,
                                         ToText(AdsManager::Placement::CampaignResult), response.rewards);
        if (!self || !IsActive()) return;
        self->_viewModelHelper.SetCurrentStateAdSuccessShown();
        self->_viewModelHelper.SetCurrentStateAdRewards(response.rewards);
        self->StartRepaintAsync();
      })
      .OnError([done](const std::exception& error) { done(&error); });
}

// --- leaving ---

void CampaignResultScreen::ExitScreen() {
  SetAcceptInput(false);  // it stays until the loading screen covers it
  GoToGarageStartRace();
}

void CampaignResultScreen::GoToGarageStartRace() {
  const CampaignManager& campaign = *CampaignManager::Instance();
  // A race begun from the campaign returns to its chapter with the race as context; one begun
  // elsewhere returns to the garage.
  if (campaign.raceStartedFromCampaignScreen)
    CommonScreensManager::Instance()->GotoGarage("CampaignChapterScreen", campaign.CurrentRace());
  else
    CommonScreensManager::Instance()->GotoGarage("GarageScreen");
}

// The shop's boxes hold parts for any car, so this leads to the places that have what the next level takes.
void CampaignResultScreen::OnFailShop() {
  SetAcceptInput(false);
  // When the workshop can't be opened, the shop is shown instead, centred on the material boxes.
  if (!UpgradeScreen::CanBeOpened())
    return GoToGarageShop({.centeredOn = ShopScreens::CenteredOn::MaterialLootbox});
  GoToWorkshop(true);
}

void CampaignResultScreen::OnFailUpgrade() {
  SetAcceptInput(false);
  GoToWorkshop(false);
}

void CampaignResultScreen::OnOfferShop(schema::TOfferType offerType) {
  SetAcceptInput(false);
  GoToGarageShop({.centeredOnOfferType = offerType});
}

void CampaignResultScreen::OnFailRestart() {
  // Having exactly the cost is enough: at a cost of 5, 5 tickets restart the race and 4 open the
  // popup. Input isn't turned off here, as the popup's callback returns to this screen with a
  // repaint.
  if (Profile::Instance()->Tickets().Current() >= _viewModel.costInTickets)
    CampaignManager::Instance()->TryRestartRace(AwaitRestart());
  else
    FuelPopup::OpenFromResultScreen(LateCallback<>(this, [this] { StartRepaintAsync(); }),
                                    _viewModel.costInTickets);
}

void CampaignResultScreen::Describe(FieldTable& table) {
  // Race, model and helper are left out of the table, being state that is set when the screen
  // opens.
  BaseScreen::Describe(table);
  table.Field("view", &CampaignResultScreen::_view)
      .Field("localization", &CampaignResultScreen::_localization);
  table.Field("raceResultLocaleData", &CampaignResultScreen::_raceResultLocaleData);
}

}  // namespace zr
