/*
 * A front for the free view controller and its input wrapper, so that callers needn't know the
 * camera's parts. Most calls are passed straight on, and the two routines are meant to be awaited
 * or started by the owner of the scene's flow.
 */
#pragma once

#include "ui/screens/unpack/camera/free_view_camera_controller.h"

namespace zr {

class CameraShaker;
class CinematicCameraController;

// Binds the unboxing scene's rig to the main camera, and hands it back to the player after the show.
class GiftCameraController : public Component {
 public:
  Notification<> onStartCarRotation;

  Routine ResetAfterOpenAsync();
  Routine CheckingFirstTimeCarRotation();
  bool IsAnyInput();
  bool IsAnySwipe(bool update);

  bool IsEnable() const { return _freeViewController->IsEnable(); }
  void SetInputEnabled(bool on) { _freeViewController->SetInputEnabled(on); }
  void SetPosition(const Orbit& orbit) { _freeViewController->SetPosition(orbit); }
  Ref<SceneObject> PointOfInterest() const { return _freeViewController->pointOfInterest; }

  // Every enabling binds again, to whichever camera is the main one by then.
  void OnEnabled() override { StartRoutine(BindMainCamera()); }
  static void Describe(FieldTable& table);

 private:
  Routine BindMainCamera();

  Ref<FreeViewCameraController> _freeViewController;
  Ref<CameraMover> _cameraMover;
  Ref<CinematicCameraController> _cinematicCameraController;
  Ref<CameraShaker> _cameraShaker;
  FreeViewCameraController::Config _openedBoxConfig;

  // Set by the first swipe and never taken back, so the wait for it happens once in the life of
  // this object.
  bool _wasCarRotationStarted = false;
};

}  // namespace zr
