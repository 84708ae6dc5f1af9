/*
 * Generates the textures of two kinds of paint when their settings are restored. For a metallic
 * paint, a curve decides how often each brightness occurs, the brightnesses are shuffled, and each
 * becomes a texel with a random hue and saturation. For a chameleon paint, a gradient is sampled
 * into a strip one texel high. In both, OnRestored() makes a new texture, sets its sampling and
 * hands it to FillTexture(), which can also fill a texture of the caller's.
 */
#include "graphics/car_look/paint/paint_textures.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "graphics/car_look/paint/car_colors.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/textures/texture.h"
#include "platform/maths/random.h"
#include "rendering/materials/color_maths.h"
#include "rendering/materials/colors.h"

namespace zr {

template struct Registered<MetallicPaintSettings>;
template struct Registered<ChameleonPaintSettings>;
template struct Registered<CarColors>;

namespace {

// The weights add up to 1, so a grey of 0.5 yields 0.5, while a pure blue of 0.5 yields only
// 0.057.
float GreyValue(const Color& color) { return 0.299f * color.r + 0.587f * color.g + 0.114f * color.b; }

}  // namespace

// 1. Each brightness gets its rounded share of the count.
// 2. Where the shares don't add up, they are scaled once, and the most frequent brightness takes what is left.
// 3. They are written in order and shuffled.
std::vector<uint8_t> MetallicPaintSettings::DrawIntensities(const Curve& distribution, int count,
                                                            Random& random) {
  // Brightness runs from 0 to 254. The curve is read at i / 255, the same fraction that
  // FillTexture() later turns the level into.
  constexpr size_t levels = 255;
  std::array<float, levels> weights;
  for (size_t i = 0; i < levels; ++i) weights[i] = distribution.Evaluate(static_cast<float>(i) / levels);
  std::array<int, levels> shares;
  const auto share = [&](float factor) {
    std::ranges::transform(weights, shares.begin(),
                           [&](float weight) { return ToInt(std::floor(weight * factor + 0.5f)); });
    return std::reduce(shares.begin(), shares.end());
  };
  const float wanted = static_cast<float>(count),
              factor = wanted / std::reduce(weights.begin(), weights.end());
  int sum = share(factor);
  // For 256 texels and a flat curve, each of the 255 levels rounds to 1 before and after the
  // scaling, so one texel is left for the line below. A sum of 0 is skipped because it would be
  // the divisor; the whole count then goes to the most frequent level.
  if (sum != count && sum > 0) sum = share(factor * wanted / static_cast<float>(sum));
  // The difference may be negative and push this share below 0. The loop then writes none of that
  // level, and the resize cuts the surplus from the bright end.
  shares[std::ranges::max_element(weights) - weights.begin()] += count - sum;

  std::vector<uint8_t> intensities;
  for (size_t i = 0; i < levels; ++i)
    intensities.insert(intensities.end(), std::max(shares[i], 0), static_cast<uint8_t>(i));
  intensities.resize(count);
  // A Fisher-Yates shuffle: each place swaps with itself or a later one, so a finished place isn't
  // touched again.
  for (int i = 0; i < count; ++i) std::swap(intensities[i], intensities[random.Range(i, count)]);
  return intensities;
}

void MetallicPaintSettings::FillTexture(Texture& target) const {
  // One seeded generator serves the shuffle first and the hues and saturations after it, so
  // another order of draws would change the look of every seed.
  Random random(seed);
  target.Resize(size, size);
  std::ranges::transform(DrawIntensities(intensityDistributionCurve, size * size, random),
                         target.pixels.begin(), [&](uint8_t intensity) {
                           Color flake =
                               HSBColor{random.Range(minHue, maxHue),
                                        random.Range(minSaturation, maxSaturation), intensity / 255.0f}
                                   .ToColor();
                           // Alpha follows the grey value of the finished colour, not the drawn
                           // intensity, so hue and saturation influence it too.
                           flake.a = alphaByIntensity.Evaluate(GreyValue(flake));
                           return PackColor(flake);
                         });
  target.Changed();
}

void MetallicPaintSettings::OnRestored() {
  texture = std::make_shared<Texture>();
  texture->filter = useMipMap ? Texture::Filter::Mipmaps : Texture::Filter::Linear;
  FillTexture(*texture);
}

void ChameleonPaintSettings::FillTexture(Texture& target) const {
  target.Resize(length, 1);
  for (int i = 0; i < length; ++i) {
    // With 8 texels, the first samples the gradient at 1 and the last at 0.
    const Color color =
        gradient.Evaluate(1 - InverseLerp(0, static_cast<float>(length - 1), static_cast<float>(i)));
    // A colour with a grey value of 0.2 is multiplied by 2.5 to reach 0.5. Black stays as it is,
    // since its grey value of 0 can't be a divisor.
    target.pixels[i] =
        PackColor(normalize && GreyValue(color) > 0 ? color * (0.5f / GreyValue(color)) : color);
  }
  target.Changed();
}

void ChameleonPaintSettings::OnRestored() {
  texture = std::make_shared<Texture>();
  texture->filter = Texture::Filter::Linear;
  // Keeps the linear filter from blending the two ends of the strip into each other.
  texture->wrap = Texture::Wrap::Clamp;
  FillTexture(*texture);
}

void MetallicPaintSettings::Describe(FieldTable& table) {
  using T = MetallicPaintSettings;
  table.Field("seed", &T::seed).Field("size", &T::size).Field("useMipMap", &T::useMipMap);
  table.Field("intensityDistributionCurve", &T::intensityDistributionCurve);
  table.Field("minSaturation", &T::minSaturation).Field("maxSaturation", &T::maxSaturation);
  table.Field("minHue", &T::minHue)
      .Field("maxHue", &T::maxHue)
      .Field("alphaByIntensity", &T::alphaByIntensity);
}

void ChameleonPaintSettings::Describe(FieldTable& table) {
  using T = ChameleonPaintSettings;
  table.Field("length", &T::length).Field("gradient", &T::gradient).Field("normalize", &T::normalize);
}

}  // namespace zr
