#pragma once

#include <memory>

#include "rendering/location/controllable_effect_base.h"

namespace zr {

class Material;
class MeshRenderer;
struct GodraysSettings;
namespace ZRQualitySettings {
struct Profile;
}

// Shafts of light in the air around the camera, drawn by the mesh renderer on its object. It stays off while the quality
// profile has no visual effects.
class Godrays : public ControllableEffectBase {
 public:
  std::shared_ptr<GodraysSettings> settings;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void OnBeforeRender(Camera& camera) override;
  static void Describe(FieldTable& table);

 private:
  void OnProfileApply(const ZRQualitySettings::Profile& profile);
  void SetMipBias();

  Ref<MeshRenderer> _meshRenderer;
  std::shared_ptr<Material> _material;
};

}  // namespace zr
