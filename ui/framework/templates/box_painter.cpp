#include "ui/framework/templates/box_painter.h"

#include <cmath>

#include "platform/canvas/sprites/sprite.h"
#include "ui/framework/icons/pixel_canvas.h"

namespace zr {

std::shared_ptr<Sprite> PaintBox(const Theme::Box& box) {
  const float scale = boxPixelsPerUnit, radius = box.radius * scale, lip = std::ceil(box.lip * scale),
              edge = box.edgeWidth * scale;
  const float corner = std::ceil(std::fmax(radius, edge) + 1);
  const Vec2 size{corner * 2 + 4, corner * 2 + 4 + lip};
  PixelCanvas canvas(ToInt(size.x), ToInt(size.y));
  auto inBox = [radius](Vec2 center, Vec2 boxSize, float inset) {
    return [=](Vec2 point) { return CoverAt(RoundBoxDistance(point - center, boxSize / 2, radius) + inset); };
  };
  if (lip > 0) canvas.Fill(inBox(size / 2, size, 0), box.lipColor);
  // The body stands on the lip.
  const Vec2 body{size.x, size.y - lip}, center{size.x / 2, lip + body.y / 2};
  const auto outline = inBox(center, body, 0), inside = inBox(center, body, edge);
  // Without a fill the edge is a ring. Otherwise it also lies below the fill, so that no seam shows.
  const float hole = box.fill.a == 0 ? 1 : 0;
  if (edge > 0) canvas.Fill([&](Vec2 point) { return outline(point) - hole * inside(point); }, box.edge);
  canvas.Fill(inside, box.fill);
  if (box.gloss > 0) {
    // A bright line below the upper edge, fading towards the middle.
    auto shine = [&](Vec2 point) {
      float inner = RoundBoxDistance(point - center, body / 2, radius) + edge + 3 * scale;
      return CoverAt(std::fabs(inner) - 1.2f * scale) * Clamp01((point.y - center.y) / (body.y * 0.3f));
    };
    canvas.Fill(shine, Color{1, 1, 1, box.gloss});
  }
  return std::make_shared<Sprite>(canvas.ToTexture(),
                                  Vec4{corner + 1, corner + 1 + lip, corner + 1, corner + 1});
}

}  // namespace zr
