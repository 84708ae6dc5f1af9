#include "platform/canvas/quick_taps.h"

#include <algorithm>

#include "platform/canvas/graphic.h"
#include "platform/canvas/pointer.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "platform/scene/frame.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

struct TapSeries {
  Vec2 place;                 // of the last one
  double time = 0;            // when it was last touched, real time
  Ref<SceneObject> control;   // that the taps press
  bool isPictureNew = false;  // since the first one
  bool isOver = false;
};

TapSeries taps;

// Begins a new one after a pause, and elsewhere: whoever comes back to a place means what he sees there by then.
void ContinueAt(Vec2 place, Ref<SceneObject> control) {
  constexpr double pause = 0.4;                            // seconds
  const float reach = std::max(10.0f, Screen::Dpi() / 8);  // pixels
  if (Time::RealNow() - taps.time >= pause || Distance(taps.place, place) >= reach)
    taps = {.place = place, .control = control};
  taps.time = Time::RealNow();
}

bool IsThere(const SceneObject& control, Vec2 place) {
  const Ref<Graphic> hit = Pointers::HitTest(place);
  return hit && hit->Object().IsChildOf(control);
}

[[maybe_unused]] const bool tapsJoinTheFrame =
    JoinFrame(FramePhase::WorldStart, [](World&) { taps = {}; }) && JoinFrame(FramePhase::Events, [](World&) {
      // Taps aren't heard while a page is built, which may take long and is no pause.
      if (Input::DropsEarlyPresses()) taps.time += Time::RealDelta(), taps.isPictureNew = true;
      // A window that closes and comes back asks something new.
      if (taps.control && !taps.control->IsActiveInHierarchy()) taps.control = {};
    });

}  // namespace

void QuickTaps::End() { taps.isOver = true; }

void QuickTaps::GoOn() { taps = {}; }

bool QuickTaps::MayClick(Vec2 place, Ref<SceneObject> control) {
  ContinueAt(place, control);
  if (control != taps.control)
    taps.isOver |= taps.isPictureNew || (taps.control && !IsThere(*taps.control, taps.place));
  taps.place = place;
  taps.control = control;
  return !taps.isOver;
}

void QuickTaps::Release(Vec2 place, Ref<SceneObject> control) { ContinueAt(place, control); }

}  // namespace zr
