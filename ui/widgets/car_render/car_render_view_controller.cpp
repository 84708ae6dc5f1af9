#include "ui/widgets/car_render/car_render_view_controller.h"

#include "platform/drawing/camera.h"

namespace zr {

template struct Registered<CarRenderViewController>;

void CarRenderViewController::SetActiveCamera(int slot) {
  if (_camera) _camera->Object().SetActive(false);
  _camera = _additionalCameras.at(slot);
}

Ref<SceneObject> CarRenderViewController::InitCarByPrefab(Ref<SceneObject> prefab, WheelsOrientation wheels) {
  constexpr float steering = 28;  // degrees
  if (!prefab) return {};
  _car = Copy(prefab, _carPlatform);
  const float turn = wheels == WheelsOrientation::Right  ? steering
                     : wheels == WheelsOrientation::Left ? -steering
                                                         : 0;
  for (const char* name : {"wheelFL", "wheelFR"})
    if (const Ref<SceneObject> wheel = _car->Find(name)) wheel->SetLocalRotation(Quat::Euler(0, turn, 0));
  return _car;
}

void CarRenderViewController::ResetCar() {
  if (_car) DestroyNow(_car);
}

void CarRenderViewController::OnCreated() {
  if (_camera) _camera->Object().SetActive(false);
  for (const Ref<Camera>& camera : _additionalCameras) camera->Object().SetActive(false);
}

void CarRenderViewController::Describe(FieldTable& table) {
  table.Field("carPlatform", &CarRenderViewController::_carPlatform);
  table.Field("camera", &CarRenderViewController::_camera);
  table.Field("additionalCameras", &CarRenderViewController::_additionalCameras);
}

}  // namespace zr
