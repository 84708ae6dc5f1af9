/*
 * Lays two drifting textures, a noise and a pulse over a car through shader values. SetActive
 * finds or makes the car's component, hands it the settings and calls EnableEffect, which notes
 * the start time and switches the keyword on. OnFrame derives the offsets and the pulse from the
 * seconds since that start, so nothing adds up between frames and a new activation begins from the
 * beginning. It disables the component once the curve has run past its turn-off time.
 */
#include "graphics/car_fx/shaders/car_shield.h"

#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "platform/core/time.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

template struct Registered<CarShieldSettings>;
template struct Registered<CarShield>;

namespace {

const ShaderId shieldKeyword("CAR_SHIELD"), effectTextureABMulID("_EffectTextureABMul"),
    effectTextureAID("_EffectTextureA"), effectTextureBID("_EffectTextureB"),
    effectTextureABAddID("_EffectTextureABAdd"), effectNoiseTextureMAddID("_EffectNoiseTextureMAdd");

}  // namespace

// The scale turns metres into repeats of the texture. With scale 2, aspect 0.5, speed 3 and angle
// 0 the result is {2, 0} * 3, so 6 repeats a second along x; at 90 degrees it would be 3 along y.
Vec2 CarShieldSettings::MoovingTexture::Speed() const {
  const float radians = angle * radiansPerDegree;
  return Vec2{ResultScale().x * std::cos(radians), ResultScale().y * std::sin(radians)} * speed;
}

void CarShield::EnableEffect(float delaySeconds) {
  SetEnabled(true);
  CollectRenderers();
  // With a delay the start lies ahead. OnFrame clamps the negative time to 0, so the shield shows
  // at once but stands still until then.
  _timeOffset = Time::Now() + delaySeconds;
  SetKeyword(shieldKeyword, true);
  OnFrame();
}

void CarShield::SetConstants() const {
  const auto orWhite = [](const std::shared_ptr<Texture>& texture) {
    return texture ? texture : Texture::White();
  };
  Set(effectColorID, CarEffectsUtils::EffectColor(settings->color));
  Set(effectTextureABMulID, CarShieldSettings::Pair(settings->a.ResultScale(), settings->b.ResultScale()));
  Set(effectTextureAID, orWhite(settings->a.texture));
  Set(effectTextureBID, orWhite(settings->b.texture));
  Set(effectNoiseTextureID, orWhite(settings->noise.texture));
}

void CarShield::OnFrame() {
  constexpr float pulseMiddle = 0.25f;
  if (!settings) return;
  SetConstants();  // a dissolve that has just ended leaves its own under the same names
  const CarShieldSettings& look = *settings;
  const float seconds = std::max(static_cast<float>(Time::Now() - _timeOffset), 0.0f);
  const float t = seconds * look.CurveTimeScale();
  // With the default settings the pulse goes from 0.25 to 0.5 while t goes from 0 to 1. Its two
  // edges, 0.1 to either side, go from 0.35 and 0.15 to 0.6 and 0.4.
  const float pulse = look.pulseOffset + pulseMiddle + look.curve.Evaluate(t);
  Set(effectValuesID,
      Vec4{pulse + look.pulseWidth, pulse - look.pulseWidth, look.pulseScale, seconds * look.pulseSpeed});

  const auto drifted = [seconds](const Vec4& from, const Vec4& speed) {
    return Vec4{from.x + speed.x * seconds, from.y + speed.y * seconds, from.z + speed.z * seconds,
                from.w + speed.w * seconds};
  };
  Set(effectTextureABAddID, drifted(look.TextureABAdd(), look.TextureABSpeed()));
  // The first half of this vector is the scale of the noise, which must not drift, so its speed is
  // zero.
  Set(effectNoiseTextureMAddID,
      drifted(look.NoiseTextureMAdd(), CarShieldSettings::Pair({}, look.noise.Speed())));
  // Both sides are in units of the curve: an effectTime of 2 and a turn-off at 1.5 end the shield
  // after 3 seconds.
  if (t > look.relativeTurnOffTime) SetEnabled(false);
}

void CarShield::OnDisabled() { SetKeyword(shieldKeyword, false); }

void CarShieldEffect::SetActive(CarController& car, bool state) const {
  Ref<CarShield>& shield = VfxData::Of(car).shield;
  if (!state) {
    if (shield) shield->SetEnabled(false);
    return;
  }
  shield = GetOrCreate<CarShield>(Ref(car));
  shield->settings = _settings;
  shield->EnableEffect(0);
}

void CarShieldSettings::MoovingTexture::Describe(FieldTable& table) {
  using T = MoovingTexture;
  table.Field("texture", &T::texture);
  table.Field("scale", &T::scale);
  table.Field("aspect", &T::aspect);
  table.Field("offset", &T::offset);
  table.Field("speed", &T::speed);
  table.Field("angle", &T::angle);
}

void CarShieldSettings::Describe(FieldTable& table) {
  using T = CarShieldSettings;
  table.Field("color", &T::color);
  table.Field("a", &T::a);
  table.Field("b", &T::b);
  table.Field("noise", &T::noise);
  table.Field("pulseScale", &T::pulseScale);
  table.Field("pulseSpeed", &T::pulseSpeed);
  table.Field("pulseWidth", &T::pulseWidth);
  table.Field("pulseOffset", &T::pulseOffset);
  table.Field("effectTime", &T::effectTime);
  table.Field("curve", &T::curve);
  table.Field("relativeTurnOffTime", &T::relativeTurnOffTime);
}

void CarShield::Describe(FieldTable& table) { table.Field("settings", &CarShield::settings); }

void CarShieldEffect::Describe(FieldTable& table) { table.Field("settings", &CarShieldEffect::_settings); }

}  // namespace zr
