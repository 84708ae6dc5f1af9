#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class GroundShaderDescriptionsForSplineShadowing;
class Mesh;
class MeshRenderer;

// Hands the mesh objects below it to instancing when it is created, and may colour each by the light and the ground of
// the nearest road. Objects that come later, such as those of pools, are queued by whoever makes them.
class DynamicGeometryParent : public Component {
 public:
  struct ColorSettings {
    float brightness = 1;
    float saturation = 1;
    float lightInfluence = 1;      // how far the road's light replaces white
    float albedoInfluence = 0.1f;  // and how far the colour of its ground does
    Color addAmbient{0, 0, 0, 1};

    Color GetColor(const Color& light, const Color& albedo) const;
    static void Describe(FieldTable& table);
  };
  // For a tool that bakes the objects' shading ahead of time; the game doesn't read them.
  struct BakingSettings {
    std::shared_ptr<GroundShaderDescriptionsForSplineShadowing> groundShaderDescriptions;
    int cubeSideRayCount = 3;
    float rayLength = 3;  // metres
    uint32_t layerMask = 0;
    static void Describe(FieldTable& table);
  };
  using Roots = std::span<const Ref<SceneObject>>;

  // Those of the parent that was created last also colour the queued objects.
  ColorSettings splineShadingSettings;
  BakingSettings shadingBakingSettings;
  bool bakeShadingAtStart = false;               // colour its own objects
  std::vector<Ref<SceneObject>> includePrefabs;  // templates whose meshes belong to it too

  // What lies below these is prepared in the instancing manager's next frame.
  static void AddToInitialize(SceneObject& root);
  static void AddToInitialize(Roots roots);
  static void ProcessInitialization();

  // Gives every object below the roots that can be instanced an InstancingRenderer, and takes it from the others.
  static void Initialize(Roots roots, const ColorSettings* colorSettings);
  // For tools: the same without adding anything, and with a report.
  static void Validate(Roots roots, std::string& brief, std::string& detailed);
  // None where no road with baked shading is near.
  static std::optional<Color> GetSplineShading(const Vec3& position, const ColorSettings& settings);
  // The names from just below `parent` down to `target`, joined by "/".
  static std::string PathToParent(const SceneObject& parent, const SceneObject& target);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  using Renderers = std::vector<Ref<MeshRenderer>>;

  // The steps of the preparation. They tell the artists in `problems` why an object can't be instanced.
  static Renderers FindInstanceable(Roots roots, std::string& problems);
  static void GetRenderers(const SceneObject& root, Renderers& found, std::string& problems);
  static void ValidateShaders(Renderers& renderers);
  static void AddInstancingRenderers(const Renderers& renderers, const ColorSettings* colorSettings);
  static bool ValidateMesh(const Mesh& mesh, std::string& problems);  // whether its vertices can be read
  static void RemoveAllInstancingRenderers(const SceneObject& object);
  static void RemoveInstancingRendererDuplicates(const SceneObject& object);

  static inline Ref<DynamicGeometryParent> _lastCreated;
};

}  // namespace zr
