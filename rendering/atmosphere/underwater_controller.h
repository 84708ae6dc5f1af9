#pragma once

#include <array>
#include <memory>

#include "platform/scene/object.h"

namespace zr {

class Material;
class RenderTexture;
class Shader;
class Texture;

// Feeds the shaders of a part of a level that lies under water: its fog, its ambient light from above and below, and
// the moving net of light that the surface throws on the ground.
class UnderwaterController : public Component {
 public:
  enum class TestQwe { Linear, FOG_EXP, FOG_EXP2 };  // how the fog thickens

  // Three copies of a pattern drift over each other, and what they make together is sharpened.
  class Caustics {
   public:
    std::shared_ptr<Texture> baseTexture;
    std::shared_ptr<Shader> shader;  // pass 0 combines, pass 1 sharpens
    float scale = 1;                 // metres for one repeat of the pattern
    float intencity = 1, ambient = 0;
    Vec2 projectionSpeed;    // repeats per second
    Vec2 projectionFalloff;  // the strength at a height h is h * x + y
    int seed = 0;
    float speed = 0;               // pixels of the base texture per second
    float speedRandomization = 0;  // 0..1: how much slower each copy may be
    float offset = 1;              // pixels between the samples of the sharpening
    float shape = 1, contrast = 1, brightness = 1;

    void Prepare();
    void Release();
    void Render(float dt);
    static void Describe(FieldTable& table);

   private:
    struct Layer {
      Vec2 uv, uvSpeed;
    };

    std::shared_ptr<RenderTexture> _rt0, _rt1;  // combined; sharpened
    std::shared_ptr<Material> _material;
    std::array<Layer, 3> _layers;
    float _pixelSize = 0;
  };

  TestQwe fogMode = TestQwe::Linear;
  float linearFogStart = 0, linearFogEnd = 100;  // metres
  Color fogColor, ambientColorTop, ambientColorBottom;
  Caustics caustics;

  void OnCreated() override;
  void OnEnabled() override { caustics.Prepare(); }
  void OnDisabled() override { caustics.Release(); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  double _levelStart = 0;  // scaled seconds since the start
};

}  // namespace zr
