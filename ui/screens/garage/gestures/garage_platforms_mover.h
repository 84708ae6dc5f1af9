#pragma once

#include <array>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/animation/tween.h"

namespace zr {

class Animator;
struct PointerEvent;

// A carousel of car stands. A drag turns it by setting the time of its animation, and it then snaps to a whole step.
// Angles are in turns: 1 is the whole animation.
class GaragePlatformsMover : public SingletonDestructible<GaragePlatformsMover> {
 public:
  struct TargetAnglePair {
    Ref<SceneObject> locator;    // which the animation moves
    Ref<SceneObject> transform;  // the stand on it
    float angle = 0;
    float positionX = 0;  // the locator's, while it is slid away

    static void Describe(FieldTable& table);
  };

  Notification<> onRotationStart, onRotationStop;
  bool disableMoveLeft = false, disableMoveRight = false;

  bool GetIsEnabled() const { return _isEnabled; }
  void SetIsEnabled(bool isEnabled);  // listens to GarageUIPlatformMover meanwhile
  float Angle() const { return _angle; }
  int Index() const;  // of the target in front
  void RotateToCar(int index);
  void SetActiveBackCars(bool shown, bool instant);
  Ref<Animator> GetCurrentAnimatePlatform() const;
  Vec3 GetCarSize() const;  // half the size of the car in front, metres

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnStartDrag(const PointerEvent& event);
  void OnInDrag(const PointerEvent& event);
  void OnEndDrag(const PointerEvent& event);
  void Snap(float start, float end, float seconds);
  void SetAngle(float angle);

  // --- settings; lengths and speeds of drags are in widths of the screen ---
  std::vector<TargetAnglePair> _targets;
  Ref<Animator> _animator;
  std::string _animationName;
  float _angleStep = 1;  // between two neighbours
  float _dragSpeedCoef = 0.5f;
  float _dragSpeedToSnap = 4;  // for each further step
  float _minDragLength = 0.1f, _minSpeed = 0.5f;
  float _snapDuration = 0.4f, _carHideDuration = 0.3f;  // seconds
  float _carHidePosition = 20;                          // metres

  bool _isEnabled = false;
  float _angle = 0;
  double _dragStartTime = 0;
  Tween _snapTween;
  std::array<Tween, 2> _backCarsTween;
};

}  // namespace zr
