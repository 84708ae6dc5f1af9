#include "race/gameplay/effects/timed_effect.h"

namespace zr {

void TimedEffect::Activate() {
  PooledEffect::Activate();
  StopAllRoutines();
  DeactivateAfter(lifeTime);
}

void TimedEffect::Describe(FieldTable& table) { table.Field("lifeTime", &TimedEffect::lifeTime); }
template struct Registered<TimedEffect>;

}  // namespace zr
