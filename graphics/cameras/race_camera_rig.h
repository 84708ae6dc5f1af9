#pragma once

#include <memory>

#include "foundation/startup/singletons.h"
#include "race/upward/race_cameras.h"

namespace zr {

class CarCamerasAsset;

// Gives the race of its scene a set of cameras.
class RaceCameraRig : public SingletonDestructible<RaceCameraRig>, public RaceCameras {
 public:
  std::shared_ptr<CarCamerasAsset> cameras;

  std::optional<TypeCarCamera> CurrentCameraType() const override;
  void SelectCamera(TypeCarCamera type, bool fadeIn) override;
  Ref<SceneObject> CurrentCameraObject() const override;
  void AttachToCar(CarController& car) override;
  bool IsMainCamera() const override;
  void SetMainCameraAdditives(float horizontalDegrees, float distance, float verticalDegrees) override;
  void FreezeMainCamera(bool freeze) override;

  void Init() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
