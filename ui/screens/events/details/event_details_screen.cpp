/*
 * Runs the details screen of one event: it shows the rewards by tab, checks the player's current
 * car against the limits and starts the race. The selected event and the wait for a car live in
 * MenuSelection, outside the screen, and the title and limits blocks read the same selection.
 * OnEnabled settles on an event and wires the controls; OnShow refreshes the event and paints,
 * with the car following a frame later in RepaintCar. The race button may lead through a warning
 * or a popup, but each way ends in StartRace, which _isStartingRace guards against a second start.
 */
#include "ui/screens/events/details/event_details_screen.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/race_settings.h"
#include "foundation/time/late_callback.h"
#include "foundation/time/unbiased_time.h"
#include "foundation/upward/features.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_event_goals.h"
#include "meta/events/game_events_manager.h"
#include "meta/features/features_locker.h"
#include "meta/offers/offers_helper.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/controls/button.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "schema/enumerations/achievements.h"
#include "schema/enumerations/cars.h"
#include "schema/types/events.h"
#include "server/cars/car_limitations.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/screens/events/common/event_goals.h"
#include "ui/screens/events/common/event_images.h"
#include "ui/screens/events/common/event_reward_item.h"
#include "ui/screens/events/details/event_details_blocks.h"
#include "ui/screens/garage/car_cards/car_list_card_view.h"
#include "ui/screens/garage/car_list/car_list_screen.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/screens/race_entry/start_page.h"

namespace zr {

namespace {

// While this is false, RepaintCar offers something just when the current car isn't allowed.
struct EventOfferRequest {
  bool isDue = false;
};

// Looked up anew on each call, so a change of car is seen without telling this screen.
Profile::CarPtr CarForEvent() { return Profile::Instance()->Fleets().CurrentFleet().CurrentCar(); }

}  // namespace

// These accessors return references, so assigning to the result changes the shared state itself.
GameEventPtr& EventDetailsScreen::SelectedGameEvent() { return MenuSelection::Current().gameEvent; }
bool& EventDetailsScreen::WaitForCarSelect() { return MenuSelection::Current().isWaitingForEventCar; }
bool& EventDetailsScreen::NeedToShowOfferPopup() { return WorldState<EventOfferRequest>().isDue; }

void EventDetailsScreen::Open(GameEventPtr event) {
  SelectedGameEvent() = std::move(event);
  // A null event still replaces the selection, but the screen isn't opened for it.
  if (SelectedGameEvent()) SimpleScreen::Open();
}

void EventDetailsScreen::OpenChampionshipEvent() {
  Open(GameEventsManager::Instance()->GetChampionshipEvent());
}

// --- coming and going ---

void EventDetailsScreen::OnEnabled() {
  _isStartingRace = false;  // also when a popup started one after this screen had closed with its event
  GameEventPtr& event = SelectedGameEvent();
  // An event that is already selected wins over the linked one, and the championship is the last
  // resort. The pointer form of any_cast gives null for a context of another type instead of
  // throwing. As `event` is a reference, these assignments set the shared selection.
  if (const auto* linked = std::any_cast<GameEventPtr>(&ContextObject()); linked && !event) event = *linked;
  if (!event) event = GameEventsManager::Instance()->GetChampionshipEvent();
  SetActiveSafe(_contentHolders, false);
  _raceButton->onClick.Add(this, &EventDetailsScreen::OnRaceButton);
  // The offer button is optional, so it is tested before it is wired. Its action asks for the car
  // at the moment of the click.
  if (_offerButton)
    UIHelper::SetAction(_offerButton, this,
                        [] { OffersHelper::TryShowExclusiveOffer(CarForEvent()->BaseId(), false); });
  if (event) InitTabs(*event->EventPrefab());
}

void EventDetailsScreen::OnShow() {
  GameEventsManager& events = *GameEventsManager::Instance();
  // The manager is asked by id for a current object, because the selected one may be outdated. It
  // can answer with another event or with none.
  const GameEventPtr event =
      events.GetUpdatedActiveGameEvent(SelectedGameEvent() ? SelectedGameEvent()->Id() : "");
  if (!event) return Hide();
  // This has to be worked out before the selection is overwritten on the next line.
  const bool isAnother = !SelectedGameEvent() || SelectedGameEvent()->Id() != event->Id();
  SelectedGameEvent() = event;
  // The tabs are set up again just for another event, so a return to the same one keeps the tab
  // the player chose. It must precede RepaintRewards, which paints the tab in _filter.
  if (isAnother) InitTabs(*event->EventPrefab());
  _picture->Repaint(*event->EventPrefab());
  _title->Repaint(event);
  if (!IsActiveAndEnabled() || !SelectedGameEvent()) return;  // the title has found the event over
  RepaintRewards();
  events.OnEventsScreenOpen();
  StartRoutine(RepaintCar());
  event->SetViewed();
}

void EventDetailsScreen::OnFrame() {
  _timer += Time::Delta();
  const GameEventPtr event = SelectedGameEvent();
  // The checks below run about once a second. The timer is reset after this test, so time without
  // an event still counts towards the next check.
  if (_timer <= 1 || !event) return;
  _timer = 0;
  // _ticketsCount holds the balance last painted, so the label is rewritten when the balance has
  // changed.
  if (Profile::Instance()->Tickets().Current() != _ticketsCount) RepaintTickets();
  // With an end at 1000, the screen stays at 999, where one second is left, and hides at 1000.
  if (!event->IsEndless() && event->EndsAtSeconds() - UnbiasedTime::ToUnixSeconds() < 1) Hide();
}

void EventDetailsScreen::HandleBackPressed(OnComplete onComplete) {
  // Clearing the selection first lets the next opening start from its link or the championship
  // instead of this event.
  ClearSelection();
  SimpleScreen::HandleBackPressed(std::move(onComplete));
}

void EventDetailsScreen::OnDisabled() {
  // OnEnabled subscribes again through InitTabs and its own Add, so these removals keep one press
  // from being handled twice. The references are tested because the controls may be gone by now.
  for (const Ref<ToggleBase>& tab : Tabs())
    if (tab) tab->OnToggle.Remove(this, &EventDetailsScreen::OnTabToggled);
  if (_raceButton) _raceButton->onClick.Remove(this, &EventDetailsScreen::OnRaceButton);
  // The limits stay hidden until RepaintCar has judged the car for the next showing, so an old
  // verdict isn't seen.
  SetActiveSafe(_limits, false);
}

void EventDetailsScreen::ClearSelection() {
  SelectedGameEvent() = nullptr;
  WaitForCarSelect() = false;
}

// --- rewards ---

// The first tab that has rewards is chosen, and the empty ones are hidden.
void EventDetailsScreen::InitTabs(const schema::TGameEventPrefab& record) {
  // The order must match both Tabs() and the values of FilterTypes, since one index serves all
  // three. An event with placeReward but no raceGoalIds starts on Rank and hides the first tab. If
  // all are empty, the filter falls to Position.
  const bool hasRewards[] = {!record.raceGoalIds.empty(), !record.placeReward.empty(),
                             !record.placeAbsReward.empty()};
  _filter = hasRewards[0] ? FilterTypes::Solo : hasRewards[1] ? FilterTypes::Rank : FilterTypes::Position;
  for (int i = 0; const Ref<ToggleBase>& tab : Tabs()) {
    tab->ToggleData = FilterTypes(i);
    tab->SetIsOn(FilterTypes(i) == _filter);
    // InitTabs can run from OnEnabled and again from OnShow, so the old subscription is removed
    // before one is added.
    tab->OnToggle.Remove(this, &EventDetailsScreen::OnTabToggled);
    if (hasRewards[i]) tab->OnToggle.Add(this, &EventDetailsScreen::OnTabToggled);
    // The index moves on here, so this must remain the last use of it in the loop.
    SetActiveSafe(tab, hasRewards[i++]);
  }
}

void EventDetailsScreen::OnTabToggled(bool, const std::any& filter) {
  // InitTabs stored a FilterTypes in ToggleData, and this cast relies on that exact type: it
  // throws for anything else.
  _filter = std::any_cast<FilterTypes>(filter);
  RepaintRewards();
}

void EventDetailsScreen::RepaintRewards() {
  const GameEventPtr event = SelectedGameEvent();
  if (!event) return;
  SetActiveSafe(_rewards, false);
  // The cards are rebuilt rather than reused, so references from AddReward don't outlive this
  // call.
  DestroyAndClear(_rewards);
  for (int i = 0; const Ref<ToggleBase>& tab : Tabs()) tab->SetIsOn(FilterTypes(i++) == _filter);
  switch (_filter) {
    case FilterTypes::Solo: return RepaintSoloRewards(event);
    case FilterTypes::Rank: return RepaintRankRewards(*event);
    case FilterTypes::Position: return RepaintPositionRewards(*event);
  }
}

// Copies the prefab under the holder and records it in _rewards, by which RepaintRewards later
// removes it. The returned reference is to the card, not to the slot in the vector, so adding more
// cards doesn't invalidate it.
EventRewardItem& EventDetailsScreen::AddReward(Ref<EventRewardItem> prefab, Ref<SceneObject> holder) {
  SetActiveSafe(_rewards.emplace_back(Copy(prefab, holder)), true);
  return *_rewards.back();
}

void EventDetailsScreen::RepaintSoloRewards(const GameEventPtr& event) {
  EventGoals::Records goals = EventGoals::WithCards(*event);
  // Complete goals move to the end and both groups keep their order: with A and C complete, A B C
  // D becomes B D A C.
  std::ranges::stable_partition(goals,
                                [&](const auto& goal) { return !EventGoals::IsComplete(*event, *goal); });
  for (const auto& goal : goals) {
    EventRewardItem& card = AddReward(_rewardSoloItemPrefab, _rewardsSoloHolder);
    // The tutorial race shows a goal's first reward, other events the next one due. As a goal is
    // passed, the 0 and the flags after it don't affect the text.
    if (GameEventsManager::IsTutorialEventRace(event))
      card.RepaintTutorial(EventGoals::FirstReward(*goal), goal.get(), *event, 0, false);
    else
      card.Repaint(EventGoals::NextReward(*goal, *event), goal.get(), *event, 0, false, true);
  }
}

// A bracket names its best percentage, and reaches to where the next one begins.
void EventDetailsScreen::RepaintRankRewards(const ActiveGameEvent& event) {
  const schema::TGameEventPrefab& record = *event.EventPrefab();
  for (int next = 1; const std::string& reward : record.placeReward) {
    // With percentages 1, 6 and 11, the first reward reaches to 5, the second to 10 and the last,
    // with no bracket after it, to 100.
    const int worst = next < std::ssize(*record.placePercent) ? At(*record.placePercent, next) - 1 : 100;
    AddReward(_rewardRankItemPrefab, _rewardsRankHolder).Repaint(reward, nullptr, event, worst, false, false);
    ++next;
  }
}

void EventDetailsScreen::RepaintPositionRewards(const ActiveGameEvent& event) {
  const std::vector<int32_t>& places = *event.EventPrefab()->placeAbs;
  for (int i = 0; const std::string& reward : event.EventPrefab()->placeAbsReward) {
    const int place = At(places, i);
    // A place is named on its own when it is small enough, or directly follows the one before: 11
    // after 10 is specific, while 50 after 11 is the end of a range unless _maxSpecificPlace
    // covers it.
    const bool isSpecific = place <= _maxSpecificPlace || (i > 0 && std::abs(place - At(places, i - 1)) < 2);
    AddReward(_rewardPositionItemPrefab, _rewardsPositionHolder)
        .Repaint(reward, nullptr, event, place, true, isSpecific);
    ++i;
  }
}

// --- the car ---

Routine EventDetailsScreen::RepaintCar() {
  // The selection may change during this wait, so the event is read after it and tested again.
  co_await NextFrame();
  const GameEventPtr event = SelectedGameEvent();
  if (!event) co_return;
  const Profile::CarPtr car = CarForEvent();
  const bool carAllowed = IsCarAllowed(event->CarLimitations(), *car);
  // The exchange uses up the request whether or not the car is allowed, so one request leads to
  // one search at most.
  if (const bool searchParts = std::exchange(NeedToShowOfferPopup(), false); searchParts || !carAllowed)
    OffersHelper::TryShowExclusiveOffer(car->BaseId(), searchParts);
  _limits->Repaint(carAllowed);
  // RecoverFromRefusal relies on this line to switch the button back on, and clears
  // _isStartingRace beforehand.
  _raceButton->interactable = carAllowed && !_isStartingRace;

  CarListService& cars = CarListService::Instance();
  // The condition is set before the description is requested from the same service, so that the
  // card is described for this event.
  cars.SetCondition(
      {.raceMode = schema::TRaceMode::Event, .recommendedCarClass = event->ClassRecommendation()});
  _carItemV2->Repaint(cars.GetCarDescription(*car), [](schema::CarBaseId) { ChooseCar(); });
  RepaintTickets();
  // Ends the wait begun by ChooseCar or by the popup check; until then OnRaceButton goes no
  // further.
  WaitForCarSelect() = false;
}

// Callers must have checked that an event is selected. The label shows the cost, not the balance,
// and a balance equal to the cost is enough. The stored count is what OnFrame compares with.
void EventDetailsScreen::RepaintTickets() {
  const int cost = SelectedGameEvent()->EventPrefab()->costInTickets;
  _ticketsCount = Profile::Instance()->Tickets().Current();
  _ticketsLabel->text = EventGoals::TicketsText(_ticketsCount >= cost, std::to_string(cost));
}

void EventDetailsScreen::ChooseCar() {
  const GameEventPtr event = SelectedGameEvent();
  if (!event || !CarListScreen::CanBeOpened()) return;
  // Set just once the list can be opened; otherwise the race button would wait for a choice that
  // can't be made.
  WaitForCarSelect() = true;
  CarListScreen::OpenForEvents(event->ClassRecommendation(), -1, RankDeltaSettings::RaceType::None,
                               event->ClassLimitation(), event->TierLimitation(), event->ModelsLimitation());
}

// --- the race ---

bool EventDetailsScreen::CanObtainReward(const ActiveGameEvent& event) {
  if (event.IsChampionship()) return true;  // its final standing pays as well
  for (const auto& goal : RewardsManager::GetEventRaceGoals(*event.EventPrefab())) {
    const ActiveGameEventGoal* active = EventGoals::Active(event, *goal);
    if (goal->reward.empty())
      EventGoals::LogNoRewards(*goal);
    else if (active && active->HasRewardsLeft() && CarIsValidForGoal(*CarForEvent(), *goal))
      return true;
  }
  return false;
}

// Checks the goal's own limit, apart from the event's limits that gate the race button. Kinds not
// listed here don't restrict the car.
bool EventDetailsScreen::CarIsValidForGoal(const OwnedCar& car, const schema::TGameEventRaceGoal& goal) {
  switch (*goal.carLimitation) {
    case schema::TCarLimitation::CarModel: return car.data->model == *goal.allowedCarModel;
    case schema::TCarLimitation::CarRarity: return car.data->rarity == *goal.allowedCarRarity;
    case schema::TCarLimitation::CarClass: return car.data->carClass == *goal.allowedCarClass;
    default: return true;
  }
}

// A popup that is cancelled shows this screen again, whose repaint switches the button back on.
void EventDetailsScreen::OnRaceButton() {
  const GameEventPtr event = SelectedGameEvent();
  if (_isStartingRace || !event) return;
  // The button goes off before the branches below, so it can't be pressed again while a popup is
  // up.
  _raceButton->interactable = false;
  if (WaitForCarSelect()) return;
  // The warning calls StartRace itself if the player goes on, so nothing is started here.
  if (!CanObtainReward(*event)) return EventNoRewardWarning::Show();
  // The popup check is skipped for the tutorial race, and while leagues are locked or newly
  // unlocked.
  if (GameEventsManager::IsTutorialEventRace(event) || !FeaturesLocker::IsUnlocked(Feature::Leagues) ||
      FeaturesLocker::IsNewUnlock(Feature::Leagues))
    return StartRace();
  // Marks the popup as pending. The callback clears the mark before it starts the race; after a
  // cancel RepaintCar does.
  WaitForCarSelect() = true;
  BeforeRacePopup::CheckEventRace(LateCallback<>(this, [this] {
    WaitForCarSelect() = false;
    StartRace();
  }));
}

void EventDetailsScreen::StartRace() {
  // The event is tested first, so a call without one doesn't set the flag. The exchange turns away
  // a second call while a start is under way.
  if (!SelectedGameEvent() || std::exchange(_isStartingRace, true)) return;
  _raceButton->interactable = false;
  // The warning can call this while the screen is inactive, where no routine is started; OnEnabled
  // then resets the flag. The routine waits a frame before it looks, so it can be started ahead of
  // the request below.
  if (IsActiveAndEnabled()) StartRoutine(RecoverFromRefusal());
  SetStartPage(*this);
  GameEventsManager::Instance()->TryToStartRace(SelectedGameEvent());
}

// The manager doesn't tell of a refusal or a lost request.
Routine EventDetailsScreen::RecoverFromRefusal() {
  co_await NextFrame();
  co_await While(NetworkServiceManager::IsAwaitingServer);
  // Loading means that the race is on its way, so the flag stays set and the button stays off.
  if (LoadingSceneManager::IsLoading()) co_return;
  _isStartingRace = false;
  co_await RepaintCar();
}

void EventDetailsScreen::Describe(FieldTable& table) {
  // The base class binds its own fields first; this class then adds its own.
  BaseScreen::Describe(table);
  using T = EventDetailsScreen;
  table.Field("raceButton", &T::_raceButton).Field("offerButton", &T::_offerButton, "none");
  table.Field("carItemV2", &T::_carItemV2)
      .Field("picture", &T::_picture)
      .Field("title", &T::_title)
      .Field("limits", &T::_limits);
  table.Field("soloToggle", &T::_soloToggle).Field("rankToggle", &T::_rankToggle);
  table.Field("posToggle", &T::_posToggle).Field("rewardSoloItemPrefab", &T::_rewardSoloItemPrefab);
  table.Field("rewardRankItemPrefab", &T::_rewardRankItemPrefab);
  table.Field("rewardPositionItemPrefab", &T::_rewardPositionItemPrefab);
  table.Field("rewardsSoloHolder", &T::_rewardsSoloHolder);
  table.Field("rewardsRankHolder", &T::_rewardsRankHolder);
  table.Field("rewardsPositionHolder", &T::_rewardsPositionHolder);
  table.Field("contentHolders", &T::_contentHolders).Field("maxSpecificPlace", &T::_maxSpecificPlace);
  table.Field("ticketsLabel", &T::_ticketsLabel);
}
template struct Registered<EventDetailsScreen>;

// --- the warning ---

void EventNoRewardWarning::OnEnabled() {
  UIHelper::SetAction(_nextBtn, this, [] {
    Hide();  // first, because the start may put the wait popup on top
    // The details screen may not be active at this moment, which StartRace allows for.
    ScreenController::Instance().GetScreen<EventDetailsScreen>()->StartRace();
  });
  UIHelper::SetAction(_cancelBtn, this, &Hide);
  UIHelper::SetAction(_closeBtns, this, &Hide);
}

// Drops the listeners of all the buttons that OnEnabled wires, so that the next showing starts
// without old ones. The vectors are copies, but their references lead to the same buttons.
void EventNoRewardWarning::OnDisabled() {
  for (const std::vector<Ref<Button>>& buttons : {_closeBtns, std::vector{_nextBtn, _cancelBtn}})
    for (const Ref<Button>& button : buttons)
      if (button) button->onClick.RemoveAll();
}

void EventNoRewardWarning::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("nextBtn", &EventNoRewardWarning::_nextBtn);
  table.Field("cancelBtn", &EventNoRewardWarning::_cancelBtn);
  table.Field("closeBtns", &EventNoRewardWarning::_closeBtns);
}
template struct Registered<EventNoRewardWarning>;

}  // namespace zr
