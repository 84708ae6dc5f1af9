#pragma once

#include <memory>

#include "platform/content/resources.h"
#include "platform/particles/gradient.h"

namespace zr {

class Material;
class Mesh;
class Shader;
class Texture;

// The mesh of the god rays: each ray is eight vertices at one random point of the unit cube, which the shader spreads
// into three quads side by side, the outer two fading out.
class GodraysMeshGenerator : public Asset {
 public:
  static constexpr int maxVertexCount = 65534;

  struct Settings {
    int seed = 0;
    int count = 0;          // of rays
    float fadeoutSize = 0;  // width of a fading quad, as a share of half the ray
    bool includeColor = false;
    Gradient randomColorLookup;  // each ray takes its colour from a random place in it

    bool operator==(const Settings&) const = default;
    static void Describe(FieldTable& table);
  };

  Settings settings;

  const std::shared_ptr<Mesh>& GetMesh();  // filled anew when the settings have changed
  static void Describe(FieldTable& table);

 private:
  Settings _cachedSettings;
  std::shared_ptr<Mesh> _mesh;
};

// Keeps the box of the rays around the camera, while each ray stays where it is in the world.
struct SpaceQuadController {
  float cameraPosShift = 0.5f;  // how far the box's centre lies before the camera, in its sizes
  float boxScale = 20;          // metres
  float yPosition = 0;          // metres at which the rays end below

  void Process(const SceneObject& camera) const;
  static void Describe(FieldTable& table);
};

struct GodraysSettings : Asset {
  Color color;
  float rayWidth = 1;  // metres
  Vec3 direction;      // metres from a ray's foot to its top
  float blinkingSpeed = 0, blinkingSpeedRandomness = 0;
  float textureScale = 1, textureSpeed = 0;
  // Distances from the camera, as shares of the farthest one in the box: rays fade in between the first two, and out
  // from the third on.
  float fadeCloseStart = 0.1f, fadeClose = 0.2f, fadeFar = 0.9f;
  std::shared_ptr<Shader> shader;
  std::shared_ptr<Texture> texture;
  std::shared_ptr<GodraysMeshGenerator> meshGenerator;
  SpaceQuadController spaceQuad;

  void InitMaterial(Material& material);
  // The factor and the offset that lead from a distance to 0 at pos0 * range and 1 at pos1 * range.
  static Vec2 FadeToMadd(float pos0, float pos1, float range);

  static void Describe(FieldTable& table);
};

}  // namespace zr
