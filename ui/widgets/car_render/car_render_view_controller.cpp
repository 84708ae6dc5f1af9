#include "ui/widgets/car_render/car_render_view_controller.h"

#include "platform/drawing/camera.h"

namespace zr {

template struct Registered<CarRenderViewController>;

void CarRenderViewController::SetActiveCamera(int slot) {
  if (_camera) _camera->Object().SetActive(false);
  _camera = _additionalCameras.at(slot);
}

Ref<SceneObject> CarRenderViewController::InitCarByPrefab(Ref<SceneObject> prefab, WheelsOrientation wheels) {
  if (!prefab) return {};
  _car = Copy(prefab, _carPlatform);
  if (const Ref<CarWheels> drawn = _car->GetInChildren<CarWheels>(true)) drawn->SetWheelsOrientation(wheels);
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
