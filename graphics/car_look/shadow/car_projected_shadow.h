#pragma once

#include <array>

#include "graphics/car_look/shadow/car_projected_shadow_manager.h"
#include "graphics/spline_shading/spline_shading_controller.h"

namespace zr {

class CarPhysics;
class MeshRenderer;

// The soft shadow under a car. In a race its quad gives way to a grid, which the shader bends onto a surface that is
// fitted to the points where the wheels have lately found the road. Elsewhere, and in a race without a
// CarProjectedShadowManager, the quad is drawn as it is.
class CarProjectedShadow : public Component, public CarShadowSource {
 public:
  void Enabled(bool shown);
  void EnableShadowForTextureRender();  // the quad stays, also in a race
  void CopyFrom(const CarProjectedShadow& source);
  std::shared_ptr<Material> ShadowMaterial() override { return _material; }

  void OnCreated() override;
  void OnStarted() override;
  void OnStep() override;
  void OnBeforeRender(Camera& camera) override;
  void OnDisabled() override { Enabled(true); }
  static void Describe(FieldTable& table);

 private:
  bool IsProjected() const { return _sharedData && !_forTextureRender; }
  void MeasureQuad();
  void OnRoadPointFound(const Vec3& point, const Vec3& normal);
  bool FitSurface(const Matrix& worldToShadow);

  Ref<CarPhysics> _physics;

  Ref<CarController> _carController;
  Ref<MeshRenderer> _renderer;
  std::shared_ptr<Material> _material;
  std::shared_ptr<CarProjectedShadowManager::Data> _sharedData;
  Matrix _positionScaleOffset;  // from the unit square to the quad, in the car's frame
  Vec4 _texcoordScaleOffset;
  std::vector<Vec3> _roadSurfacePoints;  // a ring
  size_t _roadSurfacePointInsertIndex = 0;
  int _pointsReported = 0;  // since the last step
  bool _isSurfaceValid = false;
  bool _forTextureRender = false;
};

// Marks a mesh that would mask the car out of a velocity buffer, and keeps it from being drawn.
class CarVelocityMask : public Component {
 public:
  static constexpr size_t DetailCount = 5;

  void CopyFrom(const CarVelocityMask& source);

  void OnCreated() override;
  static void Describe(FieldTable& table) {
    table.Field("batchTransforms", &CarVelocityMask::_batchTransforms);
  }

 private:
  std::array<Ref<SceneObject>, DetailCount> _batchTransforms;  // the body, then the wheels
};

}  // namespace zr
