/*
 * Turns pictures, plain rectangles and free triangles into calls on a CanvasPainter. Paint reads
 * the members and hands finished shapes to the painter, while Sign feeds a fingerprint, so that a
 * change of look can be found without painting. A member that Paint starts to use therefore has to
 * go into Sign too, apart from those that the header excludes. Describe of each derived kind
 * begins with the fields of Graphic.
 */
#include "platform/canvas/graphic.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/canvas/painter.h"
#include "platform/canvas/rectangle.h"
#include "platform/scene/fingerprint.h"

namespace zr {

template struct Registered<Image>;
template struct Registered<EmptyGraphic>;
template struct Registered<ShapeGraphic>;

void Graphic::Describe(FieldTable& table) {
  table.Field("color", &Graphic::color);
  table.Field("raycastTarget", &Graphic::raycastTarget);
}

AnchoredRect& Graphic::Area() const { return *Get<AnchoredRect>(); }

// Pure virtual in the class, so a concrete kind must override it; this body runs only when called
// by its qualified name.
void Graphic::Sign(Fingerprint& fingerprint) const { fingerprint.AddFields(*this); }

void Image::Describe(FieldTable& table) {
  Graphic::Describe(table);
  table.Field("sprite", &Image::sprite);
  table.Field("type", &Image::type);
  table.Field("preserveAspect", &Image::preserveAspect);
  table.Field("fill", &Image::fill);
  table.Field("fillAmount", &Image::fillAmount);
  table.Field("fillReversed", &Image::fillReversed);
  table.Field("fillOrigin", &Image::fillOrigin);
  table.Field("pixelsPerUnit", &Image::pixelsPerUnit);
  table.Field("lower", &Image::lower);
  table.Field("slant", &Image::slant);
}

void Image::Sign(Fingerprint& fingerprint) const {
  fingerprint.Add(sprite.get())
      .Add(type)
      .Add(preserveAspect)
      .Add(fill)
      .Add(fillAmount)
      .Add(fillReversed)
      .Add(fillOrigin);
  fingerprint.Add(pixelsPerUnit).Add(lower).Add(slant);
}

// A sliced or tiled picture asks only for room for its borders: 12 on the left and 8 on the right
// at 2 pixels per unit give a width of 10. The others ask for one unit per pixel, whatever
// pixelsPerUnit is.
Vec2 Image::PreferredSize(float) const {
  if (!sprite) return {-1, -1};
  if (type == Type::Sliced || type == Type::Tiled)
    return Vec2{sprite->border.x + sprite->border.z, sprite->border.y + sprite->border.w} / pixelsPerUnit;
  return {static_cast<float>(sprite->Width()), static_cast<float>(sprite->Height())};
}

void Image::Paint(CanvasPainter& painter) {
  // The painter applies both to each corner that it gets later, so they have to be set before the
  // first shape.
  painter.lower = lower;
  painter.slant = slant;
  Rect place = painter.Area();
  const Rect whole{0, 0, 1, 1};
  // The picture fits inside and stays centred: 200 by 100 pixels in an area of 100 by 100 become
  // 100 by 50. The size checks keep the divisions away from zero.
  if (preserveAspect && sprite && sprite->Width() > 0 && sprite->Height() > 0) {
    float aspect = static_cast<float>(sprite->Width()) / static_cast<float>(sprite->Height());
    float width = std::min(place.width, place.height * aspect), height = width / aspect;
    place = {place.Center().x - width / 2, place.Center().y - height / 2, width, height};
  }
  // A bar whose picture has borders keeps its round ends however far it is filled.
  const bool isBar = type == Type::Filled && fill != Fill::Radial && sprite && sprite->border.x > 0;
  const bool isSliced = type == Type::Sliced || isBar;
  auto draw = [&](const Rect& to, const Rect& part) {
    if (sprite)
      painter.Draw(*sprite, to, part, color, isSliced);
    else
      painter.Fill(to, color);
  };

  if (type == Type::Filled && fill == Fill::Radial) {
    // A fan of triangles from the centre, cut where the rectangle's edges are.
    float amount = Clamp01(fillAmount);
    if (amount <= 0) return;
    if (amount >= 1) return draw(place, whole);
    // One region serves the whole fan, so its triangles can share a batch.
    TextureRegion region = sprite
                               ? TextureAtlas::Instance().Find(*sprite, place.width * painter.PixelsPerUnit())
                               : TextureAtlas::Instance().White(nullptr);
    // Dividing by the larger component pushes the direction out to the square: 45 degrees give (1,
    // 1), 90 give (1, 0). Sine goes to x, so zero is the top and angles grow clockwise.
    auto edge = [](float degrees) {  // on the border of the square from -1 to 1
      float radians = degrees * radiansPerDegree;
      Vec2 way{std::sin(radians), std::cos(radians)};
      return way / std::max(std::fabs(way.x), std::fabs(way.y));
    };
    auto toPlace = [&](Vec2 at) {
      return place.Center() + Vec2{at.x * place.width / 2, at.y * place.height / 2};
    };
    auto toUv = [&](Vec2 at) {
      return Vec2{region.uv.x + (at.x + 1) / 2 * region.uv.width,
                  region.uv.y + (at.y + 1) / 2 * region.uv.height};
    };
    float turn = fillReversed ? -1.0f : 1.0f, end = amount * 360;
    for (float from = 0; from < end;) {
      // Steps end at the corners, which lie at odd multiples of 45 degrees.
      float angle = fillOrigin + turn * from;
      // From 0 degrees the next corner is 45, from there 135. Half a turn thus takes three
      // triangles, ending at 45, 135 and 180. The extra 0.01 makes an angle that was rounded to
      // just before a corner count as being on it; otherwise the loop would make tiny steps there.
      float corner = turn > 0 ? (std::floor((angle + 45.01f) / 90) + 1) * 90 - 45
                              : (std::ceil((angle - 45.01f) / 90) - 1) * 90 + 45;
      float to = std::min(end, from + std::fabs(corner - angle));
      Vec2 a = edge(angle), b = edge(fillOrigin + turn * to);
      painter.Triangle(region, {place.Center(), toPlace(a), toPlace(b)}, {toUv({0, 0}), toUv(a), toUv(b)},
                       color);
      from = to;
    }
    return;
  }
  if (type == Type::Filled) {
    float amount = Clamp01(fillAmount), start = fillReversed ? 1 - amount : 0;
    // The place and the picture are cut alike, so the picture is uncovered and not squeezed: 0.3
    // reversed and horizontal shows the part from 0.7 to 1.
    Rect part = fill == Fill::Horizontal ? Rect{start, 0, amount, 1} : Rect{0, start, 1, amount};
    place = {place.x + part.x * place.width, place.y + part.y * place.height, part.width * place.width,
             part.height * place.height};
    // A bar with borders goes on to the nine parts below, which fit the whole picture into the
    // shortened place.
    if (!isSliced) return draw(place, part);
    if (amount <= 0) return;
  }
  if (!sprite || type == Type::Simple) return draw(place, whole);

  const Vec4& border = sprite->border;
  auto width = static_cast<float>(sprite->Width()), height = static_cast<float>(sprite->Height());
  if (type == Type::Tiled) {
    float w = width / pixelsPerUnit, h = height / pixelsPerUnit;
    // Tiles smaller than one unit aren't drawn, which also limits how often the loops run.
    if (w < 1 || h < 1) return;
    for (float y = 0; y < place.height; y += h)
      for (float x = 0; x < place.width; x += w) {
        // The last tile of a row or column is cut off: 250 units with tiles of 100 end in half a
        // tile, 50 wide.
        Rect part{0, 0, std::min(1.0f, (place.width - x) / w), std::min(1.0f, (place.height - y) / h)};
        draw({place.x + x, place.y + y, part.width * w, part.height * h}, part);
      }
    return;
  }
  // Nine parts. Where the rectangle is smaller than both borders, they shrink together.
  auto cuts = [](float low, float high, float size, float place, float length, float perUnit) {
    // Each cut pairs a position with its share of the picture. Borders of 10 in a picture of 40,
    // drawn 100 long, give positions 0, 10, 90, 100 and shares 0, 0.25, 0.75, 1. At a length of 10
    // the scale drops to 0.5 and the positions are 0, 5, 5, 10.
    float scale = 1 / perUnit;
    if ((low + high) * scale > length && low + high > 0) scale = length / (low + high);
    return std::array<Vec2, 4>{{{place, 0},
                                {place + low * scale, low / size},
                                {place + length - high * scale, 1 - high / size},
                                {place + length, 1}}};
  };
  auto x = cuts(border.x, border.z, width, place.x, place.width, pixelsPerUnit);
  auto y = cuts(border.y, border.w, height, place.y, place.height, pixelsPerUnit);
  // Neighbouring cuts bound each part, with row 0 at the lower edge. The painter skips a part that
  // has no width or height.
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      draw({x[column].x, y[row].x, x[column + 1].x - x[column].x, y[row + 1].x - y[row].x},
           {x[column].y, y[row].y, x[column + 1].y - x[column].y, y[row + 1].y - y[row].y});
}

void EmptyGraphic::Describe(FieldTable& table) { Graphic::Describe(table); }

void ShapeGraphic::Describe(FieldTable& table) { Graphic::Describe(table); }

void ShapeGraphic::Paint(CanvasPainter& painter) {
  // The graphic's own colour multiplies each corner, so it can tint or fade the whole shape
  // without touching the triangles.
  for (const Triangle& triangle : triangles) {
    Color colors[3];
    for (int i = 0; i < 3; ++i)
      colors[i] = {triangle.colors[i].r * color.r, triangle.colors[i].g * color.g,
                   triangle.colors[i].b * color.b, triangle.colors[i].a * color.a};
    painter.Triangle(triangle.corners, colors);
  }
}

void ShapeGraphic::Sign(Fingerprint& fingerprint) const {
  // Hashes raw memory, so Triangle has to stay plain values: a pointer would be hashed by address,
  // and padding would add random bytes.
  fingerprint.AddBytes(triangles.data(), triangles.size() * sizeof(Triangle));
}

}  // namespace zr
