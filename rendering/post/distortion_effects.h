#pragma once

#include <memory>

#include "platform/maths/curve.h"

// The short distortions of the picture. The records are part of the post-processor's common data.
namespace zr {

class Material;

struct DistortionWaveEffectParams {
  float effectTime = 1;        // seconds
  Curve distance, width, amp;  // in half screen heights, over the time from 0 to 1
  static void Describe(FieldTable& table);
};

struct DistortionBlurEffectParams {
  Curve distanceOverTimeNormalized, fineOverTimeNormalized;
  Curve fineScaleOverSpeed;
  float effectTime = 0;  // seconds
  static void Describe(FieldTable& table);
};

struct WobblingEffectParams {
  float scale = 0;      // radians across the screen
  float frequency = 0;  // radians per second
  float amplitude = 0;  // share of the screen

  void Apply(Material& material, float intensity) const;
  static void Describe(FieldTable& table);
};

// A ring that runs outwards from a point of the screen: nitro, teleport, crash.
class DistortionWaveEffect {
 public:
  explicit DistortionWaveEffect(std::shared_ptr<Material> material = {}) : _material(std::move(material)) {}

  void Play(const DistortionWaveEffectParams& params);  // from the start, also while it plays
  void Update(float dt);
  void Apply(const DistortionWaveEffectParams& params, float normalizedTime);
  bool IsActive() const { return _isActive; }

 private:
  std::shared_ptr<Material> _material;  // of the final compose
  DistortionWaveEffectParams _params;
  bool _isActive = false;
  float _time = 0;  // seconds
};

// A jolt in the speed blur when the car is hit. Both factors are 1 while it is idle.
class DistortionBlurEffect {
 public:
  void Play(const DistortionBlurEffectParams& params, float speed);
  void Update(float dt);

  float DistanceFactor() const { return _distanceFactor; }
  float FineBlurFactor() const { return _fineBlurFactor; }

 private:
  DistortionBlurEffectParams _params;
  bool _isActive = false;
  float _time = 0;  // seconds
  float _speedScale = 1;
  float _distanceFactor = 1, _fineBlurFactor = 1;
};

}  // namespace zr
