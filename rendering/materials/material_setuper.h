#pragma once

#include <map>
#include <memory>

#include "rendering/materials/reflection_settings.h"
#include "rendering/materials/specular_cubemap_generator.h"

namespace zr {

// What setupers put into their materials. Several may share one.
struct MaterialSetuperAsset : Asset {
  ReflectionSettings reflectionSettings;
  SpecularSettings specularSettings;
  Color color;
  std::shared_ptr<Texture> texture;

  static void Describe(FieldTable& table);
};

// Gives a material the reflection and highlight of the current location, and a colour and texture. It does so again
// whenever another location becomes current.
class MaterialSetuper : public Component {
 public:
  // From originals to their copies.
  using Remap = std::map<std::shared_ptr<Material>, std::shared_ptr<Material>>;

  std::shared_ptr<MaterialSetuperAsset> asset;
  bool setupReflection = false, setupSpecularCubemap = false, setupColor = false, setupTexture = false;

  static void RevalidateAll();  // applies every enabled one

  // Each does nothing without an asset or a material, or while its flag is off.
  void ApplyAll();
  void ApplyReflectionMap();
  void ApplySpecularCubemap();
  void ApplyColor();
  void ApplyTexture();
  void ApplyCubemapsForAllMaterials();  // of the renderer on its object

  // Switches on the flags of the values that the material has. An asset without a colour or a texture of its own adopts
  // the material's.
  void SetTargetMaterial(std::shared_ptr<Material> material);
  void CopyFrom(const MaterialSetuper& source);
  void PatchMaterialRef(const Remap& remap);  // a target that has no copy stays

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  bool Applies(bool flag) const { return flag && asset && _targetMaterial; }

  std::shared_ptr<Material> _targetMaterial;
};

// Gives the mesh renderers of its object and its children private copies of their materials, before anything else
// collects them. Renderers that shared a material share its copy.
class MaterialInstanceCreator : public Component {
 public:
  std::vector<std::shared_ptr<Material>> newMaterialsArray;

  void OnCreated() override;
  static void Describe(FieldTable& table) { table.Priority(-180); }
};

}  // namespace zr
