/*
 * Holds the rules for copying and resetting parts of a car's state, and the tables by which its
 * fields are found by name. The Describe methods register names with their members. The wire list
 * spells out paths through those names, and Resolve turns each path into a value type and a byte
 * offset from the start of CarState. CarStateWireFields does this once and hands out the finished
 * list. A field therefore travels only if it is both described here and named in the wire list,
 * and renaming one means changing both places.
 */
#include "race/car/state/car_state.h"

#include "race/session/scene/race.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <vector>

namespace zr {

// Saves the whole drift, assigns everything, then puts back the three values of the running tick.
// Other local fields, such as physics.rigidbodyOutput, do come from the other state. A further
// field that should survive the copy has to be restored here as well.
void CarState::CopyFrom(const CarState& other) {
  Drift own = drift;
  *this = other;
  drift.angleOverTime = own.angleOverTime;
  drift.applyStartupSkidding = own.applyStartupSkidding;
  drift.isByInput = own.isByInput;
}

// Starts from a default drift and carries over the three bonus values, so a field added to Drift
// is reset unless it is named here. Reset() drops the bonus too.
void CarState::Drift::ResetPhysics() {
  Drift fresh;
  fresh.bonusAcceleration = bonusAcceleration;
  fresh.bonusAccelerationTime = bonusAccelerationTime;
  fresh.bonusTime = bonusTime;
  *this = fresh;
}

// Of the impact only suspensionHorizontal is cleared. The body impact sums and the synchronization
// requests stay for later ticks, until ForceClear or their consumer resets them.
void CarState::ExternalInput::Clear() {
  drift = {};
  impact.suspensionHorizontal = {};
  physics = {};
}

void CarState::ExternalInput::ForceClear() {
  *this = {};
  // The default of this field is 0, which would count as a requested speed. The -1 for "none" must
  // therefore be set after the reset, not before it.
  impact.synchronizeRbSpeed = -1;
}

// Takes the first slot that holds this wall or is free, and starts its timeout anew. Ids have to
// lie in 1..255: a slot keeps one byte, so 256 would be stored as 0 and read as a free slot.
void CarState::CollidingWalls::Set(int wall) {
  for (Slot& slot : slots)
    if (slot.wall == wall || slot.wall == 0) {
      // A wall set once, with timeout 3, is still found after two calls of CountDown (3, 2, 1) and
      // gone after the third. Touching it again before that puts the timeout back to 3.
      slot = {static_cast<uint8_t>(wall), wallTimeout};
      return;
    }
}

// Ask only for real ids: 0 marks a free slot, so Contains(0) is true as long as one slot is free.
bool CarState::CollidingWalls::Contains(int wall) const {
  for (const Slot& slot : slots)
    if (slot.wall == wall) return true;
  return false;
}

void CarState::CollidingWalls::CountDown() {
  for (Slot& slot : slots) {
    // The test keeps free slots at 0. Without it the unsigned byte would wrap to 255 and the slot
    // would look occupied for a long time.
    if (slot.timeout > 0) --slot.timeout;
    // Runs after the decrement, so a slot is freed in the same call in which its timeout reaches 0
    // and can take another wall at once.
    if (slot.timeout == 0) slot.wall = 0;
  }
}

// The strings are the first parts of the wire paths, and Resolve finds members by them. The order
// of registration has no effect on the order of travel, which the wire list alone decides. Local
// fields are registered too, such as surfaceFlotation; being described doesn't make a field
// travel.
void CarState::Describe(FieldTable& table) {
  table.Field("tick", &CarState::tick).Field("isWrongDirection", &CarState::isWrongDirection);
  table.Field("roadSurfaceType", &CarState::roadSurfaceType);
  table.Field("engineAcceleration", &CarState::engineAcceleration);
  table.Field("surfaceFlotation", &CarState::surfaceFlotation).Field("engine", &CarState::engine);
  table.Field("race", &CarState::race).Field("handle", &CarState::handle).Field("boost", &CarState::boost);
  table.Field("laneAutoSteering", &CarState::laneAutoSteering).Field("physics", &CarState::physics);
  table.Field("drift", &CarState::drift).Field("parametersMutator", &CarState::parametersMutator);
  table.Field("ability", &CarState::ability).Field("externalInput", &CarState::externalInput);
}

void CarState::EngineAcceleration::Describe(FieldTable& table) {
  table.Field("disableTimeLeft", &EngineAcceleration::disableTimeLeft);
  table.Field("startupAccelDuration", &EngineAcceleration::startupAccelDuration);
  table.Field("startupAccelValue", &EngineAcceleration::startupAccelValue);
}

// No path in the wire list leads here, so a receiver keeps whatever its state held in these two
// fields.
void CarState::SurfaceFlotation::Describe(FieldTable& table) {
  table.Field("offset", &SurfaceFlotation::offset).Field("offsetTimer", &SurfaceFlotation::offsetTimer);
}

// The two surface factors are filters and travel as one field each, so their paths end at the
// filter's name and don't go into its parts.
void CarState::Engine::Describe(FieldTable& table) {
  table.Field("amplifyAccel", &Engine::amplifyAccel).Field("amplifyMaxSpeed", &Engine::amplifyMaxSpeed);
  table.Field("surfaceAccelFactor", &Engine::surfaceAccelFactor);
  table.Field("surfaceStrafeFactor", &Engine::surfaceStrafeFactor);
}

void CarState::Race::Describe(FieldTable& table) {
  table.Field("isStartMiniGameUsed", &Race::isStartMiniGameUsed).Field("isStarted", &Race::isStarted);
  table.Field("isFinished", &Race::isFinished);
}

void CarState::Handle::Describe(FieldTable& table) {
  table.Field("isHorizontalInputBlocked", &Handle::isHorizontalInputBlocked);
  table.Field("isVerticalInputBlocked", &Handle::isVerticalInputBlocked);
}

// Neither member travels as a whole. The wire list goes down to mode and delay of each entry, with
// all the modes ahead of all the delays.
void CarState::Boost::Describe(FieldTable& table) {
  table.Field("queue", &Boost::queue).Field("current", &Boost::current);
}

// State means Boost::State in this scope. LaneAutoSteering has a type of the same name with other
// members.
void CarState::Boost::State::Describe(FieldTable& table) {
  table.Field("mode", &State::mode).Field("delay", &State::delay);
}

void CarState::LaneAutoSteering::Describe(FieldTable& table) {
  table.Field("queue", &LaneAutoSteering::queue).Field("current", &LaneAutoSteering::current);
}

void CarState::LaneAutoSteering::State::Describe(FieldTable& table) {
  table.Field("value", &State::value).Field("delay", &State::delay);
}

// The array is registered as one member. Resolve applies the index of a path such as
// physics.collidingWalls.slots[2].wall itself, through the array's element type.
void CarState::CollidingWalls::Describe(FieldTable& table) { table.Field("slots", &CollidingWalls::slots); }

void CarState::CollidingWalls::Slot::Describe(FieldTable& table) {
  table.Field("wall", &Slot::wall).Field("timeout", &Slot::timeout);
}

// Each filter is one field on the wire, whichever filter type it has. A filter added here also
// needs a path in the wire list, or receivers will go on with their own value of it.
void CarState::Filters::Describe(FieldTable& table) {
  table.Field("gravityDirection", &Filters::gravityDirection).Field("roadForward", &Filters::roadForward);
  table.Field("horizontalDelta", &Filters::horizontalDelta).Field("autoTurnDrift", &Filters::autoTurnDrift);
  table.Field("driftInterruption", &Filters::driftInterruption);
  table.Field("impactSideSpeed", &Filters::impactSideSpeed);
  table.Field("impactForwardSpeed", &Filters::impactForwardSpeed);
  table.Field("impactUpAngularSpeed", &Filters::impactUpAngularSpeed);
  table.Field("externalForce", &Filters::externalForce).Field("externalTorque", &Filters::externalTorque);
  table.Field("steeringExperimental", &Filters::steeringExperimental);
  table.Field("autoSteering", &Filters::autoSteering).Field("bodyAngleMax", &Filters::bodyAngleMax);
  table.Field("bodyAngleMin", &Filters::bodyAngleMin);
  table.Field("collisionWallAngleFilt", &Filters::collisionWallAngleFilt);
  table.Field("collisionCarSteeringAssistanceFactor", &Filters::collisionCarSteeringAssistanceFactor);
  table.Field("collisionRigidbodySynchronization", &Filters::collisionRigidbodySynchronization);
}

void CarState::Suspension::Describe(FieldTable& table) {
  table.Field("suspensionOrientation", &Suspension::suspensionOrientation);
  table.Field("centerOfMassVelocity", &Suspension::centerOfMassVelocity);
  table.Field("gravityFactor", &Suspension::gravityFactor);
}

// roadSegments and groundNormal are local and have no path in the wire list. The rest travels
// wheel by wheel, in an order that differs from field to field: upVelocity goes as wheels 1, 0, 2,
// 3 and isOnGround as 0, 1, 2, 3.
void CarState::Wheel::Describe(FieldTable& table) {
  table.Field("upVelocity", &Wheel::upVelocity).Field("previousSpringLength", &Wheel::previousSpringLength);
  table.Field("currSpringLength", &Wheel::currSpringLength).Field("isOnGround", &Wheel::isOnGround);
  table.Field("applyReflectionOnLanding", &Wheel::applyReflectionOnLanding);
  table.Field("roadSurfaceType", &Wheel::roadSurfaceType)
      .Field("roadSegments", &Wheel::roadSegments)
      .Field("groundNormal", &Wheel::groundNormal);
  table.Field("impactForce", &Wheel::impactForce);
}

// Two members stay off the wire: rigidbodyOutput, which PostDeserialize sets from rigidbodyInput,
// and autoSteering. The nested records rigidbodyInput, roadPosition, collidingWalls, filters,
// suspension and wheels are reached through longer paths, whereas jumpSimulation and tricksQueue
// travel as one field each.
void CarState::Physics::Describe(FieldTable& table) {
  table.Field("rigidbodyInput", &Physics::rigidbodyInput).Field("rigidbodyOutput", &Physics::rigidbodyOutput);
  table.Field("roadPosition", &Physics::roadPosition).Field("collidingWalls", &Physics::collidingWalls);
  table.Field("isMovementFreezed", &Physics::isMovementFreezed);
  table.Field("simulationType", &Physics::simulationType).Field("jumpSimulation", &Physics::jumpSimulation);
  table.Field("jumpSimulationTime", &Physics::jumpSimulationTime);
  table.Field("jumpOffsetVector", &Physics::jumpOffsetVector);
  table.Field("jumpExitAlignForward", &Physics::jumpExitAlignForward);
  table.Field("jumpExitAlignTicks", &Physics::jumpExitAlignTicks);
  table.Field("jumpHandlingOffset", &Physics::jumpHandlingOffset);
  table.Field("jumpVolumeId", &Physics::jumpVolumeId);
  table.Field("jumpSteeringForward", &Physics::jumpSteeringForward);
  table.Field("jumpSteeringUp", &Physics::jumpSteeringUp);
  table.Field("jumpSteeringRight", &Physics::jumpSteeringRight);
  table.Field("jumpOffsetVectorValidated", &Physics::jumpOffsetVectorValidated);
  table.Field("traceRoad", &Physics::traceRoad).Field("strafeSpeed", &Physics::strafeSpeed);
  table.Field("forwardSpeed", &Physics::forwardSpeed).Field("driftAngle", &Physics::driftAngle);
  table.Field("driftAngleSign", &Physics::driftAngleSign);
  table.Field("driftWeightTransferAccel", &Physics::driftWeightTransferAccel);
  table.Field("horizontalOffset", &Physics::horizontalOffset).Field("forward", &Physics::forward);
  table.Field("up", &Physics::up).Field("tricksQueue", &Physics::tricksQueue);
  table.Field("isJumpStarted", &Physics::isJumpStarted).Field("isTrickJump", &Physics::isTrickJump);
  table.Field("isJumpScoring", &Physics::isJumpScoring).Field("autoSteering", &Physics::autoSteering);
  table.Field("disableForwardAccelerationDuration", &Physics::disableForwardAccelerationDuration);
  table.Field("mustClampMinForwardSpeed", &Physics::mustClampMinForwardSpeed);
  table.Field("isTrickProcessing", &Physics::isTrickProcessing).Field("filters", &Physics::filters);
  table.Field("suspension", &Physics::suspension).Field("wheels", &Physics::wheels);
  table.Field("applyWheelsAttachPointOffset", &Physics::applyWheelsAttachPointOffset);
  table.Field("collisionTranslation", &Physics::collisionTranslation);
  table.Field("externalAccel", &Physics::externalAccel);
  table.Field("driftRoadHeadingAngle", &Physics::driftRoadHeadingAngle);
  table.Field("driftSegmentSwitchFilt", &Physics::driftSegmentSwitchFilt);
  table.Field("wallAvoidanceTick", &Physics::wallAvoidanceTick);
  // The spelling of these two names has to match the wire list letter for letter. Changing it in
  // one place only makes Resolve throw.
  table.Field("wallAvoidanceDistaceLeft", &Physics::wallAvoidanceDistaceLeft);
  table.Field("wallAvoidanceDistaceRight", &Physics::wallAvoidanceDistaceRight);
}

// The last three fields registered, angleOverTime, applyStartupSkidding and isByInput, have no
// wire path. They are the same three that CopyFrom preserves, so neither copying a state nor
// reading one from the network replaces them.
void CarState::Drift::Describe(FieldTable& table) {
  table.Field("isDrifting", &Drift::isDrifting).Field("restart", &Drift::restart);
  table.Field("applyAccel", &Drift::applyAccel).Field("duration", &Drift::duration);
  table.Field("setAngle", &Drift::setAngle).Field("clearAngleOnCurvedRoad", &Drift::clearAngleOnCurvedRoad);
  table.Field("time", &Drift::time).Field("checkSpeed", &Drift::checkSpeed).Field("fail", &Drift::fail);
  table.Field("bonusAcceleration", &Drift::bonusAcceleration);
  table.Field("bonusAccelerationTime", &Drift::bonusAccelerationTime).Field("bonusTime", &Drift::bonusTime);
  table.Field("angleOverTime", &Drift::angleOverTime);
  table.Field("applyStartupSkidding", &Drift::applyStartupSkidding).Field("isByInput", &Drift::isByInput);
}

// currentValueInv doesn't travel, so a state that was read from bytes doesn't get it from the
// sender.
void CarParametersMutator::Describe(FieldTable& table) {
  table.Field("tickDelay", &CarParametersMutator::tickDelay);
  table.Field("desiredValue", &CarParametersMutator::desiredValue);
  table.Field("currentValue", &CarParametersMutator::currentValue);
  table.Field("currentValueInv", &CarParametersMutator::currentValueInv);
}

// The type and the counters travel directly, the effects through a further step such as
// ability.effects.ghostModeDuration.
void CarState::Ability::Describe(FieldTable& table) {
  table.Field("type", &Ability::type).Field("isAvailable", &Ability::isAvailable);
  table.Field("isActive", &Ability::isActive).Field("cooldown", &Ability::cooldown);
  table.Field("counter", &Ability::counter).Field("applyInput", &Ability::applyInput);
  table.Field("team", &Ability::team).Field("effects", &Ability::effects);
}

void CarState::Ability::Effects::Describe(FieldTable& table) {
  table.Field("lightningTickDuration", &Effects::lightningTickDuration);
  table.Field("mineImpactDuration", &Effects::mineImpactDuration);
  table.Field("ghostModeDuration", &Effects::ghostModeDuration);
}

// These requests travel with the state, including impacts that are still adding up, so a tick run
// again from a received state starts with the same ones.
void CarState::ExternalInput::Describe(FieldTable& table) {
  table.Field("drift", &ExternalInput::drift).Field("impact", &ExternalInput::impact);
  table.Field("physics", &ExternalInput::physics);
}

// Drift is ExternalInput::Drift here, the requests to the drift, and not CarState::Drift, which
// holds its progress.
void CarState::ExternalInput::Drift::Describe(FieldTable& table) {
  table.Field("stop", &Drift::stop).Field("finishApply", &Drift::finishApply);
}

// All of these travel. bodyImpactDuration is sent apart from the other impact fields, after
// externalInput.physics.steering, so don't take the order here for the order of travel.
void CarState::ExternalInput::Impact::Describe(FieldTable& table) {
  table.Field("suspensionHorizontal", &Impact::suspensionHorizontal);
  table.Field("synchronizeRbModel", &Impact::synchronizeRbModel);
  table.Field("synchronizeRbSpeed", &Impact::synchronizeRbSpeed);
  table.Field("collisionRbSync", &Impact::collisionRbSync);
  table.Field("bodyImpactVelocity", &Impact::bodyImpactVelocity);
  table.Field("bodyImpactPosition", &Impact::bodyImpactPosition);
  table.Field("bodyImpactDuration", &Impact::bodyImpactDuration);
}

// Physics is ExternalInput::Physics here, with just the steering override, and not
// CarState::Physics.
void CarState::ExternalInput::Physics::Describe(FieldTable& table) {
  table.Field("steering", &Physics::steering).Field("applySteering", &Physics::applySteering);
}

namespace {

// Names the fields as they travel. The order is the contract between server and clients.
constexpr std::string_view wireOrder = R"(
tick isWrongDirection roadSurfaceType engineAcceleration.disableTimeLeft
engineAcceleration.startupAccelDuration engineAcceleration.startupAccelValue engine.amplifyAccel
engine.amplifyMaxSpeed engine.surfaceAccelFactor engine.surfaceStrafeFactor race.isStartMiniGameUsed
race.isStarted race.isFinished handle.isHorizontalInputBlocked handle.isVerticalInputBlocked
boost.queue[0].mode boost.queue[1].mode boost.queue[2].mode boost.queue[3].mode boost.queue[4].mode
boost.queue[5].mode boost.current.mode boost.queue[0].delay boost.queue[1].delay boost.queue[2].delay
boost.queue[3].delay boost.queue[4].delay boost.queue[5].delay boost.current.delay
physics.filters.gravityDirection physics.filters.roadForward physics.filters.horizontalDelta
physics.filters.autoTurnDrift physics.filters.driftInterruption physics.filters.impactSideSpeed
physics.filters.impactForwardSpeed physics.filters.impactUpAngularSpeed physics.filters.externalForce
physics.filters.externalTorque physics.filters.steeringExperimental physics.filters.autoSteering
physics.filters.bodyAngleMax physics.filters.bodyAngleMin physics.filters.collisionWallAngleFilt
physics.filters.collisionCarSteeringAssistanceFactor physics.filters.collisionRigidbodySynchronization
physics.suspension.suspensionOrientation physics.suspension.centerOfMassVelocity
physics.suspension.gravityFactor physics.rigidbodyInput.position physics.rigidbodyInput.rotation
physics.rigidbodyInput.velocity physics.rigidbodyInput.angularVelocity
physics.roadPosition.isInsideCrossroad physics.roadPosition.segmentId physics.roadPosition.laneIndex
physics.roadPosition.laneInterpolator physics.roadPosition.splineParameter
physics.roadPosition.laneIndexDesired physics.roadPosition.desiredCrossSegmentId
physics.roadPosition.targetPosition physics.roadPosition.targetForward
physics.roadPosition.preferredSegmentIds physics.isMovementFreezed physics.simulationType
physics.jumpSimulationTime physics.jumpSimulation physics.jumpOffsetVector physics.jumpExitAlignForward
physics.jumpExitAlignTicks physics.jumpOffsetVectorValidated physics.traceRoad physics.strafeSpeed
physics.forwardSpeed physics.driftAngle physics.driftAngleSign physics.driftWeightTransferAccel
physics.horizontalOffset physics.forward physics.up physics.tricksQueue physics.isJumpStarted
physics.isTrickJump physics.isJumpScoring physics.disableForwardAccelerationDuration
physics.mustClampMinForwardSpeed physics.isTrickProcessing physics.jumpHandlingOffset physics.jumpVolumeId
physics.jumpSteeringForward physics.jumpSteeringUp physics.jumpSteeringRight
physics.applyWheelsAttachPointOffset physics.collidingWalls.slots[0].wall
physics.collidingWalls.slots[0].timeout physics.collisionTranslation physics.collidingWalls.slots[1].wall
physics.externalAccel physics.collidingWalls.slots[1].timeout physics.driftRoadHeadingAngle
physics.collidingWalls.slots[2].wall physics.driftSegmentSwitchFilt physics.collidingWalls.slots[2].timeout
physics.wallAvoidanceTick physics.collidingWalls.slots[3].wall drift.isDrifting
physics.wallAvoidanceDistaceLeft drift.restart physics.collidingWalls.slots[3].timeout drift.applyAccel
physics.wallAvoidanceDistaceRight drift.duration laneAutoSteering.queue[1].value
laneAutoSteering.queue[2].value laneAutoSteering.queue[3].value laneAutoSteering.current
laneAutoSteering.queue[0].value laneAutoSteering.queue[2].delay drift.setAngle
laneAutoSteering.queue[1].delay laneAutoSteering.queue[3].delay laneAutoSteering.queue[0].delay
drift.clearAngleOnCurvedRoad drift.time drift.checkSpeed drift.fail parametersMutator.tickDelay ability.type
drift.bonusAcceleration drift.bonusAccelerationTime ability.isAvailable parametersMutator.desiredValue
ability.isActive drift.bonusTime parametersMutator.currentValue ability.cooldown ability.counter
ability.applyInput physics.wheels[1].upVelocity physics.wheels[0].upVelocity physics.wheels[2].upVelocity
physics.wheels[3].upVelocity ability.team physics.wheels[1].previousSpringLength
physics.wheels[1].currSpringLength physics.wheels[2].currSpringLength physics.wheels[3].previousSpringLength
physics.wheels[2].previousSpringLength physics.wheels[0].previousSpringLength
physics.wheels[0].currSpringLength physics.wheels[3].currSpringLength physics.wheels[0].isOnGround
physics.wheels[1].isOnGround physics.wheels[2].isOnGround physics.wheels[3].isOnGround
physics.wheels[0].applyReflectionOnLanding physics.wheels[3].applyReflectionOnLanding
physics.wheels[2].applyReflectionOnLanding physics.wheels[1].applyReflectionOnLanding
ability.effects.lightningTickDuration ability.effects.mineImpactDuration ability.effects.ghostModeDuration
physics.wheels[3].roadSurfaceType physics.wheels[2].roadSurfaceType physics.wheels[1].roadSurfaceType
physics.wheels[0].roadSurfaceType externalInput.drift.stop physics.wheels[3].impactForce
physics.wheels[1].impactForce physics.wheels[2].impactForce physics.wheels[0].impactForce
externalInput.drift.finishApply externalInput.impact.suspensionHorizontal
externalInput.impact.synchronizeRbModel externalInput.impact.synchronizeRbSpeed
externalInput.impact.collisionRbSync externalInput.impact.bodyImpactVelocity
externalInput.impact.bodyImpactPosition externalInput.physics.steering
externalInput.impact.bodyImpactDuration externalInput.physics.applySteering
)";

// Walks a path from CarState inwards, adding up offsets and changing the type at each step. For
// "physics.wheels[1].upVelocity" it adds the offset of physics, that of wheels, the size of one
// wheel, and the offset of upVelocity within a wheel; the type ends as that of upVelocity. The
// result keeps the path as a view, so the text behind it must outlive the field, as the literal of
// the wire list does.
CarStateField Resolve(std::string_view path) {
  CarStateField field{path, &ValueTypeOf<CarState>::value, 0};
  for (std::string_view rest = path; !rest.empty();) {
    // Without a further dot, find gives npos and substr takes all that is left, which is the last
    // name.
    std::string_view name = rest.substr(0, rest.find('.'));
    // Drops the name and the dot behind it. The last name has no dot: for "tick" the rest is 4
    // long and the name plus one is 5, and removing more than there is would be undefined. This
    // has to come before the name loses its brackets, since their length counts too.
    rest.remove_prefix(std::min(rest.size(), name.size() + 1));
    std::string_view index;
    if (size_t bracket = name.find('['); bracket != name.npos) {
      // Taken before the name is cut. From "wheels[1]" it leaves "1]", and the name then becomes
      // "wheels".
      index = name.substr(bracket + 1);
      name = name.substr(0, bracket);
    }
    // Looks the name up in the record reached so far, so each step but the last must lead to a
    // record.
    const FieldInfo* member = field.type->record().Find(name);
    // A name that isn't described is a mistake in the program, not in received data, hence a
    // logic_error. It shows at the first call of CarStateWireFields.
    if (!member) throw std::logic_error("no field " + std::string(path) + " in the car state");
    field.type = member->type;
    field.offset += member->offset;
    if (!index.empty()) {
      // The type changes from the array to its element first, so that the size below is that of
      // one element.
      field.type = field.type->element;
      // Reads a single digit, so an index can be at most 9 and must lie within the array. For
      // slots[3], with slots of two bytes, it adds 2 * 3 = 6.
      field.offset += field.type->size * static_cast<uint32_t>(index[0] - '0');
    }
  }
  return field;
}

}  // namespace

// Resolves the list on the first call and keeps it for the rest of the program. The vector is
// const and static, so the returned views stay valid and later calls cost nothing. Initialization
// of a static local is thread-safe; if Resolve throws, the next call tries again.
std::span<const CarStateField> CarStateWireFields() {
  static const auto fields = [] {
    std::vector<CarStateField> resolved;
    // Splits the list at spaces and line breaks, so its layout is free and only the sequence
    // counts. The text begins with a line break: the first start is 1, the end 5, and the piece
    // "tick". The next search begins at 5 and finds the following name at 6. After the last name
    // only a line break is left, the search gives npos and the loop ends.
    for (size_t end = 0, start; (start = wireOrder.find_first_not_of(" \n", end)) != wireOrder.npos;) {
      end = wireOrder.find_first_of(" \n", start);
      // Appending in reading order makes the position in the vector the position on the wire.
      // Moving a path in the list therefore changes the format for server and clients alike.
      resolved.push_back(Resolve(wireOrder.substr(start, end - start)));
    }
    return resolved;
  }();
  return fields;
}

}  // namespace zr
