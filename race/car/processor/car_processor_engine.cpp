/*
 * Adds up engine, nitro, drift bonus, slope, surface and steering into the forward acceleration
 * requested for the tick. Engine_Process measures the speed along the body, divides it by the
 * car's speed factor, and hands this normalized speed to the helpers that compare it with a
 * threshold. The helpers return signed accelerations, negative ones slowing the car. The surface
 * part goes through a filter kept in CarState, so it depends on earlier ticks as well.
 */
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/rating/car_tuning.h"
#include "race/car/rating/rating_influence.h"
#include "race/car/state/car_units.h"

// Everything that speeds the car up or slows it down, as one request for forward acceleration.

namespace zr {
namespace {

float MinForwardSpeed() { return GameplaySettings::CarPhysics().minForwardSpeedKmh * mpsPerKmh; }

}  // namespace

float CarNetworkProcessor::Engine_SpeedInMps() const {
  const RigidbodyState& body = _state->physics.rigidbodyOutput;
  // Signed: negative when rolling backwards, and sideways sliding does not count.
  return Dot(body.velocity, body.rotation * Vec3::Forward());
}

float CarNetworkProcessor::Engine_CurveSpeedFactor(bool isPlayer) const {
  float factor = _persistentState->accelCurveSpeedFactor * _state->parametersMutator.currentValue;
  const RatingInfluence& influence = RatingInfluence::Current();
  if (isPlayer && influence.isActive) factor *= influence.maxSpeed;
  // Callers divide by this factor, so the lower bound also keeps them from dividing by zero.
  return Clamp(factor, 0.1f, 10);
}

float CarNetworkProcessor::Engine_CurveAccelFactor() const {
  return Clamp(_persistentState->accelCurveAccelFactor * _state->parametersMutator.currentValue, 0.1f, 10);
}

const RoadSurfaceModifier& CarNetworkProcessor::SurfaceModifier() const {
  return RoadSurfaceSettings::Current()[_state->roadSurfaceType];
}

// The member pointer picks the same curve, acceleration or steering, from both the surface and the
// class maximum, so the two cannot get mixed up.
float CarNetworkProcessor::SurfaceEffect(Curve RoadSurfaceEffects::*kind) const {
  const CarPersistentState& car = *_persistentState;
  const RoadSurfaceModifier& surface = SurfaceModifier();
  return surface.GetEffect(surface.coeff.*kind,
                           RoadSurfaceSettings::Current().GetMaxEffectFor(car.pseudoCarClass).*kind,
                           car.flotationFactor, car.accelCurve->InitialAccel() * car.accelCurveAccelFactor);
}

void CarNetworkProcessor::Engine_Process(float dt, bool isPlayer, bool isNotPlayable, bool isAlive,
                                         const Sample& road) {
  // Returning here also leaves the surface filter as it was and drops the external speed change.
  if (_state->race.isFinished || !isAlive) return;
  float speed = Engine_SpeedInMps();
  float speedFactor = Engine_CurveSpeedFactor(isPlayer);
  // A car with factor 1.2 at 60 m/s is treated like a plain one at 50.
  float normalizedSpeed = speed / speedFactor;

  float accel = EngineProcessor_EngineAccel(speed, isPlayer) + EngineProcessor_BoostAccel(isPlayer) +
                _state->drift.bonusAcceleration;
  if (Road_PositionIsValid()) accel += EngineProcessor_RoadSlopeAccel(normalizedSpeed, road);
  // Called before the start as well, so the filter has already settled on the surface when the
  // race begins.
  float surface = EngineProcesor_RoadSurfaceTypeAccel(isNotPlayable);
  float steering = EngineProcessor_SteeringAccel(normalizedSpeed);

  float& request = Request().forwardAccel;
  // Rolling backwards ends within one tick.
  if (normalizedSpeed < -0.5f) request += -normalizedSpeed / dt;
  accel = accel + surface + steering;
  const RatingInfluence& influence = RatingInfluence::Current();
  if (isPlayer && influence.isActive) accel *= influence.engineAccel;
  // Before the start the summed acceleration is dropped, but the correction for rolling backwards
  // and the external speed change still apply.
  if (_state->race.isStarted) request += accel;
  // Dividing by dt turns a speed change into the acceleration that yields it in one tick: 2 m/s at
  // 0.02 s is 100 m/s².
  request += _serverInput->externalSpeedDeltaMps / dt;
}

float CarNetworkProcessor::EngineProcessor_EngineAccel(float speed, bool isPlayer) const {
  const AccelerationCurve& curve = *_persistentState->accelCurve;
  float factor = Engine_CurveSpeedFactor(isPlayer);
  float v = speed / factor;
  // What lies above the top speed counts in full.
  if (float top = curve.MaxSpeedInKmph(); v * 3.6f > top)
    v = top * mpsPerKmh + factor * (v - top * mpsPerKmh);
  float accel = curve.AccelBySpeedInMps(v);
  // Only thrust is scaled; a negative value, which slows the car, stays as the curve gives it.
  return accel > 0 ? accel * Engine_CurveAccelFactor() : accel;
}

float CarNetworkProcessor::EngineProcessor_BoostAccel(bool isPlayer) const {
  float accel = Boost_PhysicsAcceleration();
  const RatingInfluence& influence = RatingInfluence::Current();
  if (isPlayer && influence.isActive) accel *= influence.nitroPower;
  // The zone's push is added last, so the nitro rating does not scale it.
  return accel + _serverInput->speedUpZoneAccel;
}

float CarNetworkProcessor::EngineProcessor_RoadSlopeAccel(float normalizedSpeed, const Sample& road) const {
  float accel = Road_GetRoadSlopeAccel(_state->physics.forward, road, Engine_Power());
  const CollectionBonuses& bonuses = _persistentState->bonuses;
  if (accel > 0) return accel * bonuses.slopeAcceleration;
  // Below the minimum speed a slope cannot slow the car, so a climb does not bring it to a halt.
  return accel < 0 && normalizedSpeed > MinForwardSpeed() ? accel * bonuses.liftingDeceleration : 0;
}

float CarNetworkProcessor::EngineProcesor_RoadSurfaceTypeAccel(bool isNotPlayable) {
  ExpFilterLowFreq& filter = _state->engine.surfaceAccelFactor;
  filter.desired = -SurfaceEffect(&RoadSurfaceEffects::acceleration);
  // The filter is advanced for cars that are not playable too, though they get 0 back.
  filter.Apply();
  return isNotPlayable ? 0 : filter.current;
}

float CarNetworkProcessor::EngineProcessor_SteeringAccel(float normalizedSpeed) const {
  // A drifting car is slowed by DriftPhysics_Update instead; counting both would brake it twice.
  if (_state->drift.isDrifting) return 0;
  float accel = SurfaceEffect(&RoadSurfaceEffects::steering) *
                GameplaySettings::CarDynamics().GetAccelBySteerAngle(CarPhysics_CurrentWheelSteering());
  return normalizedSpeed > MinForwardSpeed() && accel < 0
             ? accel * _persistentState->bonuses.turningDeceleration
             : 0;
}

float CarNetworkProcessor::Road_GetRoadSlopeAngle(const Vec3& forward, const Sample& road) {
  Vec3 along = forward - road.up * Dot(forward, road.up);
  // Positive when the car points uphill, with y as the vertical: a rise of 1 over a level distance
  // of 1 gives 45 degrees.
  return std::atan2(along.y, std::sqrt(along.x * along.x + along.z * along.z)) * degreesPerRadian;
}

float CarNetworkProcessor::Road_GetRoadSlopeAccel(const Vec3& forward, const Sample& road, float power) {
  return GameplaySettings::CarDynamics().GetAccelByRoadSlope(Road_GetRoadSlopeAngle(forward, road), power);
}

// Gives the plain slope value without the collection bonuses that EngineProcessor_RoadSlopeAccel
// applies.
float CarNetworkProcessor::Road_GetRoadSlopeAcceleration() const {
  return Road_PositionIsValid()
             ? Road_GetRoadSlopeAccel(_state->physics.forward, Road_SampleCurrentState(), Engine_Power())
             : 0;
}

}  // namespace zr
