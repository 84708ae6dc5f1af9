/*
 * Runs a flying car that carries a reward through a small state machine. Activate resets a pooled
 * car and draws its reward, and SetUp puts it on the road and starts it in Fly. From there
 * CheckLanding can begin a landing, which ends in Drive or is broken off and climbs back to Fly.
 * OnStep advances the state and works out the pose through Move, while OnFrame shows that pose
 * between steps. The cars find one another through the world's list, so that two don't land close
 * together.
 */
#include "race/traffic/obstacles/quadro_car_controller.h"

#include <algorithm>

#include "foundation/maths/random_points.h"
#include "foundation/objects/object_extensions.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/car/state/car_units.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/traffic/obstacles/quadro_car_spawner.h"

namespace zr {

template struct Registered<QuadroCarController>;

using QuadroCars = std::vector<Ref<QuadroCarController>>;
static constexpr float quadroFilterStep = 0.005f, landingCheckPeriod = 0.5f;  // seconds

const QuadroCars& QuadroCarController::Instances() { return WorldState<QuadroCars>(); }

// --- life ---

void QuadroCarController::OnCreated() {
  if (UNetwork::IsPureClient()) SetEnabled(false);
}

void QuadroCarController::Activate() {
  PooledVehicle::Activate();
  WorldState<QuadroCars>().push_back(this);
  Get<DestructibleObstacle>()->Respawn();
  _isBroken = false;
  // None keeps OnStep and OnFrame idle until SetUp has given the car a road and a pose.
  _state = State::None;
  SetupReward(DrawReward());
}

void QuadroCarController::OnDisabled() {
  // The count tells whether the car was still listed, so a car that has already left the list
  // isn't handed to the pool from here again.
  if (std::erase(WorldState<QuadroCars>(), Ref(this)) > 0) SceneObjectPool::Destroy(*this);
}

int QuadroCarController::DrawReward() const {
  float total = 0;
  for (const PowerUpContainer& reward : powerUps) total += reward.rate;
  float draw = Random::Shared().Range(0.0f, total);
  // The test for a zero rate matters when the draw is exactly 0, since an entry with no weight at
  // the front would otherwise win.
  for (int i = 0; i < std::ssize(powerUps); ++i)
    if ((draw -= powerUps[i].rate) <= 0 && powerUps[i].rate != 0) return i;
  return -1;
}

void QuadroCarController::SetupReward(int index) {
  _rewardIndex = index;
  for (int i = 0; i < std::ssize(powerUps); ++i) {
    // The other containers are hidden too, because a pooled car may still show the reward of its
    // last use.
    SetActiveSafe(powerUps[i].container, i == index);
    if (i == index) _powerUpData = powerUps[i].powerUp;
  }
}

bool QuadroCarController::SetUp(const Vec3& position, const Quat& rotation) {
  constexpr float headingSeconds = 0.2f, heightSeconds = 0.1f;
  AttachInPlace(_roadState, position, rotation * Vec3::Forward());
  // On false the state is still None, so the car doesn't move, and the caller has to put it back.
  if (!RoadPositionStatic::IsValid(_roadState)) return false;
  _pose.Place(Object(), position, rotation);
  _headingForwardFilt = {rotation * Vec3::Forward(), headingSeconds, quadroFilterStep};
  _roadTracking = RoadPositionStatic::SampleState(_roadState);
  // The spring and the filters start from the new place, so nothing is left of the swing or
  // heading of an earlier flight.
  flySpringModel.Init(position, 1);
  _flightToGroudTransitionFactor = 1;
  _landingCheckDelay = Time::Now() + landingCheckPeriod;
  _currentFlightHeight = flightHeight;
  _driveFilter = {0, heightSeconds, quadroFilterStep};
  Enter(State::Fly);
  return true;
}

void QuadroCarController::OnBroken(DestructibleObstacle&, CarController& author) {
  if (const Ref<PowerUpReceiver> receiver = author.GetPowerUpReceiver();
      receiver && !UNetwork::IsPureClient())
    receiver->CollectPowerUp(_powerUpData);
  // From now on OnStep and OnFrame leave the object alone, so they don't pull a smashed car back
  // to its place above the road.
  _isBroken = true;
}

// --- flying ---

void QuadroCarController::Enter(State state) {
  _state = state;
  // Land and InterruptLanding count their progress from this time.
  _stateStartTime = Time::Now();
  // Move changes the wobble in Fly alone but adds it in all states, so clearing it here keeps the
  // offset at zero during a landing and on the ground.
  _flightJitterCurrent = {};
}

void QuadroCarController::OnFrame() {
  if (!_isBroken && _state != State::None) _pose.Show(Object());
}

void QuadroCarController::OnStep() {
  constexpr float rivalDistance = 20;  // metres
  if (_isBroken) return;
  switch (_state) {
    case State::Fly: Move(flightHeight, flightSpeedMph, MiddleLane()); return CheckLanding();
    // Without a goal for the lane there is no sideways speed, so the car keeps to the side where
    // it landed.
    case State::Drive: return Move(landingHeight, driveSpeedMph, {});
    case State::ApplyLanding:
      Land();
      // Land may just have entered Drive, so the state is checked again. Cars that are breaking
      // off don't count here. Of two that land side by side, the first to step gives way, and the
      // second then sees it as rising and carries on.
      if (_state == State::ApplyLanding && IsAnotherNear(rivalDistance, false))
        Enter(State::InterruptLanding);
      return;
    case State::InterruptLanding: return InterruptLanding();
    default: return;
  }
}

float QuadroCarController::MiddleLane() const {
  // Lanes count from 0 and the result may lie between two of them: four lanes give 1.5, three give
  // 1.
  return float(RoadPositionStatic::GetSegment(_roadState)->Lanes().size() - 1) / 2;
}

// 1. It hovers above the road's point that its speeds reach in this step, turned by the road's smoothed heading.
// 2. The height above the real ground is corrected.
// 3. In flight it wobbles on a spring and looks at the road's point; on the ground it is fixed. In between it blends.
void QuadroCarController::Move(float height, float speedMph, std::optional<float> laneGoal) {
  constexpr float speedPerLane = 10, wobbleRadius = 2;  // metres per second, and metres
  constexpr float riseSeconds = 0.05f, sinkSeconds = 0.25f;
  const float seconds = Time::Step(), step = speedMph * mpsPerMph * seconds;
  if (RoadPositionStatic::IsEndOfRaceTraceState(_roadState, step)) return Deactivate();
  // The sideways speed shrinks as the goal gets nearer. Half a lane off makes 5 metres per second,
  // or 0.1 metres in a step of 0.02 seconds.
  const float sideSpeed = laneGoal ? (*laneGoal - _roadState.LanePosition()) * speedPerLane : 0;
  _roadTracking = RoadPositionStatic::Trace(_roadState, step, sideSpeed * seconds);
  _headingForwardFilt.desired = _roadTracking.forward;
  _headingForwardFilt.Apply(seconds);
  const Quat along = Quat::LookAlong(_headingForwardFilt.Current(), _roadTracking.up);
  const Vec3 up = along * Vec3::Up();

  _driveFilter.desired = GroundCorrection(Object(), up, height);
  // A positive correction means that the car is too low. It rises five times as fast as it sinks,
  // so it clears a bump soon and settles gently.
  _driveFilter.SetT(_driveFilter.desired > 0 ? riseSeconds : sinkSeconds);
  _driveFilter.Apply(seconds);
  const Vec3 base = _roadTracking.position + up * (height + _driveFilter.current);

  if (_state == State::Fly) {
    // A new goal within 2 metres is drawn once a second, and the offset closes in on it by a
    // growing share of the gap that is left.
    if ((_flightJitterTransition += seconds) >= 1) {
      _flightJitterTransition = 0;
      _flightJitterGoal = InsideUnitSphere() * wobbleRadius;
    }
    _flightJitterCurrent = Lerp(_flightJitterCurrent, _flightJitterGoal, _flightJitterTransition);
  }
  // The spring is fed during a landing as well, so its output stays near the car and an
  // interrupted landing can blend back to it without a jump.
  flySpringModel.SetInputs(base + _flightJitterCurrent);
  flySpringModel.Process(seconds);
  // This has to come before the new pose is written, since it keeps the old one as the start of
  // the blend.
  _pose.BeginStep();
  _pose.desiredPosition = Lerp(base, flySpringModel.Output(), _flightToGroudTransitionFactor);
  _pose.desiredRotation = Slerp(along, HeadingTowards(_roadTracking, _pose.desiredPosition, along),
                                _flightToGroudTransitionFactor);
}

void QuadroCarController::CheckLanding() {
  constexpr float spaceToLand = 30;  // metres
  const Ref<QuadroCarSpawner> spawner = QuadroCarSpawner::Instance();
  // Move may have deactivated the car just before this at the end of the trace. Without a spawner
  // there is no landing distance, so the car stays in the air.
  if (Time::Now() < _landingCheckDelay || !spawner || !IsActive()) return;
  _landingCheckDelay = Time::Now() + landingCheckPeriod;
  // The dot product is not negative when the racer is behind or level. A racer 25 metres behind
  // passes the default limit of 30, but one 10 metres ahead doesn't. Bots count as well.
  const auto isRacerBehind = [&](const CarController* car) {
    const Vec3 way = Object().Position() - car->Object().Position();
    return car->Player() && !car->Player()->isNotPlayable && Dot(way, Object().Forward()) >= 0 &&
           Length(way) <= spawner->landingDistance;
  };
  if (std::ranges::none_of(CarController::Instances(), isRacerBehind) || IsAnotherNear(spaceToLand, true))
    return;

  // With four lanes the middle is 1.5, so lane 1 or 2 is drawn with equal chance. With three lanes
  // both roundings give 1.
  _roadState.laneIndexDesired =
      ToInt(Random::Shared().Value() < 0.5f ? std::ceil(MiddleLane()) : std::floor(MiddleLane()));
  _roadTracking = RoadPositionStatic::TraceSide(_roadState, RoadPositionStatic::GetSideDistance(_roadState));
  Enter(State::ApplyLanding);
}

bool QuadroCarController::IsAnotherNear(float distance, bool countsRising) const {
  // This compares the points on the road, not the objects, so flying height and wobble don't
  // affect the distance.
  return std::ranges::any_of(Instances(), [&](const Ref<QuadroCarController>& other) {
    return other.Get() != this && other->_state != State::Fly &&
           (countsRising || other->_state != State::InterruptLanding) &&
           Distance(other->_roadTracking.position, _roadTracking.position) <= distance;
  });
}

// A landing, and its interruption, take one second.
void QuadroCarController::Land() {
  constexpr float haste = 1.25f;
  const auto progress = float(Time::Now() - _stateStartTime);
  _flightToGroudTransitionFactor = std::max(1 - progress, 0.0f);
  // Resetting the filter in each step limits the height correction to what Move adds in one step,
  // so it can't build up while the height itself is being lowered.
  _driveFilter.desired = _driveFilter.current = 0;
  // The blend starts from the height already reached, so the descent gathers pace. At progress
  // 0.5, a height of 2.5 goes to 1.5 in one step when landingHeight is 0.5.
  _currentFlightHeight = Lerp(_currentFlightHeight, landingHeight, progress);
  Move(_currentFlightHeight, flightSpeedMph * haste, Round(MiddleLane()));
  if (progress >= 1) Enter(State::Drive);
}

void QuadroCarController::InterruptLanding() {
  constexpr float haste = 1.5f;
  const auto progress = float(Time::Now() - _stateStartTime);
  // It starts from the value at which the landing was broken off, so the pose doesn't jump. A
  // factor of 0.4 at progress 0.5 becomes 0.45, and at progress 1 it reaches 1.
  _flightToGroudTransitionFactor = Lerp(_flightToGroudTransitionFactor, progress, progress);
  _currentFlightHeight = Lerp(_currentFlightHeight, flightHeight, progress);
  Move(_currentFlightHeight, flightSpeedMph * haste, MiddleLane());
  if (progress >= 1) Enter(State::Fly);
}

void QuadroCarController::PowerUpContainer::Describe(FieldTable& table) {
  table.Field("powerUp", &PowerUpContainer::powerUp).Field("container", &PowerUpContainer::container);
  table.Field("rate", &PowerUpContainer::rate);
}

void QuadroCarController::Describe(FieldTable& table) {
  using Own = QuadroCarController;
  table.Field("flightSpeedMph", &Own::flightSpeedMph).Field("driveSpeedMph", &Own::driveSpeedMph);
  table.Field("flightHeight", &Own::flightHeight).Field("landingHeight", &Own::landingHeight);
  table.Field("flySpringModel", &Own::flySpringModel).Field("powerUps", &Own::powerUps);
}

}  // namespace zr
