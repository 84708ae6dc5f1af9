#pragma once

#include <vector>

#include "graphics/car_look/wheels/car_wheels.h"
#include "platform/scene/object.h"

namespace zr {

class Camera;

// The stage on which a car stands while its picture is taken, with one camera for each slot of a screen.
class CarRenderViewController : public Component {
 public:
  void SetActiveCamera(int slot);  // throws std::out_of_range
  Ref<Camera> GetCamera() const { return _camera; }

  void Show();
  void Hide();

  // Shows the stage with a copy of the car's template and returns that copy; none without a template.
  Ref<SceneObject> InitCarByPrefab(Ref<SceneObject> prefab, WheelsOrientation wheels);
  void ResetCar();  // also hides the stage

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _carPlatform;  // the car takes its layer, and the cameras see no other
  Ref<SceneObject> _graphicsContainer, _garageEnvironment;
  Ref<Camera> _camera;
  std::vector<Ref<Camera>> _additionalCameras;  // by slot

  Ref<SceneObject> _car;
};

}  // namespace zr
