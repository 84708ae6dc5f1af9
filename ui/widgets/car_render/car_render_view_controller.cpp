/*
 * Sets up the stage for a picture and clears it afterwards. One camera is current; SetActiveCamera
 * only selects it, and Show switches it on. InitCarByPrefab replaces the reference to the former
 * copy without destroying it, so ResetCar has to come between two cars.
 */
#include "ui/widgets/car_render/car_render_view_controller.h"

#include "foundation/objects/object_extensions.h"
#include "graphics/car_look/car_visual.h"
#include "platform/core/log.h"
#include "platform/drawing/camera.h"

namespace zr {

template struct Registered<CarRenderViewController>;

void CarRenderViewController::SetActiveCamera(int slot) {
  if (_camera) _camera->Object().SetActive(false);
  // A slot out of range throws here, when the former camera is already off but still the current
  // one.
  _camera = _additionalCameras.at(slot);
}

void CarRenderViewController::Show() {
  _camera->Object().SetActive(true);
  // Turns the layer's number into a mask with a single bit: layer 8 becomes 256.
  _camera->layers = 1u << _carPlatform->layer;
  for (const Ref<SceneObject>& part : {_garageEnvironment, _graphicsContainer, _carPlatform})
    SetActiveSafe(part, true);
}

void CarRenderViewController::Hide() {
  for (const Ref<SceneObject>& part : {_carPlatform, _graphicsContainer, _garageEnvironment})
    SetActiveSafe(part, false);
  if (_camera) _camera->Object().SetActive(false);
}

Ref<SceneObject> CarRenderViewController::InitCarByPrefab(Ref<SceneObject> prefab, WheelsOrientation wheels) {
  if (!prefab) return {};
  // A stage that can't be shown ends in a log entry and no car. Errors while copying or dressing
  // the car are not caught here.
  try {
    Show();
  } catch (const std::exception& error) {
    LogError("Something is wrong with the car {0}: {1}", prefab->name, error.what());
    return {};
  }
  _car = Copy(prefab, _carPlatform);
  // The children need the layer too, or the camera would leave them out of the picture.
  SetLayerRecursively(*_car, _carPlatform->layer);
  if (const Ref<CarVisual> visual = _car->Get<CarVisual>()) visual->ApplySettings();
  if (const Ref<CarWheels> drawn = _car->GetInChildren<CarWheels>(true)) drawn->SetWheelsOrientation(wheels);
  return _car;
}

void CarRenderViewController::ResetCar() {
  // The copy must be gone at once, since the next picture may be taken within the same frame.
  if (_car) DestroyNow(_car);
  Hide();
}

void CarRenderViewController::OnCreated() {
  if (_camera) _camera->Object().SetActive(false);
  for (const Ref<Camera>& camera : _additionalCameras) camera->Object().SetActive(false);
}

void CarRenderViewController::Describe(FieldTable& table) {
  table.Field("carPlatform", &CarRenderViewController::_carPlatform);
  table.Field("graphicsContainer", &CarRenderViewController::_graphicsContainer);
  table.Field("garageEnvironment", &CarRenderViewController::_garageEnvironment);
  table.Field("camera", &CarRenderViewController::_camera);
  table.Field("additionalCameras", &CarRenderViewController::_additionalCameras);
}

}  // namespace zr
