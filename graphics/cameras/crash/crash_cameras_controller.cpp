/*
 * Switches between the race camera and a crash camera. Init collects the cameras among the
 * children and offers the controller as CrashCameras; Activate picks one, poses it, covers the
 * race camera and starts the slow motion, and Deactivate hands the view back.
 */
#include "graphics/cameras/crash/crash_cameras_controller.h"

#include "foundation/time/slomo_manager.h"
#include "graphics/cameras/car_camera.h"
#include "graphics/cameras/car_cameras_asset.h"
#include "graphics/cameras/crash/crash_camera.h"
#include "graphics/upward/crash_post_processor.h"
#include "platform/core/log.h"
#include "platform/drawing/camera.h"
#include "race/car/controller/car_controller.h"

namespace zr {

template struct Registered<CrashCamerasController>;

void CrashCamerasController::Init() {
  SingletonDestructible::Init();
  _crashCameras = Object().GetAllInChildren<CrashCameraAbstract>(true);
  // Offered last, when the list of cameras is already filled.
  Upward<CrashCameras>::Offer(this);
}

// _activeCamera is kept after Deactivate, so whether its object is active has to be asked as well.
bool CrashCamerasController::IsActive() const { return _activeCamera && _activeCamera->IsActiveAndEnabled(); }

Ref<CrashCameraAbstract> CrashCamerasController::SelectCamera(const CarController&,
                                                              Ref<CarController>) const {
  // Goes by type alone: the first TakedownCrashCamera wins, whichever cars are involved.
  for (const Ref<CrashCameraAbstract>& camera : _crashCameras)
    if (dynamic_cast<TakedownCrashCamera*>(camera.Get())) return camera;
  return {};
}

void CrashCamerasController::Activate(CarController& player, Ref<CarController> opponent) {
  victim = player;
  attacker = opponent;
  _activeCamera = SelectCamera(player, opponent);
  if (!_activeCamera) return LogError("Can't find active crash camera!");
  // Comes before SetActive, so the camera is already posed when it starts to show.
  _activeCamera->SetCar(player, opponent);
  Upward<CrashPostProcessor>::Get().ActivateCrashPostProcessor();
  _activeCamera->Object().SetActive(true);
  if (const Ref<CarCamera> raceCamera = CarCamerasAsset::CurrentCamera())
    _coveredCamera = raceCamera->Get<Camera>();
  if (_coveredCamera) _coveredCamera->SetEnabled(false);
  SloMoManager::Instance()->SetAndResetAsync(*this, _slomoDuration, _slomoTimeScale);
  onActivate.SafetyInvoke();
}

void CrashCamerasController::Deactivate() {
  // A second call ends here, so onDeactivate is not raised twice for one activation.
  if (!IsActive()) return;
  Upward<CrashPostProcessor>::Get().DeactivateCrashPostProcessor();
  _activeCamera->Object().SetActive(false);
  if (_coveredCamera) _coveredCamera->SetEnabled(true);
  onDeactivate.SafetyInvoke();
}

void CrashCamerasController::DelayBeforePlayerRespawnBegin(float seconds) {
  onDelayBeforePlayerRespawnBegin.SafetyInvoke(seconds);
}

void CrashCamerasController::Describe(FieldTable& table) {
  using T = CrashCamerasController;
  table.Field("slomoDuration", &T::_slomoDuration);
  table.Field("slomoTimeScale", &T::_slomoTimeScale);
}

}  // namespace zr
