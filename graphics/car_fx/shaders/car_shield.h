#pragma once

#include "graphics/car_fx/shaders/car_effects_utils.h"
#include "platform/content/resources.h"
#include "platform/maths/curve.h"

namespace zr {

class CarController;

struct CarShieldSettings : Asset {
  // A texture that drifts over the car.
  struct MoovingTexture {
    std::shared_ptr<zr::Texture> texture;  // null: white
    float scale = 1, aspect = 1;           // repeats for each metre, and how many more across
    Vec2 offset;
    float speed = 0;  // metres per second
    float angle = 0;  // degrees

    Vec2 ResultScale() const { return {scale, scale * aspect}; }
    Vec2 Speed() const;
    static void Describe(FieldTable& table);
  };

  Color color;
  MoovingTexture a, b, noise;
  float pulseScale = 8, pulseSpeed = 0.1f, pulseWidth = 0.1f, pulseOffset = 0;
  float effectTime = 1;                         // seconds for each unit of the curve
  Curve curve = Curve::Linear(0, 0, 1, 0.25f);  // shifts the pulse
  float relativeTurnOffTime = 1;                // in units of the curve

  float CurveTimeScale() const { return 1 / effectTime; }
  Vec4 TextureABAdd() const { return Pair(a.offset, b.offset); }
  Vec4 TextureABSpeed() const { return Pair(a.Speed(), b.Speed()); }
  Vec4 NoiseTextureMAdd() const { return Pair(noise.ResultScale(), noise.offset); }
  static Vec4 Pair(Vec2 first, Vec2 second) { return {first.x, first.y, second.x, second.y}; }
  static void Describe(FieldTable& table);
};

// Wraps a protected car in drifting patterns and a pulse, until its time is over or it is switched off.
class CarShield : public CarShaderEffect {
 public:
  std::shared_ptr<CarShieldSettings> settings;

  void EnableEffect(float delaySeconds);

  void OnFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void SetConstants() const;
};

class CarShieldEffect {
 public:
  void SetActive(CarController& car, bool state) const;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<CarShieldSettings> _settings;
};

}  // namespace zr
