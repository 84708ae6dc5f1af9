/*
 * Paints the daily wins bar from the state of a shared service and opens the choice of a car when
 * a full bar is tapped. UpdateBar lets the service catch up and paints one frame later, where
 * Repaint picks one of three views: waiting, reward or progress. OnFrame keeps the countdown
 * moving and asks for an update when the period ends or the service requests one. In a race the
 * button stays off and the race's own gain is added to the shown wins.
 */
#include "ui/screens/leagues/home/league_progress_bar.h"

#include <algorithm>

#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/leagues/league_progress_bar_service.h"
#include "meta/registry/services_manager.h"
#include "platform/controls/button.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/popups/tooltips.h"
#include "ui/screens/garage/car_views/car_select_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<LeagueProgressBar>;

namespace {

LeagueProgressBarService& Service() { return *ServicesManager::GetLeagueProgressBarService(); }

}  // namespace

void LeagueProgressBar::OnEnabled() {
  // The lesson's race is reported at its finish line, so the bar couldn't tell what it has added.
  if (LeagueProgressBarService::IsOnRace() && Tutorial().IsFirstLeagueRace())
    return Object().SetActive(false);
  UpdateBar();
  if (!LeagueProgressBarService::IsOnRace()) _btn->onClick.Add(this, &LeagueProgressBar::Collect);
}

void LeagueProgressBar::OnDisabled() {
  // The button may already be gone when the scene is taken down, hence the check.
  if (_btn) _btn->onClick.Remove(this, &LeagueProgressBar::Collect);
}

void LeagueProgressBar::OnFrame() {
  _barTimer += Time::Delta();
  // The period is looked at about once a second and not in each frame. This is also the pace at
  // which the countdown's text is renewed.
  if (_barTimer > 1) {
    _barTimer = 0;
    // A period that ends during a race doesn't update the bar through this check, so the timer
    // alone doesn't start a new period under the race's result.
    if (Service().TimeIsUp() && !LeagueProgressBarService::IsOnRace()) UpdateBar();
    if (Service().IsCollected()) RepaintWaiting();
  }
  // The flag is read and cleared in one step, so one request leads to one update and not to one in
  // each frame.
  if (std::exchange(Service().needUpdate, false)) UpdateBar();
}

void LeagueProgressBar::UpdateBar() {
  Service().Update();
  // The service is up to date at once, the picture only a frame later. Code that calls UpdateBar
  // must not expect the labels to have changed when it returns.
  CoroutineStarter::InvokeAfterFrames(this, 1, [this] { Repaint(); });
}

void LeagueProgressBar::Repaint() {
  // Collected is asked before completed: a bar that is both has to show the time to the next
  // reward, not offer the same reward again.
  if (Service().IsCollected())
    RepaintWaiting();
  else if (Service().IsCompleted())
    RepaintReward();
  else
    RepaintInProgress();
}

void LeagueProgressBar::RepaintWaiting() {
  ShowOnly(_waitingContainer);
  SetControls(false, false);
  SetActiveSafe(_winsBarRefreshLabel, true);
  _winsBarRefreshLabel->text = RefreshText();
}

void LeagueProgressBar::RepaintReward() {
  ShowOnly(_rewardContainer);
  SetActiveSafe(_winsBarRefreshLabel, false);
  ShowIcon(_readyRewardIcon, Service().GetRewardSprite());
  _readyRewardAmountLabel->text = std::to_string(Service().GetRewardAmount());
  // Only a race replaces the label's text; elsewhere it keeps the one it has.
  if (LeagueProgressBarService::IsOnRace()) _collectLabel->text = Localize("Collect it in the leagues");
  // Tooltip and button are opposites here: a reward still to be collected has the button and no
  // tooltip.
  SetControls(Service().IsCollected(), !Service().IsCollected());
}

void LeagueProgressBar::RepaintInProgress() {
  const LeagueProgressBarService& bar = Service();
  const bool isCollected = bar.IsCollected(), isOnRace = LeagueProgressBarService::IsOnRace();
  ShowOnly(_progressContainer);

  // With 4 wins, 2 more from this race and a goal of 5, the sum is 6 and the label shows 5 of 5,
  // since the smaller number is taken below. Outside a race the same state shows 4 of 5.
  const int points = bar.CurrentWinsCount() + (isOnRace ? bar.RaceIncrement() : 0);
  _winsCountLabel->text =
      Format(Localize(bar.IsCompleted() ? _winsCountCompletedText : _winsCountDefaultText),
             std::min(points, bar.MaxWinsCount()), bar.MaxWinsCount());
  SetActiveSafe(_winsCountLabel, !isCollected);
  SetActiveSafe(_effect, bar.RaceIncrement() > 0);
  SetActiveSafe(_doneIcon, isCollected);
  ShowIcon(_rewardIcon, bar.GetRewardSprite());
  _rewardAmountLabel->text = std::to_string(bar.GetRewardAmount());
  SetActiveSafe(_rewardAmountHolder, !isCollected);

  _bar->fillAmount = bar.Progress();
  // The running animation has to end first, or two of them would write the same fill amount in
  // each frame. The bar was just set to its starting value, so the new one begins without a jump.
  _fill.Kill();
  // Runs from the progress before the race to the one after it. The clamp keeps the fill within 0
  // and 1 even if the race brings more than the goal needs.
  _fill = Tween::Run(this, bar.Progress(), bar.AfterRaceProgress(), _afterRaceProgressDuration,
                     [this](float amount) { _bar->fillAmount = Clamp01(amount); })
              .SetEase(_afterRaceProgressEase);

  SetControls(true, false);
  SetActiveSafe(_winsBarRefreshLabel, isCollected);
  _winsBarRefreshLabel->text = isCollected ? RefreshText() : Localize(_barTapText);
}

void LeagueProgressBar::ShowOnly(Ref<SceneObject> container) {
  // The given container is switched on and the others off in one pass, so no view is left over
  // from the painting before.
  for (const Ref<SceneObject>& each : {_progressContainer, _waitingContainer, _rewardContainer})
    SetActiveSafe(each, each == container);
}

void LeagueProgressBar::SetControls(bool tooltip, bool button) {
  _tooltip->SetEnabled(tooltip);
  // The race has the last word: even a view that asks for the button gets it switched off there.
  _btn->interactable = button && !LeagueProgressBarService::IsOnRace();
}

std::string LeagueProgressBar::RefreshText() const {
  // A period that is already over gives a negative rest, for example -3, which is shown as 0 until
  // the service has been updated.
  const std::chrono::seconds left(std::max(Service().RemainTimeSeconds(), 0));
  return UITimer::GetText(_barRefreshText, left, false);
}

// The choice of the car asks the game server for the reward.
void LeagueProgressBar::Collect() {
  AnalyticEventContentUnlock::BeforePickUpWildcard(-1);
  CarSelectScreen::Open(Service().GetPartId(), Service().GetRewardAmount(), UvpConversionTypes::Leagues, {});
}

void LeagueProgressBar::Describe(FieldTable& table) {
  using Self = LeagueProgressBar;
  // The texts are the keys of the fields and stand apart from the members' names. A member can be
  // renamed freely, but a key has to match what the layout uses.
  table.Field("progressContainer", &Self::_progressContainer)
      .Field("waitingContainer", &Self::_waitingContainer);
  table.Field("rewardContainer", &Self::_rewardContainer).Field("winsCountLabel", &Self::_winsCountLabel);
  table.Field("winsBarRefreshLabel", &Self::_winsBarRefreshLabel).Field("bar", &Self::_bar);
  table.Field("rewardAmountLabel", &Self::_rewardAmountLabel).Field("rewardIcon", &Self::_rewardIcon);
  table.Field("doneIcon", &Self::_doneIcon).Field("rewardAmountHolder", &Self::_rewardAmountHolder);
  table.Field("tooltip", &Self::_tooltip).Field("btn", &Self::_btn).Field("effect", &Self::_effect);
  table.Field("readyRewardAmountLabel", &Self::_readyRewardAmountLabel);
  table.Field("readyRewardIcon", &Self::_readyRewardIcon).Field("collectLabel", &Self::_collectLabel);
  table.Field("afterRaceProgressDuration", &Self::_afterRaceProgressDuration);
  table.Field("afterRaceProgressEase", &Self::_afterRaceProgressEase);
  table.Field("winsCountDefaultText", &Self::_winsCountDefaultText);
  table.Field("winsCountCompletedText", &Self::_winsCountCompletedText);
  table.Field("barTapText", &Self::_barTapText).Field("barRefreshText", &Self::_barRefreshText);
}

}  // namespace zr
