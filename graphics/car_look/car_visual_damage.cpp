/*
 * Keeps damage at the 12 corners of a grid of 2 by 3 boxes and hands it to the paint materials.
 * ProcessGeometry prepares the meshes by storing each vertex's box and its place there. At run
 * time OnStarted lays out the points and collects the materials, AddDamage and ClearDamage change
 * the values, and PushGrid sends them. A change to `_damage` shows only after a push.
 */
#include "graphics/car_look/car_visual_damage.h"

#include <algorithm>
#include <optional>

#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "rendering/shaders/snid.h"

namespace zr {

template struct Registered<CarVisualDamage>;
template struct Registered<CarVisualDamagePreset>;

void CarVisualDamage::OnStarted() {
  const Vec3 low = _bounds.Min(), size = _bounds.extents * 2;
  // The points run across first and then along, so a point's index is row * 3 + column, which
  // PushGrid relies on. With CoolBounds the columns lie at x = -0.73, 0 and 0.73 and the rows at z
  // = -1.6, -0.3, 1 and 2.3.
  for (int row = 0, point = 0; row <= BoxesNumberZ; ++row)
    for (int column = 0; column <= BoxesNumberX; ++column)
      _vertices[point++] = {low.x + static_cast<float>(column) * size.x / BoxesNumberX,
                            low.z + static_cast<float>(row) * size.z / BoxesNumberZ};
  _hasStarted = true;

  const std::shared_ptr<Shader> paintShader = Shader::Find("CarPaintExtended");
  for (const Ref<MeshRenderer>& renderer : Object().GetAllInChildren<MeshRenderer>())
    if (renderer->MaterialAt(0)->shader == paintShader) _materials.push_back(renderer->MaterialAt(0));
  // OnEnabled may have pushed before any material was collected, so the grid is sent again here.
  PushGrid();
  (_preset ? _preset->noise : _noise).Apply(_materials);
}

void CarVisualDamage::AddDamage(const Vec3& worldPosition, DamageType type, float areaSize, float damage,
                                float wholeCarMinDamage) {
  if (!_hasStarted) return;
  // A hit outside the bounds counts from their nearest point. Its height plays no part, as the
  // distances below use x and z.
  const Vec3 hit = _bounds.ClosestPoint(Object().WorldToLocal().Point(worldPosition));
  for (size_t i = 0; i < VertexNumber; ++i) {
    // `reach` is 0 at the hit and 1 at `areaSize`. For damage 0.8 and an area of 2, a point 1
    // metre away gets 0.8 * (1 - 0.5) = 0.4, or 0.8 * (1 - 0.25) = 0.6 with Square.
    const float reach = InverseLerp(0, areaSize, Distance(_vertices[i], Vec2{hit.x, hit.z}));
    const float added =
        areaSize > 0 ? damage * (1 - (type == DamageType::Square ? reach * reach : reach)) : 0;
    // The sum is capped at 1 before the floor is applied, so a floor above 1 would get through.
    // The floor also lifts points far from the hit.
    _damage[i] = std::max(std::min(_damage[i] + added, 1.0f), wholeCarMinDamage);
  }
  PushGrid();
}

void CarVisualDamage::ClearDamage() {
  _damage = {};
  PushGrid();
}

// Each box is sent as the coefficients of its bilinear interpolation: x + y * u + z * v + w * u * v.
void CarVisualDamage::PushGrid() const {
  // Easing makes light damage show sooner: 0.1 is sent as 0.19 and 0.5 as 0.75. The stored values
  // stay as they were, so later hits add up evenly.
  const auto eased = [this](int row, int column) {
    const float whole = 1 - _damage[row * (BoxesNumberX + 1) + column];
    return 1 - whole * whole;
  };
  std::array<Vec4, BoxesNumberX * BoxesNumberZ> boxes;
  for (int row = 0; row < BoxesNumberZ; ++row)
    for (int column = 0; column < BoxesNumberX; ++column) {
      const float a = eased(row, column), b = eased(row, column + 1), c = eased(row + 1, column),
                  d = eased(row + 1, column + 1);
      // For corners a = 0, b = 0.2, c = 0.4 and d = 1 this gives {0, 0.2, 0.4, 0.4}. At u = v = 1
      // they sum to d, and in the middle to 0.4, the corners' mean.
      boxes[row * BoxesNumberX + column] = {a, b - a, c - a, a + d - b - c};
    }
  for (const std::shared_ptr<Material>& material : _materials)
    material->SetArray(Snid::Inst().carVisualDamageBoxes, boxes);
}

void CarVisualDamage::Noise::Apply(Materials materials) const {
  for (const std::shared_ptr<Material>& material : materials) {
    material->Set("_NoiseScale", scaleVector * scale);
    material->Set("_PositionNoiseAmplitude", amplitudeVector * positionAmplitude);
    material->Set("_NormalNoiseAmplitude", amplitudeVector * normalAmplitude);
    // Indentation shares the position amplitude, so changing that scales both.
    material->Set("_Indentation", indentation * positionAmplitude);
  }
}

void CarVisualDamage::CopyFrom(const CarVisualDamage& source) {
  _bounds = source._bounds;
  // A preset of its own wins over the source's. The plain noise isn't copied.
  if (!_preset) _preset = source._preset;
}

void CarVisualDamage::Prepare(SceneObject& car) {
  const Ref<CarVisualDamage> existing = car.Get<CarVisualDamage>();
  (existing ? *existing : car.Add<CarVisualDamage>())._bounds = CoolBounds;
}

void CarVisualDamage::ProcessGeometry(std::span<Mesh* const> meshes) {
  // The bounds span all the meshes together, so vertices at the same place in different meshes get
  // the same box and fractions. Starting from the first vertex keeps the origin from being drawn
  // in.
  std::optional<Bounds> all;
  for (const Mesh* mesh : meshes)
    for (const Vertex& vertex : mesh->vertices) {
      if (!all) all = Bounds{vertex.position, {}};
      all->Include(vertex.position);
    }
  for (Mesh* mesh : meshes) {
    for (Vertex& vertex : mesh->vertices) {
      const float x = InverseLerp(all->Min().x, all->Max().x, vertex.position.x) * BoxesNumberX;
      const float z = InverseLerp(all->Min().z, all->Max().z, vertex.position.z) * BoxesNumberZ;
      // The far edge would land in a box past the last one. At the greatest x the place is 2,
      // which becomes column 1 with a fraction of 1, stored as 255.
      const int column = std::min(ToInt(x), BoxesNumberX - 1), row = std::min(ToInt(z), BoxesNumberZ - 1);
      const auto fraction = [](float place, int box) {
        return ToInteger<uint32_t>((place - static_cast<float>(box)) * 255);
      };
      // The lowest byte keeps its value, since CarPortrait picks paint details by the vertex
      // colour. Row 2 and column 1 give box 5 in the second byte.
      vertex.color = (vertex.color & 0xFF) | (row * BoxesNumberX + column) << 8 | fraction(x, column) << 16 |
                     fraction(z, row) << 24;
    }
    // Positions haven't moved, so the old bounds still hold.
    mesh->Changed(mesh->LocalBounds());
  }
}

void CarVisualDamage::Noise::Describe(FieldTable& table) {
  table.Field("scale", &Noise::scale).Field("positionAmplitude", &Noise::positionAmplitude);
  table.Field("normalAmplitude", &Noise::normalAmplitude).Field("scaleVector", &Noise::scaleVector);
  table.Field("amplitudeVector", &Noise::amplitudeVector).Field("indentation", &Noise::indentation);
}

void CarVisualDamage::Describe(FieldTable& table) {
  using T = CarVisualDamage;
  table.Field("preset", &T::_preset).Field("noise", &T::_noise).Field("bounds", &T::_bounds);
}

}  // namespace zr
