#include "ui/hud/screen/off_focus_splash.h"

#include "platform/core/time.h"

namespace zr {

void OffFocusSplash::Hide(Component& host, bool atOnce) const {
  const float shown = _gainedFocusTime > 1 ? float(Time::RealNow() - _gainedFocusTime) : minSecondsToShow;
  if (atOnce || shown >= minSecondsToShow)
    splash->SetActive(false);
  else
    host.StartRoutine(HideDelayed(splash, minSecondsToShow - shown));
}

void OffFocusSplash::OnGainedFocus(Component& host) {
  if (!splash->IsActive()) return;
  _gainedFocusTime = Time::RealNow();
  host.StartRoutine(HideDelayed(splash, delayBeforeForceHiding));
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
