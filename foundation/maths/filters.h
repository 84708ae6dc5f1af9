#pragma once

#include <string>

#include "platform/maths/curve.h"
#include "platform/maths/maths.h"

// Values that follow a target over time. Their owner advances them with Apply(seconds); nothing here allocates.

namespace zr {

// A first-order low-pass filter: the current value approaches the desired one exponentially. If an integration step is
// set, a longer time step is divided into such steps, and the target is interpolated linearly across them.
//
// Plain data that is copied and sent with the records that hold it. A time constant of 0 follows at once.
struct ExpFilter {
  using State = ExpFilter;

  float current = 0, desired = 0;
  float prevDesired = 0;      // the target at the end of the last Apply
  float t = 0;                // the time constant in seconds; change it with SetT
  float invT = 0;             // 1 / t
  float integrationStep = 0;  // seconds; 0 or less takes every time step whole

  ExpFilter() = default;
  ExpFilter(float value, float seconds, float longestStep = 0)
      : current(value),
        desired(value),
        prevDesired(value),
        t(seconds),
        invT(1 / seconds),
        integrationStep(longestStep) {}

  void SetT(float seconds) {
    t = seconds;
    invT = 1 / seconds;
  }

  void Apply(float dt) {
    if (integrationStep > 0 && dt > integrationStep)
      ApplyInSteps(dt);
    else
      current += (desired - current) * Share(invT * dt);
    prevDesired = desired;
  }

  // Serialisation for the race network. The integration step is not sent.
  template <class Writer>
  void Serialize(Writer& writer) const {
    for (float value : {current, desired, prevDesired, t}) writer.WriteFloat(value);
  }
  template <class Reader>
  void Deserialize(Reader& reader) {
    for (float* value : {&current, &desired, &prevDesired, &t}) *value = reader.ReadFloat();
    invT = 1 / t;
  }

  std::string ToString() const;
  bool operator==(const ExpFilter&) const = default;
  static void Describe(FieldTable& table);

  // Limits the fraction of the distance covered in one step to 1. NaN, from 0 / 0, also counts as 1.
  static float Share(float share) { return share < 1 ? share : 1; }

 private:
  void ApplyInSteps(float dt);
};

// The same for a vector. Setting its current value also moves the target's starting point there.
class ExpFilterVector3 {
 public:
  using State = ExpFilterVector3;

  ExpFilterVector3() = default;
  ExpFilterVector3(const Vec3& value, float t, float integrationStep = 0)
      : desired(value),
        _current(value),
        _prevDesired(value),
        _t(t),
        _invT(1 / t),
        _integrationStep(integrationStep) {}

  Vec3 desired;
  const Vec3& Current() const { return _current; }
  void SetCurrent(const Vec3& value) { _current = _prevDesired = value; }
  float T() const { return _t; }
  void SetT(float seconds) {
    if (seconds == _t) return;
    _t = seconds;
    _invT = 1 / seconds;
  }

  void Apply(float dt);

  template <class Writer>
  void Serialize(Writer& writer) const {
    for (const Vec3& value : {_current, desired, _prevDesired}) writer.WriteVector3(value);
    writer.WriteFloat(_t);
  }
  std::string ToString() const;

 private:
  Vec3 _current, _prevDesired;
  float _t = 0;
  float _invT = 0;
  float _integrationStep = 0;
};

// Rotates smoothly towards the target. Setting the current or the desired value restarts the rotation.
class ExpFilterQuaternion {
 public:
  ExpFilterQuaternion(const Quat& rotation, float t, float integrationStep = 0)
      : _progress(0, t, integrationStep), _initial(rotation), _current(rotation), _desired(rotation) {}

  const Quat& Desired() const { return _desired; }
  const Quat& Current() const { return _current; }
  void SetDesired(const Quat& rotation) {
    Restart();
    _desired = rotation;
  }
  void SetCurrent(const Quat& rotation) {
    _current = rotation;
    Restart();
  }
  void Apply(float dt) {
    _progress.Apply(dt);
    _current = Slerp(_initial, _desired, _progress.current);
  }

 private:
  void Restart() {
    _progress.current = 0;
    _progress.desired = 1;
    _initial = _current;
  }

  ExpFilter _progress;  // from 0 towards 1
  Quat _initial, _current, _desired;
};

// An exponential filter without sub-steps, whose blend factor is clamped to 0..1.
class ExpFilterSimple {
 public:
  ExpFilterSimple(float value, float t) : desired(value), _current(value), _invT(1 / t) {}

  float desired;
  float Current() const { return _current; }
  void Apply(float dt) { _current += (desired - _current) * Clamp01(_invT * dt); }

 private:
  float _current;
  float _invT;
};

// Moves at a constant rate and never past its target.
struct LinearFilter {
  LinearFilter(float value, float velocity) : velocity(std::fabs(velocity)), desired(value), current(value) {}

  float velocity;  // units per second
  float desired;
  float current;

  void Apply(float dt) {
    if (current < desired)
      current = std::fmin(current + velocity * dt, desired);
    else if (current > desired)
      current = std::fmax(current - velocity * dt, desired);
  }
};

// Blends to a new target with a weight curve over the normalised time of the transition.
class CurveFilter {
 public:
  static void Describe(FieldTable& table);

  float Desired() const { return _desired; }
  void SetDesired(float value);  // restarts the transition only if the value has changed
  float Current() const { return _current; }
  void Apply(float dt);

 private:
  Curve _filtCurve;     // weight 0..1 over 0..1
  float _filtTime = 0;  // seconds of a whole transition

  float _current = 0;
  float _desired = 0;
  float _initial = 0;  // value when the transition began
  float _elapsed = 0;  // seconds since then
};

// The parameters of a soft clamp: two limits, and the margin within which they give way.
struct SoftClamp {
  float min = 0, max = 0;
  float minClampMargin = 0, maxClampMargin = 0;
  bool enabled = false;

  static void Describe(FieldTable& table);
};

}  // namespace zr
