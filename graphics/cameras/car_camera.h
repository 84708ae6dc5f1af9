#pragma once

#include "platform/maths/curve.h"
#include "platform/maths/maths.h"
#include "platform/scene/object.h"

namespace zr {

class Camera;
class CarController;

// Turns one direction towards the other; their lengths blend.
Vec3 SlerpDirection(const Vec3& from, const Vec3& to, float t);

// Where a camera stands and how it looks, as a value.
struct CarCameraState {
  Vec3 position;
  Quat rotation;
  float nearClipPlane = 0.3f;  // metres
  float fieldOfView = 60;      // degrees, vertical
  float croppingOffsetY = 0;   // shifts the picture up, in halves of its height
  float croppingScaleY = 1;    // the picture shrinks by this

  void ReadFromCamera(const Camera& camera);
  void ApplyToCamera(Camera& camera) const;
  static CarCameraState Lerp(const CarCameraState& from, const CarCameraState& to, float t);
};

// The point that a camera follows: the car itself, or the smoothed pose that is shown of a car whose state a race
// server corrects. Once the car is gone it stays where it was last asked for.
class CarCameraTarget {
 public:
  CarCameraTarget() = default;
  explicit CarCameraTarget(CarController& car);

  const Vec3& Position() const { return Update()._position; }
  const Quat& Rotation() const { return Update()._rotation; }
  Vec3 Right() const { return Rotation() * Vec3::Right(); }
  Vec3 Up() const { return Rotation() * Vec3::Up(); }
  Vec3 Forward() const { return Rotation() * Vec3::Forward(); }

 private:
  const CarCameraTarget& Update() const;

  Ref<SceneObject> _carTransform;
  Ref<SceneObject> _networkCompensatorTransform;
  Vec3 _offset;  // of the car from the compensator, along the car's axes
  mutable Vec3 _position;
  mutable Quat _rotation;
};

// Base of the cameras that show a race from a car. In every late frame the concrete camera computes a state; this
// class blends from the pose of the camera before it, and applies the result to the Camera on the same object. While
// the car is gone the last state holds.
class CarCamera : public Component {
 public:
  void AttachToCar(CarController& car);
  void SwitchCar(CarController& car);
  void DetachFromCar() { OnCarDetach(); }  // car and target stay set

  // Blends over from a pose; the curve gives the share of this camera over the seconds.
  void FadeIn(const CarCameraState& from, const Curve& curve);
  bool AddCameraShake() { return false; }  // these cameras don't shake

  Camera& GetCamera() const { return *_carCamera; }
  const CarCameraState& State() const { return _cameraState; }
  bool IsFadeEffect() const { return _fadeEffectEnabled; }

  void OnCreated() override;
  void OnLateFrame() override;

 protected:
  // Writes the state: at least position and rotation. Scaled and real seconds.
  virtual void UpdateCamera(float dt, float dtUnscaled) = 0;
  virtual void OnCarAttach() = 0;
  virtual void OnCarSwitch() = 0;
  virtual void OnCarDetach() = 0;

  Ref<Camera> _carCamera;
  CarCameraState _cameraState;
  Ref<CarController> _car;
  CarCameraTarget _target;

 private:
  void CarryWithCarInTutorial(float dt);

  bool _fadeEffectEnabled = false;
  CarCameraState _fadeFromCameraState;
  Curve _fadeEffectCurve;
  float _fadeEffectTime = 0, _fadeEffectDuration = 0;  // seconds
};

}  // namespace zr
