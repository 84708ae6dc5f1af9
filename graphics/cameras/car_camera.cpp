/*
 * Holds the part that the race cameras share: following a car, blending from an earlier pose and
 * writing the result to the Camera. AttachToCar or SwitchCar sets the car and its target, then
 * calls the hook of the concrete camera. In each late frame that camera fills _cameraState, which
 * is applied directly or, during a fade, mixed with the state that FadeIn was given.
 */
#include "graphics/cameras/car_camera.h"

#include "foundation/maths/curve_extensions.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/net/cars/car_network_error_compensator.h"

namespace zr {

Vec3 SlerpDirection(const Vec3& from, const Vec3& to, float t) {
  const float angle = Angle(from, to);
  const Vec3 axis = Cross(from, to);
  // Parallel and opposite directions have no usable cross product to turn about, so these blend in
  // a straight line.
  if (angle < 1e-3f || LengthSquared(axis) < 1e-12f) return Lerp(from, to, t);
  const Vec3 turned = Quat::AngleAxis(angle * Clamp01(t), Normalized(axis)) * Normalized(from);
  return turned * Lerp(Length(from), Length(to), t);
}

void CarCameraState::ReadFromCamera(const Camera& camera) {
  position = camera.Object().Position();
  rotation = camera.Object().Rotation();
  nearClipPlane = camera.nearPlane;
  fieldOfView = camera.fieldOfView;
  croppingOffsetY = 0;
  croppingScaleY = 1;
}

void CarCameraState::ApplyToCamera(Camera& camera) const {
  camera.Object().SetPose(position, rotation);
  camera.nearPlane = nearClipPlane;
  camera.fieldOfView = fieldOfView;
  if (std::fabs(croppingOffsetY) < 1e-6f && std::fabs(croppingScaleY - 1) < 1e-6f) return;
  // The crop is multiplied onto a freshly reset projection. Without the reset it would build on
  // the previous frame's result and grow with every frame.
  camera.ResetProjection();
  // Width and height get the same factor, which keeps proportions: a croppingScaleY of 2 draws
  // both at half size. It must not be zero.
  const float scale = 1 / croppingScaleY;
  camera.SetProjection(Matrix::Pose({0, croppingOffsetY, 0}, {}, {scale, scale, 1}) * camera.Projection());
}

CarCameraState CarCameraState::Lerp(const CarCameraState& from, const CarCameraState& to, float t) {
  return {zr::Lerp(from.position, to.position, t),
          Slerp(from.rotation, to.rotation, t),
          zr::Lerp(from.nearClipPlane, to.nearClipPlane, t),
          zr::Lerp(from.fieldOfView, to.fieldOfView, t),
          zr::Lerp(from.croppingOffsetY, to.croppingOffsetY, t),
          zr::Lerp(from.croppingScaleY, to.croppingScaleY, t)};
}

CarCameraTarget::CarCameraTarget(CarController& car) : _carTransform(car.Object()) {
  if (const Ref<CarNetworkErrorCompensator> compensator = car.NetworkErrorCompensator()) {
    compensator->SetActualPosition();
    _networkCompensatorTransform = compensator->Object();
    // The offset is measured after SetActualPosition and stored along the car's axes, so Update
    // can turn it with whatever rotation is shown.
    _offset = car.Object().WorldToLocal().Direction(car.Object().Position() -
                                                    _networkCompensatorTransform->Position());
  }
  Update();
}

const CarCameraTarget& CarCameraTarget::Update() const {
  if (!_carTransform) return *this;
  const Ref<SceneObject> shown = _networkCompensatorTransform ? _networkCompensatorTransform : _carTransform;
  _rotation = shown->Rotation();
  _position = shown->Position() + _rotation * _offset;
  return *this;
}

void CarCamera::AttachToCar(CarController& car) {
  _car = car;
  // The car and target must be set before the hook runs, since the concrete camera may read both
  // in it.
  _target = CarCameraTarget(car);
  OnCarAttach();
}

void CarCamera::SwitchCar(CarController& car) {
  _car = car;
  _target = CarCameraTarget(car);
  OnCarSwitch();
}

void CarCamera::FadeIn(const CarCameraState& from, const Curve& curve) {
  _fadeEffectEnabled = true;
  _fadeEffectTime = 0;
  _fadeEffectDuration = Duration(curve);
  _fadeEffectCurve = curve;
  _fadeFromCameraState = from;
  Object().SetPose(from.position, from.rotation);  // for whoever looks at it before its first late frame
}

void CarCamera::OnCreated() {
  _carCamera = Get<Camera>();
  _cameraState.ReadFromCamera(*_carCamera);
  _fadeEffectEnabled = false;
}

void CarCamera::OnLateFrame() {
  const float dt = Time::Delta();
  if (_car) UpdateCamera(dt, Time::RealDelta());
  if (!_fadeEffectEnabled) {
    _cameraState.ApplyToCamera(*_carCamera);
    return;
  }
  _fadeEffectTime += dt;
  // The last step is cut to the curve's end: at 0.49 s of 0.5 s, a step of 0.03 s evaluates at
  // 0.5, not 0.52. This frame still blends, and the next applies the state directly.
  if (_fadeEffectTime >= _fadeEffectDuration) {
    _fadeEffectTime = _fadeEffectDuration;
    _fadeEffectEnabled = false;
  }
  CarryWithCarInTutorial(dt);
  CarCameraState::Lerp(_fadeFromCameraState, _cameraState, _fadeEffectCurve.Evaluate(_fadeEffectTime))
      .ApplyToCamera(*_carCamera);
}

// In the first lesson the car drives while the picture blends: the old pose goes along, or the blend would lag behind.
void CarCamera::CarryWithCarInTutorial(float dt) {
  const TutorialState& tutorial = Tutorial();
  if (!_car || !tutorial.EnableTutorial() || !tutorial.IsStepComplete(TutorialStepName::Step1Intro2) ||
      tutorial.IsStepComplete(TutorialStepName::Step2Steering))
    return;
  // At 20 m/s, a frame of 0.02 s moves the old pose 0.4 m along the car's heading.
  _fadeFromCameraState.position +=
      _car->NetworkProcessor().CarPhysics_Forward() * _car->CurrentSpeedMs() * dt;
}

}  // namespace zr
