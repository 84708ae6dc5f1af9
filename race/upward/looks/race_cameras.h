#pragma once

#include <optional>

#include "foundation/upward.h"
#include "platform/scene/object.h"

namespace zr {

class CarController;

enum class TypeCarCamera {
  Race,  // behind the car
  CountDown,
  StartRace,  // when the race scene starts
  FlyAround,  // before a race alone
  FinishRace,
  Crash,
  FlyAroundTeam,
};

// The set of cameras that show a race from a car. One of them exists at a time.
class RaceCameras {
 public:
  class Absent;
  virtual ~RaceCameras() = default;

  virtual std::optional<TypeCarCamera> CurrentCameraType() const = 0;  // none while there is no camera
  // The new camera is hidden and follows no car.
  virtual void SelectCamera(TypeCarCamera type, bool fadeIn) = 0;
  virtual Ref<SceneObject> CurrentCameraObject() const = 0;
  virtual void AttachToCar(CarController& car) = 0;  // detaches the current camera first
  virtual bool IsMainCamera() const = 0;             // the current one is the chase camera
  virtual void SetMainCameraAdditives(float horizontalDegrees, float distance, float verticalDegrees) = 0;
  virtual void FreezeMainCamera(bool freeze) = 0;
};

class RaceCameras::Absent : public RaceCameras {
  std::optional<TypeCarCamera> CurrentCameraType() const override { return {}; }
  void SelectCamera(TypeCarCamera, bool) override {}
  Ref<SceneObject> CurrentCameraObject() const override { return {}; }
  void AttachToCar(CarController&) override {}
  bool IsMainCamera() const override { return false; }
  void SetMainCameraAdditives(float, float, float) override {}
  void FreezeMainCamera(bool) override {}
};

}  // namespace zr
