/*
 * Builds a mesh of snowflakes from a seeded random generator, so equal settings give an equal
 * mesh. Both GetMesh and a change of the settings lead to Validate, which refills the one mesh
 * object only if the settings differ from those it was built with. Filling draws places and sizes
 * first, then a random pair for each flake, and colours last.
 */
#include "graphics/track_fx/snow/snowflake_mesh_generator.h"

#include <algorithm>
#include <array>

#include "platform/drawing/meshes/mesh.h"

namespace zr {

template struct Registered<SnowflakeMeshGenerator>;

const std::shared_ptr<Mesh>& SnowflakeMeshGenerator::GetMesh() {
  if (!_mesh) Validate();
  return _mesh;
}

void SnowflakeMeshGenerator::ClampCount() {
  // Full flakes of 8 vertices stop at 8191, simple ones of 4 at 16383. A negative count becomes 0.
  settings.count = std::clamp(settings.count, 0, maxVertexCount / VerticesPerFlake());
}

void SnowflakeMeshGenerator::Validate() {
  ClampCount();
  const bool isNew = !_mesh;
  if (isNew) _mesh = std::make_shared<Mesh>();
  // The test for a new mesh is needed because OnRestored makes the cached settings equal to the
  // current ones before there is a mesh.
  if (isNew || settings != _cachedSettings) {
    FillMesh(*_mesh);
    _cachedSettings = settings;
  }
  _mesh->name = path;
}

void SnowflakeMeshGenerator::FillMesh(Mesh& mesh) {
  ClampCount();
  // Seeding anew at each fill keeps the result independent of earlier fills.
  _random = Random(static_cast<uint64_t>(settings.seed));
  if (settings.simpleMesh)
    FillMeshStretchSimple(mesh, settings.count, settings.sizeVariation);
  else
    FillMeshStretch(mesh, settings.count, settings.sizeVariation);
  if (settings.includeColor)
    FillMeshWithColor(mesh, settings.count, VerticesPerFlake(), settings.randomColorLookup);
  mesh.Changed(Mesh::neverCulled);
}

void SnowflakeMeshGenerator::FillMeshStretch(Mesh& mesh, int count, float sizeVariation) {
  // Two columns share x = 0 but belong to different ends, so the middle quad has no width until
  // the ends are drawn apart.
  FillFlakes(mesh, count, sizeVariation, std::array{Vec2{-1, 0}, Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}});
}

void SnowflakeMeshGenerator::FillMeshStretchSimple(Mesh& mesh, int count, float sizeVariation) {
  FillFlakes(mesh, count, sizeVariation, std::array{Vec2{-1, 0}, Vec2{1, 1}});
}

// A flake is a strip of quads between columns of two vertices. Each column is its corner's x and its end of the streak.
void SnowflakeMeshGenerator::FillFlakes(Mesh& mesh, int count, float sizeVariation,
                                        std::span<const Vec2> columns) {
  mesh.Clear();
  for (int flake = 0; flake < count; ++flake) {
    const Vec3 position{_random.Value(), _random.Value(), _random.Value()};
    const float size = _random.Range(1 - sizeVariation, 1 + sizeVariation);
    for (const Vec2& column : columns) {
      const auto first = static_cast<uint32_t>(mesh.vertices.size());
      for (float y : {size, -size}) {
        mesh.vertices.push_back({position, {}, {column.x * size, y}});
        mesh.uvZw.push_back({column.y, 0});
      }
      // The last column has no next one to join. The comparison of addresses works only because
      // column is a reference into the span.
      if (&column == &columns.back()) continue;
      // For first = 8 this gives 8, 9, 11, 11, 10, 8; vertices 10 and 11 are added by the next
      // pass.
      for (uint32_t corner : {0, 1, 3, 3, 2, 0}) mesh.indices.push_back(first + corner);
    }
  }
  // All vertices of a flake share one pair of values. Merging this loop with the one above would
  // change the order of the random draws, and so the flakes that a seed gives.
  for (int flake = 0; flake < count; ++flake)
    mesh.uv2.insert(mesh.uv2.end(), 2 * columns.size(),
                    Vec4{_random.Value() + 0.5f, _random.Value() + 0.5f, 0, 0});
}

void SnowflakeMeshGenerator::FillMeshWithColor(Mesh& mesh, int count, int vertsPerFlake,
                                               const Gradient& gradient) {
  for (int flake = 0; flake < count; ++flake) {
    const uint32_t color = PackColor(gradient.Evaluate(_random.Value()));
    // The vertices must be there already, and vertsPerFlake must match how they were filled, or a
    // flake's colour would spread to its neighbours.
    for (int i = 0; i < vertsPerFlake; ++i)
      mesh.vertices.at(static_cast<size_t>(flake * vertsPerFlake + i)).color = color;
  }
}

void SnowflakeMeshGenerator::Settings::Describe(FieldTable& table) {
  table.Field("Seed", &Settings::seed)
      .Field("Count", &Settings::count)
      .Field("SimpleMesh", &Settings::simpleMesh);
  table.Field("SizeVariation", &Settings::sizeVariation).Field("IncludeColor", &Settings::includeColor);
  table.Field("RandomColorLookup", &Settings::randomColorLookup);
}

void SnowflakeMeshGenerator::Describe(FieldTable& table) {
  table.Field("settings", &SnowflakeMeshGenerator::settings);
}

}  // namespace zr
