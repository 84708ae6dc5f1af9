#pragma once

#include "foundation/maths/filters.h"
#include "platform/core/notification.h"
#include "platform/physics/physics.h"
#include "platform/scene/object.h"
#include "race/car/physics/chassis_settings.h"
#include "race/car/state/car_state.h"

namespace zr {

struct CarPersistentState;

// One wheel: looks for the ground below its corner of the car, moves that corner with a spring and a damper, and shows
// itself there, as a child of the car's object. What lasts is in the car state; the rest follows from it.
class CarWheelPhysics : public Component {
 public:
  bool revertWheelOffset = false;  // mirrors the side offset of the ground probe

  struct GroundContactInfo {
    Vec3 point, normal = Vec3::Up();
  };
  Notification<const Vec3&, const Vec3&> onRoadPointFound;

  // --- set-up ---
  void SetupWheelParams(const WheelSettings::Settings& settings);
  void SetupLocalAttachPoint(const SceneObject& car);  // from where the wheel stands now
  void SetupInitialState(CarState::Wheel& wheel);
  void Bind(const CarState& state, const CarPersistentState& persistentState, int index);

  // --- the step ---
  struct Frame {
    const Matrix& body;
    Vec3 up, right;  // of the body
  };
  Vec3 Eye(const Frame& frame);  // from where it looks down for the ground
  float ReachOfLook() const;     // metres
  // Gives how far the corner moves along `up`. `below`: what it saw. `gravity`: vertical acceleration there, m/s².
  float Process(CarState::Wheel& wheel, const RayHit& below, float gravity);

  // --- looks ---
  void ApplyState(const CarState& state);
  void UpdateVisiblePosition(const Matrix& networkError, float factor, float steering);
  void UpdateRollSpeed(float speed) { _rollSpeed = speed / _settings.radius; }
  void UpdateRollAngle();

  RoadSurfaceType SurfaceType() const { return BoundWheel().roadSurfaceType; }
  bool IsOnGround() const { return BoundWheel().isOnGround; }
  const Vec3& LocalAttachPointPosition() const { return _localAttachPointPosition; }
  Vec3 WorldAttachPointCached() const;
  float AdditionalAttachPointOffset() const;  // metres
  float RollAngle() const { return _rollAngle; }
  float RollSpeed() const { return _rollSpeed; }
  float WheelRadius() const { return _settings.radius; }
  float WheelWidth() const { return _settings.width; }
  float CurrentSteering() const { return _steerAngle.current; }
  Vec3 Forward() const { return Object().Rotation() * _localForwardCache; }
  const GroundContactInfo& GroundInfoShared() const { return _groundContactInfo; }

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  const CarState::Wheel& BoundWheel() const {
    return _state->physics.wheels[static_cast<size_t>(_wheelIndex)];
  }
  bool IntegrateWheel(CarState::Wheel& wheel, float& spring, float gravity) const;

  WheelSettings::Settings _settings;
  Vec3 _localAttachPointPosition;  // in the car's frame, y = 0
  Vec3 _worldAttachPointCached;
  const CarState* _state = nullptr;  // of the step that runs or ran last
  const CarPersistentState* _persistentState = nullptr;
  int _wheelIndex = 0;      // front left, front right, rear left, rear right
  LifeId _cachedHitObject;  // road collider below it, and what that is made of
  RoadSurfaceType _cachedRoadSurfaceType = RoadSurfaceType::None;
  RoadPosition::Preferred _cachedSegments;
  GroundContactInfo _groundContactInfo;

  float _rollAngle = 0, _rollSpeed = 0;                // radians, radians per second
  float _currSpringLength = 0, _prevSpringLength = 0;  // of the last two steps, metres
  ExpFilter _steerAngle{0, 0.05f, 0.005f};
  Quat _localRotationOnAwake;
  Vec3 _localForwardCache = Vec3::Forward();
};

}  // namespace zr
