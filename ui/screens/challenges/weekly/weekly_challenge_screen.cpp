/*
 * Connects the weekly challenge's manager with its view and carries out what the player taps.
 * OnShow gives the view its callbacks and starts a repaint; RepaintAsync then passes on the view
 * model that GetViewModel builds afresh from the manager. State updates from the manager and a
 * change of tab lead to the same repaint. A flag in the menu selection blocks new race clicks
 * while a car is being chosen or the checks before a race run.
 */
#include "ui/screens/challenges/weekly/weekly_challenge_screen.h"

#include <utility>

#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/offers/offers_helper.h"
#include "server/calls/race_calls.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/screens/challenges/weekly/rank_rewards_screens.h"
#include "ui/screens/challenges/weekly/weekly_challenge_screen_view.h"
#include "ui/screens/garage/car_list/car_list_screen.h"
#include "ui/screens/garage/enhancement/enhancement_info_popup.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/offers/scene/offer_scene_screen.h"
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/screens/race_entry/fuel_popup.h"
#include "ui/screens/race_entry/start_page.h"
#include "ui/widgets/reward_data/car_tiers.h"

namespace zr {

template struct Registered<WeeklyChallengeScreen>;

void WeeklyChallengeScreen::Open() {
  // Routines left from an earlier showing are stopped first, so that an old repaint can't run on
  // into the new one.
  ScreenController::Instance().GetScreen<WeeklyChallengeScreen>()->StopAllRoutines();
  OpenAsync();
}

bool WeeklyChallengeScreen::WaitForCarSelect() {
  return MenuSelection::Current().isWaitingForWeeklyChallengeCar;
}
void WeeklyChallengeScreen::SetWaitForCarSelect(bool waits) {
  MenuSelection::Current().isWaitingForWeeklyChallengeCar = waits;
}

std::string WeeklyChallengeScreen::CurrentTabName() const {
  switch (_selectedTab) {
    case TabTypes::Points: return "weekly_challenge_weekly_score";
    case TabTypes::Rewards: return "weekly_challenge_instant_rewards";
    case TabTypes::BestScore: return "weekly_challenge_score";
  }
  return ToText(_selectedTab);
}

void WeeklyChallengeScreen::OnShow(bool) {
  SetWaitForCarSelect(false);  // not with a repaint, which may come while a popup with advice is open
  _view->Init({.goToCars = [this](bool toWorkshop) { GoToCars(toWorkshop); },
               .onSwitchTab = [this](TabTypes tab) { OnSwitchTab(tab); },
               .onRace = [this] { OnRace(); },
               .onAutorace = &OnAutorace,
               .onRaceLocked = [this] { OnRaceLocked(); },
               .onOffer = &OnOffer,
               .onRankReward = &OnRankReward,
               .onCollectionBonucesCityInfo = [this] { OnCollectionBonucesCityInfo(); }});
  _viewModelHelper.Init(_localization);
  // Comes after both Init calls, as a repaint needs the view's pools and the helper's texts. A
  // show that is itself a repaint doesn't start another.
  if (!IsRepaint()) StartRepaintAsync();
  WeeklyChallengeManager::Instance()->ResetNotification();
}

IScreenEntityViewModel* WeeklyChallengeScreen::GetViewModel() {
  // Kept as a member because GoToCars later takes the rank and the tier filter from it. The tab is
  // the screen's own state, so it is set below, after the helper, which leaves it alone.
  _model = WeeklyChallengeScreenModel::CreateModel(*WeeklyChallengeManager::Instance());
  _viewModelHelper.UpdateModel(_viewModel, _model);
  _viewModel.selectedTab = _selectedTab;
  return &_viewModel;
}

Routine WeeklyChallengeScreen::RepaintAsync() {
  _view->Repaint(*BaseScreen::GetViewModel<WeeklyChallengeViewModel>());
  co_return;
}

void WeeklyChallengeScreen::OnEnabled() {
  WeeklyChallengeManager::onUpdateState.Add(this, &WeeklyChallengeScreen::OnUpdateChallengeState);
}

void WeeklyChallengeScreen::OnDisabled() {
  WeeklyChallengeManager::onUpdateState.Remove(this, &WeeklyChallengeScreen::OnUpdateChallengeState);
}

void WeeklyChallengeScreen::GoToCars(bool toWorkshop) const {
  if (!CarListScreen::CanBeOpened()) return;
  // Set after the check above: if the list can't open, the player stays here and OnRace must still
  // take clicks.
  SetWaitForCarSelect(true);
  if (toWorkshop) return void(UpgradeScreen::Open(server::CurrentCarBaseId()));
  CarListScreen::OpenForEvents(schema::CarClass::None, _model.recomendedRank,
                               RankDeltaSettings::RaceType::WeeklyChallenge, schema::CarClass::None,
                               _model.tierFilter, {});
}

void WeeklyChallengeScreen::OnSwitchTab(TabTypes tab) {
  // exchange returns the old tab. From Points to Rewards the two differ and a repaint starts; a
  // tap on the tab already open finds them equal and costs nothing.
  if (std::exchange(_selectedTab, tab) != tab) StartRoutine(RepaintAsync());
}

void WeeklyChallengeScreen::OnRace() {
  const GameEventPtr race = WeeklyChallengeManager::Instance()->TodayRace();
  // The click guard stands last, so it isn't asked about a click that comes while a car is awaited
  // or when today has no race.
  if (WaitForCarSelect() || !race || !_raceClicks.Accept()) return;
  // With 2 tickets and a cost of 3 the fuel popup opens instead. The waiting flag isn't set yet,
  // so this way out doesn't block the next click.
  if (Profile::Instance()->Tickets().Current() < _viewModel.ticketsCount) return FuelPopup::Open(true);
  SetStartPage(*this);
  SetWaitForCarSelect(true);
  BeforeRacePopup::CheckWeeklyChallengeRace(*race, [] {
    // Runs once the checks let the race go ahead. It captures nothing of the screen, so it doesn't
    // depend on the screen's life.
    SetWaitForCarSelect(false);
    WeeklyChallengeManager& challenge = *WeeklyChallengeManager::Instance();
    challenge.raceStartedFromWeeklyChallengeScreen = true;
    challenge.StartRace();
  });
}

void WeeklyChallengeScreen::OnRaceLocked() const {
  NotificationService::Instance()->ShowMessage(
      Format(Localize(_localization->lockedRaceText), TierText(_viewModel.tier)), true);
}

void WeeklyChallengeScreen::OnOffer(const std::string& offerId) {
  if (const OfferPtr offer = OffersHelper::FindOfferById(offerId)) OfferSceneScreen::Open(offer);
}

void WeeklyChallengeScreen::OnRankReward() { RankRewardsInfoScreen::Open(); }
void WeeklyChallengeScreen::OnCollectionBonucesCityInfo() const {
  EnhancementInfoPopUp::ShowCityInfo(_viewModel.cityName);
}

void WeeklyChallengeScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &WeeklyChallengeScreen::_view)
      .Field("localization", &WeeklyChallengeScreen::_localization);
}

}  // namespace zr
