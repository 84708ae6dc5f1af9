/*
 * Answers questions about a car and passes requests on to the parts that drive it. Much of its
 * data lies behind _step: current and previous state, inputs, persistent figures and the managers
 * for boost, launch and drift. Many methods are thin windows on these and hand out references, so
 * what a caller reads through them changes as the car is simulated. Jump requests are merely noted
 * in the server input, while ForceApplyState acts on the physics body at once. Who may change
 * boost depends on whether the program is offline, a server or a client.
 */
#include "foundation/objects/object_extensions.h"
#include "platform/core/world_state.h"
#include "platform/drawing/renderer.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_step.h"
#include "race/car/physics/car_physics.h"
#include "race/car/rating/rating_influence.h"
#include "race/net/cars/car_network_error_compensator.h"
#include "race/net/session/u_network_players.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"

// All cars, and what one of them says of itself. How it drives stands in car_step.cpp.

namespace zr {
namespace {

// Holds plain pointers and owns no car, so a car has to leave its list before it is deleted.
struct CarLists {
  std::vector<CarController*> alive, destroyed;
};

}  // namespace

// These are static: a listener hears of all cars and tells them apart by the argument, where there
// is one.
Notification<CarController&> CarController::onCarDisabled;
Notification<CarController&> CarController::onCompleteInitialization;
Notification<CarController&> CarController::onRelease;
Notification<CarController&, bool> CarController::onAttachParticipant;
Notification<> CarController::onChangeInstancesCount;
Notification<CarController&> CarController::onTickSimulated;
Notification<CarController&, float> CarController::onUpdateAI;

// The list itself is returned, not a copy. Adding or removing cars while someone loops over it
// would break that loop.
std::vector<CarController*>& CarController::Instances() { return WorldState<CarLists>().alive; }
std::vector<CarController*>& CarController::DestroyedInstances() { return WorldState<CarLists>().destroyed; }

// --- records and parts ---

CarState& CarController::State() { return _step->processor.State(); }
// Comes from the processor, whereas CopyState, OverrideState and readings such as CurrentSpeedMs
// go to _step->state directly.
const CarState& CarController::State() const { return _step->processor.State(); }
const CarParametersMutator& CarController::ParametersMutator() const { return State().parametersMutator; }
const RoadSurfaceModifier& CarController::TyreModifiers() const { return _step->processor.SurfaceModifier(); }
const CarState& CarController::PreviousState() const { return _step->previousState; }
void CarController::CopyState(CarState& target, bool previous) const {
  target.CopyFrom(previous ? _step->previousState : _step->state);
}
// Replaces the record only. ForceApplyState also moves the physics body.
void CarController::OverrideState(const CarState& state) { _step->state.CopyFrom(state); }
CarPersistentState& CarController::PersistentState() { return _step->persistentState; }
const CarPersistentState& CarController::PersistentState() const { return _step->persistentState; }
CarClientInput& CarController::ClientInput() { return _step->clientInput; }
CarClientInput& CarController::LastClientInput() { return _step->lastClientInput; }
CarServerInput& CarController::ServerInput() { return _step->serverInput; }
const CarServerInput& CarController::LastServerInput() const { return _step->lastServerInput; }
CarNetworkProcessor& CarController::NetworkProcessor() { return _step->processor; }
const CarNetworkProcessor& CarController::NetworkProcessor() const { return _step->processor; }
SurfaceOverrideEffect& CarController::OverrideSurfaceEffect() { return _step->overrideSurfaceEffect; }
CarInput& CarController::Input() { return _step->input; }
CarBoostInputManager& CarController::BoostManager() { return _step->boost; }
CarStartupRpmManager& CarController::LaunchGameStartupManager() { return _step->launch; }
CarDriftBonusManager& CarController::DriftBonusManager() { return _step->driftBonus; }
const CarDriftBonusManager& CarController::DriftBonusManager() const { return _step->driftBonus; }
// The const of the method does not reach through _step, so even a const car hands out a
// reconciliation that can be changed.
UNetworkCarReconciliation& CarController::UNetReconciliation() const { return _step->reconciliation; }
const CarStats& CarController::Stats() const { return _step->stats; }

// --- what it is and does ---

float CarController::Flotation() const { return _step->persistentState.flotationFactor; }
const RoadPosition& CarController::RoadState() const { return State().physics.roadPosition; }
bool CarController::IsDrifting() const { return State().drift.isDrifting; }
bool CarController::IsInTheAir() const { return _step->processor.CarPhysics_IsInTheAir(); }
bool CarController::IsApplyStartupSkidding() const { return _step->state.drift.applyStartupSkidding; }
bool CarController::IsWrongDirection() const { return _step->state.isWrongDirection; }
bool CarController::InGhostMode() const { return _step->processor.Ability_IsGhostModeActive(); }
const Vec3& CarController::NormalToRoad() const { return _step->state.physics.up; }
// What is returned is the sideways speed of the physics state, not an angle; its sign gives the
// side, positive for right.
float CarController::SteeringAngle() const { return _step->state.physics.strafeSpeed; }
float CarController::CurrentSpeedMs() const { return _step->state.physics.forwardSpeed; }
// Ids of jump volumes must be above 0, as 0 and negative values mean that no jump is requested.
bool CarController::IsJumpRequestedAtCurrentFrame() const { return _step->serverInput.jumpVolumeId > 0; }

// --- requests ---

void CarController::SetJumpVolume(int id) { _step->serverInput.jumpVolumeId = id; }
void CarController::BeginStrafe(float value) { _step->processor.Strafe_SetStrafe(Clamp(value, -1, 1)); }
void CarController::SynchronizeAccelerateMiniGame(LaunchZone zone) { _step->launch.SynchronizeState(zone); }
// Withdraws just the ability request; the other fields of the last input stay as they were.
void CarController::ConsumeLastClientInput() { _step->lastClientInput.activateAbility = false; }

void CarController::SetTurnState(Turn value) {
  // Steering against a turn under way cancels it instead of starting the opposite one: Right
  // during TurningLeft becomes Back. From Back or TurningBack only None is accepted, so a
  // following Left is dropped until None has been set.
  if ((value == Turn::Right && _turnState == Turn::TurningLeft) ||
      (value == Turn::Left && _turnState == Turn::TurningRight))
    value = Turn::Back;
  else if ((_turnState == Turn::TurningBack || _turnState == Turn::Back) && value != Turn::None)
    return;
  _turnState = value;
}

void CarController::ForceApplyState(const CarState& state) {
  // The body and the record are set from the same state, so that the two agree afterwards. Both
  // arguments are the same body state.
  _carPhysics->Model().ApplyState(state.physics.rigidbodyInput, state.physics.rigidbodyInput);
  _step->state.CopyFrom(state);
  _step->state.drift.applyStartupSkidding =
      state.drift.applyStartupSkidding;  // or it would outlast its drift
}

void CarController::ExitJumpVolume(bool fail) {
  // The id of the jump volume stays set; only the way out of it is noted.
  _step->serverInput.exitJumpVolume = true;
  _step->serverInput.failJump = fail;
}

void CarController::SimulateJump(int volumeId, bool exit, bool fail) {
  // Writes all three fields, false values included, so nothing is left over from an earlier
  // request.
  _step->serverInput.jumpVolumeId = volumeId;
  _step->serverInput.exitJumpVolume = exit;
  _step->serverInput.failJump = fail;
}

bool CarController::IsPlayer() const {
  // Compares identity. The cast is there only to build the Ref and nothing is changed through it.
  return PlayerContext::Car() == Ref<CarController>(const_cast<CarController*>(this));
}
// A car without a participant counts as not human, the same as a bot's.
bool CarController::IsHumanPlayer() const { return _player && !_player->isBot; }
bool CarController::IsVisible() const {
  const Ref<Renderer> body = BodyRenderer();
  return body && body->IsVisible();
}

Bounds CarController::CarSize() const {
  const Ref<Renderer> body = BodyRenderer();
  // Without a body renderer the box collider has to be there, for its result is used untested.
  return body ? body->WorldBounds() : Get<BoxCollider>()->WorldBounds();
}

Ref<Renderer> CarController::BodyRenderer() const {
  // Relies on a child named "body" in the car's object. If it is renamed, IsVisible turns false
  // and CarSize falls back to the collider, with no error.
  const Ref<SceneObject> body = GetFirstChildByName(Object(), "body");
  return body ? body->GetInChildren<Renderer>() : nullptr;
}

// Being attached to a parent is the whole test. An active car put under another object for any
// other reason would count as trapped too, and its speedometer would show 0.
bool CarController::IsCarTrapped() const { return Object().IsActiveInHierarchy() && Object().Parent(); }

CarController::Strafe CarController::StrafeState() const {
  // Small sideways speeds count as going straight: 0.2 is still None, 0.3 is Right and -0.3 is
  // Left.
  if (_step->state.handle.isHorizontalInputBlocked || std::fabs(SteeringAngle()) <= 0.2f) return Strafe::None;
  return SteeringAngle() > 0 ? Strafe::Right : Strafe::Left;
}

float CarController::MaxSpeed() const {
  // The curve gives km/h, while CurrentSpeedMs is in m/s, so convert before comparing them. The
  // factor can differ between the player's car and others.
  return _step->persistentState.accelCurve->MaxSpeedInKmph() *
         _step->processor.Engine_CurveSpeedFactor(IsPlayer());
}
float CarController::InitialAcceleration() const {
  // Scaled by the car's own factor, which MaxDecceleration does not apply to its figure.
  return _step->persistentState.accelCurve->InitialAccel() * _step->persistentState.accelCurveAccelFactor;
}
float CarController::MaxDecceleration() const {
  return _step->persistentState.accelCurve->CurveLimitInAccel();
}

int CarController::CurrentSpeedometerValueMph() const {
  if (IsCarTrapped()) return 0;  // the speed with which it will drive on is kept meanwhile
  const RatingInfluence& influence = RatingInfluence::Current();
  float speed = CurrentSpeedMs();
  // Takes the rating's influence out of the display: with a factor of 0.8 a real 40 m/s is shown
  // as 50 m/s, about 112 mph instead of 89. The limit of 0.1 keeps a tiny or zero factor from
  // blowing the figure up.
  if (IsPlayer() && influence.isActive && influence.maxSpeed > 0.1f) speed /= influence.maxSpeed;
  // Converts m/s to mph, and shows 0 when the car rolls backwards.
  return ToInt(std::fmax(speed * 2.2369354f, 0));
}

bool CarController::IsBoostNetworkValidPlayer() const {
  // Offline any car qualifies. On a server these are bots and cars without a participant, on a
  // client the player's own car, so a client does not count boost for the cars of others.
  if (!UNetwork::IsConnected()) return true;
  if (UNetwork::IsServer()) return !_player || _player->isBot;
  return UNetwork::IsClient() && IsPlayer();
}

bool CarController::IsNonSimulationCar() const { return !UNetwork::IsSimulation() && !_isStatist; }

void CarController::AddBoostEnergy(float units) {
  // Where boost may not be processed the energy is dropped silently; the caller is not told.
  if (CanProcessBoost()) _step->boost.AddEnergy(units);
}
void CarController::AddBoostCharge(int count) {
  if (CanProcessBoost()) _step->boost.AddCharge(count);
}

std::optional<int> CarController::ServerId() const {
  const auto player = UNetworkPlayers::GetPlayerByCar(*this);
  // Empty when no network player belongs to this car, so callers have to test the result.
  return player ? std::optional(player->serverId) : std::nullopt;
}

void CarController::ApplyNetworkErrorCompensator() {
  // The compensator is optional. Without one this does nothing, errors go unreported and
  // NetworkErrorMatrix returns a default matrix.
  if (_carNetworkErrorCompensator) _carNetworkErrorCompensator->Apply();
}

Matrix CarController::NetworkErrorMatrix() const {
  return _carNetworkErrorCompensator ? _carNetworkErrorCompensator->ErrorCompensationMatrix() : Matrix();
}

void CarController::ReportRenderingError(const CarState& state) {
  // Takes the body from the state passed in, not from the car's current one, so the caller chooses
  // which moment is reported.
  const RigidbodyState& body = state.physics.rigidbodyInput;
  if (_carNetworkErrorCompensator)
    _carNetworkErrorCompensator->ReportRenderingError(body.position, body.rotation);
}

void CarController::UpdateWheelsVisiblePosition(float factor) {
  // The wheels are placed with the same error matrix that callers get from NetworkErrorMatrix. The
  // factor affects their position only; how fast they roll follows from the forward speed.
  _carPhysics->UpdateWheelsVisiblePosition(factor, NetworkErrorMatrix());
  _carPhysics->UpdateWheelRollSpeed(CurrentSpeedMs());
}

}  // namespace zr
