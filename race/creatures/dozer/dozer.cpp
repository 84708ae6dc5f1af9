/*
 * Swings a wrecking ball on a simulated chain and moves the arm through a timed cycle. In each
 * physics step DozerController first lets Test ask for a drop through _desiredState, and then
 * DozerFsm takes up the request or carries on with the current state until _timer runs out. The
 * two classes meet only in Saturate, which damps the ball during the lift.
 */
#include "race/creatures/dozer/dozer.h"

#include "platform/core/time.h"
#include "platform/physics/physics.h"

namespace zr {

template struct Registered<DozerBallController>;
template struct Registered<DozerController>;

// --- the ball ---

void DozerBallController::InitBall() {
  if (!ballRb) ballRb = wreckingBall->Get<Body>();
  if (!ballCollider) ballCollider = wreckingBall->Get<SphereCollider>();
  // An offset of (3, -4, 0) gives a chain of 5 m. It must not be zero, or a ball at the anchor
  // would divide by zero in OnStep.
  _linkLength = Length(initialPosition);
  ballRb->SetVelocity(initialVelocity);
  ballRb->SetPose(Object().Position() + initialPosition, ballRb->Rotation());
}

void DozerBallController::Saturate(bool state) {
  constexpr float freeDrag = 0.05f;
  ballRb->linearDamping = state ? ballSaturationDrag : freeDrag;
}

// 1. In each of ten sub-steps, a taut chain takes away a tenth of the ball's outward speed, and pulls back a tenth of
//    what it is stretched by. Then the ball falls.
// 2. The body gets the acceleration that takes it to the result in one step.
void DozerBallController::OnStep() {
  constexpr int subSteps = 10;
  constexpr float share = 0.1f;
  const float dt = Time::Step(), subStep = dt * share;
  const Vec3 anchor = Object().Position();
  Vec3 position = ballRb->Position(), velocity = ballRb->Velocity();
  for (int i = 0; i < subSteps; ++i) {
    // A shorter distance means a slack chain, which does nothing: the ball just falls.
    if (const float length = Distance(position, anchor); length >= _linkLength) {
      const Vec3 inwards = (anchor - position) / length;
      // With a sub-step of 0.002 s and a stretch of 0.02 m, the first term is 10 m/s and a tenth
      // of it 1 m/s, which moves the ball 0.002 m inwards. An outward speed of 3 m/s becomes 2.7;
      // an inward one is braked likewise.
      velocity += (inwards * (length - _linkLength) / subStep - inwards * Dot(velocity, inwards)) * share;
    }
    velocity -= Vec3::Up() * (gravityAccel * subStep);
    position += velocity * subStep;
  }
  // For a way of 0.06 m in 0.02 s at 2 m/s this is 150 - 100 = 50 m/s². That makes the speed 3
  // m/s, which covers the 0.06 m in the step.
  ballRb->Add((position - ballRb->Position()) / (dt * dt) - ballRb->Velocity() / dt,
              Body::Push::Acceleration);
}

void DozerBallController::OnLateFrame() {
  if (!chain) return;
  const Vec3 way = wreckingBall->Position() - Object().Position();
  chain->SetPose(Object().Position(), Quat::FromTo(Vec3::Forward(), way));
  chain->SetLocalScale({1, 1, Length(way)});
}

void DozerBallController::Describe(FieldTable& table) {
  using T = DozerBallController;
  table.Field("wreckingBall", &T::wreckingBall).Field("chain", &T::chain);
  table.Field("initialPosition", &T::initialPosition).Field("initialVelocity", &T::initialVelocity);
  table.Field("gravityAccel", &T::gravityAccel).Field("ballSaturationDrag", &T::ballSaturationDrag);
  table.Field("ballRb", &T::ballRb).Field("ballCollider", &T::ballCollider);
}

// --- the arm ---

void DozerController::Init() {
  _armInitialRotation = arm->Rotation();
  _currentState = _desiredState = DozerState::IDLE;
}

void DozerController::OnStep() {
  Test();
  DozerFsm();
}

void DozerController::Test() {
  // The rest is counted only while idle, because the first condition cuts the second off.
  if (IsActive() || (_debugTimer -= Time::Step()) >= 0) return;
  Activate();
  _debugTimer = restTime;
}

void DozerController::DozerFsm() {
  _timer -= Time::Step();
  const bool isOver = _timer <= 0;
  switch (_currentState) {
    case DozerState::IDLE:
      if (_desiredState != DozerState::DROP) return;
      // The request is used up, so one Activate gives one cycle. One made during a cycle is kept,
      // and starts the next as soon as the arm is idle.
      _desiredState = DozerState::IDLE;
      ballController->Saturate(false);
      return Enter(DozerState::DROP, dropAngle.Duration());
    case DozerState::DROP:
      Tilt(AngleNow(dropAngle));
      if (isOver) Enter(DozerState::WAIT, activeDuration);
      return;
    case DozerState::WAIT:
      if (isOver) Enter(DozerState::SPIN, spinAngle.Duration());
      return;
    case DozerState::SPIN:
      // The arm is put back to the end of the drop before the spin is added. Otherwise the angles
      // would pile up: 10° and then 12° would give 22° instead of 12°.
      Tilt(dropAngle.Evaluate(dropAngle.Duration()));
      arm->SetLocalRotation(
          Quat::Euler(arm->LocalRotation().EulerAngles() + Vec3::Up() * AngleNow(spinAngle)));
      if (!isOver) return;
      ballController->Saturate(true);
      return Enter(DozerState::LIFT, liftAngle.Duration());
    case DozerState::LIFT:
      Tilt(AngleNow(liftAngle));
      if (!isOver) return;
      ballController->Saturate(false);
      return Enter(DozerState::IDLE, 0);
  }
}

void DozerController::Enter(DozerState state, float seconds) {
  _currentState = state;
  _timer = seconds;
}

float DozerController::AngleNow(const Curve& curve) const {
  // The timer runs down and the curve runs up: with 0.5 s left of a 2 s curve, it is read at 1.5
  // s.
  return curve.Evaluate(std::fmax(curve.Duration() - _timer, 0));
}

void DozerController::Tilt(float degrees) const {
  arm->SetRotation(_armInitialRotation * Quat::Euler(0, 0, degrees));
}

void DozerController::Describe(FieldTable& table) {
  using T = DozerController;
  table.Field("dropAngle", &T::dropAngle).Field("liftAngle", &T::liftAngle).Field("spinAngle", &T::spinAngle);
  table.Field("activeDuration", &T::activeDuration).Field("arm", &T::arm).Field("body", &T::body);
  table.Field("ballController", &T::ballController);
}

}  // namespace zr
