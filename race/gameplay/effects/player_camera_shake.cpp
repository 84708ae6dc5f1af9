/*
 * Lists the ranges of a camera shake by name for the field table and registers the type; the
 * shaking itself happens elsewhere.
 */
#include "race/gameplay/effects/player_camera_shake.h"

namespace zr {

void PlayerCameraShake::Describe(FieldTable& table) {
  using T = PlayerCameraShake;
  table.Field("timeMin", &T::timeMin).Field("timeMax", &T::timeMax);
  table.Field("ampMin", &T::ampMin).Field("ampMax", &T::ampMax);
  table.Field("oscillationsMin", &T::oscillationsMin).Field("oscillationsMax", &T::oscillationsMax);
  table.Field("ratioXY", &T::ratioXY);
}
template struct Registered<PlayerCameraShake>;

}  // namespace zr
