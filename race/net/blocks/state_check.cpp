/*
 * Decides whether states received over the network can be handed to the simulation. The check of a
 * whole car combines those of its road position, motion, surfaces, nitro, ability and tricks, and
 * one failure refuses the state. The limits are written as "less than", so a NaN fails them as
 * well.
 */
#include "race/net/blocks/state_check.h"

#include <algorithm>

#include "race/car/state/car_state.h"
#include "race/net/codec/state_serializer.h"
#include "race/track/road_position_static.h"

namespace zr {

namespace {

// Far beyond anything on a track, and small enough for the physics to compute with.
constexpr float farthest = 100'000, fastest = 1'000;  // metres, metres and radians per second

// A surface added to the enum after CrackedStreet is refused until this bound moves.
bool IsSurface(RoadSurfaceType type) { return type <= RoadSurfaceType::CrackedStreet; }

bool IsNitro(const CarState::Boost::State& nitro) {
  constexpr int highestMode = 4;
  // A default state passes whatever its mode is, so empty places in the queue don't refuse a car.
  return nitro.IsDefault() || nitro.mode <= highestMode;
}

bool IsMotionOfACar(const CarState::Physics& physics) {
  const RigidbodyState& body = physics.rigidbodyInput;
  // The forward speed is taken without its sign, because a car may roll backwards.
  return IsUsablePose(body.position, body.rotation) && Length(body.velocity) < fastest &&
         Length(body.angularVelocity) < fastest && std::fabs(physics.forwardSpeed) < fastest;
}

}  // namespace

bool IsUsableTick(int tick) {
  constexpr int latest = 1 << 24;  // some days
  return tick >= 0 && tick < latest;
}

bool IsUsablePose(const Vec3& position, const Quat& rotation) {
  const auto& [x, y, z, w] = rotation;
  // The squared length of the rotation must lie within 0.01 of 1. That leaves room for rounding,
  // but refuses a rotation of all zeros.
  return Length(position) < farthest && std::fabs(x * x + y * y + z * z + w * w - 1) < 0.01f;
}

bool IsUsable(const RoadPosition& position) {
  const RoadSegment* segment = RoadPositionStatic::GetSegment(position);
  // Without a segment there are no lanes to index, so the other fields of the position go
  // unchecked.
  if (!segment) return true;  // off the road
  // With three lanes the indices 0 to 2 pass. Both the present and the desired lane must exist.
  const auto isLane = [&](int index) { return index >= 0 && index < std::ssize(segment->Lanes()); };
  return isLane(position.laneIndex) && isLane(position.laneIndexDesired) &&
         std::fabs(position.splineParameter) < farthest && Length(position.targetPosition) < farthest;
}

bool IsUsable(const StatistCarState& state) {
  // Unlike a whole car state, this one may not have a negative speed.
  return IsUsableTick(state.tick) && IsUsable(state.roadPosition) && state.forwardSpeed >= 0 &&
         state.forwardSpeed < fastest;
}

bool IsUsable(const CarState& state) {
  const CarState::Physics& physics = state.physics;
  const CarTricksQueue& tricks = physics.tricksQueue;
  return IsUsable(physics.roadPosition) && IsMotionOfACar(physics) &&
         physics.simulationType <= SimulationType::Air && IsSurface(state.roadSurfaceType) &&
         std::ranges::all_of(physics.wheels, IsSurface, &CarState::Wheel::roadSurfaceType) &&
         IsNitro(state.boost.current) && std::ranges::all_of(state.boost.queue, IsNitro) &&
         state.ability.type <= CarAbilityType::Ghost && tricks.currentTrickIdx >= -1 &&
         tricks.currentTrickIdx <= CarTricksQueue::maxCount;
}

}  // namespace zr
