#pragma once

#include <cstdint>

#include "schema/types/common.h"

// Tickets and fuel refill by one unit every few minutes until they are full. The server sends the whole way there as a
// curve, and the game reads the amount off it.

namespace zr {

// From the amount at a moment (Unix seconds) until `max`.
schema::LinearSpline RefillCurve(double amount, int32_t timestamp, int max, double intervalMinutes);

struct RefillPoint {
  float value = 0;
  int32_t nextTimeUpdate = 0;  // end of the curve's current piece; 0 outside of it
  float nextValue = 0;         // at that end
};
RefillPoint GetValueOnSpline(const schema::LinearSpline& curve, int32_t timestamp);

// Seconds until the next whole unit.
int SecondsToNextUnit(RefillPoint point, int32_t timestamp, int max);

}  // namespace zr
