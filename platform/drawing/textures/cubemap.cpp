/*
 * Fills the six faces of a cubemap, which lie one below the other in a single tall texture. After
 * loading, OnRestored goes through all texels, turns each into a direction and asks ColorAt for
 * its color: a gradient by height, with the panels laid over it in their order.
 */
#include "platform/drawing/textures/cubemap.h"

#include "platform/content/pictures.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/maths/random.h"

namespace zr {

template struct Registered<Cubemap>;

static const bool isPictureOfDirections = Pictures::AddType(TypeOf<Cubemap>());

Cubemap::Cubemap(int size) : Texture(size, size * faceCount) {
  filter = Filter::Trilinear;
  wrap = Wrap::Clamp;
}

std::span<uint32_t> Cubemap::Face(int face) {
  const size_t texels = pixels.size() / faceCount;
  // With a size of 64 a face has 4096 texels, so face 2 starts at 8192.
  return std::span(pixels).subspan(static_cast<size_t>(face) * texels, texels);
}

Vec3 Cubemap::Direction(int face, Vec2 place) {
  const auto [u, v] = place;
  // On the four sides y is -v, so their first row is the top one.
  const Vec3 directions[faceCount] = {{1, -v, -u}, {-1, -v, u}, {u, 1, v},
                                      {u, -1, -v}, {u, -v, 1},  {-u, -v, -1}};
  return Normalized(directions[face]);
}

Color Cubemap::ColorAt(const Vec3& direction) const {
  constexpr float edge = 1.5f;  // degrees over which a panel fades out
  const float heading = std::atan2(direction.x, direction.z) * degreesPerRadian;
  // Rounding may push y slightly past 1, for which asin gives no number.
  const float height = std::asin(Clamp(direction.y, -1, 1)) * degreesPerRadian;
  Color color = _heights.Evaluate(height / 180 + 0.5f);
  for (const Panel& panel : _panels) {
    const float spacing = 360 / static_cast<float>(std::max(panel.count, 1));
    // Measured from half a spacing before the first panel, so each panel is centered in its slot.
    // With 4 panels the slots are 90 degrees wide; 10 degrees beside a center `turn` is 55, and 55
    // - 45 gives 10 again.
    const float turn = Repeat(heading - panel.center.x + spacing / 2, 360);
    // Seeded by the slot, so all texels of one panel agree on its height.
    const float chance = Random(static_cast<uint64_t>(ToInt(turn / spacing) + panel.count)).Value();
    const float bottom = panel.center.y - panel.size.y / 2;
    const float top = bottom + panel.size.y * (1 - panel.scatter * chance);
    // Degrees to the nearest edge, negative outside. The strength rises from 0 at -0.75 to 1 at
    // 0.75.
    const float inside = std::min(
        {panel.size.x / 2 - std::fabs(Repeat(turn, spacing) - spacing / 2), height - bottom, top - height});
    color = Lerp(color, panel.color, Clamp01(inside / edge + 0.5f) * panel.color.a);
  }
  color.a = 1;
  return color;
}

void Cubemap::OnRestored() {
  // Resize throws above 16384 rows, so six faces allow a size of 2730 at most.
  Resize(_size, _size * faceCount);
  const auto center = [this](int texel) {
    return (static_cast<float>(texel) + 0.5f) / static_cast<float>(_size) * 2 - 1;
  };
  uint32_t* texel = pixels.data();
  for (int face = 0; face < faceCount; ++face)
    for (int row = 0; row < _size; ++row)
      for (int column = 0; column < _size; ++column)
        *texel++ = PackColor(ColorAt(Direction(face, {center(column), center(row)})));
}

void Cubemap::Panel::Describe(FieldTable& table) {
  table.Field("center", &Panel::center).Field("size", &Panel::size).Field("color", &Panel::color);
  table.Field("count", &Panel::count).Field("scatter", &Panel::scatter);
}

void Cubemap::Describe(FieldTable& table) {
  table.Field("size", &Cubemap::_size)
      .Field("heights", &Cubemap::_heights)
      .Field("panels", &Cubemap::_panels);
}

}  // namespace zr
