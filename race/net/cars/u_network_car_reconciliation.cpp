/*
 * Corrects the pose of a client's car when states of the race server arrive. The car's steps feed
 * short histories of poses, requests and ground normals, and an arriving state is matched with
 * them by its tick. A small difference becomes a delta that InterpolatePositionAndRotation works
 * off on top of the car's own motion, while a large one, or contact with another car, moves the
 * body at once. While synchronizing is on, ApplyFullState and ApplyState both hand over to
 * Synchronize, which waits for a state of exactly the present tick.
 */
#include "race/net/cars/u_network_car_reconciliation.h"

#include <algorithm>

#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/net/codec/state_serializer.h"
#include "race/net/u_network.h"

namespace zr {

namespace {

constexpr float unseenDistance = 0.01f, unseenAngle = 0.5f;  // metres, degrees
constexpr float snapDistance = 5;                            // metres; a car farther off jumps

bool IsTouchingACar(const CarController& car) {
  const Ref<CollisionProcessor> collisions = CollisionProcessor::Instance();
  return collisions && collisions->CarPairs().IsCollidingWithCar(car.Physics());
}

}  // namespace

void UNetworkCarReconciliation::SaveState(const CarState& state) {
  if (!UNetwork::IsClient()) return;
  // Room is made before the push, so the deque never exceeds MaxCacheTPR poses and its back is the
  // newest.
  if (_cacheTPR.size() == MaxCacheTPR) _cacheTPR.pop_front();
  const RigidbodyState& body = state.physics.rigidbodyInput;
  _cacheTPR.push_back({UNetwork::Ticks().fixedTicks, body.position, body.rotation});
}

void UNetworkCarReconciliation::SaveRequests(const CarServerInput& requests) {
  if (!UNetwork::IsPureClient()) return;
  _requests.resize(keptTicks);
  const int tick = UNetwork::ClientTick();
  // The tick picks the slot and replaces what stood there: tick 130 lands in slot 130 % 64 = 2,
  // where tick 66 was.
  CarServerInput& kept = _requests[static_cast<size_t>(tick) % keptTicks];
  kept = requests;
  // Stamped after the copy, which would otherwise overwrite the tick that RequestsOfTick searches
  // for.
  kept.tick = tick;
}

CarServerInput UNetworkCarReconciliation::RequestsOfTick(int tick) const {
  const auto kept = std::ranges::find(_requests, tick, &CarServerInput::tick);
  return kept == _requests.end() ? CarServerInput() : *kept;
}

void UNetworkCarReconciliation::SaveGround(const CarState& state) {
  if (!UNetwork::IsPureClient()) return;
  _grounds.resize(keptTicks);
  const int tick = UNetwork::ClientTick();
  Ground& kept = _grounds[static_cast<size_t>(tick) % keptTicks];
  kept.tick = tick;
  std::ranges::transform(state.physics.wheels, kept.normals.begin(), &CarState::Wheel::groundNormal);
}

// A tick that was never kept, or is already overwritten, leaves the state's normals as they are.
void UNetworkCarReconciliation::RestoreGround(CarState& state) const {
  const auto kept = std::ranges::find(_grounds, state.tick, &Ground::tick);
  if (kept == _grounds.end()) return;
  for (size_t i = 0; i < kept->normals.size(); ++i) state.physics.wheels[i].groundNormal = kept->normals[i];
}

void UNetworkCarReconciliation::Reset() {
  _requests.clear();
  _grounds.clear();
  OnSynchronized.RemoveAll();
  _isSynchronizing = false;
}

void UNetworkCarReconciliation::Synchronize(const CarState& state, CarController& car) {
  StopInterpolation();
  // A state of another tick is dropped and the waiting goes on.
  if (state.tick != UNetwork::Ticks().fixedTicks) return;
  car.ForceApplyState(state);
  // Cleared before the listeners run, so that a listener which calls SetSynchronizing again isn't
  // undone.
  _isSynchronizing = false;
  OnSynchronized.SafetyInvoke();
}

void UNetworkCarReconciliation::ApplyFullState(const CarState& state, CarController& car) {
  if (_isSynchronizing) return Synchronize(state, car);
  StopInterpolation();
  // First, because the compensator has to see the car where it is drawn, and moving the body moves its object too.
  car.ReportRenderingError(state);
  car.ForceApplyState(state);
}

void UNetworkCarReconciliation::ApplyState(const CarState& state, CarController& car) {
  if (_isSynchronizing) return Synchronize(state, car);
  const RigidbodyState& corrected = state.physics.rigidbodyInput;
  const bool isPresent = state.tick == UNetwork::Ticks().fixedTicks;
  if (isPresent && (IsTouchingACar(car) ||
                    Distance(car.Physics().Rigidbody()->Position(), corrected.position) > snapDistance)) {
    StopInterpolation();
    return car.ForceApplyState(state);
  }
  if (_cacheTPR.empty()) return;
  // The difference from the pose of the same tick is the car's error, and it is added later to
  // wherever the car is by then. If that tick has left the cache, the newest pose stands in.
  const auto then = std::ranges::find(_cacheTPR, state.tick, &TPR::tick);
  if (StartInterpolation(then != _cacheTPR.end() ? *then : _cacheTPR.back(), corrected.position,
                         corrected.rotation))
    InterpolatePositionAndRotation(car);
  if (isPresent) car.OverrideState(state);
}

// A background car has kept its speed and its lane since the server saw it.
void UNetworkCarReconciliation::ApplyStatistState(const StatistCarState& state, CarController& car) {
  constexpr float traceTolerance = 1.2f;  // a sample farther away than the way allows lies on another road
  // The way driven since the state's tick. At 20 m/s and 0.02 s a step, a state 5 ticks old gives
  // 2 m, and the sample may then lie up to 2.4 m away in a straight line.
  const float ahead =
      state.forwardSpeed * static_cast<float>(UNetwork::ClientTick() - state.tick) * Time::Step();
  RoadPositionStatic::Sample road;
  if (!RoadPositionStatic::IsValid(state.roadPosition) ||
      !RoadPositionStatic::TraceForward(state.roadPosition, ahead, road) ||
      Distance(state.roadPosition.targetPosition, road.position) > traceTolerance * ahead)
    return;
  Body& body = *car.Physics().Rigidbody();
  // The state has been carried forward to the present, so the start is the body's pose of now and
  // not a cached one. StartInterpolation doesn't read the tick.
  if (!StartInterpolation({0, body.Position(), body.Rotation()}, road.position,
                          Quat::LookAlong(road.forward, body.Rotation() * Vec3::Up())))
    return;
  if (Length(_interpolatePositionDelta) > snapDistance) {
    RoadPositionStatic::AttachToRoad(car.State().physics.roadPosition, road.position, road.forward);
    body.SetPose(road.position, Quat::LookAlong(road.forward, road.up));
    // Marks the steps as done, so the interpolation call below does nothing after a jump.
    StopInterpolation();
  }
  car.NetworkProcessor().CarPhysics_SetForwardSpeed(state.forwardSpeed);
  InterpolatePositionAndRotation(car);
}

int UNetworkCarReconciliation::InterpolationSteps(float metres, float degrees) {
  const float steps = std::fmax(metres * DistanceInterpolationStep, degrees * AngleInterpolationStep);
  return std::clamp(ToInt(std::ceil(steps)), MinInterpolationStep, MaxInterpolationStep);
}

bool UNetworkCarReconciliation::StartInterpolation(const TPR& from, const Vec3& position,
                                                   const Quat& rotation) {
  _interpolatePositionDelta = position - from.position;
  // Has to be applied from the left, as InterpolatePositionAndRotation does with turn *
  // body.Rotation().
  _interpolateRotationDelta = rotation * Inverse(from.rotation);
  const float metres = Length(_interpolatePositionDelta), degrees = Angle(from.rotation, rotation);
  if (metres <= unseenDistance && degrees <= unseenAngle) return false;
  _interpolationStep = 0;
  _maxInterpolationStep = InterpolationSteps(metres, degrees);
  return true;
}

void UNetworkCarReconciliation::InterpolatePositionAndRotation(CarController& car) {
  if (_interpolationStep >= _maxInterpolationStep) return;
  // In the air the rest of the correction is dropped, not postponed.
  if (car.IsInTheAir()) return StopInterpolation();
  // A share of what is left, not of the whole: with 4 steps the shares are 1/4, 1/3, 1/2 and 1,
  // which makes equal moves.
  const float share = 1 / static_cast<float>(_maxInterpolationStep - _interpolationStep++);
  const Vec3 move = _interpolatePositionDelta * share;
  const Quat turn = Slerp(Quat(), _interpolateRotationDelta, share);
  Body& body = *car.Physics().Rigidbody();
  body.SetPose(body.Position() + move, turn * body.Rotation());
  _interpolatePositionDelta -= move;
  _interpolateRotationDelta = _interpolateRotationDelta * Inverse(turn);
  if (Length(_interpolatePositionDelta) < unseenDistance &&
      Angle(Quat(), _interpolateRotationDelta) < unseenAngle)
    StopInterpolation();
}

}  // namespace zr
