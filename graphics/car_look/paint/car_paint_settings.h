#pragma once

#include <memory>
#include <vector>

#include "platform/content/resources.h"

namespace zr {

class Material;
struct CarPaintSettingsAsset;

enum class CarMaterialType { Normal, Glass };

// How one detail of a car takes the light.
struct CarPaintSettingsData {
  float fresnelFactor = 0.75f;  // share of the reflection that shows only at a flat angle
  float reflectionFactor = 1;
  float roughness = 0;   // 0..1: blurs the reflection
  float shininess = 10;  // the sharpness of the highlight
  float specularBoost = 2;
  CarMaterialType materialType = CarMaterialType::Normal;
  Color diffuseColor{0, 0, 0, 0};  // of glass; its alpha is how much it glows

  static void Describe(FieldTable& table);
};

struct CarPaintSettingsAsset : Asset {
  CarPaintSettingsData settings;

  static void Describe(FieldTable& table) { table.Field("data", &CarPaintSettingsAsset::settings); }
};

// A detail of a car's body, glass or wheels: a part of one mesh with a finish of its own, which follows this object. Each
// vertex names the index of its detail, and the shader finds finish and pose in arrays on the material.
class CarPaintSettings : public Component {
 public:
  using Type = CarMaterialType;
  using Details = std::vector<Ref<CarPaintSettings>>;

  // The arrays of one material while they are filled. All cars share one for each kind of material.
  struct SetupScratch {
    explicit SetupScratch(size_t count)
        : props1(count), props2(count), rotations(count), translations(count), props3(count) {}
    std::vector<Vec4> props1, props2, rotations, translations;
    std::vector<float> props3;
  };

  CarPaintSettingsData data;
  std::shared_ptr<CarPaintSettingsAsset> asset;  // goes before `data`
  int instanceIndex = -1;
  bool useGlintcoat = false;

  int Index() const { return instanceIndex; }
  CarPaintSettingsData& Data() { return asset ? asset->settings : data; }
  Type MaterialType() { return Data().materialType; }
  void SetMaterialType(Type type) { Data().materialType = type; }
  void CopyFrom(const CarPaintSettings& source) { instanceIndex = source.instanceIndex; }

  void FillMaterialProperties(float globalBoost, Vec4& p1, Vec4& p2, float& p3);
  // Waits for a location if the scene has none yet. `scratch` has to live as long as the world.
  static void FillMaterialProperties(const std::shared_ptr<Material>& material, SetupScratch& scratch,
                                     const Details& details);
  static void FillTransforms(Material& material, SetupScratch& scratch, const Details& details);
  static void SendTransforms(Material& material, const SetupScratch& scratch);

  static void Describe(FieldTable& table);

 private:
  static void Fill(Material& material, SetupScratch& scratch, const Details& details);
  static Routine FillWhenLit(std::weak_ptr<Material> material, SetupScratch& scratch, Details details);
  bool Fits(const SetupScratch& scratch);  // logs once that its index doesn't

  bool _hasLoggedIndex = false;
};

// The lamps of a car: details that are all of glass.
class CarGlass : public Component {
 public:
  static constexpr size_t MaxDetailCount = 16;

  const CarPaintSettings::Details& Details() const { return _carPaintSettings; }
  void Validate();
  void CopyFrom(const CarGlass& source);

  static void Describe(FieldTable& table) { table.Field("carPaintSettings", &CarGlass::_carPaintSettings); }

 private:
  void MakeDetailsGlass();

  CarPaintSettings::Details _carPaintSettings;
  std::shared_ptr<Material> _material;
};

}  // namespace zr
