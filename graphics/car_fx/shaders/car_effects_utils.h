#pragma once

#include <memory>
#include <span>
#include <vector>

#include "platform/drawing/renderer.h"

namespace zr {

struct CarEffectsUtils {
  // In the order of the renderers and their slots; one that is used twice stands twice.
  static std::vector<std::shared_ptr<Material>> GetMaterials(std::span<const Ref<MeshRenderer>> renderers);

  static Color EffectColor(Color color);  // its alpha becomes a glow in the picture's low alpha band
};

// Base of the effects that are a branch of the car's shaders (content/shaders/Car/effects.glsl). It stands on the car's
// root object and starts switched off. The car's renderers all get the same values.
class CarShaderEffect : public Component {
 public:
  void OnCreated() override { SetEnabled(false); }

 protected:
  // At every start, because a car's look may change its renderers and materials after it was made.
  void CollectRenderers();
  void SetKeyword(ShaderId keyword, bool on) const;
  void DrawUnseen() const;  // the car as it looks now, into a picture that nobody sees

  template <class Value>
  void Set(ShaderId id, const Value& value) const {
    for (const Ref<MeshRenderer>& renderer : _meshRenderers)
      if (renderer) renderer->properties.Set(id, value);
  }

  static inline const ShaderId effectValuesID{"_EffectValues"}, effectColorID{"_EffectColor"},
      effectNoiseTextureID{"_EffectNoiseTexture"};

  std::vector<Ref<MeshRenderer>> _meshRenderers;
  std::vector<std::shared_ptr<Material>> _materials;
  double _timeOffset = 0;  // game time at which the effect's own time is 0
};

}  // namespace zr
