/*
 * Lets the player choose a class and a difficulty of the daily challenge and start the race by
 * hand or automatically. OnShow settles which race is selected and connects the view, and
 * RepaintAsync turns the selection into the view model that is painted. Choices and a new day
 * change the selection through SetSelectedRace, which also remembers it for the next time the
 * screen is made. Both kinds of start pass AcceptRaceClick and then StartRace, which notes what is
 * being started before it hands over to the manager.
 */
#include "ui/screens/challenges/daily/daily_challenge_screen.h"

#include "foundation/time/late_callback.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/features/features_locker.h"
#include "meta/tutorial/tutorial_manager.h"
#include "schema/types/ads_calls.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/events.h"
#include "server/calls/race_calls.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/screens/challenges/daily/daily_challenge_view.h"
#include "ui/screens/garage/car_list/car_list_screen.h"
#include "ui/screens/garage/enhancement/enhancement_info_popup.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/screens/race_entry/fuel_popup.h"
#include "ui/screens/race_entry/start_page.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {

template struct Registered<DailyChallengeScreen>;

namespace {

// It outlasts the screen, which goes with the garage's scene for every race.
struct DailyChallengeMemory {
  DailyChallengeScreen::RaceData lastSelectedRaceData;
  // Written by StartRace and read on the way back, to tell whether the race opened the next
  // difficulty.
  DailyChallengeScreen::StartRaceData lastStartedRaceData;
};

DailyChallengeMemory& Remembered() { return WorldState<DailyChallengeMemory>(); }
void ShowToast(const std::string& text) { NotificationService::Instance()->ShowMessage(text, true); }

}  // namespace

DailyChallengeManager& DailyChallengeScreen::DcManager() { return *DailyChallengeManager::Instance(); }
const DailyRacePtr& DailyChallengeScreen::SelectedDailyChallengeRace() {
  return MenuSelection::Current().dailyChallengeRace;
}
void DailyChallengeScreen::SetSelectedDailyChallengeRace(DailyRacePtr race) {
  MenuSelection::Current().dailyChallengeRace = std::move(race);
}
// While this is set, AcceptRaceClick turns race taps down. It is set on the way to the car screens
// and during the check before a race.
bool DailyChallengeScreen::WaitForCarSelect() {
  return MenuSelection::Current().isWaitingForDailyChallengeCar;
}
void DailyChallengeScreen::SetWaitForCarSelect(bool waits) {
  MenuSelection::Current().isWaitingForDailyChallengeCar = waits;
}

// --- showing and leaving ---

void DailyChallengeScreen::OnShow(bool) {
  using T = DailyChallengeScreen;
  SetWaitForCarSelect(false);  // not with a repaint, which may come while a popup with advice is open
  SetSelectedRaceOnShow();
  _view->Init({.goToCars = &GoToCars,
               .onCollectionBonucesCityInfo = [this] { OnCollectionBonucesCityInfo(); },
               .onLockedDifficulty = [this] { OnLockedDifficulty(); },
               .onSelectDifficulty = std::bind_front(&T::OnSelectDifficulty, this),
               .onCollectionBonucesRewardInfo = &OnCollectionBonucesRewardInfo,
               .onTimeEnds = [this] { OnTimeEnds(); },
               .onLockedClass = std::bind_front(&T::OnLockedClass, this),
               .onSelectClass = std::bind_front(&T::OnSelectClass, this),
               .onLockedRace = [this] { OnLockedRace(); },
               .onRace = [this] { OnRace(); },
               .onLockedAutoRace = [this] { OnLockedAutoRace(); },
               .onAutoRace = [this] { OnAutoRace(); }});
  // The helper gets the address, so it sees later changes to the flag without another Init.
  _viewModelHelper.Init(&Remembered().lastStartedRaceData);
  // Once true it stays true until OnDisabled, even if the feature no longer counts as newly
  // unlocked when the screen is shown again.
  _isTutorial = _isTutorial || FeaturesLocker::IsNewUnlock(Feature::Events);
  if (!IsRepaint()) StartRepaintAsync();
  DcManager().ResetNotification();
}

Routine DailyChallengeScreen::RepaintAsync() {
  _viewModelHelper.UpdateModel(_viewModel, SelectedDailyChallengeRace(), *_localization, _isTutorial);
  _view->Repaint(_viewModel);
  // The page is also painted anew while a race is starting, before anything can be unlocked.
  const DailyClassPtr races =
      SelectedDailyChallengeRace() ? SelectedDailyChallengeRace()->classRaces.lock() : nullptr;
  StartRaceData& started = Remembered().lastStartedRaceData;
  // The flag goes only after UpdateModel has had the chance to see it together with the unlocked
  // difficulty. Cleared any earlier, the unlock animation would be lost. If the class's table is
  // gone, the flag is left alone.
  if (races && started.HasUnlockedNext(*races)) started.tryShowDifficultyUnlockAnim = false;
  co_return;
}

void DailyChallengeScreen::OnEnabled() {
  DailyChallengeManager::onNewDay.Add(this, &DailyChallengeScreen::OnNewDay);
  // A fresh guard, so that a tap from before the screen was disabled doesn't hold up the first one
  // afterwards.
  _raceClicks = {};
}

void DailyChallengeScreen::OnDisabled() {
  DailyChallengeManager::onNewDay.Remove(this, &DailyChallengeScreen::OnNewDay);
  _isTutorial = false;
  if (_view) _view->ResetView();
  _viewModelHelper.Reset();
}

void DailyChallengeScreen::HandleBackPressed(OnComplete onComplete) {
  // Only the current selection is dropped. The remembered class and difficulty stay, so the next
  // OnShow can find the same race again.
  ClearSelection();
  SimpleScreen::HandleBackPressed(std::move(onComplete));
}

// --- choosing ---

// The race is always looked up anew, because the manager may have made another table since it was chosen.
void DailyChallengeScreen::SetSelectedRaceOnShow() {
  // Midnight may have passed during the race that leads back here.
  const auto find = [](const RaceData& race) {
    // A class that isn't on offer today gives null, which SetSelectedRace turns into the default
    // race.
    return DcManager().IsOnOffer(race.carClass)
               ? DcManager().GetRaceByClassAndDifficulty(race.carClass, race.difficulty)
               : nullptr;
  };
  // The pointer form of any_cast gives null, not an exception, when the context is empty or holds
  // another type.
  const RaceData* linked = std::any_cast<RaceData>(&ContextObject());
  const DailyRacePtr linkedRace = linked ? find(*linked) : nullptr;
  // The linked data lies inside the context object, so it may be cleared only after the lookup
  // above. Clearing it makes a link count once; otherwise each later OnShow would select that race
  // again.
  SetContextObject({});

  RaceData& last = Remembered().lastSelectedRaceData;
  // A race that is still selected is newer than the remembered one and replaces it before the
  // lookup.
  if (SelectedDailyChallengeRace()) last.Set(SelectedDailyChallengeRace().get());
  const DailyRacePtr race = linkedRace ? linkedRace : find(last);
  const DailyClassPtr races = race ? race->classRaces.lock() : nullptr;
  // If the last start opened a further difficulty in this class, the selection moves on to it. Say
  // two difficulties were open and the second was won: the third is now selected, even if a link
  // named another race of the class.
  const bool leadsOn = races && Remembered().lastStartedRaceData.HasUnlockedNext(*races);
  SetSelectedRace(leadsOn ? races->GetMaxUnlockedDifficultyRace() : race);
}

void DailyChallengeScreen::SetSelectedRace(DailyRacePtr race) {
  // Null stands for "no preference" throughout, so callers can pass a failed lookup straight on.
  SetSelectedDailyChallengeRace(race ? std::move(race) : DcManager().GetDefaultRace());
  Remembered().lastSelectedRaceData.Set(SelectedDailyChallengeRace().get());
}

void DailyChallengeScreen::ClearSelection() {
  SetSelectedDailyChallengeRace(nullptr);
  SetWaitForCarSelect(false);
}

// Every login brings a new table, too. The lesson keeps its race even on a day that offers another class.
void DailyChallengeScreen::OnNewDay() {
  const DailyRacePtr selected = SelectedDailyChallengeRace();
  const bool isKept = selected && (_isTutorial || DcManager().IsOnOffer(selected->Class()));
  // The kept race is looked up by id, because the old pointer belongs to the table that was
  // replaced. During the lesson the offer isn't asked about, and no repaint follows.
  SetSelectedRace(isKept ? DcManager().GetRaceById(selected->id) : nullptr);
  if (!_isTutorial) StartRepaintAsync();
}

void DailyChallengeScreen::OnSelectDifficulty(const std::string& raceId) {
  SetSelectedRace(DcManager().GetRaceById(raceId));
  StartRepaintAsync();
}

void DailyChallengeScreen::OnSelectClass(schema::CarClass carClass) {
  // The difficulty chosen in the previous class isn't carried over; the manager's default for the
  // new class applies.
  SetSelectedRace(DcManager().GetDefaultRace(carClass));
  StartRepaintAsync();
}

void DailyChallengeScreen::OnLockedDifficulty() const { ShowToast(_localization->lockedDifficultyText); }
void DailyChallengeScreen::OnLockedAutoRace() const { ShowToast(_localization->lockedAutoRaceText); }

void DailyChallengeScreen::OnLockedClass(schema::CarClass carClass) const {
  // The helper's day counts from Monday as 0, while DayOfWeek counts from Sunday as 0. Adding to a
  // weekday wraps round: 2 gives Wednesday, encoded as 3, and 6 gives Sunday, encoded as 0.
  const std::chrono::weekday day =
      std::chrono::Monday + std::chrono::days(DailyChallengeHelper::GetDayOfTheWeekForClass(carClass));
  ShowToast(Format(Localize(_localization->lockedChallengeText), Localize(ToText(carClass)),
                   _localization->dayOfWeekLocalization.GetLocalize(DayOfWeek(day.c_encoding()))));
}

void DailyChallengeScreen::OnLockedRace() const {
  ShowToast(Format(Localize(_localization->lockedRaceText), _viewModel.carViewModel.requiredClass));
}

void DailyChallengeScreen::GoToCars(bool toWorkshop) {
  const DailyRacePtr race = SelectedDailyChallengeRace();
  if (!race || !CarListScreen::CanBeOpened()) return;
  // Set only after the checks above, since it blocks race taps until OnShow clears it. Set before
  // them, it would block the button although no other screen had opened.
  SetWaitForCarSelect(true);
  if (toWorkshop) return void(UpgradeScreen::Open(server::CurrentCarBaseId()));
  CarListScreen::OpenForEvents(schema::CarClass::None, race->gameEventPrefab->recommendedRank,
                               RankDeltaSettings::RaceType::DailyChallenge, race->Class(), {}, {});
}

void DailyChallengeScreen::OnCollectionBonucesCityInfo() const {
  EnhancementInfoPopUp::ShowCityInfo(_viewModel.cityName);
}
void DailyChallengeScreen::OnCollectionBonucesRewardInfo() { EnhancementInfoPopUp::ShowEconomyInfo(); }

// --- racing ---

bool DailyChallengeScreen::AcceptRaceClick() {
  // Accept has to come last because it records the time. A tap that is refused for another reason
  // then doesn't start the cooldown.
  return !WaitForCarSelect() && SelectedDailyChallengeRace() && _raceClicks.Accept();
}

void DailyChallengeScreen::OnRace() {
  if (!AcceptRaceClick()) return;
  SetStartPage(*this);
  // The lesson's race skips both the ticket check and the check before the race.
  if (_isTutorial && !TutorialManager::IsBlockSkipped(DynamicTutorialBlockType::Challenges))
    return StartRace([] { DcManager().StartTutorialRace(SelectedDailyChallengeRace()); });
  // The tickets are read from the profile now, as the model's enoughTickets dates from the last
  // repaint.
  if (Profile::Instance()->Tickets().Current() < _viewModel.ticketsCount) return FuelPopup::Open(true);

  // Keeps further taps out while the check runs, and its callback lifts the block before starting.
  // The callbacks capture nothing, so they don't depend on this screen object and take the race
  // that is selected when they run.
  SetWaitForCarSelect(true);
  BeforeRacePopup::CheckDailyChallengeRace(*SelectedDailyChallengeRace(), [] {
    SetWaitForCarSelect(false);
    StartRace([] { DcManager().StartRace(SelectedDailyChallengeRace()); });
  });
}

void DailyChallengeScreen::OnAutoRace() {
  if (!AcceptRaceClick()) return;
  if (!_viewModel.enoughAutoraceTickets)
    return ShopScreenWithTabs::Open(ShopScreenWithTabs::CenteredOn::Tickets);
  StartRace([this] {
    DcManager().CompleteAutoRace(SelectedDailyChallengeRace(),
                                 LateCallback<>(this, [this] { ShowAutoRaceResult(); }));
  });
}

void DailyChallengeScreen::StartRace(const std::function<void()>& action) {
  const DailyRacePtr& race = SelectedDailyChallengeRace();
  const DailyClassPtr races = race ? race->classRaces.lock() : nullptr;
  StartRaceData& started = Remembered().lastStartedRaceData;
  started.data.Set(race.get());
  // Only a race at the hardest open difficulty can open the next one: with two open, starting the
  // first gives false and the second true. This must be worked out before the action, because a
  // win could raise MaxDifficulty and the comparison would then fail.
  started.tryShowDifficultyUnlockAnim = races && races->MaxDifficulty() == race->difficulty;
  action();
}

void DailyChallengeScreen::ShowAutoRaceResult() {
  using enum RewardsScreen::RewardType;
  const bool offersTriple = DcManager().TripleRewardsLeft() > 0;
  const auto repaint = [this] {
    // The rewards screen may close when this one is no longer showing, and then there is nothing
    // to repaint.
    if (IsActiveAndEnabled()) StartRepaintAsync();
  };
  // Needs the response of a completed auto race on the manager's current race, so this may run
  // only from CompleteAutoRace's callback.
  RewardsScreen::Open({.rewards = DcManager().CurrentRace()->autoResultResponse->rewards,
                       .rewardType = offersTriple ? AdsX3 : Congrats,
                       .onCollect = LateCallback<>(this, repaint),
                       .onAdSuccessShown = offersTriple ? &OnAutoRaceAdSuccessShown : nullptr,
                       .filterCars = false});
}

void DailyChallengeScreen::OnAutoRaceAdSuccessShown(std::function<void(const ItemList&)> onSuccess,
                                                    std::function<void(const std::exception*)> onDone) {
  server::ClaimRaceAdRewards({.raceId = DcManager().CurrentRace()->id})
      .OnResult([=](const schema::TClaimRaceAdRewardsResponse& reply) {
        // Called before the code is checked, so the caller's wait ends even when the server
        // refuses the claim. Null means that the call itself didn't fail; the rewards follow
        // through onSuccess, and only for an ok.
        onDone(nullptr);
        if (reply.code != schema::TClaimRaceAdRewardsResponseCode::ok) return;
        // The progress is brought up to date first, so whatever onSuccess sets off already sees
        // the new state.
        if (reply.dailyChallegeState) DcManager().UpdateProgress(reply.dailyChallegeState);
        onSuccess(reply.rewards);
      })
      .OnError([onDone](const std::exception& error) { onDone(&error); });
}

void DailyChallengeScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &DailyChallengeScreen::_view)
      .Field("localization", &DailyChallengeScreen::_localization);
}

}  // namespace zr
