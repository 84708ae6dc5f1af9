#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

class AnimationClip;
class Animator;

// Helpers for the timed routines of the classic result, whose waits all end once the player skips.

// The flag has to outlive the routine's host.
Routine WaitUnlessSkipped(float seconds, const bool& skip);

float CurrentClipLength(SceneObject& animated);  // seconds; leaves the object hidden
void ShowAnew(SceneObject& animated);            // from the start of its animator's state

// Shifts the position curves of authored clips so that they lead from one marker to another, whatever the display's size.
class ResultScreenFixAnimation : public Component {
 public:
  struct CurveBinding {
    std::string path;           // of the animated object below the animator
    std::string propertyName;   // as a clip's track names it
    std::string qualifiedName;  // of the component that has the property; empty for the object's own pose
    Curve curve;
    bool isPositionX = false, isPositionY = false;
    static void Describe(FieldTable& table);
  };
  struct AnimationClipData {
    std::shared_ptr<AnimationClip> clip;
    Ref<SceneObject> from, to, target;
    std::vector<CurveBinding> curves;
    static void Describe(FieldTable& table);
  };

  void OverrideAnimationClips();
  static std::shared_ptr<AnimationClip> OverrideAnimationClip(AnimationClipData& data);
  // The first key lands on `start` and the last on `end`; the shape between them stays.
  static Curve FixCurve(const Curve& curve, float start, float end);

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Animator> _animator;
  std::vector<AnimationClipData> _clips;
};

// Moves an object from marker to marker.
class MoveByPoints : public Component {
 public:
  using OnPoint = std::function<void(SceneObject& point)>;

  // --- settings ---
  Ref<SceneObject> target;
  std::vector<Ref<SceneObject>> points;
  float speed = 100;                                                  // world units a second
  Curve speedCoeff = Curve::Constant(1), scale = Curve::Constant(1);  // over the progress, 0 to 1
  bool fromFistPoint = false;  // jumps to the first point before it moves

  // --- state and operations; the callbacks may be empty ---
  void StartAnimation(OnPoint onReachPoint, std::function<void()> onFinish);
  void StopAnimation() { _routine.Stop(); }
  void Reset();                                                // back to where it started
  bool AnimationStarted() const { return _animationStarted; }  // until it is reset
  float GetLenght2() const;  // the sum of the squared lengths of the legs that are left

  void OnDisabled() override { StopAnimation(); }
  static void Describe(FieldTable& table);

 private:
  Routine Move(OnPoint onReachPoint, std::function<void()> onFinish);

  Routine _routine;
  bool _animationStarted = false;
  size_t _pointIdx = 0;  // the one that it is heading for
  Vec3 _savePosition, _saveScale;
};

}  // namespace zr
