#pragma once

#include <memory>

#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

class GlitchPostEffectSettings;
class Material;
class Shader;
class Texture;

// Cuts the picture into slices and shifts some of them, like a disturbed screen. While it is enabled it replaces the
// post-processor's last draw; it switches itself off when its curve has run out.
class GlitchPostEffect : public Component {
 public:
  struct AdvancedSettings {
    float changeRandomization = 0;   // 0..1: how much the timings vary
    float maxGlitchTime = 0;         // seconds; glitches that lie further apart only flicker
    float glitchFlickeringTime = 0;  // seconds
    static void Describe(FieldTable& table);
  };

  std::shared_ptr<Shader> shader;
  std::shared_ptr<GlitchPostEffectSettings> mesh;  // describes the glitched screens
  Curve glitchFrequencyCurve;  // glitches per second, over the seconds since it was enabled
  AdvancedSettings advancedSettings;

  void DrawFullscreenQuad(std::shared_ptr<Texture> source, const Material& composeMaterial);
  int Submesh() const { return _submesh; }  // the screen that is shown; 0 is the undisturbed one

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void ChooseScreen(int screens);

  std::shared_ptr<Material> _material;
  int _submesh = 0;
  double _previousChange = 0, _startTime = 0;  // scaled seconds since the start
  float _toNormalTime = 0;                     // seconds after a change
};

}  // namespace zr
