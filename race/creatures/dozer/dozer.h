#pragma once

#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

class Body;
class SphereCollider;

// Keeps a wrecking ball on a chain that hangs from its own object. It solves the pendulum itself and pushes the ball's
// body after the result, so that the ball hits cars like any other body.
class DozerBallController : public Component {
 public:
  // --- settings ---
  Ref<SceneObject> wreckingBall;  // its body must not use gravity
  Ref<SceneObject> chain;         // 1 m long along its z axis; is stretched to the ball
  Vec3 initialPosition;           // of the ball from here, which also gives the chain's length
  Vec3 initialVelocity;
  float gravityAccel = 9.81f;    // m/s²
  float ballSaturationDrag = 1;  // calms the ball while the arm is lifted
  Ref<Body> ballRb;              // the ball's, when not set
  Ref<SphereCollider> ballCollider;

  void InitBall();
  void Saturate(bool state);

  void OnStarted() override { InitBall(); }
  void OnStep() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  float _linkLength = 0;  // metres
};

// Leads a dozer's arm through its cycle: rest, drop, hold, spin, lift.
class DozerController : public Component {
 public:
  enum class DozerState { IDLE, DROP, WAIT, LIFT, SPIN };

  // --- settings ---
  Curve dropAngle, liftAngle;  // degrees about the arm's z axis, over seconds
  Curve spinAngle;             // about its y axis
  float activeDuration = 0;    // seconds between drop and spin
  Ref<SceneObject> arm, body;
  Ref<DozerBallController> ballController;

  bool IsActive() const { return _currentState != DozerState::IDLE; }
  void Activate() { _desiredState = DozerState::DROP; }
  void Init();
  void Test();  // counts the rest down, and then asks for the next drop
  void DozerFsm();

  void OnStarted() override { Init(); }
  void OnStep() override;
  static void Describe(FieldTable& table);

 private:
  static constexpr float restTime = 5;  // seconds

  void Enter(DozerState state, float seconds);
  float AngleNow(const Curve& curve) const;
  void Tilt(float degrees) const;

  DozerState _currentState = DozerState::IDLE, _desiredState = DozerState::IDLE;
  float _timer = 0;              // seconds left in the current state
  float _debugTimer = restTime;  // seconds of rest left
  Quat _armInitialRotation;
};

}  // namespace zr
