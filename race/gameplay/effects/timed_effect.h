#pragma once

#include "race/gameplay/effects/pooled_effect.h"

namespace zr {

// A pooled effect that shows for a fixed time from the moment it is handed out.
class TimedEffect : public PooledEffect {
 public:
  float lifeTime = 1;  // seconds

  void Activate() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
