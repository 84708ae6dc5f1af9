#pragma once

#include <memory>
#include <span>
#include <vector>

#include "platform/core/life.h"
#include "rendering/meshes/dynamic_mesh.h"

namespace zr {

class Camera;
class Material;
class Texture;

// Finds out how visible the source of each lens flare is, without ever waiting for the graphics card:
//
// 1. A small marker is drawn with the scene at each source, where the depth test may hide it.
// 2. One point for each source looks for its marker in the scene texture and writes how much of it shows, eased over
//    time, into a strip above the bloom in the post-processor's first bloom target.
// 3. One point for each flare element writes its colour times that visibility into a strip right of the bloom in the
//    second bloom target, where the flare shader reads it.
class GpuVisibilityChecker {
 public:
  static constexpr int visibilityMapWidth = 128, visibilityMapHeight = 8;  // texels
  static constexpr int colorMapWidth = 32, colorMapHeight = 64;
  static constexpr int visibilityIdMaxCount = visibilityMapWidth * visibilityMapHeight;
  static constexpr int colorMapMaxCount = colorMapWidth * colorMapHeight;
  static constexpr int patternTextureSize = 8;  // pixels along a marker's edge

  struct Projected {
    Vec3 screen;    // pixels of the scene texture, and the depth from -1 to 1
    Vec3 viewport;  // 0..1, and the distance along the view in metres; negative behind the camera
  };

  static GpuVisibilityChecker& Instance();
  GpuVisibilityChecker();

  float visibilityFactor = 1;  // multiplies every result

  static int AllocateVisibilityID();      // the lowest free one; -1, with an error, when there is none
  static void FreeVisibilityID(int& id);  // which becomes -1

  // --- for the flare batch, in this order ---
  Vec2 GetColorMapTexcoord(int index) const { return _colorPass.texels[static_cast<size_t>(index)]; }
  void SetVisibilityIdForColorPass(std::span<const int> ids);  // of each colour entry
  void UpdateCaches();                                         // for the post-processor's scene camera
  Projected FastTransform(const Vec3& world) const;
  void RequestVisibilityCheck(Vec3& screen, int id);  // rounds the point to a pixel
  void SetColorsForColorPass(std::span<const uint32_t> colors);

  // --- for the post-processor, in this order; the last two draw into the active target ---
  void RenderVisibilityMeshes(const Texture& sceneTexture, Camera& sceneCamera, int layer);
  void UpdateVisibilityTexture(std::shared_ptr<Texture> sceneTexture, std::shared_ptr<Texture> previous);
  void UpdateColorTexture(std::shared_ptr<Texture> visibilityTexture);

 private:
  // A point for each texel of a strip that lies at the top right of a larger target.
  struct StripPass {
    StripPass(const std::string& name, std::string_view shader, int width, int height, int parentWidth,
              int parentHeight);
    void Draw(size_t count);  // the first points

    DynamicMesh mesh;
    std::shared_ptr<Material> material;
    std::vector<Vec2> texels;  // the texture coordinates of each point in the target
  };

  StripPass _colorPass, _visibilityPass;
  size_t _colorCount = 0;
  std::vector<Vec2> _requests;   // by id: the pixel at which the search for the marker begins
  int64_t _visibilityFrame = 0;  // in which visibilities were last eased

  DynamicMesh _markerMesh{"MarkerPass", DynamicMesh::Topology::Triangles};
  std::shared_ptr<Material> _markerMaterial;
  std::vector<Vec3> _markerCorners;  // of those requested since the last render

  Matrix _cachedCameraMatrix;  // from the world to clip space
  Vec2 _cachedCameraPixels;
};

}  // namespace zr
