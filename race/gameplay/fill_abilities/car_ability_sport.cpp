/*
 * Raises a wall on each activation, and runs a trail of dirt that is played and stopped with the
 * ability. While active, it also asks for the surface type None on each pass of ProcessInternal.
 */
#include "race/gameplay/fill_abilities/car_ability_sport.h"

#include "race/car/controller/car_controller.h"
#include "race/car/controller/surface_override_effect.h"

namespace zr {

bool CarAbilitySport::ApplyInternal() {
  if (!_dirtEfect) {
    _dirtEfect = Copy(settings->dirtTrailPrefab);
    _dirtEfect->Setup(Car());
  }
  _dirtEfect->Play();
  // The returned wall isn't kept. It runs on its own timers, so Terminate ends the trail but
  // leaves the wall standing.
  SportWallEffect::Raise(Car(), settings->smokeLifeTime, settings->wallLifeTime, settings->wallPrefab);
  return true;
}

void CarAbilitySport::ProcessInternal(float) {
  if (IsActive()) Car().OverrideSurfaceEffect().ApplyDesired(RoadSurfaceType::None);
  // Play or Stop is repeated on each pass, whether or not the state has changed.
  if (_dirtEfect) IsActive() ? _dirtEfect->Play() : _dirtEfect->Stop();
}

void CarAbilitySport::Terminate() {
  if (_dirtEfect) _dirtEfect->Stop();
  CarAbilityAbstract::Terminate();
}

void CarAbilitySettingsSport::Describe(FieldTable& table) {
  using T = CarAbilitySettingsSport;
  table.Field("dirtTrailPrefab", &T::dirtTrailPrefab).Field("wallPrefab", &T::wallPrefab);
  table.Field("smokeLifeTime", &T::smokeLifeTime).Field("wallLifeTime", &T::wallLifeTime);
}
template struct Registered<CarAbilitySettingsSport>;

void CarAbilitySport::Describe(FieldTable& table) {
  CarAbilityAbstract::Describe(table);
  table.Field("settings", &CarAbilitySport::settings);
}
template struct Registered<CarAbilitySport>;

}  // namespace zr
