#pragma once

#include "platform/scene/object.h"

namespace zr {

// Covers the HUD of a client while the program is out of focus, and for a moment after, until the car is in step again.
struct OffFocusSplash {
  static constexpr float delayBeforeForceHiding = 2;  // seconds after the focus came back

  Ref<SceneObject> splash;
  float minSecondsToShow = 1;  // after the focus came back

  void Show() const { splash->SetActive(true); }
  void Hide(Component& host, bool atOnce) const;  // the host runs the delay
  void OnGainedFocus(Component& host);

  static void Describe(FieldTable& table);

 private:
  void HideLater(Component& host, float seconds) const;
  static Routine HideDelayed(Ref<SceneObject> splash, float seconds);

  double _gainedFocusTime = 0;  // real seconds
};

}  // namespace zr
