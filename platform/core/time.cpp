#include "platform/core/time.h"

#include <algorithm>
#include <cmath>

namespace zr {
namespace {

// A slow motion that fades to a standstill passes through scales near 0. With a step in proportion, the next frame at
// full speed would take millions of steps.
constexpr float shortestStep = 0.0001f;  // seconds

}  // namespace

Time::State Time::state;

double Time::Now() { return state.inStep ? state.stepNow : state.now; }
float Time::Delta() { return state.inStep ? state.step : state.delta; }
double Time::RealNow() { return state.realNow; }
float Time::RealDelta() { return state.realDelta; }
int64_t Time::Frame() { return state.frame; }
float Time::Scale() { return state.scale; }
void Time::SetScale(float scale) {
  if (scale >= 0 && std::isfinite(scale)) state.scale = scale;
}
float Time::Step() { return state.step; }
void Time::SetStep(float seconds) {
  if (seconds > 0 && std::isfinite(seconds)) state.step = std::max(seconds, shortestStep);
}
double Time::StepNow() { return state.stepNow; }
void Time::DelayNextStep(float seconds) { state.stepDelay = seconds; }

}  // namespace zr
