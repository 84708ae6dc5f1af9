/*
 * Applies the scene's shared fade-out and outline settings to single cars, through the instance
 * that was created last.
 */
#include "graphics/car_fx/registry/vfx_settings.h"

#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/shaders/car_disolve.h"
#include "graphics/car_look/car_outline.h"
#include "race/car/controller/car_controller.h"
#include "race/session/participants/participant.h"

namespace zr {

template struct Registered<VFXSettings>;

void VFXSettings::PlayFadeOutFor(CarController& car) {
  // Without settings in the scene the car stays as it is, and only a message is logged.
  if (!_instance) return CarDissolveDefaults::LogMissing();
  GetOrCreate<CarDisolve>(Ref(car))->FadeOut(_instance->_fadeOut);
}

void VFXSettings::AddOutlineTo(CarController& car) {
  // Team 0 counts as no team, and a car without a player gets no outline either.
  if (_instance && car.Player() && car.Player()->team != 0)
    GetOrCreate<CarOutline>(Ref(car))->settings = _instance->_defaultOutline;
}

void VFXSettings::Describe(FieldTable& table) {
  using T = VFXSettings;
  table.Field("fadeOut", &T::_fadeOut);
  table.Field("defaultOutline", &T::_defaultOutline);
}

}  // namespace zr
