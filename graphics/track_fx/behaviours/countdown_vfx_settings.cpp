/*
 * Ties the names in the stored asset to the private fields, which have no setters, so that the
 * templates and the duration come in from data.
 */
#include "graphics/track_fx/behaviours/countdown_vfx_settings.h"

#include "graphics/car_fx/driving/car_countdown_effect.h"

namespace zr {

template struct Registered<CountdownVFXSettings>;

void CountdownVFXSettings::Describe(FieldTable& table) {
  using S = CountdownVFXSettings;
  table.Field("_exhaustEffectPrefab", &S::_exhaustEffectPrefab)
      .Field("_electricEffectPrefab", &S::_electricEffectPrefab);
  table.Field("_wheelSmokeDragPrefab", &S::_wheelSmokeDragPrefab);
  table.Field("_postStartDurationInSeconds", &S::_postStartDurationInSeconds);
}

}  // namespace zr
