/*
 * Combines the requests of several sources into one time scale. Record and Withdraw edit the list
 * of requests, and SetTimeScale applies the smallest. The slow motions are routines that call
 * Record once a frame. They keep the source's LifeId instead of a reference, so they can go on and
 * withdraw after the source has died.
 */
#include "foundation/time/slomo_manager.h"

#include <algorithm>

#include "foundation/scenes/race_role.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"

namespace zr {

Notification<float> SloMoManager::onSetTimeScale;

namespace {

// Stored once, by the first manager: when a later one starts, the step in force may already be a shortened one.
struct UnslowedStep {
  std::optional<float> seconds;
};

}  // namespace

float SloMoManager::DefaultStep() { return WorldState<UnslowedStep>().seconds.value_or(Time::Step()); }

void SloMoManager::Init() {
  SingletonDestructible::Init();
  // Writes back a value that is already stored, so a second manager started at step 0.004 still
  // keeps 0.02.
  WorldState<UnslowedStep>().seconds = DefaultStep();
}

void SloMoManager::Set(const Living& source, float timeScale) { Record(source.Life(), timeScale); }
void SloMoManager::Reset(const Living& source) { Withdraw(source.Life()); }

void SloMoManager::Pause(const Living& source, bool on) {
  // A pause takes the place of the source's own request: after Set to 0.2, pausing and resuming
  // leaves that source with none.
  if (on)
    Set(source, 0);
  else
    Reset(source);
}

void SloMoManager::Record(LifeId source, float timeScale) {
  auto request = std::ranges::find(_slomos, source, &Request::source);
  if (request == _slomos.end())
    _slomos.push_back({source, timeScale});
  else
    request->timeScale = timeScale;
  SetTimeScale();
}

void SloMoManager::Withdraw(LifeId source) {
  // Without a request to remove, nothing is applied and onSetTimeScale stays silent.
  if (std::erase_if(_slomos, [&](const Request& request) { return request.source == source; }))
    SetTimeScale();
}

void SloMoManager::ResetAll() {
  StopAllRoutines();  // or the next frame of a slow motion would ask for its scale again
  _slomos.clear();
  Time::SetStep(DefaultStep());
  Time::SetScale(1);
}

void SloMoManager::SetTimeScale() {
  if (RaceRole::Current().isConnected) return;
  float scale = 1;
  for (const Request& request : _slomos) scale = std::min(scale, request.timeScale);
  // Requests of 0.5 and 0.2 give scale 0.2 and, from 0.02, a step of 0.004.
  if (scale > 0) Time::SetStep(scale * DefaultStep());  // at scale 0 there are no steps
  Time::SetScale(scale);
  onSetTimeScale.SafetyInvoke(scale);
}

void SloMoManager::SetAndResetAsync(const Living& source, float duration, Curve curve) {
  StartRoutine(FollowCurve(source.Life(), duration, std::move(curve)));
}

void SloMoManager::SetAndResetAsync(const Living& source, float minScaleRealTime, float minTimeScaleValue) {
  StartRoutine(FollowShape(source.Life(), minScaleRealTime, minTimeScaleValue));
}

void SloMoManager::ResetAsync(const Living& source) {
  // Stops this source's earlier ramp, or two would overwrite the same request in turn. Ramps that
  // have ended are dropped along the way.
  std::erase_if(_ramps, [&](Ramp& ramp) {
    if (ramp.source == source.Life()) ramp.routine.Stop();
    return !ramp.routine.IsRunning();
  });
  _ramps.push_back({source.Life(), StartRoutine(RampUp(source.Life()))});
}

Routine SloMoManager::FollowCurve(LifeId source, float duration, Curve curve) {
  for (float elapsed = 0; elapsed < duration;) {
    float scale = curve.Evaluate(elapsed / duration);
    if (scale == -1) break;
    Record(source, std::max(0.0f, scale));
    elapsed += Time::RealDelta();
    co_await EndOfFrame();
  }
  Withdraw(source);
}

Routine SloMoManager::FollowShape(LifeId source, float minScaleRealTime, float minTimeScaleValue) {
  for (float elapsed = 0;;) {
    float scale = TimeScaleFunction(elapsed, minScaleRealTime, minTimeScaleValue);
    if (scale == -1) break;
    Record(source, scale);
    elapsed += Time::RealDelta();
    co_await EndOfFrame();
  }
  Withdraw(source);
}

Routine SloMoManager::RampUp(LifeId source) {
  float scale = Time::Scale();
  // The step grows by a frame's real time each round, so the scale rises quadratically: from 0.9
  // at 60 frames a second it passes 1 in the 22nd round. SetTimeScale caps the result at exactly
  // 1, which makes the comparison work. The request left behind no longer lowers anything.
  for (float step = Time::RealDelta(); Time::Scale() != 1; step += Time::RealDelta()) {
    scale += step * 0.025f;
    Record(source, scale);
    co_await EndOfFrame();
  }
}

float SloMoManager::TimeScaleFunction(float time, float minScaleTime, float minScaleValue) {
  if (time <= 0) return 1;
  // A parabola around minScaleTime, divided by its value at time 0. For 0.5 and 0.1 the lowest
  // scale is 0.1 / 0.35, about 0.29, and not 0.1 itself; it is over after about 0.79 seconds.
  float away = (time >= minScaleTime ? 1.7f : 1) * (time - minScaleTime);
  float scale = (away * away + minScaleValue) / (minScaleTime * minScaleTime + minScaleValue);
  return scale > 1 ? -1 : std::max(scale, 0.0f);
}

template struct Registered<SloMoManager>;

}  // namespace zr
