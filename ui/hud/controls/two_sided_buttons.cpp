/*
 * Registers the three button components and passes the key's going down and up to SetPressed,
 * which stores the state before it notifies, so listeners already read the new Pressed().
 */
#include "ui/hud/controls/two_sided_buttons.h"

namespace zr {

template struct Registered<HUDBrakesButton>;
template struct Registered<HUDFastLandingsButton>;
template struct Registered<HUDButtonPressed>;

void HUDButtonPressed::SetPressed(bool pressed) {
  _pressed = pressed;
  (pressed ? onPress : onUnpress).SafetyInvoke();
}

void HUDButtonPressed::OnFrame() {
  if (Input::WentDown(keyCode)) SetPressed(true);
  if (Input::WentUp(keyCode)) SetPressed(false);
}

void HUDButtonPressed::Describe(FieldTable& table) { table.Field("keyCode", &HUDButtonPressed::keyCode); }

}  // namespace zr
