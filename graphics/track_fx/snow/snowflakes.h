#pragma once

#include <memory>
#include <vector>

#include "rendering/location/controllable_effect_base.h"

namespace zr {

class MeshRenderer;
class SnowflakeSettings;
namespace ZRQualitySettings {
struct Profile;
}

// Snow around the camera, drawn by the mesh renderer on its object; the shader moves the flakes. The intensity is the
// share of them that falls. It stays off while the quality profile has no visual effects.
class Snowflakes : public ControllableEffectBase {
 public:
  std::shared_ptr<SnowflakeSettings> settings;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void OnBeforeRender(Camera& camera) override;
  static void Describe(FieldTable& table);

 private:
  struct SeenBy {
    LifeId camera;
    Matrix worldToCamera;  // when it last drew the snow
  };

  void OnProfileApply(const ZRQualitySettings::Profile& profile);
  void SetMipBias() const;

  std::vector<SeenBy> _cameras;
  Ref<MeshRenderer> _meshRenderer;
  Vec3 _fallingVector;  // edges of the cube that the snow has fallen
};

}  // namespace zr
