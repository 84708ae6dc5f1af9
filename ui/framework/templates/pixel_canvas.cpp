/*
 * Paints shapes into a buffer of float colors and turns it into a texture. Fill asks a cover
 * function about the center of each pixel and passes the covered ones to Blend, which lays the
 * color over what is there. ToTexture then packs the colors into bytes, red lowest.
 */
#include "ui/framework/templates/pixel_canvas.h"

#include <cmath>

#include "platform/drawing/texture.h"

namespace zr {

void PixelCanvas::Blend(int x, int y, const Color& color, float cover) {
  if (x < 0 || y < 0 || x >= _width || y >= _height) return;
  Color& below = _pixels[static_cast<size_t>(y) * _width + x];
  float own = color.a * cover, rest = below.a * (1 - own), alpha = own + rest;
  if (own <= 0) return;
  // Colors are kept without alpha multiplied in, hence the division. The return above keeps alpha
  // from being zero here.
  auto mix = [&](float low, float high) { return (high * own + low * rest) / alpha; };
  below = {mix(below.r, color.r), mix(below.g, color.g), mix(below.b, color.b), alpha};
}

void PixelCanvas::Fill(const Cover& cover, const std::function<Color(Vec2)>& color) {
  for (int y = 0; y < _height; ++y)
    for (int x = 0; x < _width; ++x) {
      Vec2 point{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
      if (float covered = cover(point); covered > 0) Blend(x, y, color(point), covered);
    }
}

std::shared_ptr<Texture> PixelCanvas::ToTexture() const {
  auto texture = std::make_shared<Texture>(_width, _height);
  texture->filter = Texture::Filter::Linear;
  texture->wrap = Texture::Wrap::Clamp;
  auto part = [](float value) { return static_cast<uint32_t>(RoundToInt(Clamp01(value) * 255)); };
  for (size_t i = 0; i < _pixels.size(); ++i) {
    const Color& pixel = _pixels[i];
    texture->pixels[i] = part(pixel.r) | part(pixel.g) << 8 | part(pixel.b) << 16 | part(pixel.a) << 24;
  }
  texture->Changed();
  return texture;
}

float RoundBoxDistance(Vec2 point, Vec2 half, float radius) {
  // Negative inside, positive outside. For half {10, 10}, radius 2 and point {10, 0}, corner is
  // {2, -8} and the result is 0 + 2 - 2 = 0, on the edge.
  Vec2 corner{std::fabs(point.x) - half.x + radius, std::fabs(point.y) - half.y + radius};
  return std::fmin(std::fmax(corner.x, corner.y), 0.0f) +
         Length(Vec2{std::fmax(corner.x, 0.0f), std::fmax(corner.y, 0.0f)}) - radius;
}

}  // namespace zr
