#include "platform/canvas/quick_taps.h"

#include <algorithm>
#include <limits>

#include "platform/canvas/graphic.h"
#include "platform/canvas/pointer.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "platform/scene/frame.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

struct TapSeries {
  Vec2 place;                // of the last one
  double time = 0;           // from which the next one's pause is measured, real time
  Ref<SceneObject> control;  // that the taps may press
  double newSince = 0;       // when something else came under them, real time; infinite after End()
};

TapSeries taps;

bool IsElsewhere(Vec2 place) {
  return Distance(taps.place, place) >= std::max(10.0f, Screen::Dpi() / 8);  // pixels
}

// Seconds without a tap that end the series. Whoever taps on before a new picture has seen it after a while, and then only
// taps as quick as those of a double click go on. The last frame's length is how late a tap may have been noticed.
double Pause() {
  constexpr double timeToSee = 1;
  const bool isSeen = taps.newSince > 0 && Time::RealNow() - taps.newSince >= timeToSee;
  return isSeen ? 0.23 + Time::RealDelta() : 0.45;
}

bool IsThere(const SceneObject& control, Vec2 place) {
  const Ref<Graphic> hit = Pointers::HitTest(place);
  return hit && hit->Object().IsChildOf(control);
}

[[maybe_unused]] const bool tapsJoinTheFrame =
    JoinFrame(FramePhase::WorldStart, [](World&) { taps = {}; }) && JoinFrame(FramePhase::Events, [](World&) {
      // Taps aren't heard while a page is built, which may take long and is no pause.
      if (Input::DropsEarlyPresses()) taps.time += Time::RealDelta(), taps.newSince = Time::RealNow();
      // A window that closes and comes back asks something new.
      if (taps.control && !taps.control->IsActiveInHierarchy()) taps.control = {};
    });

}  // namespace

void QuickTaps::End() {
  taps.control = {};
  taps.newSince = std::numeric_limits<double>::infinity();
}

void QuickTaps::GoOn() { taps = {}; }

bool QuickTaps::MayClick(Vec2 place, Ref<SceneObject> control) {
  const double now = Time::RealNow();
  // Whoever comes back to a place means what he sees there by then.
  if (now - taps.time >= Pause() || IsElsewhere(place)) taps = {.place = place, .control = control};
  if (taps.control && taps.control != control && !IsThere(*taps.control, taps.place)) {
    taps.control = {};
    if (taps.newSince == 0) taps.newSince = now;
  }
  taps.place = place;
  taps.time = now;
  if (taps.newSince == 0) taps.control = control;
  return control == taps.control;
}

void QuickTaps::Release(Vec2 place, Ref<SceneObject> control) {
  constexpr double tapLength = 0.1;  // seconds; a longer press doesn't count as a pause
  if (IsElsewhere(place)) taps = {.place = place, .control = control};
  taps.time = std::max(taps.time, Time::RealNow() - tapLength);
}

}  // namespace zr
