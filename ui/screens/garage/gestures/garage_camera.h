#pragma once

#include <optional>
#include <vector>

#include "foundation/maths/filters.h"
#include "foundation/objects/input_wrapper.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

// A camera that circles around a point while the player drags, and settles on the nearest car when the finger lifts.
class GarageCamera : public Component {
 public:
  struct TargetAnglePair {
    Ref<SceneObject> transform;
    float angle = 0;  // degrees of the orbit from which it is seen

    static void Describe(FieldTable& table);
  };

  Notification<> onRotationStart, onRotationStop;

  void SetInputEnabled(bool on);
  void SetRotationActive(bool on) { _isRotationEnabled = on; }
  int GetCurrentSlotIndex() const { return _currentTargetIndex; }

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Release();
  void Settle();
  void Orbit();

  // --- settings ---
  std::vector<TargetAnglePair> _targets;
  Ref<SceneObject> _target;                 // which it circles
  float _pointOfInterestVeticalOffset = 0;  // metres
  float _dragRotationSpeed = 80;            // degrees for the width of the screen
  float _rotationTime = 0.1f;               // seconds of smoothing
  float _magnetShift = 1;  // another target wins below this share of the current one's distance
  float _minAngleForPlaySelectingSfx = 0;  // degrees; a smaller turn to a target is not made

  bool _isEnable = true, _isRotationEnabled = true;
  std::optional<InputWrapper> _input;
  Vec3 _viewPoint;
  bool _isFingerHeld = false, _isStopSent = false;
  ExpFilterSimple _angle{0, 1};  // degrees
  int _currentTargetIndex = 0, _lastSelectedIndex = 0;
};

}  // namespace zr
