#include "platform/canvas/quick_taps.h"

#include <algorithm>
#include <vector>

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

std::vector<TapSeries> series;  // players have several fingers

TapSeries* SeriesAt(Vec2 place) {
  constexpr double pause = 0.4;                            // seconds
  const float reach = std::max(10.0f, Screen::Dpi() / 8);  // pixels
  std::erase_if(series, [&](const TapSeries& taps) { return Time::RealNow() - taps.time >= pause; });
  const auto found = std::ranges::find_if(
      series, [&](const TapSeries& taps) { return Distance(taps.place, place) < reach; });
  return found == series.end() ? nullptr : &*found;
}

bool IsThere(const SceneObject& control, Vec2 place) {
  const Ref<Graphic> hit = Pointers::HitTest(place);
  return hit && hit->Object().IsChildOf(control);
}

[[maybe_unused]] const bool tapsJoinTheFrame =
    JoinFrame(FramePhase::WorldStart, [](World&) { series.clear(); }) &&
    JoinFrame(FramePhase::Events, [](World&) {
      for (TapSeries& taps : series) {
        // Taps aren't heard while a page is built, which may take long and is no pause.
        if (Input::DropsEarlyPresses()) taps.time += Time::RealDelta(), taps.isPictureNew = true;
        // A window that closes and comes back asks something new.
        if (taps.control && !taps.control->IsActiveInHierarchy()) taps.control = {};
      }
    });

}  // namespace

void QuickTaps::End() {
  // Whoever pays in a window may have opened it by a tap elsewhere, and goes on there.
  const auto latest = std::ranges::max_element(series, {}, &TapSeries::time);
  if (latest != series.end()) latest->isOver = true;
}

void QuickTaps::GoOn() { series.clear(); }

bool QuickTaps::MayClick(Vec2 place, Ref<SceneObject> control) {
  TapSeries* taps = SeriesAt(place);
  if (!taps) taps = &series.emplace_back(TapSeries{.control = control});
  if (control != taps->control)
    taps->isOver |= taps->isPictureNew || (taps->control && !IsThere(*taps->control, taps->place));
  taps->place = place;
  taps->time = Time::RealNow();
  taps->control = control;
  return !taps->isOver;
}

void QuickTaps::Release(Vec2 place, Ref<SceneObject> control) {
  TapSeries* taps = SeriesAt(place);
  if (!taps) taps = &series.emplace_back(TapSeries{.place = place, .control = control});
  taps->time = Time::RealNow();
}

}  // namespace zr
