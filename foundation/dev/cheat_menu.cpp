/*
 * Shows and hides the developers' menu, stopping time in between, and keeps track of its page and
 * orientation. Visibility and the saved time scale lie in the world state, so the static functions
 * need no menu object.
 */
#include "foundation/dev/cheat_menu.h"

#include <utility>

#include "foundation/dev/monitors.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/input/input.h"

namespace zr {
namespace {

struct CheatMenuPause {
  bool visible = false;
  float timeScaleBefore = 1;
};

}  // namespace

bool CheatMenu::IsVisible() { return WorldState<CheatMenuPause>().visible; }

void CheatMenu::SetVisible(bool visible) {
  CheatMenuPause& pause = WorldState<CheatMenuPause>();
  // Showing twice must not save the scale again: it would store the 0 set by the first call, and
  // hiding would leave time stopped. From 0.5, showing sets 0 and hiding returns to 0.5.
  if (visible == std::exchange(pause.visible, visible)) return;
  if (visible) pause.timeScaleBefore = Time::Scale();
  Time::SetScale(visible ? 0 : pause.timeScaleBefore);
}

void CheatMenu::SetState(State state) {
  _menuState = state;
  scrollPos = {};
}

// A square screen counts as portrait, so `Width` then gives `_height`.
bool CheatMenu::IsLandscape() { return Screen::Width() > Screen::Height(); }

void CheatMenu::Describe(FieldTable& table) {
  table.Field("width", &CheatMenu::_width).Field("height", &CheatMenu::_height);
  table.Field("cheatMenuFontSize", &CheatMenu::cheatMenuFontSize);
  table.Field("swipeTime", &CheatMenu::swipeTime).Field("holdTime", &CheatMenu::holdTime);
  table.Field("testSound", &CheatMenu::testSound).Field("secondTestSound", &CheatMenu::secondTestSound);
  table.Field("clearCamera", &CheatMenu::clearCamera).Field("fpsMeter", &CheatMenu::fpsMeter);
  table.Field("deviceTime", &CheatMenu::deviceTime);
}

template struct Registered<CheatMenu>;

}  // namespace zr
