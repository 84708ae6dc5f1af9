#pragma once

#include <memory>

#include "platform/content/fields.h"

namespace zr {

class Texture;

// A tool that makes pictures of a spinning wheel. The sharp picture lies in the upper left quarter of a texture, and the
// other three get it blurred over 40, 80 and 120 degrees, each on a thread of its own.
struct WheelSpinGenerator {
  static constexpr float SpinAngle1 = 40, SpinAngle2 = 80, SpinAngle3 = 120;  // degrees

  std::shared_ptr<Texture> sourceTexture;
  int sampleDensity = 512;  // samples for a full turn
  float filterKernelPower = 2;
  float minRadiusFactor1 = 0.8f, minRadiusFactor2 = 0.8f, minRadiusFactor3 = 0.8f;
  float alphaCorrectionCurvePower = 0.5f;

  void Generate() const;

 private:
  struct ThreadParams {
    int x0, y0;  // texels: the lower left corner of its quarter
    float maxAngle, minRadiusFactor;
  };

  void Blur(const ThreadParams& quarter) const;
  Color Sample(Vec2 place) const;  // 0..1 over the sharp picture; clear outside it
};

}  // namespace zr
