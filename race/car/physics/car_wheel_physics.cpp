/*
 * Simulates one wheel as a vertical spring under its corner of the car, and places the visible
 * wheel to match. In a step, Eye gives the start of the ray, and Process turns the hit into a
 * spring length, integrates it and returns how far the corner must move. For display, ApplyState
 * keeps the last two spring lengths and UpdateVisiblePosition blends between them. Bind has to
 * come before any of these, since they read the car state through the stored pointers.
 */
#include "race/car/physics/car_wheel_physics.h"

#include <algorithm>

#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/time.h"
#include "race/car/state/car_persistent_state.h"
#include "race/car/state/tell_others.h"
#include "race/net/u_network.h"
#include "race/track/road.h"
#include "race/track/road_surface.h"

namespace zr {
namespace {

constexpr int integratorIterCount = 10;  // of the spring in one step
constexpr float rayStart = 1;            // metres above the attach point, in case the car has sunk in
constexpr float rayLength = 2;           // below it

// Server and clients must integrate the same distances.
float QuantizeDistance(float metres) { return std::trunc(metres * 1024) / 1024; }

}  // namespace

void CarWheelPhysics::OnCreated() {
  _localRotationOnAwake = Object().LocalRotation();
  // The car's forward axis as seen from the unsteered wheel. Forward() rotates it by the current
  // rotation, so it gives the rolling direction however the model was placed.
  _localForwardCache = Inverse(_localRotationOnAwake) * Vec3::Forward();
}

void CarWheelPhysics::SetupWheelParams(const WheelSettings::Settings& settings) { _settings = settings; }

void CarWheelPhysics::SetupLocalAttachPoint(const SceneObject& car) {
  _localAttachPointPosition = car.WorldToLocal().Point(Object().Position());
  // Height is dropped here; springOffset alone sets how high the spring's top sits.
  _localAttachPointPosition.y = 0;
}

void CarWheelPhysics::SetupInitialState(CarState::Wheel& wheel) {
  // Equal lengths everywhere give the damper no movement to resist at first, and the display
  // nothing to blend.
  wheel.previousSpringLength = wheel.currSpringLength = _settings.springLength;
  _prevSpringLength = _currSpringLength = _settings.springLength;
}

void CarWheelPhysics::Bind(const CarState& state, const CarPersistentState& persistentState, int index) {
  _state = &state;
  _persistentState = &persistentState;
  _wheelIndex = index;
}

float CarWheelPhysics::AdditionalAttachPointOffset() const {
  // Half the wheel base, so 1.3 m for a base of 2.6. Eye, ReachOfLook and Process all include it,
  // which keeps the measured ground distance unchanged.
  return _state->physics.applyWheelsAttachPointOffset ? _persistentState->wheelBaseForWheelOffset * 0.5f : 0;
}

Vec3 CarWheelPhysics::WorldAttachPointCached() const {
  float offset = GameplaySettings::CarPhysics().collisionOffset + AdditionalAttachPointOffset();
  // Takes off the lift that Eye added, leaving the spring's top. It needs an earlier call of Eye.
  return _worldAttachPointCached - _state->physics.rigidbodyOutput.rotation * Vec3::Up() * offset;
}

Vec3 CarWheelPhysics::Eye(const Frame& frame) {
  float offset = GameplaySettings::CarPhysics().collisionOffset + AdditionalAttachPointOffset();
  float side = revertWheelOffset ? -_settings.offsetSide : _settings.offsetSide;
  _worldAttachPointCached = frame.body.Point(_localAttachPointPosition) + frame.right * side +
                            frame.up * (_settings.springOffset + offset);
  return _worldAttachPointCached + frame.up * rayStart;
}

float CarWheelPhysics::ReachOfLook() const {
  return GameplaySettings::CarPhysics().collisionOffset + AdditionalAttachPointOffset() + rayLength +
         rayStart;
}

float CarWheelPhysics::Process(CarState::Wheel& wheel, const RayHit& below, float gravity) {
  float ground = rayLength;  // metres from the attach point
  if (below.collider) {
    LifeId object = below.collider->Object().Life();
    if (object != _cachedHitObject) {
      RoadSurface::Info surface = RoadSurface::GetSurfaceTypeAndSegmentsByGO(object);
      _cachedHitObject = object;
      _cachedRoadSurfaceType = surface.type;
      _cachedSegments = surface.segments;
    }
    // Written even when the object is the same, because a miss sets the surface to None without
    // clearing the cache.
    wheel.roadSurfaceType = _cachedRoadSurfaceType;
    wheel.roadSegments = _cachedSegments;
    float offset = GameplaySettings::CarPhysics().collisionOffset + AdditionalAttachPointOffset();
    // Rounded towards zero to 1/1024 m: 1.2345 becomes 1264 / 1024 = 1.234375.
    ground = QuantizeDistance(std::fmax(below.distance - rayStart, 0) - offset);
    wheel.groundNormal = below.normal;
    TellOthers([&] {
      _groundContactInfo = {below.point, below.normal};
      onRoadPointFound.SafetyInvoke(below.point, below.normal);
    });
  } else {
    wheel.roadSurfaceType = RoadSurfaceType::None;
  }

  float above = ground - _settings.radius;  // negative: the wheel is in the ground
  float spring = std::fmax(above, 0);
  wheel.isOnGround = IntegrateWheel(wheel, spring, gravity);
  wheel.upVelocity = Clamp(wheel.upVelocity, -20, 5);
  wheel.currSpringLength = wheel.isOnGround ? spring : _settings.springLength;
  // For a radius of 0.3 and ground at 0.2, above is -0.1 and the spring starts at 0, so the corner
  // rises by at least 0.1 and leaves the ground.
  return spring - above;
}

// Moves the corner up or down by a spring that only presses. True when it touches the ground.
bool CarWheelPhysics::IntegrateWheel(CarState::Wheel& wheel, float& spring, float gravity) const {
  float length = _settings.springLength;
  float step = Time::defaultStep;
  // More than half a metre clear of the spring, one plain step of falling is enough. If that step
  // would come closer, its result is discarded and the fine loop starts from the same values.
  if (spring > length + 0.5f) {
    float velocity = wheel.upVelocity + gravity * step;
    float next = spring + velocity * step;
    if (next > length + 0.5f) {
      wheel.upVelocity = velocity;
      spring = next;
      return false;
    }
  }
  bool touches = false;
  float dt = step / integratorIterCount, invDt = integratorIterCount / step;
  float velocity = wheel.upVelocity, previous = wheel.previousSpringLength;
  for (int i = 0; i < integratorIterCount; ++i) {
    float accel = gravity;
    if (length >= spring) {
      touches = true;
      // With factor 14, a spring 0.05 shorter than at rest pushes up with 0.7 m/s². The damper
      // adds to this while the spring shortens and takes away while it lengthens.
      accel +=
          _settings.springFactor * (length - spring) - _settings.damperFactor * (spring - previous) * invDt;
      previous = spring;
    } else {
      // A free spring counts as fully extended, so at touchdown the damper sees movement from the
      // rest length and not from the height of the fall.
      previous = length;
    }
    if (spring <= 0 && velocity < 0)
      velocity = GameplaySettings::CarPhysics().GetWheelSpeedAfterBounce(velocity);
    velocity += accel * dt;
    spring = std::max(0.0f, spring + velocity * dt);
  }
  wheel.upVelocity = velocity;
  wheel.previousSpringLength = previous;
  return touches;
}

void CarWheelPhysics::ApplyState(const CarState& state) {
  // Call once per step; a second call with the same state makes both lengths equal and the blend
  // disappears.
  _prevSpringLength = _currSpringLength;
  _currSpringLength = state.physics.wheels[static_cast<size_t>(_wheelIndex)].currSpringLength;
}

void CarWheelPhysics::UpdateVisiblePosition(const Matrix& networkError, float factor, float steering) {
  float spring = Lerp(_prevSpringLength, _currSpringLength, factor);
  _steerAngle.desired = steering;
  _steerAngle.Apply(Time::Delta());
  Quat rotation = _localRotationOnAwake * Quat::AngleAxis(_steerAngle.current, Vec3::Up());
  if (networkError != Matrix{})  // there is none offline
    rotation = Quat::LookAlong(networkError.Direction(Vec3::Forward()), networkError.Direction(Vec3::Up())) *
               rotation;
  Object().SetLocalPose(
      networkError.Point(_localAttachPointPosition + Vec3::Up() * (_settings.springOffset - spring)),
      rotation);
}

// At 15 m/s a wheel of radius 0.3 rolls at 50 rad/s, which adds 1 rad in a step of 0.02 s.
void CarWheelPhysics::UpdateRollAngle() { _rollAngle += _rollSpeed * Time::Step(); }

void CarWheelPhysics::Describe(FieldTable& table) {
  table.Field("revertWheelOffset", &CarWheelPhysics::revertWheelOffset);
}
template struct Registered<CarWheelPhysics>;

}  // namespace zr
