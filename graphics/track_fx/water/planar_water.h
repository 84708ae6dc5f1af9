#pragma once

#include <array>
#include <memory>
#include <vector>

#include "platform/drawing/refresh.h"
#include "platform/scene/object.h"

namespace zr {

class Material;
class Mesh;
class MeshRenderer;
class RenderTexture;
class Shader;
class Texture;

// A flat sheet of water with moving waves. In every frame it draws a height map from up to eight sine waves, and from
// that the normal map that shades the surface. Changed settings count from the next time that it is enabled.
class PlanarWater : public Component {
 public:
  static constexpr int normalMapSize = 128;  // texels
  static constexpr size_t mostWaves = 8;

  struct WaveDesc {
    enum class Octave { T4 = 4, T8 = 8, T16 = 16, T32 = 32, T64 = 64, T128 = 128 };
    enum class Direction { Left, Forward, Right };
    Octave octave = Octave::T4;
    Direction direction = Direction::Forward;
    float amplitude = 0.1f;
    float phaseShift = 0;  // turns
    float timeScale = 1;
    int T() const { return static_cast<int>(octave); }  // its length in texels
    static void Describe(FieldTable& table);
  };

  // --- waves ---
  float tileSize1 = 7, tileSize2 = 31;  // metres that the normal map covers, in its two layers
  float timeScale = 1;
  float tileBlend = 0.5f;  // share of the second layer
  float heightScale = 0.25f;
  std::vector<WaveDesc> waveDesc{WaveDesc{}};

  std::shared_ptr<Shader> shaderWavesHeightmap, shaderWavesNormalmap, shaderWaterSurface;
  Ref<MeshRenderer> meshRenderer;  // its object's when not set

  // --- reflection: only the colour is used, since the water mirrors no scenery ---
  float clipPlaneOffset = 0;
  bool applyVerticalBlur = false, applyAdditionalDownsample = false, disablePlanarReflectionInEditor = false;
  uint32_t reflectLayers = 1;
  Color reflectionColor{0, 0.5f, 1, 1};

  // --- shading ---
  Color reflectionTint, diffuseTint;
  float diffuseFactor = 0.5f, distortion = 1;
  float shininess = 100, specularBoost = 1, bloomBoost = 1;
  // Metres from the camera between which each layer of waves fades out.
  float normalAttenuationBegin1 = 1000, normalAttenuationEnd1 = 2000;
  float normalAttenuationBegin2 = 1000, normalAttenuationEnd2 = 2000;
  float reflectionIntensityMin = 0, reflectionIntensityMax = 1;  // seen from above, and at a flat angle
  std::shared_ptr<Texture> lightMap;
  float specularShadow = 1.3f, diffuseShadow = 0.7f;  // how much the light map's shade takes of each

  static constexpr bool UsePlanarReflection() { return false; }
  const std::shared_ptr<Material>& HeightMapMaterial() const { return _materialWavesHeightmap; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnLateFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  struct WaveSimulation {
    float time = 0;    // seconds within the period
    float w = 0;       // radians in a second
    float period = 0;  // seconds
  };

  void CreateResources();
  void SetSurfaceParameters() const;
  void SetWaveParameters();

  std::array<WaveSimulation, mostWaves> _waveSim;
  std::shared_ptr<Mesh> _mesh;
  std::shared_ptr<Material> _materialWavesHeightmap, _materialWavesNormalmap, _materialWaterSurface;
  std::shared_ptr<RenderTexture> _heightMap, _normalMap;
  Refresh _mapRefresh{6};
};

template <>
struct EnumRange<PlanarWater::WaveDesc::Octave> {
  static constexpr int first = 0, last = 128;
};

}  // namespace zr
