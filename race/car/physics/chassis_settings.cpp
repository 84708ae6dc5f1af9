/*
 * Blends two sideways-tilt presets into one and lists the fields of the chassis settings by name.
 * The Describe methods pair each name with its member, and the registrations at the end cover the
 * three asset classes.
 */
#include "race/car/physics/chassis_settings.h"

namespace zr {

LateralTiltSettings::Settings WeightTransferSettings::GetLateralInertiaSettings() const {
  LateralTiltSettings::Settings mixed;
  // Both presets are needed. If either is missing the result is the default, with every value
  // zero, and not the one that is present.
  if (!lateralTiltFirst || !lateralTiltSecond) return mixed;
  // Goes through the fields by member pointer, so a field added to the struct must be added here
  // as well, or it stays zero in the mix.
  for (auto field : {&LateralTiltSettings::Settings::linkLength, &LateralTiltSettings::Settings::damping,
                     &LateralTiltSettings::Settings::staticPull, &LateralTiltSettings::Settings::stiffness,
                     &LateralTiltSettings::Settings::strafeAmp, &LateralTiltSettings::Settings::maxDeflection,
                     &LateralTiltSettings::Settings::strafeClamp})
    mixed.*field =
        Lerp(lateralTiltFirst->settings.*field, lateralTiltSecond->settings.*field, lateralTiltTransition);
  // A transition of 0.25 between a stiffness of 10 and one of 20 gives 12.5.
  return mixed;
}

void WheelSettings::Settings::Describe(FieldTable& table) {
  table.Field("springOffset", &Settings::springOffset).Field("springLength", &Settings::springLength);
  table.Field("springFactor", &Settings::springFactor).Field("damperFactor", &Settings::damperFactor);
  table.Field("radius", &Settings::radius).Field("offsetSide", &Settings::offsetSide);
  table.Field("width", &Settings::width);
}
void WheelSettings::Describe(FieldTable& table) {
  table.Field("frontWheelSettings", &WheelSettings::frontWheelSettings);
  table.Field("rearWheelSettings", &WheelSettings::rearWheelSettings);
}
void LateralTiltSettings::Settings::Describe(FieldTable& table) {
  table.Field("linkLength", &Settings::linkLength).Field("damping", &Settings::damping);
  table.Field("staticPull", &Settings::staticPull).Field("stiffness", &Settings::stiffness);
  table.Field("strafeAmp", &Settings::strafeAmp).Field("maxDeflection", &Settings::maxDeflection);
  table.Field("strafeClamp", &Settings::strafeClamp);
}
void LateralTiltSettings::Describe(FieldTable& table) {
  table.Field("settings", &LateralTiltSettings::settings);
}
void WeightTransferSettings::Describe(FieldTable& table) {
  table.Field("weightTransferAcceleration", &WeightTransferSettings::weightTransferAcceleration);
  table.Field("weightTransferDecceleration", &WeightTransferSettings::weightTransferDecceleration);
  table.Field("lateralTiltFirst", &WeightTransferSettings::lateralTiltFirst);
  table.Field("lateralTiltSecond", &WeightTransferSettings::lateralTiltSecond);
  table.Field("lateralTiltTransition", &WeightTransferSettings::lateralTiltTransition);
}

// The nested Settings structs need no line here; they are reached as fields of these classes.
template struct Registered<WheelSettings>;
template struct Registered<LateralTiltSettings>;
template struct Registered<WeightTransferSettings>;

}  // namespace zr
