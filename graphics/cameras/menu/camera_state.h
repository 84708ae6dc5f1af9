#pragma once

#include "platform/animation/tween.h"
#include "platform/scene/object.h"

namespace zr {

class Camera;

// A stored pose of the menus' camera, with the fog that goes with it. Only one state moves the camera at a time.
class CameraState : public Component {
 public:
  struct CameraStateData {
    Vec3 position;                                                // metres
    Vec3 rotation;                                                // degrees
    float moveDuration = 1, rotateDuration = 1, fovDuration = 1;  // seconds
    Ease moveEase = Ease::InOutQuad, rotateEase = Ease::InOutQuad, fovEase = Ease::InOutQuad;
    float fov = 60;  // degrees on a display of 16:9

    static void Describe(FieldTable& table);
  };

  bool fog = false;  // false: the location's own
  Color fogColor;
  float fogStart = 0, fogEnd = 0;   // metres
  float fogTransitionDuration = 1;  // seconds
  Ease fogTransitionEasing = Ease::Linear;

  void MoveToState(Ref<Camera> camera);  // leaves the field of view as it is
  void SetState(Ref<Camera> camera);     // at once
  float Fov() const { return _cameraStateData.fov; }
  float GetNeedFOV() const;  // degrees that keep the framing of 16:9 on this display
  void SetFog(const Color& color, float start, float end);
  void ClearFog(Ref<Camera> camera);  // back to the location's, at once

  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void StopMoving();

  CameraStateData _cameraStateData;

  Tween _fogTween, _moveTween, _rotateTween;
};

// Widens the view of the camera on its object on displays narrower than 16:9, by the CameraState beside it.
class MenuCameraFraming : public Component {
 public:
  void OnFrame() override;
};

}  // namespace zr
