/*
 * Holds a picture as float colours, row by row from the bottom, with colour not multiplied by
 * alpha. Fill and Draw work out a colour and a cover for each pixel and leave the mixing to Blend.
 * Both divide their work by rows, and each pixel is written by one call only. The Texture
 * constructor and ToTexture convert from and to packed pixels with red in the lowest byte.
 */
#include "ui/framework/icons/pixel_canvas.h"

#include <algorithm>
#include <cmath>

#include "platform/core/parallel.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

// The texture must not hold more pixels than width times height, as they are copied by its count.
PixelCanvas::PixelCanvas(const Texture& picture) : PixelCanvas(picture.Width(), picture.Height()) {
  const auto part = [](uint32_t pixel, int shift) { return static_cast<float>(pixel >> shift & 255) / 255; };
  std::ranges::transform(picture.pixels, _pixels.begin(), [&](uint32_t pixel) {
    return Color{part(pixel, 0), part(pixel, 8), part(pixel, 16), part(pixel, 24)};
  });
}

void PixelCanvas::Blend(int x, int y, const Color& color, float cover) {
  // Lets callers draw past the edges without clipping.
  if (x < 0 || y < 0 || x >= _width || y >= _height) return;
  Color& below = _pixels[static_cast<size_t>(y) * _width + x];
  // White at cover 0.5 over opaque black gives 0.5 grey with alpha 1. Over a clear pixel, `rest`
  // is 0, so it stays pure white with alpha 0.5.
  float own = color.a * cover, rest = below.a * (1 - own), alpha = own + rest;
  // Must come before mix, which would divide by zero if both alphas were 0.
  if (own <= 0) return;
  auto mix = [&](float low, float high) { return (high * own + low * rest) / alpha; };
  below = {mix(below.r, color.r), mix(below.g, color.g), mix(below.b, color.b), alpha};
}

// Both functions may run for several rows at once, so they must not change shared state. `color`
// is asked only where something is covered.
void PixelCanvas::Fill(const Cover& cover, const std::function<Color(Vec2)>& color) {
  ForRows(_width, _height, [&](int first, int end) {
    for (int y = first; y < end; ++y)
      for (int x = 0; x < _width; ++x) {
        Vec2 point{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
        if (float covered = cover(point); covered > 0) Blend(x, y, color(point), covered);
      }
  });
}

Color PixelCanvas::Sample(Vec2 point) const {
  const Vec2 corner{std::floor(point.x - 0.5f), std::floor(point.y - 0.5f)};
  // Pixel centres lie at halves: the point (2, 2) has corner (1, 1) and shares of 0.5, a quarter
  // from each of four pixels.
  const Vec2 share = point - Vec2{0.5f, 0.5f} - corner;
  Color sum{0, 0, 0, 0};
  for (int i = 0; i < 4; ++i) {
    const int x = ToInt(corner.x) + i % 2, y = ToInt(corner.y) + i / 2;
    if (x < 0 || y < 0 || x >= _width || y >= _height) continue;
    const Color& pixel = _pixels[static_cast<size_t>(y) * _width + x];
    // Weighted by alpha, so the colour of clear pixels doesn't bleed into the edges; the division
    // at the end undoes it.
    const float weight = pixel.a * (i % 2 ? share.x : 1 - share.x) * (i / 2 ? share.y : 1 - share.y);
    sum = {sum.r + pixel.r * weight, sum.g + pixel.g * weight, sum.b + pixel.b * weight, sum.a + weight};
  }
  return sum.a > 0 ? Color{sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a} : sum;
}

void PixelCanvas::Draw(const PixelCanvas& picture, Vec2 center, float scale, float degrees) {
  if (scale == 1 && degrees == 0 && picture.Size() == Size() && center == Size() / 2) {  // pixel on pixel
    for (int y = 0; y < _height; ++y)
      for (int x = 0; x < _width; ++x) Blend(x, y, picture._pixels[static_cast<size_t>(y) * _width + x], 1);
    return;
  }
  const float cosine = std::cos(degrees * radiansPerDegree), sine = std::sin(degrees * radiansPerDegree);
  const Vec2 half = picture.Size() / 2;
  // Half the diagonal covers the picture at any angle, and one more pixel its soft edge.
  const float reach = Length(half) * scale + 1;
  const int left = std::max(0, ToInt(center.x - reach)), right = std::min(_width, ToInt(center.x + reach));
  const int low = std::max(0, ToInt(center.y - reach)), high = std::min(_height, ToInt(center.y + reach));
  ForRows(right - left, high - low, [&](int first, int end) {
    for (int y = low + first; y < low + end; ++y)
      for (int x = left; x < right; ++x) {
        const Vec2 way = (Vec2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} - center) / scale;
        // Turns the target pixel back to find its source. At 90 degrees, (1, 0) becomes (0, -1):
        // the right side shows the picture's bottom.
        const Vec2 turned{way.x * cosine + way.y * sine, way.y * cosine - way.x * sine};
        Blend(x, y, picture.Sample(half + turned), 1);
      }
  });
}

void PixelCanvas::Recolor(const Color& color) {
  constexpr float plainBrightness = 0.68f;  // of the pixels that get exactly the colour
  for (Color& pixel : _pixels) {
    const float brightness = 0.3f * pixel.r + 0.55f * pixel.g + 0.15f * pixel.b;
    // A brightness of 0.34 gives half the colour's light; white gives 1.47, almost halfway to
    // white.
    pixel = Shade({color.r, color.g, color.b, pixel.a * color.a}, brightness / plainBrightness);
  }
}

Color Shade(const Color& color, float light) {
  return light >= 1 ? Lerp(color, {1, 1, 1, color.a}, light - 1)
                    : Color{color.r * light, color.g * light, color.b * light, color.a};
}

std::shared_ptr<Texture> PixelCanvas::ToTexture() const {
  auto texture = std::make_shared<Texture>(_width, _height);
  texture->filter = Texture::Filter::Linear;
  texture->wrap = Texture::Wrap::Clamp;
  // Clamped, since a value outside 0 to 1 would spill into the neighbouring channels.
  auto part = [](float value) { return static_cast<uint32_t>(RoundToInt(Clamp01(value) * 255)); };
  for (size_t i = 0; i < _pixels.size(); ++i) {
    const Color& pixel = _pixels[i];
    texture->pixels[i] = part(pixel.r) | part(pixel.g) << 8 | part(pixel.b) << 16 | part(pixel.a) << 24;
  }
  texture->Changed();
  return texture;
}

// The first term counts inside the box, the second outside. For half (1, 1) and radius 0.34, the
// point (1, 0) gives 0, while (1, 1) gives about 0.14 because the corner is cut.
float RoundBoxDistance(Vec2 point, Vec2 half, float radius) {
  Vec2 corner{std::fabs(point.x) - half.x + radius, std::fabs(point.y) - half.y + radius};
  return std::fmin(std::fmax(corner.x, corner.y), 0.0f) +
         Length(Vec2{std::fmax(corner.x, 0.0f), std::fmax(corner.y, 0.0f)}) - radius;
}

}  // namespace zr
