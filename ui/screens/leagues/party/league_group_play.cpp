/*
 * Runs the party's side of the league screen: the members' cards, the buttons for ready and leave,
 * and the start of the shared race. Changes in the party and in the screen stack arrive at
 * UpdateState, which repaints and then goes to the match if the party is ready. The buttons pass
 * their wishes to FriendGroup, and painting reads the outcome from there. Between Clear and the
 * next OnEnabled, _isCleared keeps late calls from painting or starting anything.
 */
#include "ui/screens/leagues/party/league_group_play.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/time/late_callback.h"
#include "meta/leagues/league_manager.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/leagues/party/league_group_player_card.h"
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/widgets/top_bar/top_info_controller.h"

namespace zr {

template struct Registered<LeagueGroupPlay>;

void LeagueGroupPlay::OnEnabled() {
  // Clear removes listeners left from before, so that none is added twice. It also sets
  // _isCleared, which must be reset before Repaint or nothing would be painted.
  Clear();
  _isCleared = false;
  // Entering the screen sets the player back to not ready, even if they were ready before.
  FriendGroup::Instance()->SetReady(FriendGroup::ReadyState::league_screen);
  readyBtn->onClick.Add(this, &LeagueGroupPlay::OnReadyClick);
  leaveBtn->onClick.Add(this, &LeagueGroupPlay::OnLeaveClick);
  notReadyBtn->onClick.Add(this, &LeagueGroupPlay::OnNotReadyClick);
  ScreenController::Instance().onScreenStackChanged.Add(this, &LeagueGroupPlay::UpdateState);
  FriendGroup::onChanged.Add(this, &LeagueGroupPlay::UpdateState);

  Repaint();
  FriendList::Update(LateCallback<>(this, [this] { Repaint(); }));
}

void LeagueGroupPlay::OnDisabled() {
  Clear();
  ClearBlocker();
}

// May be called repeatedly, and leaves the look of a player without a party: the race button shown
// and the party's buttons hidden. These are made tappable again in case AskFor had turned them
// grey.
void LeagueGroupPlay::Clear() {
  _isCleared = true;
  _hadFriends = false;
  for (const Ref<Button>& button : {leaveBtn, readyBtn, notReadyBtn}) {
    if (!button) continue;
    SetActiveSafe(button, false);
    button->onClick.RemoveAll();
    button->interactable = true;
  }
  SetActiveSafe(raceBtn, true);
  ScreenController::Instance().onScreenStackChanged.Remove(this, &LeagueGroupPlay::UpdateState);
  FriendGroup::onChanged.Remove(this, &LeagueGroupPlay::UpdateState);
  // The party object may already be gone here. While a party exists the blocker stays, and
  // OnDisabled clears it in a separate step.
  if (FriendGroup::Instance() && !FriendGroup::Instance()->IsCreated()) ClearBlocker();
}

void LeagueGroupPlay::ClearBlocker() {
  // The top bar is unknown until UpdateBackButtonLock has found it.
  if (topInfo && CommonScreensManager::Instance()) topInfo->SetBlocker(false);
}

Ref<LeagueScreenV4> LeagueGroupPlay::LeagueScreen() const { return Object().GetInParents<LeagueScreenV4>(); }

bool LeagueGroupPlay::GroupWasCreated() { return FriendGroup::Instance()->IsCreated(); }

// Counts the slots that hold a player, the own one included. Two such slots are enough, while one
// player beside a slot of another type is not.
bool LeagueGroupPlay::HaveEnoughPlayersForGame() {
  FriendGroup& party = *FriendGroup::Instance();
  return party.IsCreated() && std::ranges::count(party.GetSlots(), FriendGroup::Slot::Type::PlayerInfo,
                                                 &FriendGroup::Slot::type) >= 2;
}

bool LeagueGroupPlay::IsReady() {
  const FriendGroup::Member me = FriendGroup::Instance()->GetMyInfo();
  // A player without member info counts as not ready.
  return me && me->state == FriendGroup::ReadyState::league_screen_ready;
}

void LeagueGroupPlay::UpdateState() {
  Repaint();
  if (_isCleared || !FriendGroup::Instance()->ReadyToStartMatch()) return;
  // The listeners must go before the match opens, since opening it may change the screen stack and
  // lead back here, which would start the match again.
  Clear();
  LeagueScreenV4::GoToMatch(true);
}

// --- painting ---

void LeagueGroupPlay::Repaint() {
  if (_isCleared) return;
  RepaintCards();

  const bool enough = HaveEnoughPlayersForGame(), isReady = IsReady();
  // The exchange stores the new value and returns the old one, so this runs just when enough falls
  // from true to false. Repaints during the pause find false already stored and start no second
  // one.
  if (std::exchange(_hadFriends, enough) && !enough) {
    constexpr float pause = 2;  // seconds
    _isRaceHeldBack = true;
    // A routine of this component would not do here, because StopAllRoutines at the end of this
    // same Repaint would end it.
    CoroutineStarter::InvokeAfterDelay(this, pause, [this] {
      _isRaceHeldBack = false;
      Repaint();
    });
  }
  // Without enough players the race button shows, except during the pause. With enough there are
  // leave and ready, or after readiness not-ready beside a leave button that cannot be tapped.
  SetActiveSafe(raceBtn, !enough && !_isRaceHeldBack);
  SetActiveSafe(leaveBtn, enough);
  leaveBtn->interactable = !isReady;
  SetActiveSafe(readyBtn, enough && !isReady);
  SetActiveSafe(notReadyBtn, enough && isReady);

  // Nobody can be invited to a solo race, so the places make room for a picture of its city.
  const RaceEventPtr race = LeagueManager::Instance()->GetLeagueSlotManager().GetCurrentRaceEvent();
  const bool isSolo = race && !race->goal.IsTeamRace() && !enough;
  for (const Ref<LeagueGroupPlayerCard>& item : items) item->Object().SetActive(!isSolo);
  cityFrame->SetActive(isSolo);
  if (isSolo) IconManager::GetTrackBackAsync(race->trackScreenName, cityPicture);
  if (race) headerLabel->text = Localize(race->goal.IsTeamRace() ? teamText : soloText);

  // An earlier lock routine may still be waiting and would otherwise act beside the new one.
  StopAllRoutines();
  StartRoutine(UpdateBackButtonLock());
}

void LeagueGroupPlay::RepaintCards() {
  FriendGroup& party = *FriendGroup::Instance();
  const std::optional<FriendGroup::Slot> me = party.GetMe();
  size_t next = 0;
  // The player's own slot is skipped without using up a card: slots A, own, B fill cards 0 and 1
  // with A and B. Slots beyond the last card are dropped.
  for (const FriendGroup::Slot& slot : party.GetSlots())
    if (next < items.size() && slot != me) items[next++]->Repaint(slot);
}

Routine LeagueGroupPlay::UpdateBackButtonLock() {
  const Ref<LeagueScreenV4> screen = LeagueScreen();
  do {
    co_await NextFrame();  // the screen that is being left clears the blocker in this frame
    // The widget may not exist yet, so the search is repeated in each frame until it is found and
    // the screen has finished its own repaint.
    topInfo = screen->TryGetWidget<WidgetsTopInfoController>();
  } while (!topInfo || screen->IsRepaint());

  // Everything is unlocked first and then locked again as the current state demands, so no lock
  // from an earlier state remains.
  topInfo->SetBlocker(false);
  screen->UnlockButtons();

  // A popup above the screen keeps the back key for itself.
  FriendGroup& party = *FriendGroup::Instance();
  const bool isOnTop = ScreenController::Instance().Top().Get() == screen.Get();
  // Only a member who does not own the party gets its blocker on the top bar.
  if (isOnTop && HaveEnoughPlayersForGame() && !party.ThisPlayerIsOwner()) party.SetBlocker(*topInfo);
  if (HaveEnoughPlayersForGame() && IsReady())
    screen->LockButtons(screen->Object(), {topInfo->Blocker(), notReadyBtn});
}

// --- taps ---

void LeagueGroupPlay::OnReadyClick() {
  if (!GroupWasCreated()) return;
  // The check may answer later, when the screen is gone, hence the tested reference. AskFor looks
  // for the party once more, as it may have broken up meanwhile.
  BeforeRacePopup::CheckLeagueRace([self = Ref(this)] {
    if (self) self->AskFor(FriendGroup::ReadyState::league_screen_ready);
  });
}

void LeagueGroupPlay::OnNotReadyClick() {
  AskFor(FriendGroup::ReadyState::league_screen);
  // The buttons are freed at once, without waiting for the server's answer or the next Repaint.
  LeagueScreen()->UnlockButtons();
}

// The tapped button is grey until the game server has answered.
void LeagueGroupPlay::AskFor(FriendGroup::ReadyState state) {
  if (!GroupWasCreated()) return;
  const auto setTappable = [this](bool isTappable) {
    // Both buttons change together, because a Repaint during the wait may swap the one that is
    // visible.
    readyBtn->interactable = notReadyBtn->interactable = isTappable;
  };
  setTappable(false);
  FriendGroup::Instance()->SetReady(state, LateCallback<>(this, [setTappable] { setTappable(true); }));
}

void LeagueGroupPlay::OnLeaveClick() {
  FriendGroup::Instance()->LeaveGroup();
  // Paints at once instead of relying on the party's change event.
  Repaint();
}

// Unlike a tap on the leave button, this closes the league screen as well.
void LeagueGroupPlay::LeaveGroup() {
  FriendGroup::Instance()->LeaveGroup();
  LeagueScreenV4::Close();
  ClearBlocker();
}

void LeagueGroupPlay::Describe(FieldTable& table) {
  using Self = LeagueGroupPlay;
  table.Field("raceBtn", &Self::raceBtn)
      .Field("readyBtn", &Self::readyBtn)
      .Field("notReadyBtn", &Self::notReadyBtn);
  table.Field("leaveBtn", &Self::leaveBtn)
      .Field("headerLabel", &Self::headerLabel)
      .Field("cityFrame", &Self::cityFrame)
      .Field("cityPicture", &Self::cityPicture)
      .Field("items", &Self::items);
  table.Field("panelTolock", &Self::panelTolock, "none");
  table.Field("soloText", &Self::soloText).Field("teamText", &Self::teamText);
}

}  // namespace zr
