#pragma once

#include "race/gameplay/effects/pooled_effect.h"

namespace zr {

// A pooled effect that shows for a fixed time from the moment it is handed out. It ends at once when the car that carries
// it goes back to its pool, and so doesn't come out again with the next driver.
class TimedEffect : public PooledEffect {
 public:
  float lifeTime = 1;  // seconds

  void Activate() override;
  void DeactivateAfter(float seconds);  // from now on

  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Routine WaitAndDeactivate(float seconds);
};

}  // namespace zr
