/*
 * Smears a picture of a wheel around its centre by gathering, for each target texel, weighted
 * samples back along an arc. Generate runs Blur once for each target quarter, and Blur takes its
 * colours from Sample, which reads the source quarter alone. The threads share the texture's
 * pixels without a lock, so a quarter must stay within its own bounds.
 */
#include "graphics/car_look/wheels/wheel_spin_generator.h"

#include <algorithm>
#include <chrono>
#include <numeric>
#include <thread>
#include <vector>

#include "platform/core/log.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/textures/texture.h"
#include "rendering/materials/color_maths.h"

namespace zr {

void WheelSpinGenerator::Generate() const {
  if (!sourceTexture) return;
  const auto start = std::chrono::steady_clock::now();
  const int right = sourceTexture->Width() / 2, upper = sourceTexture->Height() / 2;
  {
    // Each writes only its own quarter, and all read the one that nobody writes.
    const std::jthread first([&] { Blur({right, upper, SpinAngle1, minRadiusFactor1}); });
    const std::jthread second([&] { Blur({0, 0, SpinAngle2, minRadiusFactor2}); });
    const std::jthread third([&] { Blur({right, 0, SpinAngle3, minRadiusFactor3}); });
  }
  // The end of the block above joins the threads, so the texture is marked as changed only when
  // all three quarters are finished.
  sourceTexture->filter = Texture::Filter::Mipmaps;
  sourceTexture->Changed();
  LogInfo("Wheel spin generator: {0} s",
          std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
}

void WheelSpinGenerator::Blur(const ThreadParams& quarter) const {
  constexpr float faintest = 1.0f / 256;
  const int stride = sourceTexture->Width(), width = stride / 2, height = sourceTexture->Height() / 2;
  // At a density of 512, 40 degrees get about 57 samples and 120 about 171. At least one keeps the
  // kernel's total above zero.
  const int count = std::max(ToInt(static_cast<float>(sampleDensity) * quarter.maxAngle / 360), 1);
  std::vector<float> kernel;
  // The weights fall along the arc: 4 samples with a power of 2 weigh 16, 9, 4 and 1, each then
  // divided by 30.
  for (int j = 0; j < count; ++j)
    kernel.push_back(std::pow(static_cast<float>(count - j), filterKernelPower));
  const float total = std::reduce(kernel.begin(), kernel.end());

  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const Vec2 way{(static_cast<float>(x) + 0.5f) / static_cast<float>(width) - 0.5f,
                     (static_cast<float>(y) + 0.5f) / static_cast<float>(height) - 0.5f};
      const float direction = std::atan2(way.y, way.x);
      Color sum{0, 0, 0, 0};
      for (int j = 0; j < count; ++j) {
        const float share = static_cast<float>(j) / static_cast<float>(count);
        const float angle = direction - share * quarter.maxAngle * radiansPerDegree;
        // Later samples lie farther out: with a factor of 0.8 the radius grows towards 1.2 times
        // its length.
        const float radius = Length(way) * (1 + share * (1 - quarter.minRadiusFactor));
        sum = sum + Sample({std::cos(angle) * radius + 0.5f, std::sin(angle) * radius + 0.5f}) *
                        (kernel[j] / total);
      }
      // Lifts thin smears: with a power of 0.5, an alpha of 0.25 is doubled to 0.5. The threshold
      // avoids dividing by almost nothing.
      if (sum.a > faintest)
        sum = sum * (std::pow(sum.a, alphaCorrectionCurvePower) / sum.a);
      else
        sum.a = 0;
      sourceTexture->pixels[quarter.x0 + x + stride * (quarter.y0 + y)] = PackColor(sum);
    }
}

Color WheelSpinGenerator::Sample(Vec2 place) const {
  const int stride = sourceTexture->Width(), width = stride / 2, height = sourceTexture->Height() / 2;
  const float fx = static_cast<float>(width) * place.x - 0.5f,
              fy = static_cast<float>(height) * place.y - 0.5f;
  const int x = ToInt(fx), y = ToInt(fy);
  // The blend below also reads the next column and row, which past the last ones would belong to
  // another quarter or lie beyond the texture.
  if (x < 0 || y < 0 || x >= width - 1 || y >= height - 1) return {0, 0, 0, 0};
  const auto row = [&](int at) {
    const uint32_t* texel = &sourceTexture->pixels[(height + at) * stride + x];
    return Lerp(UnpackColor(texel[0]), UnpackColor(texel[1]), fx - static_cast<float>(x));
  };
  return Lerp(row(y), row(y + 1), fy - static_cast<float>(y));
}

}  // namespace zr
