#include "rendering/materials/colors.h"

namespace zr {

template struct Registered<ColorAsset>;

HSBColor HSBColor::FromColor(const Color& color) {
  const auto [red, green, blue, alpha] = color;
  const float max = std::max({red, green, blue}), spread = max - std::min({red, green, blue});
  if (max <= 0) return {0, 0, 0, alpha};
  if (spread == 0) return {0, 0, max, alpha};
  // In sixths of the turn, from red over green to blue.
  const float sixths = green == max  ? (blue - red) / spread + 2
                       : blue == max ? (red - green) / spread + 4
                                     : (green - blue) / spread;
  return {(sixths < 0 ? sixths + 6 : sixths) / 6, spread / max, max, alpha};
}

Color HSBColor::ToColor() const {
  if (s == 0) return {b, b, b, a};
  if (h > 1) return {0, 0, 0, a};
  // A channel is full within one sixth of its own hue, and has fallen to the least two sixths away.
  const auto channel = [this](float ownSixth) {
    const float away = std::fabs(h * 6 - ownSixth), distance = std::min(away, 6 - away);
    return Clamp01(b - b * s * Clamp01(distance - 1));
  };
  return {channel(0), channel(2), channel(4), a};
}

}  // namespace zr
