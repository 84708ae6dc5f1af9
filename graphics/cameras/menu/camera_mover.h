#pragma once

#include <optional>

#include "platform/canvas/pointer.h"

namespace zr {

// An orbit camera: drags turn it around a centre, and a pinch or the mouse wheel brings it nearer. The camera follows the
// orbit's pivot smoothly. It stands on an area of a screen that catches touches.
class CameraMoverV2 : public Component, public DragHandler {
 public:
  enum class States { None, Horizontal, Vertical, Zoom };

  Vec3 center;
  float smoothRotation = 15, smoothSpeed = 15;  // per second

  void UpdateCameraPivot();
  States State() const { return _state; }

  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnBeginDrag(PointerEvent& event) override { _prevPos = event.position; }
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent&) override { _state = States::None; }
  static void Describe(FieldTable& table);

 private:
  std::optional<float> ReadPinch();  // pixels by which the fingers have closed; none without a pinch
  void ClassifyDrag(Vec2 position);
  void ResetOrbit();

  // --- settings; angles in degrees, distances in metres, limits as lowest and highest ---
  Ref<SceneObject> _cameraTransform;  // none: the main camera
  float _minLength = 8;               // pixels that tell a drag's direction
  float _polarSpeed = 1, _azimuthSpeed = 1;
  float _angleRange = 30;        // around the horizontal and the vertical
  float _deltaMoveDelay = 0.1f;  // seconds between two looks at the direction
  Vec2 _minMaxPolar{0, 80}, _minMaxAzimuth{-360, 360}, _minMaxDistance{4, 10};
  float _zoomSpeed = 0.01f;  // for each pixel of a pinch
  float _distanceStart = 7, _azimuthStart = 80, _polarStart = 40;
  bool _disableFreeNavigation = false;  // a drag turns only one angle, or none
  bool _resetOnDisable = false;

  States _state = States::None;
  float _distance = 0, _polar = 0, _azimuth = 0;
  double _timer = 0;  // of the last look
  Vec2 _prevPos;
  Vec3 _cameraPivot;
  std::optional<float> _fingersPrevDistance;  // pixels, during a pinch
};

}  // namespace zr
