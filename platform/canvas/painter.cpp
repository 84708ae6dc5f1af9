/*
 * Turns rectangles, pictures and triangles into vertices, indices and batches of a CanvasDrawing.
 * The drawing functions shade the colour, choose a texture region and pass corners in local units
 * to Polygon. That one moves each corner with Place, cuts the shape at the clip rectangle and
 * appends it to the last batch, or to a new one if texture or material differ. The order of the
 * calls is thus the order of drawing.
 */
#include "platform/canvas/painter.h"

#include <algorithm>
#include <array>

#include "platform/canvas/sprites/sprite.h"

namespace zr {

namespace {

uint32_t Pack(const Color& color) {
  auto part = [](float value) { return static_cast<uint32_t>(ToInt(Clamp01(value) * 255 + 0.5f)); };
  return part(color.r) | part(color.g) << 8 | part(color.b) << 16 | part(color.a) << 24;
}

}  // namespace

Color CanvasPainter::Shade(const Color& color) const {
  return {color.r * tint.r, color.g * tint.g, color.b * tint.b, color.a * tint.a * alpha};
}

// Fill and the plain triangles pass this to White; if the white region comes from the same
// texture, they can join the current batch.
std::shared_ptr<Texture> CanvasPainter::LastTexture() const {
  return _drawing.batches.empty() ? nullptr : _drawing.batches.back().texture;
}

void CanvasPainter::Fill(const Rect& place, const Color& color) {
  Draw(TextureAtlas::Instance().White(LastTexture()), place, color);
}

void CanvasPainter::Draw(const Sprite& sprite, const Rect& place, const Rect& part, const Color& color,
                         bool fullSize) {
  // Also keeps the division below away from zero.
  if (part.width <= 0 || part.height <= 0) return;
  // Works out how wide the whole sprite would be in pixels: half of it drawn 50 units wide at 2
  // pixels per unit means 200. The absolute value allows for mirrored places of negative width.
  TextureRegion region =
      TextureAtlas::Instance().Find(sprite, fullSize ? static_cast<float>(sprite.Width())
                                                     : std::fabs(place.width) * pixelsPerUnit / part.width);
  const Rect whole = region.uv;
  region.uv = {whole.x + part.x * whole.width, whole.y + part.y * whole.height, part.width * whole.width,
               part.height * whole.height};
  Draw(region, place, color);
}

void CanvasPainter::Draw(const TextureRegion& region, const Rect& place, const Color& color, float lean) {
  const Rect& uv = region.uv;
  Color shade = Shade(color);
  if (shade.a <= 0 || place.width == 0 || place.height == 0) return;
  // From a share to a distance that moves only the two top corners: 0.5 at a height of 20 shifts
  // them by 10.
  lean *= place.height;
  const Corner corners[] = {{{place.x, place.y}, {uv.x, uv.y}, shade},
                            {{place.x + lean, place.Top()}, {uv.x, uv.Top()}, shade},
                            {{place.Right() + lean, place.Top()}, {uv.Right(), uv.Top()}, shade},
                            {{place.Right(), place.y}, {uv.Right(), uv.y}, shade}};
  Polygon(region, corners, 4);
}

void CanvasPainter::Triangle(const Vec2 (&corners)[3], const Color (&colors)[3]) {
  TextureRegion white = TextureAtlas::Instance().White(LastTexture());
  Corner three[3];
  // All three corners use the same point of the white region, so only their colours show.
  for (int i = 0; i < 3; ++i) three[i] = {corners[i], {white.uv.x, white.uv.y}, Shade(colors[i])};
  Polygon(white, three, 3);
}

void CanvasPainter::Triangle(const TextureRegion& region, const Vec2 (&corners)[3], const Vec2 (&uvs)[3],
                             const Color& color) {
  Corner three[3];
  for (int i = 0; i < 3; ++i) three[i] = {corners[i], uvs[i], Shade(color)};
  Polygon(region, three, 3);
}

// Slant and the lower colour are worked out in local units against the whole area, so the parts of
// a sliced picture line up. Only then is the corner transformed and projected.
CanvasPainter::Corner CanvasPainter::Place(Corner corner) const {
  if (slant != 0) corner.position.x += slant * (corner.position.y - area.Center().y);
  // The default colour turns this off. Otherwise corners on the lower edge get the full effect,
  // which fades out towards the top.
  if (lower != Color{} && area.height > 0) {
    Color shade = Lerp(lower, {}, (corner.position.y - area.y) / area.height);
    corner.color = {corner.color.r * shade.r, corner.color.g * shade.g, corner.color.b * shade.b,
                    corner.color.a * shade.a};
  }
  Vec3 place = toPixels.Point({corner.position.x, corner.position.y, 0});
  corner.position = project ? project(place) : Vec2{place.x, place.y};
  return corner;
}

void CanvasPainter::Polygon(const TextureRegion& region, const Corner* corners, int count) {
  // Callers pass three or four corners. Each of the four clip edges adds at most one to a convex
  // shape, so eight is the most that is needed.
  std::array<Corner, 12> points, next;
  for (int i = 0; i < count; ++i) points[i] = Place(corners[i]);
  if (clip) {
    // One edge after the other cuts off what lies beyond it.
    const float limits[] = {clip->x, -clip->Right(), clip->y, -clip->Top()};
    for (int edge = 0; edge < 4 && count > 0; ++edge) {
      auto inside = [&](const Corner& corner) {
        float value = edge < 2 ? corner.position.x : corner.position.y;
        return (edge % 2 == 0 ? value : -value) - limits[edge];
      };
      if (std::all_of(points.begin(), points.begin() + count,
                      [&](auto& corner) { return inside(corner) >= 0; }))
        continue;
      int kept = 0;
      for (int i = 0; i < count; ++i) {
        const Corner &a = points[i], &b = points[(i + 1) % count];
        float ia = inside(a), ib = inside(b);
        if (ia >= 0) next[kept++] = a;
        if ((ia >= 0) != (ib >= 0)) {
          // The distances to the edge give the crossing: 20 inside and 20 outside meet halfway.
          // Texture position and colour are blended there too, so the picture isn't distorted.
          float t = ia / (ia - ib);
          next[kept++] = {Lerp(a.position, b.position, t), Lerp(a.uv, b.uv, t), Lerp(a.color, b.color, t)};
        }
      }
      std::swap(points, next);
      count = kept;
    }
    // Leaves before a batch is opened, so shapes that are cut away entirely don't leave an empty
    // one.
    if (count < 3) return;
  }

  auto firstIndex = static_cast<uint32_t>(_drawing.indices.size());
  // Only the last batch is compared; joining an earlier one would draw this shape below those that
  // came between.
  if (_drawing.batches.empty() || _drawing.batches.back().texture != region.texture ||
      _drawing.batches.back().material != material) {
    OverlayBatch batch;
    batch.firstIndex = firstIndex;
    batch.texture = region.texture;
    batch.material = material;
    _drawing.batches.push_back(std::move(batch));
  }
  auto first = static_cast<uint32_t>(_drawing.vertices.size());
  for (int i = 0; i < count; ++i)
    _drawing.vertices.push_back({points[i].position, points[i].uv, Pack(points[i].color), {}});
  // A fan around the first corner, which needs a convex shape: four corners give 0, 1, 2 and 0, 2,
  // 3.
  for (uint32_t i = 2; i < static_cast<uint32_t>(count); ++i)
    for (uint32_t index : {first, first + i - 1, first + i}) _drawing.indices.push_back(index);
  _drawing.batches.back().indexCount =
      static_cast<uint32_t>(_drawing.indices.size()) - _drawing.batches.back().firstIndex;
}

// Moves a point to the nearest whole pixel and back into local units: 3.1 at a scale of 2 and an
// origin of 0.5 lies at 6.7, goes to 7 and returns as 3.25. With a projection, a rotation or
// unequal scales the point stays as it is.
Vec2 CanvasPainter::Snap(Vec2 place) const {
  float scale = toPixels.m[0][0];
  if (project || toPixels.m[1][1] != scale || toPixels.m[0][1] != 0 || scale <= 0) return place;
  auto snap = [&](float value, float origin) { return (Round(value * scale + origin) - origin) / scale; };
  return {snap(place.x, toPixels.m[3][0]), snap(place.y, toPixels.m[3][1])};
}

}  // namespace zr
