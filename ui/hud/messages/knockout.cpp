/*
 * Shows the time to the next expulsion and interrupts it to tell who has just gone. The mode
 * manager's event fills a queue of names; OnFrame starts one Announce routine when the queue has
 * entries, and that routine empties it while the countdown is hidden. The blink tween and the
 * routine both set knockoutBlink's alpha, so the routine kills the tween first and OnFrame starts
 * none while it runs.
 */
#include "ui/hud/messages/knockout.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/participants/participant.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDKnockout>;

void HUDKnockout::OnCreated() {
  canvasGroup->alpha = 0;
  LastStandingModeManager::Instance()->onExpulseParticipant.Add(
      this, [this](Participant& racer) { _expulsionQueue.push_back(EscapeRichText(racer.name)); });
}

// It may have been hidden in the middle of a blink or of its out clip.
void HUDKnockout::OnEnabled() {
  _blinkTweener.Kill();
  knockoutBlink->alpha = 1;
  ShowCountdown(true);
  // With alpha still 0 the first appearance is left to OnFrame, which plays the same clip.
  if (canvasGroup->alpha > 0) anim->Play(animInName);
  OnFrame();
}

void HUDKnockout::ShowCountdown(bool show) const {
  SetActiveSafe(txtKnockout, show);
  SetActiveSafe(knockoutBlink, show);
  SetActiveSafe(playerKnockout, !show);
}

void HUDKnockout::OnFrame() {
  constexpr int wholeField = 8;  // before anybody has scored, everybody is a candidate
  // While the timer is inactive in the hierarchy no announcement starts, and the names stay
  // queued.
  if (!timerKnockout->Object().IsActiveInHierarchy()) return;
  const LastStandingModeManager& knockout = *LastStandingModeManager::Instance();
  if (canvasGroup->alpha == 0 && knockout.ExpulseCandidatesCount() != wholeField) {
    canvasGroup->alpha = 1;
    anim->Play(animInName);
  }
  if (!_expulsionQueue.empty() && !_showNameRoutine.IsRunning()) _showNameRoutine = StartRoutine(Announce());
  timerKnockout->text = ClockText(knockout.TimeToExpulsion());
  // The running tween is checked too, or each frame of the last 5 seconds would start another.
  if (!_showNameRoutine.IsRunning() && !_blinkTweener.IsRunning() &&
      knockout.TimeToExpulsion() < alertBlinkDuration)
    _blinkTweener = BlinkAlpha(knockoutBlink.Get(), knockoutBlink->alpha, alertBlinkPeriod);
}

Routine HUDKnockout::Announce() {
  constexpr float outSeconds = 0.4f;
  _blinkTweener.Kill();
  anim->Play(animOutName);
  co_await Seconds(outSeconds);
  // The killed blink may have left the group half faded.
  knockoutBlink->alpha = 1;
  ShowCountdown(false);
  anim->Play(animInName);

  // Counted after the out clip, so names that came in during those 0.4 seconds are included. Three
  // names get 3 / 3 = 1 second each; four are told as a number for the full 3 seconds.
  const int count = int(_expulsionQueue.size());
  if (count >= multipleKnockoutCount) {
    playerKnockout->text = Format(Localize(formatKnockoutMultiple), count);
    // Cleared before the wait, so names arriving during it are kept for the next announcement.
    _expulsionQueue.clear();
    co_await Seconds(knockoutShowDuration);
  } else {
    // A name that arrives during the loop is shown too, for the same share of time, which makes
    // the whole longer than knockoutShowDuration.
    while (!_expulsionQueue.empty()) {
      playerKnockout->text = Format(Localize(formatKnockout), _expulsionQueue.front());
      _expulsionQueue.pop_front();
      co_await Seconds(knockoutShowDuration / float(count));
    }
  }

  anim->Play(animOutName);
  co_await Seconds(outSeconds);
  ShowCountdown(true);
  anim->Play(animInName);
  // Checked last, so that the final names have been told before the object goes.
  if (LastStandingModeManager::Instance()->ActivePlayersCount() == 0) Object().SetActive(false);
}

void HUDKnockout::Describe(FieldTable& table) {
  table.Field("txtKnockout", &HUDKnockout::txtKnockout);
  table.Field("timerKnockout", &HUDKnockout::timerKnockout);
  table.Field("playerKnockout", &HUDKnockout::playerKnockout);
  table.Field("knockoutBlink", &HUDKnockout::knockoutBlink);
  table.Field("canvasGroup", &HUDKnockout::canvasGroup);
  table.Field("formatKnockout", &HUDKnockout::formatKnockout);
  table.Field("formatKnockoutMultiple", &HUDKnockout::formatKnockoutMultiple);
  table.Field("multipleKnockoutCount", &HUDKnockout::multipleKnockoutCount);
  table.Field("knockoutShowDuration", &HUDKnockout::knockoutShowDuration);
  table.Field("alertBlinkDuration", &HUDKnockout::alertBlinkDuration);
  table.Field("alertBlinkPeriod", &HUDKnockout::alertBlinkPeriod);
  table.Field("anim", &HUDKnockout::anim);
  table.Field("animInName", &HUDKnockout::animInName);
  table.Field("animOutName", &HUDKnockout::animOutName);
}

}  // namespace zr
