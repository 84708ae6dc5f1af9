/*
 * Turns the league slots that have a race into descriptions and hands them to the tiles, together
 * with what was painted last time, so that a tile can animate the difference. Showing the screen,
 * a change in the party, a tile's timeout and a collected reward lead to Repaint, which stops the
 * running painting and starts afresh. A tap comes back from the tile with its description and
 * collects the reward, explains the lock or selects the slot. Selecting stores the slot first,
 * then asks the server to change the race if there is a party, and opens the league screen without
 * waiting for the answer.
 */
#include "ui/screens/leagues/modes/league_mode_screen.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/leagues/league_manager.h"
#include "platform/core/world_state.h"
#include "schema/types/groups_calls.h"
#include "server/calls/social_calls.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/popups/notifications.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/leagues/modes/league_mode_view.h"
#include "ui/screens/leagues/party/party_top_bar.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/tutorial/scripted/hints/tutorial_switches.h"

namespace zr {

template struct Registered<LeagueModeScreen>;

namespace {

// It outlasts the screen, so that what has changed since the last visit is animated once.
struct PaintedLeagueSlots {
  // Empty until the first painting has run. A slot that is not found here is painted as if nothing
  // had changed.
  LeagueModeScreen::Desc prevState;
};

LeagueSlotManager& Slots() { return LeagueManager::Instance()->GetLeagueSlotManager(); }

}  // namespace

void LeagueModeScreen::Open() { OpenAsync(); }

void LeagueModeScreen::OnCreated() {
  // The callbacks are set once and hold this screen by plain pointer, so the tiles must not call
  // them after the screen is gone.
  for (const Ref<LeagueModeView>& tile : view)
    tile->Init([this](const ModeSlotDesc& desc) { OnPress(desc); }, [this] { Repaint(); });
}

// The size of the party decides whether solo slots are locked, so a change in the party needs a
// new painting.
void LeagueModeScreen::OnEnabled() { FriendGroup::onChanged.Add(this, &LeagueModeScreen::Repaint); }

void LeagueModeScreen::OnDisabled() {
  UnblockTopBar(*this);
  FriendGroup::onChanged.Remove(this, &LeagueModeScreen::Repaint);
}

// --- painting ---

void LeagueModeScreen::Repaint() {
  // This also stops the tiles' routines that RepaintTiles has started, so an older painting cannot
  // write over a newer one. The top bar routine is stopped with them and therefore has to be
  // started again below.
  StopAllRoutines();
  _painting = StartRoutine(RepaintTiles());
  StartRoutine(LetPartyBlockTopBar(this));
}

// The screen is shown once its tiles have their pictures.
Routine LeagueModeScreen::RepaintAsync() {
  // The loop reads _painting anew in each frame, so if another Repaint replaces the routine
  // meanwhile, the wait goes on for the newer one.
  Repaint();
  while (_painting.IsRunning()) co_await NextFrame();
}

Routine LeagueModeScreen::RepaintTiles() {
  // Several calls to Repaint within a frame cost one painting, because each call stops the routine
  // before it gets past this wait.
  co_await NextFrame();
  const Desc desc = GetDescription();
  std::vector<ModeSlotDesc>& previous = WorldState<PaintedLeagueSlots>().prevState.slots;

  // With 3 descriptions and 5 tiles, the last two tiles are hidden. Descriptions beyond the number
  // of tiles are not painted.
  for (size_t i = 0; i < view.size(); ++i) SetActiveSafe(view[i], i < desc.slots.size());
  std::vector<Routine> tiles;
  for (size_t i = 0; i < std::min(desc.slots.size(), view.size()); ++i) {
    // The match goes by slot number and not by position, since GetDescription leaves out slots
    // without a race. If slot 2 drops out, slot 3 moves from position 2 to position 1 and still
    // finds its own past.
    const auto before = std::ranges::find(previous, desc.slots[i].index, &ModeSlotDesc::index);
    // A slot without a past gets its new description twice, which rules out the unlock and
    // collection animations. The tile takes both descriptions by value, so they survive the
    // overwriting of the stored list below.
    tiles.push_back(
        StartRoutine(view[i]->Repaint(desc.slots[i], before == previous.end() ? desc.slots[i] : *before)));
  }
  previous = desc.slots;

  if (Tutorial().EnableTutorial() && Tutorial().IsStepComplete(TutorialStepName::Step8CarUpgrade) &&
      LeagueManager::Instance()->OfflineRaces().TutorialOfflineRaceCompleteCount() == 0)
    TutorialComponentActivator::SwitchOn(TutorialStepName::Step4LeagueSelectInfo, "part2");
  while (std::ranges::any_of(tiles, &Routine::IsRunning)) co_await NextFrame();
}

// Slots count from 1 up to and including the maximum. A slot without a race is logged and skipped,
// so a position in the result need not be the slot number less one.
LeagueModeScreen::Desc LeagueModeScreen::GetDescription() const {
  Desc desc;
  for (int slot = 1; slot <= LeagueSlotManager::GetMaximumSlots(); ++slot) {
    const RaceEventPtr race = LeagueSlotManager::GetRaceEventForSlot(slot);
    if (!race) {
      LogError("RaceEvent is null, for slot:{0}", slot);
      continue;
    }

    // The reference holds until the next emplace_back, which may move the vector's elements. The
    // lock reason has to be set before the message that is made from it.
    ModeSlotDesc& tile = desc.slots.emplace_back(GetUnlockedLeagueSlotDesc(slot, *race));
    tile.locked = GetLockReasonFor(slot);
    tile.lockMessage = GetLockMessage(tile.locked, slot);
    tile.haveReward = Slots().HasReward(slot);
  }
  return desc;
}

// The lock stays at None and the reward at false, so the result counts as unlocked until
// GetDescription fills in the rest. A scene "A" with a goal text "B" gives the default icon "A_B",
// which the tile falls back on if the custom icon is empty or does not load.
LeagueModeScreen::ModeSlotDesc LeagueModeScreen::GetUnlockedLeagueSlotDesc(int slot, const RaceEvent& race) {
  const TrackLocation& place = race.trackLocation;
  return {.index = slot,
          .customIcon = LeagueSlotManager::GetIconForSlot(slot),
          .defaultIcon = place.sceneName + "_" + ToText(race.goal.type),
          .trackInfoText = Localize(place.sceneName) + " | " + Localize(place.trackCodeName),
          .validUntil = std::chrono::seconds(LeagueSlotManager::GetNextRotationTimeLeftForSlot(slot)),
          .raceGoalType = race.goal.type,
          .teamMode = race.goal.IsTeamRace()};
}

// Missing cups take precedence over the party. For an available solo slot a group size of 2 gives
// SingleplayerWithTeam and a size of 1 gives None. A slot without a race does not count as solo.
LeagueModeScreen::LockReason LeagueModeScreen::GetLockReasonFor(int slot) {
  if (!LeagueSlotManager::IsSlotAvailable(slot)) return LockReason::NotEnoughCups;

  const RaceEventPtr race = LeagueSlotManager::GetRaceEventForSlot(slot);
  const bool isSolo = race && !race->goal.IsTeamRace();
  return isSolo && FriendGroup::Instance()->GetGroupSize() > 1 ? LockReason::SingleplayerWithTeam
                                                               : LockReason::None;
}

std::string LeagueModeScreen::GetLockMessage(LockReason reason, int slot) const {
  if (reason == LockReason::SingleplayerWithTeam) return Localize(cannotRunSignleplayerModeWithTeamString);
  if (reason == LockReason::NotEnoughCups)
    return Format(Localize(notEnoughCupsString), LeagueSlotManager::GetUnlockCups(slot));
  return {};
}

// --- taps ---

void LeagueModeScreen::OnPress(const ModeSlotDesc& desc) {
  // A reward comes before the lock and the selection, so a tap that collects does not also open
  // the slot. A tile that lacks cups and has no reward ignores the tap.
  if (desc.haveReward) {
    // The two analytic calls have to stay on either side of the collection.
    AnalyticEventContentUnlock::BeforePickUpLeagueCover();
    Slots().CollectReward(desc.index);
    AnalyticEventContentUnlock::AfterPickUpLeagueCover();
    // Once the reward is gone, the stored description still has it and the new one does not, which
    // makes the tile play its collection animation.
    Repaint();
  } else if (desc.locked == LockReason::SingleplayerWithTeam) {
    NotificationService::Instance()->ShowMessage(cannotPlayInSingle.message, true);
  } else if (desc.IsUnlocked()) {
    SelectMode(desc);
  }
}

void LeagueModeScreen::SelectMode(const ModeSlotDesc& desc) {
  Slots().SelectSlot(desc.index);
  // The next page shows the party's race, whichever that is.
  const auto tellRefusal = [slot = desc.index](const schema::TGroupRaceChangeResponse& reply) {
    if (reply.code == schema::TGroupRaceChangeResponseCode::no_rights && slot != Slots().GetSelectedSlot())
      NotificationService::Instance()->ShowMessage("Only your party's leader can choose the race", true);
  };
  if (FriendGroup::Instance()->IsCreated())
    server::GroupChangeRace({.groupRace = schema::TGroupRace{.slotIdx = desc.index}}).OnResult(tellRefusal);
  LeagueScreenV4::OpenAsync();
}

void LeagueModeScreen::Describe(FieldTable& table) {
  using Self = LeagueModeScreen;
  BaseScreen::Describe(table);
  table.Field("view", &Self::view).Field("notEnoughCupsString", &Self::notEnoughCupsString);
  table.Field("cannotRunSignleplayerModeWithTeamString", &Self::cannotRunSignleplayerModeWithTeamString);
  table.Field("cannotPlayInSingle", &Self::cannotPlayInSingle);
}

}  // namespace zr
