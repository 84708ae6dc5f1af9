#pragma once

#include "graphics/car_fx/shaders/car_effects_utils.h"
#include "platform/content/resources.h"
#include "platform/maths/curve.h"

namespace zr {

class CarController;

struct CarGhostSettings : Asset {
  Color noiseColor, patchColor;  // of the ghost, and of the patches that are just turning
  std::shared_ptr<Texture> noiseTexture, patchTexture;
  float noiseTextureScale = 16, patchTextureScale = 0.25f;  // repeats for each metre
  float rimBase = 0.4f, rimIntencity = 1.5f;
  float cutout = 0.5f;
  float transitionWidth = 0.2f;
  float transitionDirectionality = 0;  // 0..1: how strictly the patches turn in their order along the car
  float transitionBlockSize = 0;       // metres; 0: they turn in no order
  bool invertDirection = false;
  float effectTime = 3;  // seconds, for whoever names no duration
  Curve curve =
      Curve::Linear(0, 1, 1, 0);  // share of the car that is a ghost, over the share of the duration

  Vec2 Directionality() const;
  static void Describe(FieldTable& table);
};

// Turns a car translucent for a while, patch by patch.
class CarGhost : public CarShaderEffect {
 public:
  std::shared_ptr<CarGhostSettings> settings;

  void StartEffect(float seconds);
  void SetBounds(const Bounds& bounds);  // in the car's frame

  void OnFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  float _curveTimeScale = 1;
  float _transitionMul = 0, _transitionAdd = 0;
  float _zMin = -2, _zMax = 2;  // metres
};

class CarAbilityGhostModeEffect {
 public:
  void SetActive(CarController& car, bool state, float durationInSeconds) const;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<CarGhostSettings> _ghostSettings;
};

}  // namespace zr
