#pragma once

#include <vector>

#include "graphics/cameras/car_camera_main.h"

namespace zr {

class ParticleSystem;

// Speed lines in front of the chase camera. They grow stronger with the car's speed, and lean and slide when the view turns.
class VFXSpeedEffect : public Component, public CameraCarEffect {
 public:
  void AttachToCar(CarController& car, CarCamera& camera) override;

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Follow();
  void SetOpacity(float share) const;

  float _shiftMultiplier = 0;     // metres
  float _rotationMultiplier = 0;  // degrees
  Vec3 _offsetFromCamera;         // metres along its axes
  float _startVFXSpeedKmh = 48;
  std::vector<Ref<ParticleSystem>> _particleList;  // the first gives the opacities at the reference speed

  Ref<CarController> _car;
  Ref<CarCameraMain> _camera;
  ExpFilter _positionShiftFilter{0, 0.1f, 0.005f};
  Vec3 _prevCamPOIRight;
  float _startColorCachedMinAlpha = 0, _startColorCachedMaxAlpha = 0;
};

// Shows those of its objects whose kind of ground is under the chase camera's car.
class VFXRoadSurfaceEffect : public Component, public CameraCarEffect {
 public:
  struct VFXByRoadSurfaceType {
    RoadSurfaceType surfaceType = RoadSurfaceType::None;
    Ref<SceneObject> vfx;

    static void Describe(FieldTable& table);
  };

  void AttachToCar(CarController& car, CarCamera&) override { _car = car; }

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<VFXByRoadSurfaceType> _vfxList;
  Ref<CarController> _car;
};

}  // namespace zr
