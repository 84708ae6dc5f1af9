#pragma once

#include "platform/scene/object.h"

namespace zr {

class GiftCube;

// Flies the camera to one metre in front of a detail, and back.
class CinematicCameraController : public Component {
 public:
  static constexpr float effectDurationSeconds = 0.5f, cameraStandingDurationSeconds = 0.4f;

  struct Pose {
    Vec3 position;
    Quat rotation;
  };

  Ref<SceneObject> cameraTransform;

  bool IsMoving() const { return _isMoving; }  // from the start of a move until the end of a last one
  Routine FocusOn(Ref<SceneObject> target);
  void MoveTo(const SceneObject& target);
  Routine MoveObject(Ref<SceneObject> object, bool isLastMove, Pose start, Pose end, float seconds);

 private:
  static Pose ViewpointOf(const SceneObject& target);
  Pose CameraPose() const { return {cameraTransform->Position(), cameraTransform->Rotation()}; }

  bool _isMoving = false;
};

// Jolts the camera at every tap on the gift box.
class CameraShaker : public Component {
 public:
  Ref<SceneObject> cameraTransform;

  void Shake();
  Routine ShakeCamera(float seconds, float magnitude);
  void Disable() { SetEnabled(false); }

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<GiftCube> _giftCube;

  Routine _shake;
};

// Gives a camera the pose of an object that an animation moves.
class CameraProxy : public Component {
 public:
  void OnStarted() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Camera> _mainCamera;  // none: the scene's
  Ref<SceneObject> _proxy, _poi;
};

}  // namespace zr
