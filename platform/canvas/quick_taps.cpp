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
  return (isSeen ? 0.25 : 0.45) + Time::RealDelta();
}

bool IsThere(const SceneObject& control, Vec2 place) {
  const Ref<Graphic> hit = Pointers::HitTest(place);
  return hit && hit->Object().GetInParents<PointerClickHandler>() == control.Get<PointerClickHandler>();
}

void BeginFrame(World&) {
  if (Input::DropsEarlyPresses()) {
    // What was tapped while the page was built has been dropped, which is no pause: the last tap may be as recent as this.
    constexpr double tapGap = 0.2;  // seconds
    const double now = Time::RealNow();
    if (now - taps.time < Pause()) taps.time = std::max(taps.time, now - tapGap);
    taps.newSince = now;
  }
  // A window that closes and comes back asks something new.
  if (taps.control && !taps.control->IsActiveInHierarchy()) taps.control = {};
}

[[maybe_unused]] const bool tapsJoinTheFrame = JoinFrame(FramePhase::WorldStart, [](World&) { taps = {}; }) &&
                                               JoinFrame(FramePhase::Events, &BeginFrame);

}  // namespace

void QuickTaps::End() {
  taps.control = {};
  taps.newSince = std::numeric_limits<double>::infinity();
}

void QuickTaps::GoOn() { taps = {}; }

bool QuickTaps::MayClick(Vec2 place, Ref<SceneObject> control) {
  const double now = Time::RealNow();
  // Whoever comes back to a place means what he sees there by then.
  if (now - taps.time >= Pause() || IsElsewhere(place)) taps = {};
  if (taps.control && taps.control != control && !IsThere(*taps.control, taps.place)) {
    taps.control = {};
    if (taps.newSince == 0) taps.newSince = now;
  }
  taps.place = place;
  taps.time = now;
  if (taps.newSince == 0) taps.control = control;
  return control == taps.control;
}

void QuickTaps::Release(Vec2 place) {
  constexpr double tapLength = 0.1;  // seconds; a longer press doesn't count as a pause
  if (IsElsewhere(place)) taps = {.place = place};
  taps.time = std::max(taps.time, Time::RealNow() - tapLength);
}

}  // namespace zr
