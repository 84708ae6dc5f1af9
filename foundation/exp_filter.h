#pragma once

#include <cmath>

#include "platform/fields.h"

namespace zr {

// A first-order lag: the current value closes on the desired one with time constant `t`. Plain data, so that
// it can be part of a record that is copied and sent.
struct ExpFilter {
  struct State {
    float current = 0, desired = 0;
    float prevDesired = 0;      // the target at the end of the last Apply
    float t = 0;                // seconds
    float invT = 0;             // 1 / t
    float integrationStep = 0;  // longest sub-step in seconds; 0 takes every step whole

    State() = default;
    State(float value, float seconds, float longestStep = 0)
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

    // A longer step than `integrationStep` is divided, and the target moves linearly through its parts.
    void Apply(float dt) {
      if (integrationStep > 0 && dt > integrationStep) {
        float elapsed = 0;
        for (float remaining = dt; remaining > 0;) {
          float step = std::fmin(remaining, integrationStep);
          elapsed += step;
          remaining -= step;
          float target = prevDesired + (desired - prevDesired) * elapsed / dt;
          current += std::fmin(step * invT, 1.0f) * (target - current);
        }
      } else {
        current += (desired - current) * std::fmin(invT * dt, 1.0f);
      }
      prevDesired = desired;
    }

    static void Describe(FieldTable& table) {
      table.Field("current", &State::current).Field("desired", &State::desired);
      table.Field("prevDesired", &State::prevDesired).Field("t", &State::t);
      table.Field("invT", &State::invT).Field("integrationStep", &State::integrationStep);
    }
  };
};

}  // namespace zr
