/*
 * Hands the view over between the race, spectator and crash cameras. SelectCamera() chooses the
 * type, SetupCamera() ties that camera to a car and SwitchCamera() makes the exchange. The
 * spectator camera to be hidden is the one that Pause() left in _currentSpectatorCamera.
 */
#include "race/upward/looks/race_cameras.h"
#include "foundation/objects/object_extensions.h"
#include "race/car/controller/car_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/upward/car_plates.h"
#include "race/upward/looks/crash_cameras.h"
#include "race/upward/looks/start_cameras.h"

// Which camera shows the race.

namespace zr {

void Race::SelectCamera(TypeCarCamera type, bool fadeIn) {
  RaceCameras& cameras = Upward<RaceCameras>::Get();
  // Choosing the current type again changes nothing, so a crash or spectator camera that is
  // showing stays.
  if (cameras.CurrentCameraType() == type) return;
  Upward<CrashCameras>::Get().Deactivate();
  SetActiveSafe(_currentSpectatorCamera, false);
  cameras.SelectCamera(type, fadeIn);
  SetupCamera();
}

void Race::SetupCamera() { SetupCamera(PlayerContext::Car(), true); }

void Race::SetupCamera(Ref<CarController> car, bool setupHud) {
  // Without a car there is nothing to follow, and a spectator camera stays on.
  if (!car) return;
  if (setupHud) SetupSceneIntegratedHuds();
  RaceCameras& cameras = Upward<RaceCameras>::Get();
  // Attached before the switch, so the camera is already tied to the car when it starts anew.
  cameras.AttachToCar(*car);
  SwitchCamera(_currentSpectatorCamera, cameras.CurrentCameraObject());
}

// The new camera always starts anew, also when it was showing.
void Race::SwitchCamera(Ref<SceneObject> from, Ref<SceneObject> to) {
  SetActiveSafe(from, false);
  SetActiveSafe(to, false);
  SetActiveSafe(to, true);
}

void Race::SetupSceneIntegratedHuds() const {
  const Ref<SceneObject> camera = Upward<RaceCameras>::Get().CurrentCameraObject();
  if (!camera) return;
  CarPlates& plates = Upward<CarPlates>::Get();
  if (const Ref<CarController> car = PlayerContext::Car()) plates.SetCamera(*car, *camera);
  // An opponent can be without a car, and is then passed over.
  for (const ParticipantPtr& opponent : _opponents)
    if (opponent->currentCarController) plates.SetCamera(*opponent->currentCarController, *camera);
}

void Race::ActivateCrashCamera(CarController& playerCar, Ref<CarController> opponentCar) {
  // Only the race's camera is hidden here; Pause() and SelectCamera() end the crash view.
  SetActiveSafe(Upward<RaceCameras>::Get().CurrentCameraObject(), false);
  Upward<CrashCameras>::Get().Activate(playerCar, opponentCar);
}

void Race::DelayBeforePlayerRespawnBegin(float seconds) {
  Upward<CrashCameras>::Get().DelayBeforePlayerRespawnBegin(seconds);
}

void Race::PositionStartCameraAtBasePoint() {
  Upward<StartCameras>::Get().SetFlyAroundPosition(
      CarSpawnManager::SelectSpawnPoint(CarSpawnPoint::Type::Base).Object().Position());
}

}  // namespace zr
