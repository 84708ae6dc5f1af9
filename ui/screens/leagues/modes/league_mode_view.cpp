/*
 * Paints one slot's tile from a description and passes taps on to the owner. Repaint first sets
 * what needs no loading, then waits for the picture, and last compares the new description with
 * the previous one to choose an animation. The current description stays in _desc, where the
 * button handler and the unlock animation read it later.
 */
#include "ui/screens/leagues/modes/league_mode_view.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/animation_extensions.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/leagues/league_progress_bar_service.h"
#include "meta/leagues/league_slot_manager.h"
#include "meta/registry/services_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/screens/leagues/modes/ui_race_goal.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<LeagueModeView>;

using LockReason = LeagueModeScreen::LockReason;

void LeagueModeView::Init(std::function<void(const Desc&)> onPress, std::function<void()> onTimeout) {
  _onPress = std::move(onPress);
  _onTimeout = std::move(onTimeout);
}

void LeagueModeView::OnEnabled() {
  button->onClick.Add(this, [this] {
    // Slot numbers start at 1, so an index of 0 means that the tile has not been painted yet and
    // the tap is dropped. The callback gets a copy, which stays intact even if the tile is
    // repainted during the call.
    if (_onPress && _desc.index > 0) _onPress(Desc(_desc));
  });
}

void LeagueModeView::OnDisabled() {
  if (button) button->onClick.RemoveAll();
}

// Both descriptions are taken by value because the routine still needs them after its wait, when
// the caller's objects may have changed or gone.
Routine LeagueModeView::Repaint(Desc desc, Desc prevDesc) {
  _desc = desc;
  CheckNotification(desc);
  SetState(desc.locked);
  timer->Init(desc.validUntil, {}, _onTimeout);

  raceGoalView->Repaint(desc.raceGoalType);
  // This has to follow the painting of the goal type, as it replaces the title and icon but leaves
  // the background in the goal's colour.
  if (!desc.IsUnlocked()) raceGoalView->RepaintLocked(desc.lockMessage);
  // With a party lock the solo label stays visible, since it shows why the party cannot enter.
  SetActiveSafe(soloOrTeam, desc.locked != LockReason::NotEnoughCups);
  soloOrTeamLabel->text = Localize(desc.teamMode ? teamText : soloText);

  // The tile may be destroyed while its picture loads, so this reference is tested before any
  // member is touched again.
  const Ref<LeagueModeView> self = this;
  co_await LoadRaceModeIcon(desc);
  if (!self) co_return;

  RepaintReward(desc, prevDesc);
}

void LeagueModeView::SetState(LockReason locked) {
  // The tutorial's track never changes.
  SetActiveSafe(TimerObject, locked == LockReason::None && !LeagueSlotManager::IsLeagueTutorialstep());
  grayscale->SetGrayscale(locked != LockReason::None);
}

void LeagueModeView::CheckNotification(const Desc& desc) {
  // A locked tile does not ask the service at all and hides its notification. Update comes before
  // HasReward so that the answer rests on the current progress.
  const Ref<LeagueProgressBarService> bar =
      desc.IsUnlocked() ? ServicesManager::GetLeagueProgressBarService() : nullptr;
  if (bar) bar->Update();
  SetActiveSafe(_notification, bar && bar->HasReward());
}

// The order of the cases matters: a lock hides the badge whatever the reward, and a fresh unlock
// wins over a change in the reward. Going from SingleplayerWithTeam to None plays no unlock
// animation, because only the party has changed.
void LeagueModeView::RepaintReward(const Desc& desc, const Desc& prevDesc) {
  if (!desc.IsUnlocked()) {
    SetActiveSafe(rewardState, false);
  } else if (prevDesc.locked == LockReason::NotEnoughCups) {
    StartRoutine(PlayUnlockAnimationAsync());
  } else if (prevDesc.haveReward && !desc.haveReward) {
    SetActiveSafe(rewardState, true);
    animator->Play("NewRaceLock_Unlocking");
  } else {
    SetActiveSafe(rewardState, desc.haveReward);
    if (desc.haveReward) animator->Play("Idle");  // the last collection has left the badge faded
  }
}

Routine LeagueModeView::PlayUnlockAnimationAsync() {
  SetActiveSafe(rewardState, false);
  // Repaint has already given the tile its unlocked look, so it is turned grey again to let the
  // animation start from the locked one.
  grayscale->SetGrayscale(true);
  co_await Seconds(delayBeforeUnlockAnimation);

  SetActiveSafe(rewardState, true);
  co_await PlayAsync(animator, "NewRaceLock");
  // The lock is read from _desc and not remembered from the start, as another Repaint may have
  // changed it during the animation.
  SetState(_desc.locked);
}

Routine LeagueModeView::LoadRaceModeIcon(Desc desc) {
  // The image is copied into the routine, so that nothing is read from the tile after the waits
  // below.
  const Ref<Image> image = imageContainer;
  // The holder is shared with the loading callback, which may still write into it after this
  // routine has been stopped.
  const auto picture = std::make_shared<Icon>();
  const auto keep = [picture](Icon icon) { *picture = std::move(icon); };

  if (!desc.customIcon.empty()) co_await LoadRaceModeIcon(desc.customIcon, keep);
  // The default is loaded if the custom name is empty or gave no picture. If this fails too, the
  // image keeps what it showed before.
  if (!*picture) co_await LoadRaceModeIcon(desc.defaultIcon, keep);
  if (*picture && image) image->sprite = *picture;
}

Routine LeagueModeView::LoadRaceModeIcon(std::string iconName, std::function<void(Icon)> onLoaded) {
  co_await WaitForCallback([&](std::function<void()> done) {
    // The inner callback copies what it needs. It must deliver the icon before it calls done,
    // since done lets the waiting routine go on and look at the result.
    IconManager::GetRaceModeIconAsync(iconName, OnIcon([onLoaded, done](const Icon& icon) {
                                        onLoaded(icon);
                                        done();
                                      }));
  });
}

void LeagueModeView::Describe(FieldTable& table) {
  using Self = LeagueModeView;
  table.Field("button", &Self::button)
      .Field("timer", &Self::timer)
      .Field("raceGoalView", &Self::raceGoalView);
  table.Field("imageContainer", &Self::imageContainer).Field("TimerObject", &Self::TimerObject);
  table.Field("rewardState", &Self::rewardState).Field("grayscale", &Self::grayscale);
  table.Field("animator", &Self::animator).Field("notification", &Self::_notification);
  table.Field("soloOrTeam", &Self::soloOrTeam).Field("soloOrTeamLabel", &Self::soloOrTeamLabel);
  table.Field("delayBeforeUnlockAnimation", &Self::delayBeforeUnlockAnimation);
  table.Field("soloText", &Self::soloText).Field("teamText", &Self::teamText);
}

}  // namespace zr
