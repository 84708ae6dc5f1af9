#pragma once

#include <optional>

#include "foundation/maths/rigidbody_model.h"
#include "platform/physics/physics.h"
#include "race/car/jumps/car_throw_processor.h"
#include "race/car/physics/car_suspension.h"
#include "race/car/state/car_inputs.h"
#include "race/track/road_position_static.h"

namespace zr {

class Collidable;
class Participant;
class StatistDriveProcessor;

// Moves one car by a physics step. The car isn't driven by forces: each step works out its new pose from its state, the
// road that it is attached to and the requests of the step, and the body is accelerated into that pose, so that contacts
// still act on it. The same code runs offline, on the race server and when a client runs past ticks again: decisions
// depend on the state, the persistent state, the requests and the step length only.
class CarPhysics : public Component {
 public:
  // --- settings ---
  std::vector<Ref<CarWheelPhysics>> wheels;  // front left, front right, rear left, rear right
  std::shared_ptr<WheelSettings> wheelSettings;
  std::shared_ptr<WeightTransferSettings> weightTransferSettings;

  // --- the step ---
  void UpdateTick(CarState& state, const CarPersistentState& persistentState,
                  const CarServerInput& serverInput, float dt);
  void UpdateTickDestroyed(float dt);
  void ApplyState(RigidbodyModel& model, const CarState& state);  // accelerates the body

  void BindWheels(CarState& state, const CarPersistentState& persistentState) {
    _suspension.Bind(state, persistentState);
  }

  // Steers back to the road's middle. No step uses it: it is for trying a car without a driver.
  static void ProcessTestSteering(CarState& state);

  // --- reset: at rest on its road position ---
  void ResetState(CarState& state);
  void ResetSuspension(CarState& state);

  // --- destruction ---
  void ThrowCar(const CarThrowProcessor::ThrowStartSettings& settings);
  void AddBouncingToDestroyed(CarThrowProcessor::ContactType contact);

  // --- looks, between steps ---
  void ApplyStateForVisual(const CarState& state);
  void UpdateWheelsVisiblePosition(float factor, const Matrix& networkError);
  void UpdateWheelRollSpeed(float speed);

  const Vec3& Position() const { return _model->PositionPrev(); }
  const Quat& Rotation() const { return _model->RotationPrev(); }
  RigidbodyModel& Model() { return *_model; }
  Ref<Body> Rigidbody() const { return _rb; }
  const Vec3& BodySize() const { return _collider->size; }    // metres
  Ref<BoxCollider> GetCollider() const { return _collider; }  // the body; its size, off while driving
  Ref<CapsuleCollider> CarCollider() const { return _capsuleCarCollider; }
  Ref<CapsuleCollider> WallCollider() const { return _capsuleCollider; }
  Ref<Participant> Player() const { return _participant; }
  void SetPlayer(Ref<Participant> participant) { _participant = participant; }
  // Only ambient traffic takes one. A reset drops it.
  void SetStatistDriveProcessor(std::shared_ptr<StatistDriveProcessor> processor);
  const CarSuspension& Suspension() const { return _suspension; }
  float WheelSteering() const { return _currWheelSteering; }    // degrees
  float RoadAngle() const { return _roadAngle; }                // bend of the road ahead, degrees
  float LastAccelForward() const { return _lastAccelForward; }  // m/s²

  void OnCreated() override;
  void OnStarted() override;
  void OnDisabled() override;
  void OnContactBegin(const Contact& contact) override;
  static void Describe(FieldTable& table);

 private:
  struct Step;  // what one step works with: car_physics_step.h

  void ApplyServerInput(Step& step);
  void ProcessImpactInput(Step& step);
  void UpdateTickRoad(Step& step);
  void IntegrateSpeed(Step& step);
  Vec3 GetDeltaPosition(Step& step);
  Quat UpdateCarRotation(Step& step, bool filtered);
  Vec3 ProcessRotation(Step& step);
  void GetRotationAndTranslation(Step& step, const Vec3& travel);
  float ProcessAutoSteering(Step& step, float roadHeading);
  void ProcessFlaneGoalSteering(Step& step, float& assistance, float roadHeading);
  void CompensateLoopCurvature(Step& step);
  void CollisionCarsResolve(Step& step);
  void ProcessWallCollisionSoftForces(Step& step);
  float TeammateAvoidance(const Step& step, float range) const;
  void UpdateTickAir(Step& step);
  void SteerBackToJump(Step& step, Vec3& travel, const Vec3& side, float& sensitivity);
  bool AttachToRoad(Step& step);
  void ValidateSurface(CarState& state);

  void MoveRotationCenter();
  void CreateBoxes(CarController& controller, float wheelBase);

  CarSuspension _suspension;
  std::optional<RigidbodyModel> _model;
  CarThrowProcessor _throwProcessor;
  std::shared_ptr<StatistDriveProcessor> _statistDriveProcessor;
  Ref<Body> _rb;
  Ref<Collidable> _collidable;
  Ref<Participant> _participant;
  Ref<BoxCollider> _collider, _roadCollider;
  Ref<CapsuleCollider> _capsuleCarCollider, _capsuleCollider;
  std::shared_ptr<SurfaceMaterial> _initialMaterial;
  Vec3 _physicsCarBodyShift;         // of the pivot to the centre of mass, metres
  float _distanceToFrontWheels = 0;  // metres
  float _roadAngle = 0;
  float _lastAccelForward = 0;
  float _currWheelSteering = 0, _prevWheelSteering = 0;  // degrees
  ExpFilter _visualDriftAngle{0, 0.1f, 0.005f};
};

}  // namespace zr
