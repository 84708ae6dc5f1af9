/*
 * Applies road zones to one car at a time. Zones enter a list in the world's state when they are
 * enabled and leave it when disabled; UpdateTickForSingleCar walks that list, narrows it by
 * distance, filter and exact box, and hands the car to each remaining zone's Process. The kinds
 * differ only in Process and their settings, and they act on the car through its network
 * processor.
 */
#include "race/track/zones/mutator_zone.h"

#include "foundation/maths/math_utils.h"
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/world_state.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/state/car_units.h"
#include "race/car/state/tell_others.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/upward/looks/car_vfx.h"

namespace zr {

namespace {

// Every car asks every zone in every step, so the spheres that rule most of them out lie side by side.
struct ActiveZone {
  Vec3 position;
  // A centred box needs only half its diagonal. The whole one leaves room for a collider whose
  // centre lies up to half a diagonal away from the object. A box of 3 m each way gives 27, a
  // reach of about 5.2 m.
  float reachSquared;  // the box's whole diagonal, square metres
  MutatorZoneAbstract* zone;
};
using ActiveZones = std::vector<ActiveZone>;

}  // namespace

void MutatorZoneAbstract::OnCreated() {
  _collider = Get<BoxCollider>();
  // Cars pass through the box. Whether one is inside is worked out in Contains and not from
  // contact events.
  _collider->SetTrigger(true);
}

void MutatorZoneAbstract::OnEnabled() {
  // Needs the collider that OnCreated looked up. Position and size are taken once, so a zone that
  // is moved or scaled has to be disabled first and enabled again.
  const float reachSquared = LengthSquared(Scale(_collider->size, Object().WorldScale()));
  WorldState<ActiveZones>().push_back({Object().Position(), reachSquared, this});
}

void MutatorZoneAbstract::OnDisabled() {
  // The list holds plain pointers, so a zone must leave it before it goes away. The others keep
  // their order, on which the result for steering depends.
  std::erase_if(WorldState<ActiveZones>(), [this](const ActiveZone& active) { return active.zone == this; });
}

// Returns a copy, so callers may enable or disable zones while they go through it.
std::vector<Ref<MutatorZoneAbstract>> MutatorZoneAbstract::ActiveInstances() {
  std::vector<Ref<MutatorZoneAbstract>> zones;
  for (const ActiveZone& active : WorldState<ActiveZones>()) zones.push_back(active.zone);
  return zones;
}

// The tests run from cheap to dear: the sphere needs no look at the zone itself. Process must not
// enable or disable zones, as that would change the list under this loop.
void MutatorZoneAbstract::UpdateTickForSingleCar(CarController& car, float dt) {
  const CarState::Physics& physics = car.NetworkProcessor().State().physics;
  if (physics.simulationType != SimulationType::Road || !car.Destructible()->IsAlive()) return;
  const Vec3& position = physics.rigidbodyInput.position;
  for (const auto& [centre, reachSquared, zone] : WorldState<ActiveZones>())
    if (Distance2(position, centre) <= reachSquared && zone->AppliesTo(car) && zone->Contains(position))
      zone->Process(car, dt);
}

// Both tests have to pass: a bot's car that is marked as not playable needs applyToBot and
// applyToNotPlayable. A car without a player counts as playable.
bool MutatorZoneAbstract::AppliesTo(const CarController& car) const {
  if (!(car.IsHumanPlayer() ? applyFilter.applyToHuman : applyFilter.applyToBot)) return false;
  return applyFilter.applyToNotPlayable || !car.Player() || !car.Player()->isNotPlayable;
}

bool MutatorZoneAbstract::Contains(const Vec3& position) const {
  // In the object's own space the box is upright, whatever the zone's rotation and scale. Bounds
  // takes half sizes: 3 m wide means 1.5 m to either side of the centre.
  return Bounds{_collider->center, _collider->size / 2}.Contains(Object().WorldToLocal().Point(position));
}

// --- the kinds ---

void SpeedUpZone::Process(CarController& car, float dt) {
  const float acceleration = accel != 0 ? accel : GameplaySettings::Nitro().speedUpZoneAccel;
  // Acceleration times the step's length is a change of speed: 4 m/s² with a bonus of 1 over 0.5 s
  // adds 2 m/s.
  car.NetworkProcessor().EngineSpeedExternal_Add(acceleration *
                                                 car.PersistentState().bonuses.acceleratorsEffect * dt);
  TellOthers([&] { Upward<CarVfx>::Get().ActivateSpeedUpZone(car); });
}

void SpeedDownZone::Process(CarController& car, float dt) {
  // The settings are asked in km/h while the car keeps m/s: 20 m/s become 72. The minus sign below
  // turns their value into braking.
  const float speedKmh = car.NetworkProcessor().CarPhysics_ForwardSpeed() / mpsPerKmh;
  car.NetworkProcessor().EngineSpeedExternal_Add(-GameplaySettings::Nitro().GetSpeedDownZoneAccel(speedKmh) *
                                                 dt);
}

void OverrideSteeringZone::Process(CarController& car, float) {
  car.NetworkProcessor().CarPhysics_SetSteering(steeringValue);
}

void AutoSteeringZone::Process(CarController& car, float) {
  // This is a rate per second, so the step's length isn't applied here.
  car.NetworkProcessor().CarPhysics_SetAutoSteeringRate(autoSteeringDps);
}

void SteeringAmplifyZone::Process(CarController& car, float) {
  constexpr float steepestEntry = 70;  // degrees
  const CarState::Physics& physics = car.NetworkProcessor().State().physics;
  const float direction = flipDirection ? -1 : 1;
  // Positive when the car points to the right of the zone's direction, as `side` is when it stands
  // to the right of the centre line. Flipping the direction turns both round, so the rules below
  // hold either way.
  const float angle = SignedAngle(Object().Forward() * direction, physics.forward, Object().Up());
  const float side = Dot(physics.rigidbodyInput.position - Object().Position(), Object().Right() * direction);
  // Cars that cross the zone or come against its direction are left alone, by bouncing too.
  if (std::fabs(angle) > steepestEntry) return;
  // Equal signs mean that the car moves away from the centre line: 30 degrees at 1 m is past it,
  // 30 degrees at -1 m still heads for it. Standing exactly on the line counts as past.
  const bool isPastCentre = stopAssistanceAfterCenter && angle * side >= 0;
  if (assistanceBehaviour && std::fabs(angle) >= assistanceBehaviourDeadZoneAngle && !isPastCentre)
    car.NetworkProcessor().CarPhysics_SetSteering(Sign(angle));
  else if (bouncingBehaviour && std::fabs(angle) > std::fabs(bouncingBehaviourDeadZoneAngle))
    car.NetworkProcessor().CarPhysics_SetSteering(Sign(side * Sign(bouncingBehaviourDeadZoneAngle)));
}

// --- stored fields ---

void MutatorZoneAbstract::ApplyFilter::Describe(FieldTable& table) {
  table.Field("applyToHuman", &ApplyFilter::applyToHuman).Field("applyToBot", &ApplyFilter::applyToBot);
  table.Field("applyToNotPlayable", &ApplyFilter::applyToNotPlayable);
}

void MutatorZoneAbstract::Describe(FieldTable& table) {
  table.Field("applyFilter", &MutatorZoneAbstract::applyFilter);
}

// The derived tables start with the base's, or these zones would lose their filter. SpeedDownZone
// has no settings of its own and uses the base's table as it is.
void SpeedUpZone::Describe(FieldTable& table) {
  MutatorZoneAbstract::Describe(table);
  table.Field("accel", &SpeedUpZone::accel);
}

void OverrideSteeringZone::Describe(FieldTable& table) {
  MutatorZoneAbstract::Describe(table);
  table.Field("steeringValue", &OverrideSteeringZone::steeringValue);
}

void AutoSteeringZone::Describe(FieldTable& table) {
  MutatorZoneAbstract::Describe(table);
  table.Field("autoSteeringDps", &AutoSteeringZone::autoSteeringDps);
}

void SteeringAmplifyZone::Describe(FieldTable& table) {
  using Self = SteeringAmplifyZone;
  MutatorZoneAbstract::Describe(table);
  table.Field("flipDirection", &Self::flipDirection).Field("assistanceBehaviour", &Self::assistanceBehaviour);
  table.Field("assistanceBehaviourDeadZoneAngle", &Self::assistanceBehaviourDeadZoneAngle);
  table.Field("stopAssistanceAfterCenter", &Self::stopAssistanceAfterCenter);
  table.Field("bouncingBehaviour", &Self::bouncingBehaviour);
  table.Field("bouncingBehaviourDeadZoneAngle", &Self::bouncingBehaviourDeadZoneAngle);
}

// One line for each concrete kind; the abstract base can't be created and has none.
template struct Registered<SpeedUpZone>;
template struct Registered<SpeedDownZone>;
template struct Registered<OverrideSteeringZone>;
template struct Registered<AutoSteeringZone>;
template struct Registered<SteeringAmplifyZone>;

}  // namespace zr
