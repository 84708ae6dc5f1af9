#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/content/resources.h"
#include "rendering/spline_shading/segment_shading.h"

namespace zr {

class Material;
class Mesh;
class Shader;
class Texture;
struct RayHit;

// Where one ground shader keeps its colour and its baked light. An empty name stands for white.
struct GroundShaderDescription {
  std::shared_ptr<Shader> shader;
  std::string albedoTexture, albedoColor;  // names of its values
  bool albedoUseVertexColor = false;
  float albedoMultiply = 1;
  std::string lightTexture, lightColor;
  bool lightUseVertexColor = false;
  float lightMultiply = 1;
  bool lightLerp = false;      // one channel of the light texture blends from `color0` to `color1`
  int lightLerpComponent = 0;  // that channel, 0..3
  Color color0, color1;
  float subSurfaceScaterring = 0;  // how much brighter it is where it faces the sun

  // Set by Validate.
  std::string name;
  bool error = false;

  void Validate();  // logs what the shader lacks
  static void Describe(FieldTable& table);
};

// Tells the baker of spline shading how the ground looks where a ray has hit it.
class GroundShaderDescriptionsForSplineShadowing : public Asset {
 public:
  std::vector<GroundShaderDescription> groundShaderDescriptions;  // the first valid one for a shader counts

  std::vector<std::shared_ptr<Shader>> GetShaders();  // validates, and gives each usable one once
  // The hit is one on a collider with that mesh. None for a shader without a description.
  std::optional<GroundColors> Sample(const Material& material, const RayHit& hit, const Mesh& mesh,
                                     float nDotL);
  void ClearCache() { _cachedTextures.clear(); }

  void OnRestored() override { GetShaders(); }
  static void Describe(FieldTable& table);

 private:
  std::optional<Color> SampleTexture(const Material& material, const std::string& name, Vec2 uv);

  std::map<std::shared_ptr<Texture>, std::shared_ptr<Texture>> _cachedTextures;  // copies of render textures
};

}  // namespace zr
