#pragma once

#include <memory>

#include "schema/types/common.h"

namespace zr {

// Tickets or fuel: what the player has now and when there is more. The server does the counting and sends the way to
// full as a curve, which stands in the profile.
class RefillableResource {
 public:
  enum class ResourceType { None, Fuel, Tickets };

  explicit RefillableResource(ResourceType type) : _type(type) {}

  void SetMax(int max) { _max = max; }
  int Max() const { return _max; }

  float GetCurrentValue() const;
  int Current() const;           // rounded down
  int TimeRemain() const;        // seconds until it is full
  int TimeRemainSingle() const;  // seconds until the next whole unit
  double GetRestoreIntervalMinutes() const;
  float SpeedRestoreBySecond() const;

 private:
  const schema::LinearSpline& GetLinearSpline() const;

  ResourceType _type;
  int _max = 0;
};

}  // namespace zr
