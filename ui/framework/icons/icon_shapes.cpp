/*
 * Draws the separate pictures that icons are built from, each on a new PixelCanvas handed back by
 * value. Plates and scenery are formulas: for each pixel a distance or a share becomes its cover,
 * and PixelCanvas::Fill paints it. Symbols, emoji and text come from font glyphs, which Stamp
 * blends onto the canvas at a pen position. Nothing is kept here between calls.
 */
#include "ui/framework/icons/icon_shapes.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/text/font.h"
#include "platform/drawing/meshes/mesh.h"

namespace zr {
namespace {

// The outline colour in Symbol and Text, whatever colour the caller asks for.
constexpr Color iconInk{0.03f, 0.07f, 0.2f, 1};

// Distances to the edge of a plate that reaches from -1 to 1, negative inside.
using PlateEdge = float (*)(Vec2);
// Points and results are in plate radii, so Plate divides by its radius before the call and
// multiplies the result by it again.
constexpr std::pair<std::string_view, PlateEdge> plateEdges[] = {
    {"tile",
     [](Vec2 p) {
       return RoundBoxDistance(p, {1, 1}, 0.34f);
     }},
    {"disc", [](Vec2 p) { return Length(p) - 1; }},
    {"hexagon",
     [](Vec2 p) {
       // Straight sides at x = ±0.866 and corners at y = ±1: for (0, 1) the second term is 0.866,
       // which leaves 0.
       return std::max(std::fabs(p.x), 0.5f * std::fabs(p.x) + 0.866f * std::fabs(p.y)) - 0.866f;
     }},
    {"shield",
     [](Vec2 p) {
       // Above y = 0.25 the flanks are upright at x = ±0.85. Below, each is an arc of radius 1.35
       // around a centre 0.5 beyond the middle line, and the two meet in a tip near y = -1.
       const float flank = Length(Vec2{std::fabs(p.x) + 0.5f, std::min(p.y - 0.25f, 0.0f)}) - 1.35f;
       // The upper edge falls from 1 in the middle to 0.83 at the flanks.
       return std::max(flank, p.y + 0.2f * std::fabs(p.x) - 1);
     }},
    {"ticket", [](Vec2 p) {
       // The second term bites a notch of radius 0.2 out of the left and right edges, halfway up.
       return std::max(RoundBoxDistance(p, {1, 0.6f}, 0.12f), 0.2f - Length(Vec2{std::fabs(p.x) - 1, p.y}));
     }}};

// The same share from 0 to 1 for the same number, with no order among them.
float Scatter(float number) {
  // The large factor makes neighbouring numbers land far apart; subtracting the floor keeps
  // negative values within 0 to 1 too.
  const float wide = std::sin(number * 12.9898f) * 437.585f;
  return wide - std::floor(wide);
}

// `color` gets the height within the glyph, from 0 to 1.
void Stamp(PixelCanvas& canvas, const FontFace::Drawn& glyph, Vec2 pen,
           const std::function<Color(float)>& color) {
  // Rounded once for the whole glyph, so its pixels fall exactly on canvas pixels and aren't
  // resampled. Blend drops those that land outside.
  const int left = RoundToInt(pen.x + glyph.offset.x), bottom = RoundToInt(pen.y + glyph.offset.y);
  for (int y = 0; y < glyph.height; ++y) {
    const Color tint = color(static_cast<float>(y) / static_cast<float>(glyph.height));
    for (int x = 0; x < glyph.width; ++x)
      canvas.Blend(left + x, bottom + y, Tinted(UnpackColor(glyph.pixels[y * glyph.width + x]), tint), 1);
  }
}

// Centres the drawn pixels, not the glyph's advance. The offset is taken off because Stamp adds it
// again: a 40 by 60 glyph on a 100 by 100 canvas starts at (30, 20).
Vec2 PenThatCenters(const FontFace::Drawn& glyph, const PixelCanvas& canvas) {
  return (canvas.Size() - Vec2{static_cast<float>(glyph.width), static_cast<float>(glyph.height)}) / 2 -
         glyph.offset;
}

}  // namespace

std::optional<PixelCanvas> IconShapes::Plate(std::string_view name, int size, const Color& color) {
  const auto found = std::ranges::find(plateEdges, name, &std::pair<std::string_view, PlateEdge>::first);
  if (found == std::end(plateEdges)) return std::nullopt;
  PixelCanvas canvas(size, size);
  // The missing 2% leaves room for the soft edge: at size 100 the radius is 49, one pixel short of
  // the border.
  const float half = static_cast<float>(size) / 2, radius = half * 0.98f;
  // From the outside in: the outline, a rim lit from above, a groove and the face.
  struct Ring {
    float inset, lightBelow, lightAbove;
  };
  // Each ring is laid over the one before and is smaller, so the order must run from the smallest
  // inset to the largest.
  for (const Ring& ring :
       {Ring{0, 0.22f, 0.3f}, {0.06f, 0.85f, 1.6f}, {0.18f, 0.8f, 0.6f}, {0.22f, 0.78f, 1.12f}})
    canvas.Fill(
        [&](Vec2 point) {
          // Adding the inset shrinks the shape, and the radius turns the result into pixels for
          // CoverAt. With a radius of 49, an inset of 0.06 moves the edge inwards by 2.94 pixels.
          return CoverAt((found->second((point - Vec2{half, half}) / radius) + ring.inset) * radius);
        },
        [&](Vec2 point) {
          return Shade(color, Lerp(ring.lightBelow, ring.lightAbove, point.y / (2 * half)));
        });
  return canvas;
}

std::optional<PixelCanvas> IconShapes::Scenery(std::string_view name, int width, int height,
                                               const Color& color, const Color& lower) {
  PixelCanvas canvas(width, height);
  const Vec2 size = canvas.Size(), center = size / 2;
  // 0 in the middle, 1 at the middle of each side and 1.41 in the corners, so that glow and rays
  // fit a picture that isn't square.
  const auto fromCenter = [&](Vec2 point) {
    return Length(Vec2{point.x / center.x - 1, point.y / center.y - 1});
  };
  if (name == "sky") {
    canvas.Fill([](Vec2) { return 1.0f; }, [&](Vec2 point) { return Lerp(lower, color, point.y / size.y); });
  } else if (name == "glow") {
    canvas.Fill([&](Vec2 point) { return std::pow(Clamp01(1 - fromCenter(point)), 1.5f); }, color);
  } else if (name == "rays") {
    constexpr float rayCount = 14;
    const auto cover = [&](Vec2 point) {
      const Vec2 way = point - center;
      // Near an edge of a ray the sine is about rayCount times the angle. Multiplying by length
      // over rayCount makes that a distance in pixels, so edges are equally soft near and far. A
      // whole rayCount also avoids a seam where the angle jumps from pi to -pi.
      return CoverAt(std::sin(std::atan2(way.y, way.x) * rayCount) * Length(way) / rayCount) *
             Clamp01(1 - fromCenter(point));
    };
    canvas.Fill(cover, color);
  } else if (name == "skyline") {
    // The colour also picks the houses, so that two rows differ.
    const float houseWidth = size.y * 0.11f, seed = color.r * 90 + color.b * 40;
    // One height for each house, from 0.36 to 0.76 of the picture. At a height of 200, houses are
    // 22 pixels wide and their roofs lie between 72 and 152.
    const auto roof = [&](Vec2 point) {
      return size.y * (0.36f + 0.4f * Scatter(std::floor(point.x / houseWidth) + seed));
    };
    const auto wall = [&](Vec2 point) {
      // Four cells to a house width. A window takes the middle half of its cell, and the last
      // cell's height below the roof stays plain.
      const Vec2 cell = point / houseWidth * 4;
      const bool isWindow = std::fmod(cell.x + 0.75f, 1.0f) < 0.5f && std::fmod(cell.y, 1.0f) < 0.45f &&
                            point.y < roof(point) - houseWidth / 4;
      // Scatter gets whole cell numbers, so a window has one colour throughout; about two in five
      // are lit.
      return isWindow && Scatter(std::floor(cell.x) + 57 * std::floor(cell.y)) > 0.6f ? lower : color;
    };
    canvas.Fill([&](Vec2 point) { return CoverAt(point.y - roof(point)); }, wall);
  } else if (name == "road") {
    const float horizon = size.y * 0.32f;
    const auto tarmac = [&](Vec2 point) {
      // Nearness runs from 1.05 at the bottom to 0.05 at the horizon. Offset and width of the line
      // both scale with it, which gives the perspective; the absolute value mirrors the line to
      // the other side.
      const float nearness = 1.05f - point.y / horizon, across = std::fabs(point.x - center.x) / size.x;
      const float line = CoverAt((std::fabs(across - 0.55f * nearness) - 0.025f * nearness) * size.y / 3);
      return Lerp(Shade(color, 0.7f + 0.4f * nearness), lower, line);
    };
    canvas.Fill([&](Vec2 point) { return CoverAt(point.y - horizon); }, tarmac);
  } else {
    return std::nullopt;
  }
  return canvas;
}

std::optional<PixelCanvas> IconShapes::Symbol(const std::string& name, int size, const Color& color,
                                              bool isFlat) {
  const std::shared_ptr<FontFace> font = FontFace::Load("materialdesignicons-webfont.ttf");
  const uint32_t glyph = font ? font->GlyphNamed(name) : 0;
  // Ends after one step, as the second call has another name.
  if (glyph == 0 && name == "settings") return Symbol("cog", size, color, isFlat);  // as newer fonts call it
  if (glyph == 0) return std::nullopt;
  PixelCanvas canvas(size, size);
  // Symbols differ in how much of their square they use, so each is drawn again at the size that fills it.
  const float outline = isFlat ? 0 : static_cast<float>(size) * 0.04f;
  const FontFace::Drawn trial = font->Draw(glyph, size);
  // At size 100 the outline is 4 and 88 pixels remain for the body. If the trial's longer side is
  // 80, the glyph is drawn at 110. The 1 avoids a division by zero for an empty glyph.
  const int pixels = ToInt((static_cast<float>(size) * 0.96f - 2 * outline) * static_cast<float>(size) /
                           static_cast<float>(std::max({trial.width, trial.height, 1})));
  const FontFace::Drawn body = font->Draw(glyph, pixels);
  const Vec2 pen = PenThatCenters(body, canvas);
  // The outline goes first and the body covers its middle. Both use the body's pen, so they stay
  // aligned.
  if (!isFlat) Stamp(canvas, font->Draw(glyph, pixels, outline), pen, [](float) { return iconInk; });
  Stamp(canvas, body, pen,
        [&](float height) { return isFlat ? color : Shade(color, 0.82f + 0.55f * height); });
  return canvas;
}

std::optional<PixelCanvas> IconShapes::Emoji(std::string_view emoji, int size) {
  constexpr int storedSize = 109;       // the font size of its pictures
  constexpr float pictureWidth = 1.2f;  // in font sizes
  const std::shared_ptr<FontFace> font = FontFace::Load("NotoColorEmoji.ttf");
  std::vector<FontFace::Shaped> glyphs;
  if (font) font->Shape(emoji, 0, emoji.size(), glyphs);
  // Only the first glyph is used; glyph 0 means that the font has no picture for it.
  if (glyphs.empty() || glyphs[0].glyph == 0) return std::nullopt;
  const FontFace::Drawn drawn =
      font->Draw(glyphs[0].glyph, std::min(storedSize, RoundToInt(static_cast<float>(size) / pictureWidth)));
  // The canvas takes the size of the drawn glyph, so callers can't count on `size`.
  PixelCanvas canvas(drawn.width, drawn.height);
  Stamp(canvas, drawn, PenThatCenters(drawn, canvas), [](float) { return Color(); });
  return canvas;
}

PixelCanvas IconShapes::Text(std::string_view text, int size, const Color& color) {
  const FontFace& font = *Font::Find("Heading").faces.front();
  std::vector<FontFace::Shaped> glyphs;
  font.Shape(text, 0, text.size(), glyphs);
  const auto height = static_cast<float>(size);
  // Two outline widths stay free at either end. At size 100 the outline is 7, and advances of 0.5
  // and 0.6 give a width of 28 + 110 = 138.
  const float outline = height * 0.07f, margin = 2 * outline;
  float width = 2 * margin;
  for (const FontFace::Shaped& glyph : glyphs) width += glyph.advance * height;

  PixelCanvas canvas(ToInt(width), size);
  // All outlines come before all bodies; otherwise a letter's outline would cover part of its left
  // neighbour.
  for (const float grown : {outline, 0.0f})
    for (Vec2 pen{margin, height * 0.145f}; const FontFace::Shaped& glyph : glyphs) {
      Stamp(canvas, font.Draw(glyph.glyph, size, grown), pen,
            [&](float) { return grown > 0 ? iconInk : color; });
      // The pen keeps its fraction and Stamp rounds each glyph by itself, so rounding errors don't
      // add up along the text.
      pen.x += glyph.advance * height;
    }
  return canvas;
}

}  // namespace zr
