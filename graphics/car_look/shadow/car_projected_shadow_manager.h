#pragma once

#include <memory>
#include <vector>

#include "foundation/startup/singletons.h"
#include "graphics/car_look/shadow/road_surface_local_approximation.h"

namespace zr {

class Mesh;
class Shader;

// What the projected shadows of all cars in a race share.
class CarProjectedShadowManager : public SingletonDestructible<CarProjectedShadowManager> {
 public:
  struct Data {
    std::shared_ptr<Mesh> mesh;  // a grid over the unit square
    std::shared_ptr<Shader> shader;
    float zOffset = 0, nOffset = 0;
    Vec4 shadowAttenuationConst;  // the strength at a height h is h * x + y
    RoadSurfaceLocalApproximation surface;
    std::vector<Vec3> pointsScratch;
  };

  // None and 0 without a manager.
  static std::shared_ptr<Data> SharedData() { return Instance() ? Instance()->_sharedData : nullptr; }
  static int SurfacePointCount() { return Instance() ? Instance()->_surfacePointCount : 0; }
  static int MeshSubDivisionX() { return Instance() ? Instance()->_meshSubDivisionX : 0; }
  static int MeshSubDivisionY() { return Instance() ? Instance()->_meshSubDivisionY : 0; }

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Mesh> BuildGrid() const;

  std::shared_ptr<Shader> _shader;
  float _zOffset = 0;  // towards the camera, in clip space
  float _nOffset = 0;  // metres above the road
  float _shadowAttenuationBeginDistance = 0.25f,
        _shadowAttenuationEndDistance = 1;  // metres below the car's centre
  int _surfacePointCount = 16;
  int _meshSubDivisionX = 4, _meshSubDivisionY = 8;  // vertices across and along

  std::shared_ptr<Data> _sharedData;
};

}  // namespace zr
