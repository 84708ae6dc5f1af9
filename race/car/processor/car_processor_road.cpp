/*
 * Follows a car's place on the road and its passage through jump volumes, working on the shared
 * _state->physics. Road_Process validates the position of a car on the ground, then saves it for
 * the participant or damages the car. Jump_Process looks for volumes that the body overlaps and
 * acts on the server input; when that names a volume, StartJump switches the physics to air and
 * turns road tracing off. Jump_Process then waits for the body to leave the volume.
 */
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/car/jumps/car_jump_volume.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/state/tell_others.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/flow/race_end_collider.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"

// Keeps the car tied to the road network, and sends it off ramps.

namespace zr {
namespace {

constexpr float volumeRange2 = 35 * 35;     // metres squared; volumes farther away aren't looked at
constexpr float noRespawnRange2 = 50 * 50;  // around the finish

// Where the body was when the tick began.
bool Overlaps(const CarJumpVolume& volume, const CarState::Physics& physics, const Vec3& halfSize) {
  return volume.Overlaps(physics.rigidbodyInput.position, halfSize, physics.rigidbodyInput.rotation);
}

// +1 or -1: the side to which a car rolls in a jump, the same on every device.
float JumpSide(const CarController& car) {
  // The parity of the server id decides: 7 gives +1, 8 gives -1. A car with no id gets 0, neither
  // side.
  if (UNetwork::IsConnected()) {
    const std::optional<int> id = car.ServerId();
    return !id ? 0 : *id & 1 ? 1.0f : -1.0f;
  }
  // Offline the lowest bit of a hash of the player's id decides: "ab" gives 97 * 31 + 98 = 3105,
  // odd, so +1. Unsigned overflow just wraps, and a car without a player keeps 0, so -1.
  uint32_t hash = 0;
  if (car.Player())
    for (char letter : car.Player()->id) hash = hash * 31 + static_cast<uint8_t>(letter);
  return hash & 1 ? 1.0f : -1.0f;
}

}  // namespace

bool CarNetworkProcessor::Road_PositionIsValid() const {
  return RoadPositionStatic::IsValid(_state->physics.roadPosition);
}

CarNetworkProcessor::Sample CarNetworkProcessor::Road_SampleCurrentState() const {
  return RoadPositionStatic::SampleState(_state->physics.roadPosition);
}

void CarNetworkProcessor::Road_Process(CarController& car) {
  // A car in the air keeps the road position it had, and isn't damaged for being off the road.
  if (CarPhysics_IsInTheAir()) return;
  RoadPositionStatic::Validate(_state->physics.roadPosition, _input->deisredSegmentId);
  if (Road_PositionIsValid())
    TellOthers([&] { SaveRoadPositionForParticipant(car); });
  else if (!UNetwork::IsPureClient())
    car.Destructible()->DoDamage(1000);
}

void CarNetworkProcessor::SaveRoadPositionForParticipant(CarController& car) {
  if (!car.Player() || !car.Player()->IsTimeToSaveRoadPosition()) return;
  const Ref<RaceEndController> flow = RaceEndController::Instance();
  const Ref<RaceEndCollider> finish = flow ? flow->FinishCollider() : nullptr;
  if (finish &&
      LengthSquared(finish->Object().Position() - _state->physics.rigidbodyInput.position) < noRespawnRange2)
    return;
  const RoadPosition& road = _state->physics.roadPosition;
  car.Player()->SaveRoadPosition(RoadSegmentRef(road.segmentId), road.splineParameter, road.LanePosition());
}

void CarNetworkProcessor::Jump_Process(CarController& car) {
  CarState::Physics& physics = _state->physics;
  Vec3 halfSize = car.Physics().BodySize() / 2;
  // After take-off the road stays untraced until the body no longer overlaps the volume. An
  // unknown id ends the method here, before the server input below.
  if (!physics.traceRoad && physics.jumpVolumeId > 0) {
    CarJumpVolume* volume = CarJumpVolume::GetVolume(physics.jumpVolumeId);
    if (!volume)
      return LogError("Cant get jump volume for id {0} for car {1}", physics.jumpVolumeId, car.Name());
    if (!Overlaps(*volume, physics, halfSize)) physics.traceRoad = true;
  } else if (!CarPhysics_IsInTheAir()) {
    for (CarJumpVolume* volume : CarJumpVolume::ActiveInstances()) {
      Vec3 way = volume->CachedPosition() - physics.rigidbodyInput.position;
      // The x test spares the full length for volumes far to the side: 40 m gives 1600, over 1225.
      if (way.x * way.x > volumeRange2 || LengthSquared(way) > volumeRange2) continue;
      if (!Overlaps(*volume, physics, halfSize)) continue;
      volume->ProcessEnter(car);
      break;
    }
  }

  // Assigned, not multiplied, so repeating it on later ticks doesn't pile up.
  if (_serverInput->failJump && !physics.jumpSimulation.active)
    physics.suspension.gravityFactor = GameplaySettings::CarJump().gravityFactorJump * 2;
  if (_serverInput->exitJumpVolume || (physics.isJumpStarted && physics.jumpVolumeId < 1))
    Request().startTraceRoad = true;
  // Ids start at 1; 0 or less means no jump, and so does an id without a volume.
  if (_serverInput->jumpVolumeId >= 1)
    if (CarJumpVolume* volume = CarJumpVolume::GetVolume(_serverInput->jumpVolumeId)) StartJump(car, *volume);
}

void CarNetworkProcessor::StartJump(CarController& car, CarJumpVolume& volume) {
  const CarJumpSettings& settings = GameplaySettings::CarJump();
  CarState::Physics& physics = _state->physics;
  physics.isJumpScoring = volume.isScoringJumpCollider;
  physics.simulationType = SimulationType::Air;
  physics.jumpSimulationTime = 0;
  // Gets km/h, so 50 m/s goes in as 180. It has to come before the heading below, which reads v0
  // from the simulation.
  volume.spline->InitJumpSimulation(physics.jumpSimulation, physics.forwardSpeed * 3.6f, physics.forward);
  physics.jumpOffsetVectorValidated = physics.traceRoad = false;
  physics.suspension.gravityFactor = settings.gravityFactorJump;
  physics.isJumpStarted = true;
  physics.isTrickJump = volume.trick != CarTrick::None;
  if (physics.isTrickJump)
    for (int i = 0; i < volume.tricksCount; ++i) physics.tricksQueue.PerformTrick(volume.trick);

  Vec3 up = volume.spline->Object().Up();
  Vec3 heading =
      volume.orientOnSplineDirection ? ProjectOnPlane(physics.jumpSimulation.v0, up) : physics.forward;
  physics.suspension.suspensionOrientation =
      settings.GenerateJumpOrientation(Quat::LookAlong(heading, up), JumpSide(car));
  physics.applyWheelsAttachPointOffset = false;
  // Taken from the input, so the caller must pass the volume that this id names; Jump_Process
  // looks it up again to see when the car leaves.
  physics.jumpVolumeId = _serverInput->jumpVolumeId;
  TellOthers([&] {
    if (car.Player()) car.Player()->StartJump();
  });
}

}  // namespace zr
