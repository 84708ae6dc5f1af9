/*
 * Runs the league's home screen: it shows the player's league, car, next trophy road goal and
 * possible boxes, and starts races. When enabled it paints the known league status or waits for a
 * new one, and each status that arrives goes through Repaint, which ends the wait. The check in
 * each frame follows the selected race, tells of a change of leagues and asks again once a season
 * has ended. What must survive the screen, such as the last league shown to the player, lives in a
 * state shared per world. A tutorial league is painted without any status.
 */
#include "ui/screens/leagues/home/league_screen.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/leagues/league_manager.h"
#include "meta/leagues/trophy_road.h"
#include "meta/registry/player_stats_service.h"
#include "meta/registry/services_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/core/world_state.h"
#include "platform/scene/frame.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/team_competition_manager.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/matchmaking.h"
#include "server/calls/matchmaking_calls.h"
#include "server/calls/race_calls.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "services/events/first_run/analytic_event_onboarding_step.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/upward/league_lootbox_mark.h"
#include "ui/screens/garage/car_cards/car_card_parts.h"
#include "ui/screens/garage/car_list/car_list_screen.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/leagues/home/league_promotion_screen.h"
#include "ui/screens/leagues/home/league_reward_widgets.h"
#include "ui/screens/leagues/modes/ui_race_goal.h"
#include "ui/screens/leagues/party/league_group_play.h"
#include "ui/screens/leagues/standings/leaderboards_screen.h"
#include "ui/screens/profile/profile_screen.h"
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/upward/lootbox_screens.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<LeagueScreenV4>;

namespace {

// What outlasts the screen.
struct LeagueScreenState : Living, LeagueLootboxMark {
  // Leagues count as online until the server says otherwise, so a race started before the answer
  // goes online.
  bool isOnlineLeaguesEnabled = true;
  bool hasNewLootbox = false;
  std::string prevLeagueId;  // in which the player knows himself to be
  std::shared_ptr<WaitPopupScreen::Timeout> waitingForStatusUpdate;

  void SetHasNewLootbox(bool hasNew) override { hasNewLootbox = hasNew; }
};

LeagueScreenState& Shared() { return WorldState<LeagueScreenState>(); }

// Offered anew at the start of each world, because the state belongs to one world. Code that knows
// just the LeagueLootboxMark interface reaches the flag this way.
const bool leagueScreenAnswersInEveryWorld =
    JoinFrame(FramePhase::WorldStart, [](World&) { Upward<LeagueLootboxMark>::Offer(&Shared()); });

// Gives the first milestone in the road's order that still lies ahead, or nothing at the end of
// the road.
std::optional<Roadmap::Milestone> GetNextRoadmapReward() {
  for (const Roadmap::Milestone& milestone : Roadmap::GetMilestonesList()) {
    // A league counts as ahead only if both its index and its trophies are above the player's:
    // with league 2 and 1200 cups, league 3 at 1500 does. A reward must be neither collected nor
    // reached, so one that waits to be collected is passed over.
    const bool isAhead =
        milestone.leaguePrefab
            ? LeagueManager::GetLeagueIndexById(*milestone.leaguePrefab->id) >
                      LeagueManager::CurrentLeagueIndex() &&
                  milestone.trophy > LeagueManager::Cups()
            : !Roadmap::IsMilestoneRewardCollected(milestone) && !TrophyRoad::WasReached(milestone.trophy);
    if (isAhead) return milestone;
  }
  return {};
}

std::string CupsText() { return UIFontSprite::CupString(std::to_string(LeagueManager::Cups())); }

}  // namespace

bool LeagueScreenV4::IsOnlineLeaguesEnabled() { return Shared().isOnlineLeaguesEnabled; }
bool LeagueScreenV4::HasNewLootbox() { return Shared().hasNewLootbox; }
void LeagueScreenV4::SetHasNewLootbox(bool hasNew) { Shared().hasNewLootbox = hasNew; }

// With the league's id cleared, the next status becomes the new starting point. Otherwise the next
// player could be told of a promotion from the league of the one before.
void LeagueScreenV4::ForgetPlayer() {
  SetHasNewLootbox(false);
  Shared().prevLeagueId.clear();
}

bool LeagueScreenV4::IsTutorialLeague() {
  return Tutorial().EnableTutorial() &&
         LeagueManager::Instance()->OfflineRaces().CanStartTutorialOfflineRace();
}

void LeagueScreenV4::OnCreated() {
  // The buttons get their listeners once for the screen's whole life, while the events in
  // OnEnabled are added and removed with each showing.
  playBtn->onClick.Add(this, &LeagueScreenV4::OnClickRace);
  leaderboardBtn->onClick.Add(this, &LeagueScreenV4::OpenLeaderboard);
  gotoTrophyRoadBtn->onClick.Add(this, &LeagueScreenV4::GotoTrophyRoad);
  changeCarButton->onClick.Add(this, &LeagueScreenV4::ChangeCar);
}

void LeagueScreenV4::OnEnabled() {
  SetActiveSafe(_buttonFrameTutorial, false);
  FriendGroup::onChanged.Add(this, &LeagueScreenV4::SetNameAndDescription);
  Profile::onProfileUpdate.Add(this, &LeagueScreenV4::RepaintCurrentPlayerInfo);
  // The answer changes only the shared state and doesn't touch the screen, so it may arrive after
  // the screen has closed.
  server::GetOnlineRacesEnabled().OnResult([](const schema::TOnlineRacesEnabledResponse& reply) {
    Shared().isOnlineLeaguesEnabled = *reply.onlineRacesEnabled;
    LogInfo("Update enabled leagues: {0}", *reply.onlineRacesEnabled ? "True" : "False");
  });
  // The tutorial leaves before the status event is joined and before a wait begins, so it can't be
  // sent back to the garage by a timeout.
  if (IsTutorialLeague()) return RepaintTutorial();

  // Hidden until RepaintLeague shows them, so no race can be started from here while the status is
  // unknown.
  SetActiveSafe(std::vector{playBtn, leaderboardBtn}, false);
  LeagueManager::onUpdateLeagueStatus.Add(this, &LeagueScreenV4::Repaint);
  LeagueManager& leagues = *LeagueManager::Instance();
  if (leagues.GetLeagueSlotManager().IsSlotSelected() && leagues.LeagueStatus())
    Repaint(*leagues.LeagueStatus());
  else
    StartWaitingForStatusUpdate();
}

void LeagueScreenV4::OnDisabled() {
  // The wait has to end with the screen, or its timeout would later take the player back to the
  // garage from somewhere else.
  StopWaitingForStatusUpdate();
  LeagueManager::onUpdateLeagueStatus.Remove(this, &LeagueScreenV4::Repaint);
  _coroutine.Stop();
  UnlockButtons();
  FriendGroup::onChanged.Remove(this, &LeagueScreenV4::SetNameAndDescription);
  Profile::onProfileUpdate.Remove(this, &LeagueScreenV4::RepaintCurrentPlayerInfo);
}

// --- waiting for the status ---

void LeagueScreenV4::OnFrame() {
  FollowRotation();
  // A status that is still to be replaced was never shown, so no promotion is told from there.
  if (!IsTutorialLeague() && !waitingForStatusUpdateCoroutine.IsRunning()) CheckAndShowPromotionPopup();
  constexpr float retryPause = 5;  // seconds; the server may answer with the ended season once more
  const auto& status = LeagueManager::Instance()->LeagueStatus();
  // The second in which the season ends still belongs to it. If it ends at 1000, the first
  // question goes out at 1001, and the next one at least 5 seconds later if the answer still names
  // an ended season.
  if (!status || *status->endsAtSeconds >= UnbiasedTime::ToUnixSeconds() || Time::Now() < _nextSeasonCheck)
    return;

  _nextSeasonCheck = Time::Now() + retryPause;
  StartWaitingForStatusUpdate();
}

void LeagueScreenV4::StartWaitingForStatusUpdate() {
  // Both OnEnabled and OnFrame may ask for a wait. The check keeps a single one going, so its
  // timeout isn't started over.
  if (!waitingForStatusUpdateCoroutine.IsRunning())
    waitingForStatusUpdateCoroutine = StartRoutine(WaitForStatusUpdate());
}

Routine LeagueScreenV4::WaitForStatusUpdate() {
  constexpr float waitPopupDelay = 2;  // seconds
  // Asks for the status, with a popup for waits longer than the delay. The answer doesn't come
  // back to this routine: it arrives as onUpdateLeagueStatus, and Repaint then stops the routine.
  Shared().waitingForStatusUpdate =
      WaitPopupScreen::TimeoutAware([](auto) { LeagueManager::Instance()->UpdateStatus(); }, waitPopupDelay);

  // In the game's time, which the notice of a lost race stops: the way back would take that notice away, and nobody could let
  // the time go on.
  co_await Seconds(waitingForStatusUpdateTimeout);
  // Reached only if no status has ended the wait in time. The popup is closed before the screens
  // are taken down to the garage.
  StopWaitingForStatusUpdate();
  ScreenController::Instance().PopScreenTo<GarageScreen>();
}

// May be called at any time and more than once: after an answer, on the timeout and when the
// screen closes. Both handles are emptied as they are taken, so a second call finds nothing to
// end.
void LeagueScreenV4::StopWaitingForStatusUpdate() {
  std::exchange(waitingForStatusUpdateCoroutine, {}).Stop();
  if (const auto timeout = std::exchange(Shared().waitingForStatusUpdate, nullptr)) timeout->Done();
}

// --- painting ---

void LeagueScreenV4::Repaint(const schema::TLeagueStatusResponse& leagueStatus) {
  StopWaitingForStatusUpdate();
  // A negative index means that the league isn't in the configuration. The screen is still painted
  // then, with an empty name, the label for no league and the icon of league_0.
  const int index = LeagueManager::GetLeagueIndexById(*leagueStatus.leagueId);
  RepaintLeague(index >= 0 ? LeagueManager::GetLeagueName(index) : "", index >= 0);
  RepaintRewards();
}

void LeagueScreenV4::RepaintTutorial() {
  // No status is needed here: the first league of the configuration lends its name, and an empty
  // configuration is painted as an unknown league.
  const bool hasLeagues = LeagueManager::LeaguesCount() > 0;
  RepaintLeague(hasLeagues ? LeagueManager::GetLeagueName(0) : "", hasLeagues);
  RepaintRewards();
}

void LeagueScreenV4::RepaintLeague(const std::string& name, bool isKnown) {
  leagueName->text = Localize(name);
  RepaintProgressBar();
  const LeaguePtr league = isKnown ? LeagueManager::CurrentLeague() : nullptr;
  IconManager::GetLeagueIconAsync(league ? *league->id : "league_0", IconInto(leagueLogo));
  SetActiveSafe(noLeagueLabel, !isKnown);
  SetNameAndDescription();

  // CheckAndStartRace switches the button off on the way to a race, so each painting has to make
  // it usable again.
  playBtn->interactable = true;
  SetActiveSafe(std::vector{playBtn, leaderboardBtn}, true);
  RepaintCurrentPlayerInfo();
}

void LeagueScreenV4::RepaintProgressBar() {
  const std::optional<Roadmap::Milestone> next = GetNextRoadmapReward();
  SetActiveSafe(_nextReward, next.has_value());
  SetActiveParent(_progressBar->Object(), next.has_value());
  // With 1200 cups and a goal of 1500 the text is the cups with their symbol, then "/1500".
  // Without a goal it is empty, and the picture and the bar are hidden as well.
  trophiesCollected->text = next ? Format("{0}/{1}", CupsText(), next->trophy) : "";
  if (!next) return;

  const std::vector<Roadmap::Milestone> road = Roadmap::GetMilestonesList();
  // The goal is looked up again in the list because the milestone before it is needed too. If
  // several have the same number of trophies, the first one is taken.
  const auto goal = std::ranges::find(road, next->trophy, &Roadmap::Milestone::trophy);
  _nextReward->Repaint(*goal);

  // The first milestone has none before it, so its stretch begins at 0.
  const int lower = goal == road.begin() ? 0 : std::prev(goal)->trophy, upper = goal->trophy;
  // The fill covers only the stretch between two milestones: 1200 cups between 1000 and 1500 give
  // 200 / 500 = 0.4. Two milestones at the same height would mean a division by zero and give 0
  // instead.
  const float fill =
      lower == upper ? 0 : Clamp01(float(LeagueManager::Cups() - lower) / float(upper - lower));
  _progressBar->fillAmount = fill;
  // A full bar is hidden. This happens when the cups already reach the goal's trophies.
  SetActiveSafe(_progressBar, fill < 1);
}

void LeagueScreenV4::SetNameAndDescription() {
  LeagueSlotManager& slots = LeagueManager::Instance()->GetLeagueSlotManager();
  const RaceEventPtr race = slots.GetCurrentRaceEvent();
  // Without a race the goal shown before stays, and FollowRotation goes on comparing with the race
  // remembered so far.
  if (!race) return;

  // FollowRotation compares this with the slot's current race to notice a change, so it must be
  // set whenever the goal is painted.
  _race = race;
  raceGoal->Repaint(race->goal.Impl());
  slots.SelectSlot(slots.GetSelectedSlot());  // a guest keeps the party's race after leaving it
}

// The selected slot may move on to its next track while the screen is open.
void LeagueScreenV4::FollowRotation() {
  // Only pointers are compared, which keeps the check cheap enough for each frame. Before the
  // first race has been painted there is nothing to follow.
  if (!_race || _race == LeagueManager::Instance()->GetLeagueSlotManager().GetCurrentRaceEvent()) return;
  SetNameAndDescription();
  // The party's panel shows the race as well, so it has to be painted again with it. It may be
  // absent from the screen.
  if (const Ref<LeagueGroupPlay> party = Object().GetInChildren<LeagueGroupPlay>()) party->Repaint();
}

void LeagueScreenV4::RepaintCurrentPlayerInfo() {
  // The name is free text, so its markup characters are escaped, or they could change the look of
  // the label.
  playerName->text = EscapeRichText(ServicesManager::GetPlayerStatsService()->PlayerNameForUI());
  cups->text = CupsText();

  const Profile::CarPtr car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  // Without a car the name and the cups are already painted, and the car's widgets stay as they
  // were.
  if (!car) return;
  const CarListCardDesc card = CarListService::Instance().GetCarDescription(*car);
  playerCar->Set(car->data);
  playerCarStars->Repaint(card.stars, false, card.canUpgradeStar);
  carRank->Set(*car);
  carClass->Set(car->data->carClass);
  carUpgradeAvailable->Set(card.partsHave, card.partsStarTarget, card.CanUpgrade());
}

std::vector<std::string> LeagueScreenV4::GetSortedBoxes() {
  // Sorted from the heaviest box to the lightest. The stable sort keeps the pool's order for equal
  // weights: A 10, B 50, C 50 become B, C, A, so the places don't swap between two paintings.
  LeagueManager::WeightedBoxes boxes = LeagueManager::GetRewardPoolBoxesWithWeight();
  std::ranges::stable_sort(boxes, std::greater(), &WeightedId<int>::value);

  std::vector<std::string> ids;
  for (const WeightedId<int>& box : boxes) ids.push_back(box.id);
  return ids;
}

void LeagueScreenV4::RepaintRewards() {
  // All places are hidden first and Repaint shows the filled ones again. With 2 boxes for 3 places
  // the last stays hidden; with 5 boxes only the 3 heaviest are shown.
  SetActiveSafe(possibleRewards, false);
  const std::vector<std::string> boxes = GetSortedBoxes();
  for (size_t i = 0; i < std::min(boxes.size(), possibleRewards.size()); ++i)
    possibleRewards[i]->Repaint(boxes[i]);
}

// In each frame, because a new league may become known below a popup, such as the one for a slow line, and whoever closes that
// may do so to start a race.
void LeagueScreenV4::CheckAndShowPromotionPopup() {
  const auto status = LeagueManager::Instance()->LeagueStatus();
  // The screen must be on top before the change is used up below. LeaguePromotionScreen::Open does
  // nothing under a popup, and the news would be lost.
  if (!status || !ScreenController::Instance().IsTop<LeagueScreenV4>()) return;
  // A reference, so the assignments below change the shared state and not a copy.
  std::string& prevLeagueId = Shared().prevLeagueId;
  // The first status only sets the starting point, so no change is told for a player whose earlier
  // league isn't known.
  if (prevLeagueId.empty()) prevLeagueId = *status->leagueId;

  const int current = LeagueManager::GetLeagueIndexById(*status->leagueId);
  const int previous = LeagueManager::GetLeagueIndexById(prevLeagueId);
  // Leagues that aren't in the configuration have no place in the order, and the promotion screen
  // couldn't paint them.
  if (current < 0 || previous < 0 || current == previous) return;
  // From index 1 to 2 is a promotion, from 2 to 1 a demotion. The exchange passes on the old id
  // and stores the new one at once, so the next frame finds no difference and the screen opens
  // only once.
  LeaguePromotionScreen::Open(previous < current, *status->leagueId,
                              std::exchange(prevLeagueId, *status->leagueId));
}

// --- boxes ---

void LeagueScreenV4::LootboxUpdate() {
  constexpr float instantBoxDelay = 1;  // seconds
  // The new box and the check for instant boxes share one routine, so a repeated call starts over
  // and doesn't show things twice.
  _coroutine.Stop();
  // The new box is shown at its button, so without one only the check for instant boxes is left.
  if (HasNewLootbox() && _lootboxButton)
    _coroutine = StartRoutine(ShowNewLootbox());
  else
    CheckInstantBoxesAfter(instantBoxDelay);
}

Routine LeagueScreenV4::ShowNewLootbox() {
  constexpr float animationDelay = 1, animationSeconds = 3;
  co_await Seconds(animationDelay);
  Upward<LootboxScreens>::Get().ShowLeagueNewLootbox(*_lootboxButton);
  // The check waits until the box's animation has had its time. It takes this routine's place in
  // _coroutine, so it has to stay the last step here.
  CheckInstantBoxesAfter(animationSeconds);
}

// Below a popup there is no need to: its end shows the page again.
void LeagueScreenV4::CheckInstantBoxesAfter(float seconds) {
  _coroutine = CoroutineStarter::InvokeAfterDelay(this, seconds, [] {
    if (ScreenController::Instance().IsTop<LeagueScreenV4>())
      Upward<LootboxScreens>::Get().OpenIfHaveInstantBox(false);
  });
}

// --- racing ---

void LeagueScreenV4::OnClickRace() {
  FriendGroup& party = *FriendGroup::Instance();
  // Only a player in a party has something to leave or confirm; all others go straight to the
  // checks before a race.
  if (!party.IsCreated()) return CheckAndStartRace();

  // The answer may come much later, so the party is asked for again here. It is left before the
  // race starts, because this button is for racing alone.
  const auto raceAlone = [this](bool isConfirmed) {
    if (!isConfirmed) return;
    FriendGroup::Instance()->LeaveGroup();
    CheckAndStartRace();
  };
  // The question is asked only if others are in the party. A party of one is left without a word.
  if (party.GetGroupSize() > 1)
    WarningPopup::AskPlayer(party.raceStartWarning.Localized()).Then(this, raceAlone);
  else
    raceAlone(true);
}

void LeagueScreenV4::CheckAndStartRace() {
  // Holds the button itself and not the screen, which may be gone by the time the checks are
  // passed. Switching the button off keeps a second tap from starting another race.
  BeforeRacePopup::CheckLeagueRace([button = playBtn] {
    if (button) button->interactable = false;
    GoToMatch(false);
  });
}

void LeagueScreenV4::GoToMatch(bool group) {
  using Handle = LoadingSceneManager::TypeHandle;
  LeagueManager& leagues = *LeagueManager::Instance();
  TeamCompetitionManager::Instance()->ClearTeams();
  // The cups are noted before the race can change them, so this has to come before any of the
  // starts below.
  leagues.SetLeagueRaceStartTrophies(LeagueManager::Cups());
  RaceEndController::SetMode(schema::TRaceMode::League);

  // The tutorial's race has its own event and runs locally. It returns before the selected slot's
  // race is read, which would replace that event.
  if (leagues.IsTutorial()) {
    constexpr int raceStepPart = 3;
    RaceEndController::SetTargetEvent(TutorialProcessor::Instance()->LeagueRace());
    LoadingSceneManager::StartGame(Handle::Local, SceneName::NY_BIG, "localhost");
    return AnalyticEventOnboardingStep::EndStep(TutorialStepName::Step4Leagues, false, raceStepPart);
  }

  // The event has to be set before any of the starts below, whether the race is online or offline.
  RaceEndController::SetTargetEvent(leagues.GetLeagueSlotManager().GetCurrentRaceEvent());
  // The order of the cases matters: a first race alone is offline even with online leagues on,
  // while a party goes online even with them switched off. A later race alone follows the server's
  // switch.
  if (IsTutorialLeague() && !group) {  // a party wants to race together from the first time on
    leagues.StartOfflineRace();
  } else if (IsOnlineLeaguesEnabled() || group) {
    LoadingSceneManager::StartGame(Handle::ClientGameLift, SceneName::NY_BIG, "localhost");
  } else {
    LogInfo("Start offline leagues");
    leagues.StartOfflineRaceEx({});
  }
}

// --- the other buttons ---

void LeagueScreenV4::OpenLeaderboard() { LeaderboardsScreen::Show(); }

void LeagueScreenV4::GotoTrophyRoad() {
  const Ref<ProfileScreen> road = ScreenController::Instance().GetScreen<ProfileScreen>();
  // The goal is worked out at the tap and carried along, since the road can be moved to it only
  // once the profile screen has opened. At the end of the road the screen opens without moving.
  ProfileScreen::OpenAsync([road, next = GetNextRoadmapReward()] {
    if (next) road->CenterOn(next);
  });
}

void LeagueScreenV4::ChangeCar() { CarListScreen::OpenCommon(server::CurrentCarBaseId(), false, false); }

void LeagueScreenV4::LockButtons(SceneObject& root, const std::vector<Ref<Button>>& except) {
  // An earlier lock is lifted first. Otherwise a button that was locked then and is excepted now
  // would stay off.
  UnlockButtons();
  for (const Ref<Button>& button : root.GetAllInChildren<Button>()) {
    // Buttons that are already off aren't noted, so UnlockButtons won't switch on one that was off
    // for another reason.
    if (!button->interactable || std::ranges::count(except, button) > 0) continue;
    button->interactable = false;
    lockedButtons.push_back(button);
  }
}

void LeagueScreenV4::UnlockButtons() {
  // The list is emptied as it is taken, so a second call changes nothing. Buttons that have been
  // removed since the lock are passed over.
  for (const Ref<Button>& button : std::exchange(lockedButtons, {}))
    if (button) button->interactable = true;
}

void LeagueScreenV4::Describe(FieldTable& table) {
  using Self = LeagueScreenV4;
  // The base screen's own fields have to be added by this call, as the lines below cover only the
  // fields of this class.
  BaseScreen::Describe(table);
  table.Field("leagueName", &Self::leagueName).Field("leagueLogo", &Self::leagueLogo);
  table.Field("trophiesCollected", &Self::trophiesCollected).Field("raceGoal", &Self::raceGoal);
  table.Field("playBtn", &Self::playBtn).Field("noLeagueLabel", &Self::noLeagueLabel);
  table.Field("leaderboardBtn", &Self::leaderboardBtn).Field("possibleRewards", &Self::possibleRewards);
  table.Field("progressBar", &Self::_progressBar).Field("nextReward", &Self::_nextReward);
  table.Field("gotoTrophyRoadBtn", &Self::gotoTrophyRoadBtn)
      .Field("lootboxButton", &Self::_lootboxButton, "none");
  table.Field("playerCar", &Self::playerCar).Field("playerCarStars", &Self::playerCarStars);
  table.Field("carRank", &Self::carRank).Field("carClass", &Self::carClass);
  table.Field("changeCarButton", &Self::changeCarButton).Field("playerName", &Self::playerName);
  table.Field("cups", &Self::cups).Field("carUpgradeAvailable", &Self::carUpgradeAvailable);
  table.Field("buttonFrameTutorial", &Self::_buttonFrameTutorial);
  table.Field("waitingForStatusUpdateTimeout", &Self::waitingForStatusUpdateTimeout);
}

}  // namespace zr
