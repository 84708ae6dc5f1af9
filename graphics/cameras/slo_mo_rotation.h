#pragma once

#include <memory>

#include "platform/content/resources.h"
#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

// Settings of a slow-motion orbit. The curves run over 0..1 of its duration.
struct PlayerCameraSloMoRotation : Asset {
  enum class Target { Main, Secondary, Average };
  enum class Axis { Main, Secondary, Average };     // an object's up, or the normal of the swing's plane
  enum class Method { MethodA, MethodB, MethodC };  // about the axis, along a great circle, along a chord

  float effectDuration = 4;  // real seconds
  Curve timeScale;
  float desiredViewPitchAngle = 30;  // degrees above the line between the two objects
  float desiredViewDistance = 15;    // metres from the centre
  Curve viewSwitchFactor;            // 0 is the chase pose, 1 the viewpoint
  Color colorize;
  Curve colorizeSwitchFactor;
  Target rotationTarget = Target::Main;
  Axis rotationAxis = Axis::Main;
  Method rotationMethod = Method::MethodA;

  float GetInterpolationFactor(float time) const { return viewSwitchFactor.Evaluate(time / effectDuration); }
  float GetColorizationFactor(float time) const {
    return colorizeSwitchFactor.Evaluate(time / effectDuration);
  }
  static void Describe(FieldTable& table);
};

// A cinematic moment of the chase camera: the game slows down, and the camera swings round two objects and back. It
// ends early when one of them is gone.
class SloMoRotation : public Living {
 public:
  void Start(SceneObject& main, SceneObject& secondary, std::shared_ptr<PlayerCameraSloMoRotation> settings);
  // Takes real seconds and the chase camera's own pose of this frame.
  void Process(float dt, const Quat& basicRotation, const Vec3& basicPosition);

  void Stop() { _isActive = false; }
  bool IsActive() const { return _isActive; }
  const Vec3& Position() const { return _effectPosition; }
  const Quat& Rotation() const { return _effectRotation; }
  // `usual` is the tint of the picture without the effect.
  Color Colorize(const Color& usual) const;

 private:
  Vec3 Center() const;
  Vec3 InterpolatePosition(const Vec3& from, const Vec3& to, const Vec3& center, float share) const;

  std::shared_ptr<PlayerCameraSloMoRotation> _settings;
  Ref<SceneObject> _targetMain, _targetSecondary;
  bool _isActive = false;
  float _effectTime = 0;  // real seconds
  Vec3 _effectPosition;
  Quat _effectRotation;
};

}  // namespace zr
