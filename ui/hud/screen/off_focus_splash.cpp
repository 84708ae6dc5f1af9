/*
 * Takes the focus splash away, at once or after a delay. OnGainedFocus notes the time and sets a
 * fallback, so the splash goes even if Hide isn't called.
 */
#include "ui/hud/screen/off_focus_splash.h"

#include "platform/core/time.h"

namespace zr {

void OffFocusSplash::Hide(Component& host, bool atOnce) const {
  // Before any focus gain the minimum counts as served. With a minimum of 1, Hide called 0.4
  // seconds after the gain waits another 0.6.
  const float shown = _gainedFocusTime > 1 ? float(Time::RealNow() - _gainedFocusTime) : minSecondsToShow;
  if (atOnce || shown >= minSecondsToShow)
    splash->SetActive(false);
  else
    HideLater(host, minSecondsToShow - shown);
}

void OffFocusSplash::OnGainedFocus(Component& host) {
  if (!splash->IsActive()) return;
  _gainedFocusTime = Time::RealNow();
  HideLater(host, delayBeforeForceHiding);
}

// A HUD that is hidden itself, as in the race's intro, runs no routines, and its splash isn't seen.
void OffFocusSplash::HideLater(Component& host, float seconds) const {
  if (host.Object().IsActiveInHierarchy())
    host.StartRoutine(HideDelayed(splash, seconds));
  else
    splash->SetActive(false);
}

Routine OffFocusSplash::HideDelayed(Ref<SceneObject> splash, float seconds) {
  if (!splash->IsActive()) co_return;
  co_await Seconds(seconds);
  splash->SetActive(false);
}

void OffFocusSplash::Describe(FieldTable& table) {
  table.Field("splash", &OffFocusSplash::splash);
  table.Field("minSecondsToShow", &OffFocusSplash::minSecondsToShow);
}

}  // namespace zr
