#pragma once

#include <memory>
#include <span>

#include "platform/content/resources.h"
#include "platform/maths/random.h"
#include "platform/particles/gradient.h"

namespace zr {

class Mesh;

// Makes the mesh of falling snow: flakes at random points of the unit cube. All vertices of a flake lie at its point;
// their first texture coordinates tell the corner, and which end of its streak they belong to.
class SnowflakeMeshGenerator : public Asset {
 public:
  static constexpr int maxVertexCount = 65534;

  struct Settings {
    int seed = 0;
    int count = 0;
    bool simpleMesh = false;  // one quad for each flake instead of two caps and a middle
    float sizeVariation = 0;  // sizes lie within this of 1
    bool includeColor = false;
    Gradient randomColorLookup;
    bool operator==(const Settings&) const = default;
    static void Describe(FieldTable& table);
  };
  Settings settings;

  const std::shared_ptr<Mesh>& GetMesh();  // made on first use
  void Validate();                         // after a change of the settings
  void FillMesh(Mesh& mesh);
  void FillMeshStretch(Mesh& mesh, int count, float sizeVariation);
  void FillMeshStretchSimple(Mesh& mesh, int count, float sizeVariation);
  void FillMeshWithColor(Mesh& mesh, int count, int vertsPerFlake, const Gradient& gradient);

  void OnRestored() override { _cachedSettings = settings; }
  static void Describe(FieldTable& table);

 private:
  int VerticesPerFlake() const { return settings.simpleMesh ? 4 : 8; }
  void ClampCount();
  void FillFlakes(Mesh& mesh, int count, float sizeVariation, std::span<const Vec2> columns);

  Settings _cachedSettings;  // with which the mesh was built
  std::shared_ptr<Mesh> _mesh;
  Random _random{0};
};

}  // namespace zr
