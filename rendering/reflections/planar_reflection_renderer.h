#pragma once

#include <memory>

#include "platform/core/life.h"
#include "platform/maths/maths.h"

namespace zr {

class Camera;
class Material;
class RenderTexture;

// Renders the mirror image of the scene about a plane, for water and wet floors. Shaders find a point of the world in
// it through a matrix.
class PlanarReflectionRenderer {
 public:
  PlanarReflectionRenderer(bool applyVerticalBlur, bool applyAdditionalDownsample);
  PlanarReflectionRenderer(const PlanarReflectionRenderer&) = delete;
  ~PlanarReflectionRenderer() { ReleaseGfxResources(); }

  // Does nothing unless the camera is the post-processor's visible or hidden one. `normal` has unit length.
  void RenderReflectionForCamera(const Camera& camera, uint32_t layers, const Vec3& origin,
                                 const Vec3& normal, float clipPlaneOffset, bool setGlobalConstants);
  void FillMaterial(Material& material) const;
  static void ClearReflection();  // the global values

  void ValidateGfxResources();  // makes them anew when they no longer fit
  void CreateGfxResources();
  void ReleaseGfxResources();
  int GetReflectionWidth() const;  // pixels
  int GetReflectionHeight() const;
  int GetDownsampleFactor() const { return _applyAdditionalDownsample ? 4 : 2; }

 private:
  void RenderMirrorCamera() const;
  const std::shared_ptr<RenderTexture>& FinalTexture() const;

  bool _applyVerticalBlur;
  bool _applyAdditionalDownsample;  // a quarter of the resolution instead of half, with smoothed edges

  std::shared_ptr<RenderTexture> _reflectionTexture, _reflectionTextureBlurred, _reflectionTextureBlurred2;
  std::shared_ptr<Material> _blurMaterial, _blurMaterial2;
  Ref<Camera> _reflectionCamera;
  Matrix _reflectionMtx;  // from the world to the texture
};

}  // namespace zr
