/*
 * Advances the filters whose step is too long to write inline. Exponential filters split a long
 * time step and move the target evenly from its previous to its present value, which makes the
 * result depend less on the frame rate. CurveFilter instead blends from a remembered start value
 * by elapsed time.
 */
#include "foundation/maths/filters.h"

#include <algorithm>

#include "platform/core/format.h"

namespace zr {

void ExpFilter::ApplyInSteps(float dt) {
  if (current == desired && prevDesired == desired) return;  // at rest, like most wheels' steering
  float elapsed = 0;
  // With a dt of 0.05 and steps of 0.02 the parts are 0.02, 0.02 and 0.01, and the target has
  // covered 40, 80 and 100 percent of its way.
  for (float remaining = dt; remaining > 0;) {
    float step = std::min(remaining, integrationStep);
    elapsed += step;
    remaining -= step;
    float target = prevDesired + (desired - prevDesired) * elapsed / dt;
    current += Share(step * invT) * (target - current);
  }
}

std::string ExpFilter::ToString() const {
  return Format("t={0:F3}, cur={1:F3}, des={2:F3}, pdes={3:F3}", t, current, desired, prevDesired);
}

void ExpFilter::Describe(FieldTable& table) {
  table.Field("current", &ExpFilter::current).Field("desired", &ExpFilter::desired);
  table.Field("prevDesired", &ExpFilter::prevDesired).Field("t", &ExpFilter::t);
  table.Field("invT", &ExpFilter::invT).Field("integrationStep", &ExpFilter::integrationStep);
}

void ExpFilterVector3::Apply(float dt) {
  if (_integrationStep > 0 && dt > _integrationStep) {
    float elapsed = 0;
    for (float remaining = dt; remaining > 0;) {
      float step = std::min(remaining, _integrationStep);
      elapsed += step;
      remaining -= step;
      float weight = elapsed / dt;
      Vec3 target = desired * weight + _prevDesired * (1 - weight);
      _current += (target - _current) * ExpFilter::Share(step * _invT);
    }
  } else {
    _current += (desired - _current) * ExpFilter::Share(_invT * dt);
  }
  // The next long step interpolates from here, so both branches must record it.
  _prevDesired = desired;
}

std::string ExpFilterVector3::ToString() const {
  auto text = [](const Vec3& v) { return Format("({0}, {1}, {2})", v.x, v.y, v.z); };
  return Format("T: {0} Curr: {1} Dsrd = {2} prevDsrd ={3} istp = {4}", _t, text(_current), text(desired),
                text(_prevDesired), _integrationStep);
}

void CurveFilter::SetDesired(float value) {
  // Setting the same target every frame must not restart the transition, or it would never finish.
  if (value == _desired) return;
  _desired = value;
  // Starting from the value reached so far avoids a jump when the target changes midway.
  _initial = _current;
  _elapsed = 0;
}

void CurveFilter::Apply(float dt) {
  _elapsed += dt;
  // Without a transition time the curve is read at its end, 1, at once.
  float weight = _filtCurve.Evaluate(_filtTime > 0 ? _elapsed / _filtTime : 1);
  _current = Lerp(_initial, _desired, weight);
}

void CurveFilter::Describe(FieldTable& table) {
  table.Field("filtCurve", &CurveFilter::_filtCurve).Field("filtTime", &CurveFilter::_filtTime);
}

void SoftClamp::Describe(FieldTable& table) {
  table.Field("min", &SoftClamp::min)
      .Field("max", &SoftClamp::max)
      .Field("minClampMargin", &SoftClamp::minClampMargin)
      .Field("maxClampMargin", &SoftClamp::maxClampMargin)
      .Field("enabled", &SoftClamp::enabled);
}

}  // namespace zr
