#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/maths/maths.h"

namespace zr {

class Texture;

// A picture in the making, pixel by pixel. y points up.
class PixelCanvas {
 public:
  PixelCanvas(int width, int height)
      : _width(width), _height(height), _pixels(static_cast<size_t>(width) * height, Color{0, 0, 0, 0}) {}

  explicit PixelCanvas(const Texture& picture);

  int Width() const { return _width; }
  int Height() const { return _height; }
  // Lays a colour over a pixel, as far as it is covered.
  void Blend(int x, int y, const Color& color, float cover);
  // Over every pixel: `cover` gets its centre, `color` as well.
  using Cover = std::function<float(Vec2)>;
  void Fill(const Cover& cover, const Color& color) {
    Fill(cover, [&](Vec2) { return color; });
  }
  void Fill(const Cover& cover, const std::function<Color(Vec2)>& color);

  // Lays another picture over this one, scaled and turned counter-clockwise about its middle.
  void Draw(const PixelCanvas& picture, Vec2 center, float scale = 1, float degrees = 0);
  // Gives every pixel the colour's hue and keeps its shading.
  void Recolor(const Color& color);

  Vec2 Size() const { return {static_cast<float>(_width), static_cast<float>(_height)}; }
  std::shared_ptr<Texture> ToTexture() const;

 private:
  Color Sample(Vec2 point) const;  // between the pixels; clear outside

  int _width, _height;
  std::vector<Color> _pixels;
};

// Darker below 1, and from there towards white at 2.
Color Shade(const Color& color, float light);

// Distance to the edge of a box with round corners around the origin, negative inside.
float RoundBoxDistance(Vec2 point, Vec2 half, float radius);
// Of a pixel whose centre has this distance to an edge.
inline float CoverAt(float distance) { return Clamp01(0.5f - distance); }

}  // namespace zr
