/*
 * Shows the speed of the player's car in two styles, and both rewrite their digits only when the
 * speed changes. The second also keeps a list of looks sorted by priority: on each frame it takes
 * the first that matches the ground under the car, applies its colour and icon when the state
 * changes, and then shakes and tints the digits by the look's strength.
 */
#include "ui/hud/gauges/speedometers.h"

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/canvas/text/label.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/session/participants/player_context.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDSpeedometer>;
template struct Registered<HUDSpeedometerV2>;

void HUDSpeedometer::OnFrame() {
  constexpr float milesPerKilometre = 0.621371f;
  const Ref<CarController> car = PlayerContext::Car();
  if (!car) return;
  const float speed = car->CurrentSpeedKmh();
  if (std::exchange(_lastSpeedValue, speed) == speed) return;
  // Half the top speed fills 0.14 + 0.5 * 0.728 = 0.504 of the dial. A car without a top speed
  // counts as at rest, and the clamp stops the fill at 1 for speeds far above the top.
  if (speedImage)
    speedImage->fillAmount = Clamp01(AdaptToUI(car->MaxSpeed() > 0 ? speed / car->MaxSpeed() : 0));
  if (speedText) speedText->text = GetDigits(RoundToInt(std::max(speed, 0.0f) * milesPerKilometre));
}

// Default fits any car, so entries sorted behind it are never reached. The alert states match
// nothing here. Flotation ranges are half open: with 0 to 2 and 2 to 5, a value of 2 belongs to
// the second only.
bool HUDSpeedometerV2::Settings::Matches(const CarController& car) const {
  if (state == State::Default) return true;
  return IsOneOf(state, State::SurfaceMinor, State::SurfaceMajor) &&
         std::ranges::any_of(surfaceSettings, [&](const SurfaceSettings& surface) {
           return surface.type == car.NetworkProcessor().Road_SurfaceType() &&
                  surface.carFlotationMin <= car.Flotation() && car.Flotation() < surface.carFlotationMax;
         });
}

void HUDSpeedometerV2::OnCreated() {
  std::ranges::sort(settings, {}, &Settings::priority);
  // Must be saved before the first ApplyEffect, which overwrites the outline.
  _rimColor = speedTxt->outlineColor;
  if (const Ref<CarController> car = PlayerContext::Car()) SetSpeed(*car);
  // _statePrevious already starts as Default, so SetState wouldn't see a change and apply this
  // look by itself.
  if (const Settings* usual = FindEntry(settings, &Settings::state, State::Default)) ApplySettings(*usual);
}

void HUDSpeedometerV2::OnFrame() {
  const Ref<CarController> car = PlayerContext::Car();
  if (!car) return;
  SetSpeed(*car);
  SetState(*car);
}

void HUDSpeedometerV2::SetSpeed(const CarController& car) {
  const int speed = car.CurrentSpeedometerValueMph();
  // The previous speed starts at -1, so a first reading of 0 is still written.
  if (std::exchange(_speedPrevious, speed) != speed) speedTxt->text = GetDigits(speed);
}

void HUDSpeedometerV2::SetState(const CarController& car) {
  if (settings.empty()) return;
  const auto found =
      std::ranges::find_if(settings, [&](const Settings& entry) { return entry.Matches(car); });
  // With no match the entry with the highest priority number serves; the check for an empty list
  // above keeps back() valid.
  const Settings& entry = found == settings.end() ? settings.back() : *found;
  if (entry.state != _statePrevious) ApplySettings(entry);
  // Runs even when the state stays the same, because the shake needs new random offsets on each
  // frame.
  ApplyEffect(entry.effectValue);
}

void HUDSpeedometerV2::ApplySettings(const Settings& entry) {
  _statePrevious = entry.state;
  speedTxt->color = entry.color;
  stateIcon->SetEnabled(entry.icon != nullptr);
  stateIcon->sprite = entry.icon;
}

void HUDSpeedometerV2::ApplyEffect(float strength) const {
  constexpr float sharpRim = 9, softestRim = 0.7f;  // in the unit of bloomIntensity
  constexpr float glowAlpha = 0.4f;                 // leaves the digits readable
  const auto spread = [strength](float most) {
    return strength == 0 ? 0 : Random::Shared().Range(-most, most);
  };
  speedTxt->Area().anchoredPosition = Vec2{spread(intensity.x), spread(intensity.y)} * strength;
  // A strength of 0 leaves the rim at 9, which gives the resting colour. With a bloom of 16 and no
  // random part, 0.25 gives 5 and a blend of about 0.48, while 1 is held at 0.7, the full glow.
  const float rim = std::max(softestRim, sharpRim - (bloomIntensity + spread(bloomRandomness)) * strength);
  Color glow = speedTxt->color;
  glow.a *= glowAlpha;
  speedTxt->outlineColor = Lerp(_rimColor, glow, InverseLerp(sharpRim, softestRim, rim));
}

void HUDSpeedometer::Describe(FieldTable& table) {
  table.Field("speedImage", &HUDSpeedometer::speedImage);
  table.Field("speedText", &HUDSpeedometer::speedText);
}

void HUDSpeedometerV2::SurfaceSettings::Describe(FieldTable& table) {
  table.Field("type", &SurfaceSettings::type);
  table.Field("carFlotationMin", &SurfaceSettings::carFlotationMin);
  table.Field("carFlotationMax", &SurfaceSettings::carFlotationMax);
}

void HUDSpeedometerV2::Settings::Describe(FieldTable& table) {
  table.Field("state", &Settings::state);
  table.Field("priority", &Settings::priority);
  table.Field("icon", &Settings::icon);
  table.Field("color", &Settings::color);
  table.Field("effectValue", &Settings::effectValue);
  table.Field("surfaceSettings", &Settings::surfaceSettings);
}

void HUDSpeedometerV2::Describe(FieldTable& table) {
  table.Field("settings", &HUDSpeedometerV2::settings);
  table.Field("speedTxt", &HUDSpeedometerV2::speedTxt);
  table.Field("stateIcon", &HUDSpeedometerV2::stateIcon);
  table.Field("intensity", &HUDSpeedometerV2::intensity);
  table.Field("bloomIntensity", &HUDSpeedometerV2::bloomIntensity);
  table.Field("bloomRandomness", &HUDSpeedometerV2::bloomRandomness);
}

}  // namespace zr
