#pragma once

#include "graphics/car_look/paint/car_paint_settings.h"

namespace zr {

class CarVisualSettings;
struct ChameleonPaintSettings;
struct MetallicPaintSettings;

enum class GlintcoatType {
  None,
  Glintcoat,
  SuperGlintcoat
};  // metal flakes; the last also shifts its colour

// Turns a car's visual settings into the state of its body's material, beside the body's renderer.
class CarPaint : public Component {
 public:
  static constexpr size_t MaxDetailCount = 8;
  static constexpr float TextureMipMapBias = -1;

  GlintcoatType glintcoatType = GlintcoatType::None;
  std::shared_ptr<MetallicPaintSettings> sparkles;
  std::shared_ptr<ChameleonPaintSettings> chameleon;
  float sparklesUVScale = 8, sparklesIntensity = 2;

  // The first read gives this car a clone, so that no choice of it reaches other cars.
  const std::shared_ptr<CarVisualSettings>& Settings();
  const std::shared_ptr<CarVisualSettings>& SettingsShared() const { return _settings; }
  void SetSettings(std::shared_ptr<CarVisualSettings> settings) { _settings = std::move(settings); }
  const CarPaintSettings::Details& Details() const { return _carPaintSettings; }

  void Validate();
  void SetOutlineMaterial(std::shared_ptr<Material> material) { _outlineMaterial = std::move(material); }
  void CopyFrom(const CarPaint& source);

  void OnBeforeRender(Camera& camera) override;
  static void Describe(FieldTable& table);

 private:
  void SetupGlintcoat(Material& material) const;

  std::shared_ptr<CarVisualSettings> _settings;
  CarPaintSettings::Details _carPaintSettings;

  bool _settingsCopied = false;
  std::shared_ptr<Material> _material, _outlineMaterial;
};

}  // namespace zr
