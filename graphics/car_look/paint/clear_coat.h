#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "platform/content/resources.h"
#include "rendering/materials/reflection_settings.h"

namespace zr {

class Material;
class Mesh;
class Texture;

enum class ClearCoatType { GLOSS, MATTE, METALLIC, PEARL, NORMAL };
struct ClearCoatTypeHelper {
  static constexpr size_t Count = 5;
};

// How one kind of clear coat mirrors and shines. The first highlight is the coat's, the second the paint's below it.
struct ClearCoatDesc : Asset {
  float fresnelFactor = 1;  // share of the reflection that shows only at a flat angle
  float reflectionFactor = 1, reflectionAmplifier = 1;
  ReflectionType reflectionType = ReflectionType::HighDetail;
  float shininess1 = 1;
  Color specularColor1;
  float shininess2 = 5;
  Color specularColor2, diffuseColor;
  std::shared_ptr<Texture> diffuseMap, specularMap;
  int diffSpecMapTileCount = 1;

  static void Describe(FieldTable& table);
};

// A clear coat over one or several colours.
struct ClearCoatSetupData {
  Vec4 fresnelConstants;
  ReflectionType reflectionType = ReflectionType::HighDetail;
  float shininess1 = 0;
  Color specularColor1;
  float shininess2 = 0;
  std::vector<Color> specularColor2, diffuseColor;  // one for each colour
  std::shared_ptr<Texture> diffuseMap, specularMap;
  int diffSpecTileCount = 1;
};

// The description of every kind of clear coat: content/ClearCoatLibrary.json.
class ClearCoatLibrary : public Asset {
 public:
  using Factory = std::function<std::shared_ptr<ClearCoatLibrary>()>;

  static std::shared_ptr<ClearCoatLibrary> Instance();
  static void SetCustomInstanceFactory(Factory factory);  // goes before the file

  const ClearCoatDesc& Desc(ClearCoatType type) const { return *_data.at(static_cast<size_t>(type)); }
  static ClearCoatSetupData CreateSetupData(const ClearCoatDesc& desc);
  ClearCoatSetupData CreateSetupData(ClearCoatType type, std::span<const Color> primaryColors) const;
  Color GetSpecularColor2(ClearCoatType type, const Color& primary) const;
  static Color GetDiffuseColor(ClearCoatType type, const Color& primary);

  void OnRestored() override;
  static void Describe(FieldTable& table) { table.Field("data", &ClearCoatLibrary::_data); }

 private:
  std::vector<std::shared_ptr<ClearCoatDesc>> _data;  // by ClearCoatType
};

enum class PaintFinishType { CARBON_GLOSS, GLOSS, MATTE, METALLIC, PEARL, NORMAL };

// Makes a material of any colour from the template of a finish.
class CarPaintMaterialLibrary : public Component {
 public:
  std::shared_ptr<Material> carbonGloss, gloss, matte, metallic, pearl, normal;

  // None without a finish or without its template.
  std::shared_ptr<Material> CreateMaterial(std::optional<PaintFinishType> finish, const Color& color) const;

  static void Describe(FieldTable& table);
};

// What a paint of the player's own choice is made of, beside the renderer that wears it.
class CarCustomPaint : public Component {
 public:
  std::shared_ptr<ClearCoatDesc> clearCoatDesc;
  std::shared_ptr<Mesh> carPaintFillMesh;
  std::shared_ptr<Material> material;

  void CopyFrom(const CarCustomPaint& source);

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
