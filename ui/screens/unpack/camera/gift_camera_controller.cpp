/*
 * Connects the scene's camera parts to the main camera and answers questions about the player's
 * touches. The free view controller owns the input wrapper that all the input methods here read,
 * so an update made here also changes what that controller sees.
 */
#include "ui/screens/unpack/camera/gift_camera_controller.h"

#include "platform/drawing/camera.h"
#include "ui/screens/unpack/camera/camera_moves.h"

namespace zr {

template struct Registered<GiftCameraController>;

Routine GiftCameraController::BindMainCamera() {
  while (!Camera::Main()) co_await NextFrame();
  _cameraMover->mainCamera = Camera::Main();
  _cinematicCameraController->cameraTransform = _cameraShaker->cameraTransform = Camera::Main()->Object();
  _cameraMover->EndMove();  // or the first frame would show the box from where the garage's camera stood
}

Routine GiftCameraController::ResetAfterOpenAsync() {
  constexpr float settleSeconds = 0.5f;
  // Fixed for one frame, the controller doesn't read gestures, so the cleared input can't turn the
  // view before the new limits are in.
  _freeViewController->FixOnPosition(PointOfInterest()->Position());
  _freeViewController->GetInputWrapper().ClearInput();
  co_await NextFrame();
  _freeViewController->Unfix();
  // The controller's next frame clamps the orbit to these limits, and the mover fades there during
  // the wait below.
  _freeViewController->config = _openedBoxConfig;
  co_await Seconds(settleSeconds);
  co_await NextFrame();
}

Routine GiftCameraController::CheckingFirstTimeCarRotation() {
  _freeViewController->GetInputWrapper().ClearInput();
  // Once a swipe has been seen the loop is skipped, and a later call raises the notification at
  // once.
  while (!_wasCarRotationStarted) {
    _wasCarRotationStarted = IsAnySwipe(true);
    co_await NextFrame();
  }
  onStartCarRotation.SafetyInvoke();
}

bool GiftCameraController::IsAnyInput() {
  const InputWrapper& input = _freeViewController->GetInputWrapper();
  // The swipe test has to come first: it updates the wrapper, and the deltas after it are then
  // those of the new sample.
  return IsAnySwipe(true) || input.Dx() != 0 || input.Dy() != 0 || input.dz != 0;
}

// Without update it judges the last sample. A finger counts as soon as its vector isn't zero.
bool GiftCameraController::IsAnySwipe(bool update) {
  InputWrapper& input = _freeViewController->GetInputWrapper();
  if (update) input.Update();
  return LengthSquared(input.Finger1()) > 0 || LengthSquared(input.Finger2()) > 0;
}

void GiftCameraController::Describe(FieldTable& table) {
  using T = GiftCameraController;
  table.Field("freeViewController", &T::_freeViewController).Field("cameraMover", &T::_cameraMover);
  table.Field("cinematicCameraController", &T::_cinematicCameraController)
      .Field("cameraShaker", &T::_cameraShaker);
  table.Field("openedBoxConfig", &T::_openedBoxConfig);
}

}  // namespace zr
