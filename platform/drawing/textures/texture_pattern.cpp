/*
 * Paints one described layer over the pixels that a texture already holds. PaintOn maps the centre
 * of each pixel to cell coordinates, gets a strength from the kind of pattern, and blends the
 * layer's colour, or its erasing, into the pixel by that strength. The random values depend on
 * cell and seed alone, so the order in which the rows are painted doesn't change the picture.
 */
#include "platform/drawing/textures/texture_pattern.h"

#include "platform/core/parallel.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/textures/texture.h"
#include "platform/maths/random.h"

namespace zr {

namespace {

// Column starts at bit 40 and row at bit 20, so that cells 1,2 and 2,1 get different seeds.
float ChanceOf(int column, int row, int seed) {
  return Random((static_cast<uint64_t>(column) << 40) ^ (static_cast<uint64_t>(row) << 20) ^
                static_cast<uint64_t>(seed))
      .Value();
}

// Smooth between random values at the corners of the cells.
float NoiseAt(float x, float y, int columns, int rows, int seed) {
  const int column = static_cast<int>(x), row = static_cast<int>(y);
  // The curve is flat at 0 and 1, so no crease shows where cells meet.
  auto smooth = [](float t) { return t * t * (3 - 2 * t); };
  const float u = smooth(x - static_cast<float>(column)), v = smooth(y - static_cast<float>(row));
  // The remainder lets the last column share its right corners with column 0, likewise for rows;
  // this hides the seam.
  auto corner = [&](int dx, int dy) { return ChanceOf((column + dx) % columns, (row + dy) % rows, seed); };
  return Lerp(Lerp(corner(0, 0), corner(1, 0), u), Lerp(corner(0, 1), corner(1, 1), u), v);
}

}  // namespace

// The pixels must already hold width times height entries, since they are read as well as written.
void TexturePattern::PaintOn(Texture& texture) const {
  const int across = std::max(columns, 1), up = std::max(rows, 1);
  ForRows(texture.Width(), texture.Height(), [&](int first, int end) {
    for (int py = first; py < end; ++py)
      for (int px = 0; px < texture.Width(); ++px) {
        float x = (static_cast<float>(px) + 0.5f) / static_cast<float>(texture.Width()) *
                  static_cast<float>(across);
        const float y =
            (static_cast<float>(py) + 0.5f) / static_cast<float>(texture.Height()) * static_cast<float>(up);
        if (cell >= 0 && ToInt(y) * across + ToInt(x) != cell) continue;
        float strength = 0;
        if (kind == Kind::Noise) {
          float share = 0.5f;
          // The shares 1/2, 1/4, 1/8 and 1/16 add up to 0.9375, so the strength stays below 1. The
          // cell counts grow with the detail, or the finer noise would not wrap.
          for (int finer = 1; finer <= 8; finer *= 2, share /= 2)
            strength += share * NoiseAt(x * static_cast<float>(finer), y * static_cast<float>(finer),
                                        across * finer, up * finer, seed + finer);
        } else if (kind == Kind::Spots) {
          const float radius = Length(Vec2{(Repeat(x, 1) * 2 - 1) / size.x, (Repeat(y, 1) * 2 - 1) / size.y});
          // Below zero outside the shape. With a hole of 0.5 it peaks at radius 0.75, where it is
          // 0.25.
          const float depth = hole > 0 ? std::min(1 - radius, radius - hole) : 1 - radius;
          const float share = Clamp01(depth / std::max(softness, 1e-3f));
          strength = std::pow(share * share * (3 - 2 * share), falloff);
        } else {
          const int row = static_cast<int>(y);
          // A shifted x can pass the last column; the remainder below gives that half box the same
          // chance as its other half at the left edge.
          if (bricks && row % 2) x += 0.5f;
          const int column = static_cast<int>(x);
          const bool isInside = std::fabs(x - static_cast<float>(column) - 0.5f) <= size.x / 2 &&
                                std::fabs(y - static_cast<float>(row) - 0.5f) <= size.y / 2;
          strength = isInside ? 1 - scatter * ChanceOf(column % across, row, seed) : 0;
        }
        uint32_t& pixel = texture.pixels[static_cast<size_t>(py * texture.Width() + px)];
        Color below = UnpackColor(pixel);
        if (below.a == 0) below = {color.r, color.g, color.b, 0};  // or soft edges would darken
        // Taking the larger alpha keeps a faint layer from making an opaque pixel transparent.
        const Color above = erases ? Color{below.r, below.g, below.b, 0}
                                   : Color{color.r, color.g, color.b, std::max(below.a, color.a)};
        pixel = PackColor(Lerp(below, above, strength * color.a));
      }
  });
}

void TexturePattern::Describe(FieldTable& table) {
  table.Field("kind", &TexturePattern::kind).Field("color", &TexturePattern::color);
  table.Field("columns", &TexturePattern::columns).Field("rows", &TexturePattern::rows);
  table.Field("size", &TexturePattern::size).Field("bricks", &TexturePattern::bricks);
  table.Field("scatter", &TexturePattern::scatter).Field("seed", &TexturePattern::seed);
  table.Field("softness", &TexturePattern::softness).Field("hole", &TexturePattern::hole);
  table.Field("falloff", &TexturePattern::falloff)
      .Field("cell", &TexturePattern::cell)
      .Field("erases", &TexturePattern::erases);
}

}  // namespace zr
