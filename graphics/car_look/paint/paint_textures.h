#pragma once

#include <memory>
#include <vector>

#include "platform/content/resources.h"
#include "platform/maths/curve.h"
#include "platform/particles/gradient.h"

namespace zr {

class Random;
class Texture;

// The flakes of a metallic paint. Its texture is generated when it is loaded.
struct MetallicPaintSettings : Asset {
  int seed = 0;
  int size = 16;  // texels along a side
  bool useMipMap = true;
  Curve intensityDistributionCurve;  // how frequent each brightness from 0 to 1 is
  float minSaturation = 0, maxSaturation = 0, minHue = 0, maxHue = 0;
  Curve alphaByIntensity;  // over a flake's grey value

  std::shared_ptr<Texture> texture;

  void FillTexture(Texture& target) const;
  // `count` brightnesses that are as frequent as the curve says, shuffled.
  static std::vector<uint8_t> DrawIntensities(const Curve& distribution, int count, Random& random);

  void OnRestored() override;
  static void Describe(FieldTable& table);
};

// How a paint's colour shifts with the angle from which it is seen. Its texture is generated when it is loaded.
struct ChameleonPaintSettings : Asset {
  int length = 8;  // texels
  Gradient gradient;
  bool normalize = false;  // brings every texel to a middle grey value

  std::shared_ptr<Texture> texture;

  void FillTexture(Texture& target) const;  // from the gradient's end to its start

  void OnRestored() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
