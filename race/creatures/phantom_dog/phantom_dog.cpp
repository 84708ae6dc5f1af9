/*
 * Sends one dog at a time down the road, against the direction of the car or point that called it,
 * in random legs with occasional jumps. Spawn places it and starts the clock; OnFrame then chooses
 * legs and moves along them until the run time is over or the body is hidden, and switches the fog
 * on a few seconds in. The fog's two notifications finish the visit: one hides the body, the other
 * clears the shared trap state and makes room for the next spawn. The dog's place is kept as a
 * road state, from which its pose is worked out.
 */
#include "race/creatures/phantom_dog/phantom_dog.h"

#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/state/car_units.h"
#include "race/creatures/phantom_dog/phantom_dog_fog.h"
#include "race/creatures/phantom_dog/phantom_dog_footprints.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/session/events/trap_states.h"
#include "race/session/participants/participant.h"

namespace zr {
namespace {

bool IsRacersCar(const Collidable& car) { return car.Driver() && !car.Driver()->isNotPlayable; }

}  // namespace

template struct Registered<PhantomDogController>;
template struct Registered<PhantomDogTrigger>;

void PhantomDogController::Init() {
  SingletonDestructible::Init();
  dogBody->SetActive(false);
  fogController->Object().SetActive(false);
  fogController->onFogActivate.Add(this, &PhantomDogController::OnFogActivate);
  fogController->onFogDeactivate.Add(this, &PhantomDogController::OnFogDeactivate);
}

void PhantomDogController::Spawn(Collidable& car) {
  if (IsRacersCar(car)) Spawn(car.Object());
}

void PhantomDogController::Spawn(const SceneObject& target) {
  constexpr float fogDelay = 3, headingTime = 0.1f, headingStep = 0.005f;  // seconds
  constexpr float middleOfTheRoad = 0.5f;
  // The fog may outlast the run, so both are asked: a new dog has to wait until OnFogDeactivate
  // has put the fog away.
  if (_isActivated || fogController->IsActiveAndEnabled()) return;
  RoadPositionStatic::AttachToRoad(_roadState, target.Position(), target.Forward(), false, middleOfTheRoad);
  // Checked before the dog is touched, so a target away from the road starts nothing.
  if (!RoadPositionStatic::IsValid(_roadState)) return;
  _isActivated = true;
  _activationTime = Time::Now();
  _activationDelay = Time::Now() + fogDelay;
  _headingFilt = {-target.Forward(), headingTime, headingStep};
  // With both totals at 0, the first Run finds its leg complete and starts a new one.
  _currentJumpOffset = _currentTotalTravel = _desiredTotalTravel = 0;
  _isJump = false;
  dogBody->SetPose(target.Position() + target.Up() * roadOffset,
                   Quat::LookAlong(-target.Forward(), target.Right()));
  dogBody->SetActive(true);
  footprintController->Activate(true);
  TrapStates::phantomDogBody = dogBody;
  TrapStates::onPhantomDogActivate.SafetyInvoke();
}

void PhantomDogController::OnFrame() {
  if (_isActivated) Run();
  // A delay of 0 marks that the fog has been started. Run comes first, so a run that has just
  // ended starts no fog.
  if (!_isActivated || _activationDelay == 0 || Time::Now() <= _activationDelay) return;
  _activationDelay = 0;
  fogController->Object().SetActive(true);
}

void PhantomDogController::Run() {
  // OnFogActivate hides the body, and that ends the run here before its time is up.
  if (!dogBody->IsActive() || Time::Now() >= _activationTime + runDuration) {
    _isActivated = false;
    footprintController->Activate(false);
  } else if (_currentTotalTravel >= _desiredTotalTravel) {
    StartLeg();
  } else {
    Move();
  }
}

float PhantomDogController::LastLane() const {
  // Lane positions count from 0, so a road of four lanes gives 3.
  return static_cast<float>(RoadPositionStatic::GetSegment(_roadState)->Lanes().size() - 1);
}

// At the side of the road a leg leads inwards.
void PhantomDogController::StartLeg() {
  constexpr float side = 0.1f;  // lanes
  Random& random = Random::Shared();
  const float lane = _roadState.LanePosition();
  _desiredLongitudalTravel = random.Range(longitudalDistanceMin, longitudalDistanceMax);
  // lateralDistanceMin has to be negative, as it is the way to the other side. With four lanes, a
  // dog at 0.05 draws from 0 upwards, one at 2.95 from 0 downwards, and one between them from the
  // whole range.
  _desiredLateralTravel = lane <= side                ? random.Range(0.0f, lateralDistanceMax)
                          : lane >= LastLane() - side ? random.Range(lateralDistanceMin, 0.0f)
                                                      : random.Range(lateralDistanceMin, lateralDistanceMax);
  _desiredTotalTravel = std::hypot(_desiredLongitudalTravel, _desiredLateralTravel);
  _currentTotalTravel = 0;
  // A leg of 10 m along and 5 m across gives about -26.6 degrees. The distance along the road must
  // not be 0, because it is the divisor.
  _desiredHeadingAngle = -std::atan(_desiredLateralTravel / _desiredLongitudalTravel) * degreesPerRadian;
  // Too short for a jump. Without this return, the upper bound of the jump's range below could
  // fall under jumpDistanceMin.
  if (_desiredTotalTravel <= jumpDistanceMin) return;
  _isJump = random.Value() < jumpProbability;
  if (!_isJump) return;
  // The jump is at most as long as the leg, and both add up the same steps, so it has landed by
  // the time the next leg begins.
  _desiredJumpTravel = random.Range(jumpDistanceMin, std::fmin(_desiredTotalTravel, jumpDistanceMax));
  _currentJumpTravel = 0;
}

void PhantomDogController::Move() {
  const float speedKmh =
      movementVelocityKmhOverTime.Evaluate(static_cast<float>(Time::Now() - _activationTime) / runDuration);
  // At 36 km/h, a frame of 0.02 s gives a step of 0.2 m.
  const float step = Time::Delta() * speedKmh * mpsPerKmh;
  _currentTotalTravel += step;

  RoadPositionStatic::TraceState reached;
  // The step is split in the proportions of the leg: with 8 m along and 6 m across, 0.2 m becomes
  // -0.16 and 0.12. The part along the road is negative because the dog runs against the road's
  // direction.
  const RoadPositionStatic::Sample road =
      RoadPositionStatic::Trace(_roadState, -step * _desiredLongitudalTravel / _desiredTotalTravel,
                                step * _desiredLateralTravel / _desiredTotalTravel, &reached);
  // Where the trace ends without a segment, the last state stays in force.
  if (const RoadSegment* segment = reached.segment.Segment())
    RoadPositionStatic::InitState(_roadState, segment, reached.laneIndex, reached.laneInterpolator,
                                  reached.splineParameter);
  // The filter swings the heading round over several frames, so a new leg doesn't snap the body to
  // its direction.
  _headingFilt.desired = Quat::AngleAxis(_desiredHeadingAngle, road.up) * -road.forward;
  _headingFilt.Apply(Time::Delta());
  dogBody->SetPose(road.position + road.up * (roadOffset + _currentJumpOffset),
                   Quat::LookAlong(_headingFilt.Current(), road.up));
  // Runs after the pose has been set, so the height worked out here is seen in the next frame.
  if (_isJump) Jump(step);

  // At an outermost lane the dog faces straight on and the leg is closed, so that StartLeg can
  // lead it inwards; a jump in progress is finished first.
  if (const float lane = _roadState.LanePosition(); lane == 0 || lane == LastLane()) {
    _desiredHeadingAngle = 0;
    if (!_isJump) _currentTotalTravel = _desiredTotalTravel;
  }
  // Carried along even before it is switched on, so that the fog appears where the dog is.
  fogController->Object().SetPosition(dogBody->Position());
}

void PhantomDogController::Jump(float step) {
  _currentJumpTravel += step;
  // The first curve gives the height that suits a jump of this length, the second scales it by how
  // much of the jump is done.
  _currentJumpOffset = jumpHeightOverDistance.Evaluate(_desiredJumpTravel) *
                       jumpHeightOverTime.Evaluate(_currentJumpTravel / _desiredJumpTravel);
  _isJump = _currentJumpTravel < _desiredJumpTravel;
}

// Also a dog whose run is over vanishes, or it would stand in the road for the rest of the race.
void PhantomDogController::OnFogActivate() { dogBody->SetActive(false); }

void PhantomDogController::OnFogDeactivate() {
  // Spawn refuses while this object or _isActivated is on, so both are cleared before a new dog
  // can come.
  fogController->Object().SetActive(false);
  _isActivated = false;
  TrapStates::phantomDogBody = {};
  TrapStates::onPhantomDogDeactivate.SafetyInvoke();
}

void PhantomDogTrigger::OnTriggerEnter(Collider& other) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(other);
  if (!car || !IsRacersCar(*car)) return;
  // A fixed point takes the place of the car's position and direction. The driver has been checked
  // above, because this form of Spawn doesn't do it.
  if (spawnPoint)
    dog->Spawn(*spawnPoint);
  else
    dog->Spawn(*car);
}

void PhantomDogController::Describe(FieldTable& table) {
  using T = PhantomDogController;
  table.Field("dogBody", &T::dogBody).Field("fogController", &T::fogController);
  table.Field("footprintController", &T::footprintController).Field("roadOffset", &T::roadOffset);
  table.Field("runDuration", &T::runDuration)
      .Field("movementVelocityKmhOverTime", &T::movementVelocityKmhOverTime);
  table.Field("lateralDistanceMin", &T::lateralDistanceMin)
      .Field("lateralDistanceMax", &T::lateralDistanceMax);
  table.Field("longitudalDistanceMin", &T::longitudalDistanceMin);
  table.Field("longitudalDistanceMax", &T::longitudalDistanceMax)
      .Field("jumpProbability", &T::jumpProbability);
  table.Field("jumpDistanceMin", &T::jumpDistanceMin).Field("jumpDistanceMax", &T::jumpDistanceMax);
  table.Field("jumpHeightOverDistance", &T::jumpHeightOverDistance)
      .Field("jumpHeightOverTime", &T::jumpHeightOverTime);
}

void PhantomDogTrigger::Describe(FieldTable& table) {
  table.Field("dog", &PhantomDogTrigger::dog).Field("spawnPoint", &PhantomDogTrigger::spawnPoint);
}

}  // namespace zr
