/*
 * Keeps one race camera at a time and swaps it by type. SelectCamera looks up the entry for the
 * type and the track's scene, destroys the old camera's whole copy and makes the new one, which a
 * fade can start from the old pose. The selected type lives in the world state, apart from the
 * camera itself.
 */
#include "graphics/cameras/car_cameras_asset.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "graphics/cameras/car_camera.h"
#include "platform/core/world_state.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "schema/enumerations/common.h"

namespace zr {
namespace {

struct SelectedCamera {
  TypeCarCamera type = TypeCarCamera::Race;
};

}  // namespace

template struct Registered<CarCamerasAsset>;

TypeCarCamera CarCamerasAsset::currentCameraType() { return WorldState<SelectedCamera>().type; }

Ref<CarCamera> CarCamerasAsset::_currentCamera;
Ref<CarCamera> CarCamerasAsset::CurrentCamera() { return _currentCamera; }

void CarCamerasAsset::SelectCamera(TypeCarCamera type, bool selectWithFadeIn) {
  // The type reads Race before anything was selected, so the camera has to be checked too, or a
  // first choice of Race would make none.
  if (_currentCamera && type == currentCameraType()) return;
  WorldState<SelectedCamera>().type = type;
  const CameraByType& entry = GetCameraByType(type);
  if (!selectWithFadeIn || !_currentCamera) {
    ReleaseCamera();
    _currentCamera = SpawnCarCamera(entry.cameraPrefab);
    return;
  }
  // Copied before the release, because the pose goes with the old camera.
  const CarCameraState from = _currentCamera->State();
  ReleaseCamera();
  _currentCamera = SpawnCarCamera(NeedToUseTruckCamera(type) ? _truckMainCamera : entry.cameraPrefab);
  _currentCamera->FadeIn(from, entry.fadeInCurve);
}

const CameraByType& CarCamerasAsset::GetCameraByType(TypeCarCamera type) const {
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  // The first match wins, so an entry bound to scenes must stand before a general one of its type.
  // Without a race only general entries match. With no match the first entry serves, whatever its
  // type; an empty list throws.
  const auto found = std::ranges::find_if(_cameras, [&](const CameraByType& entry) {
    return entry.type == type && (entry.scenes.empty() ||
                                  (race && std::ranges::count(entry.scenes, race->trackLocation.sceneName)));
  });
  return found == _cameras.end() ? _cameras.at(0) : *found;
}

bool CarCamerasAsset::NeedToUseTruckCamera(TypeCarCamera type) const {
  const auto& car = PlayerContext::Player().carData;
  if (type != TypeCarCamera::Race || !car) return false;
  return car->carClass == schema::CarClass::Truck ||
         std::find(_carsForTruckCamera.begin(), _carsForTruckCamera.end(), car->model) !=
             _carsForTruckCamera.end();
}

Ref<CarCamera> CarCamerasAsset::SpawnCarCamera(Ref<SceneObject> prefab) {
  const Ref<CarCamera> camera = Copy(prefab)->GetInChildren<CarCamera>(true);
  camera->Object().SetActive(false);
  return camera;
}

void CarCamerasAsset::ReleaseCamera() {
  if (!_currentCamera) return;
  // The camera may sit below the root of its copy, and the whole copy has to go.
  SceneObject& root = GetRoot(_currentCamera->Object());
  root.SetActive(false);
  Destroy(root);
  _currentCamera = nullptr;
}

void CarCamerasAsset::ShowCursorRTS(const Vec3& position, float seconds) {
  if (!_currentCursorRTS) {
    _currentCursorRTS = Copy(_prefabCursorRTS);
    _currentCursorRTS->SetRotation({});
  }
  _currentCursorRTS->SetPosition(position);
  _currentCursorRTS->SetActive(true);
  // Stops the earlier timer, which would hide the marker too soon: shown at 0 s and again at 1 s
  // for 2 s each, it goes at 3 s, not at 2.
  _coroutineArrow.Stop();
  _coroutineArrow = CoroutineStarter::InvokeAfterDelay(
      this, seconds, [marker = _currentCursorRTS] { SetActiveSafe(marker, false); });
}

void CameraByType::Describe(FieldTable& table) {
  table.Field("type", &CameraByType::type).Field("cameraPrefab", &CameraByType::cameraPrefab);
  table.Field("fadeInCurve", &CameraByType::fadeInCurve).Field("scenes", &CameraByType::scenes);
}

void CarCamerasAsset::Describe(FieldTable& table) {
  table.Field("cameras", &CarCamerasAsset::_cameras)
      .Field("prefabCursorRTS", &CarCamerasAsset::_prefabCursorRTS);
  table.Field("truckMainCamera", &CarCamerasAsset::_truckMainCamera);
  table.Field("carsForTruckCamera", &CarCamerasAsset::_carsForTruckCamera);
}

}  // namespace zr
