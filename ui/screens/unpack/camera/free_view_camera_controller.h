#pragma once

#include "foundation/objects/input_wrapper.h"
#include "platform/core/notification.h"
#include "ui/screens/unpack/camera/camera_mover.h"

namespace zr {

// Turns the player's drags, pinches and wheel steps into the orbit that a CameraMover fades to.
class FreeViewCameraController : public Component {
 public:
  // Metres and degrees. Speeds are for a gesture across the whole screen.
  struct Config {
    float distanceMin = 2, distanceMax = 12, distanceSpeed = 1;
    float distanceRubber = 1;  // by which a pinch may overshoot
    float polarMin = 0, polarMax = 0, polarSpeed = 10;
    bool azimuthUnbound = true;
    float azimuthMin = 0, azimuthMax = 0, azimuthSpeed = 10;
    static void Describe(FieldTable& table);
  };

  Notification<> onStartFreeView, onEndFreeView;

  Ref<SceneObject> pointOfInterest;
  Config config;

  InputWrapper& GetInputWrapper() { return _inputWrapper; }
  bool IsEnable() const { return _isEnable; }
  void SetInputEnabled(bool on);

  void FixOnPosition(const Vec3& point) { FixOnPosition(point, _orbit); }
  void FixOnPosition(const Vec3& point, Orbit orbit);
  void Unfix() { _fixedOnPoint = false; }
  void SetPosition(const Orbit& orbit) { _orbit = orbit; }
  void ResetToInitPos();
  void SaveCurrentPositionToInitial();
  void Rewind();  // to the lower limits, at once
  float StartEffectDistance() const { return 0.8f * _distanceInitial; }
  void StartEffect() { _orbit.distance = StartEffectDistance(); }
  void ClearEvntSubscribers();
  virtual void DisableViewController() {}

  void OnStarted() override;
  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<CameraMover> _cameraMover;
  float _distanceInitial = 5, _polarInitial = 0, _azimuthInitial = 0;
  bool _initCameraMover = true;

  // --- state ---
  bool _isEnable = true, _fixedOnPoint = false;
  InputWrapper _inputWrapper;
  Orbit _orbit;
};

}  // namespace zr
