#pragma once

#include "foundation/maths/filters.h"
#include "foundation/startup/singletons.h"
#include "race/car/controller/road_position.h"

namespace zr {

class Collidable;
class PhantomDogFogController;
class PhantomDogFootprintController;

// A ghostly dog that runs against the race in zigzag legs, with a jump now and then. After three seconds a fog follows
// it, and the dog vanishes when a car sets that off. It reports through TrapStates.
//
// The track's file makes it after the scene has started its singletons, so it initialises itself.
class PhantomDogController : public SingletonDestructible<PhantomDogController> {
 public:
  // --- settings ---
  Ref<SceneObject> dogBody;
  Ref<PhantomDogFogController> fogController;
  Ref<PhantomDogFootprintController> footprintController;
  float roadOffset = 0;                                        // metres above the road
  float runDuration = 10;                                      // seconds
  Curve movementVelocityKmhOverTime;                           // over the share of the run
  float lateralDistanceMin = 0, lateralDistanceMax = 0;        // metres of a leg, to the right positive
  float longitudalDistanceMin = 1, longitudalDistanceMax = 1;  // metres of a leg
  float jumpProbability = 0;                                   // for each leg
  float jumpDistanceMin = 0, jumpDistanceMax = 0;              // metres
  Curve jumpHeightOverDistance;                                // metres over the jump's length
  Curve jumpHeightOverTime;                                    // factor over the share of the jump

  void Spawn(Collidable& car);  // on a racer's car
  void Spawn(const SceneObject& target);
  const Ref<SceneObject>& DogTransform() const { return dogBody; }
  bool IsActive() const { return _isActivated; }
  static bool IsInitializeOnServer() { return true; }

  void Init() override;
  void OnCreated() override { Init(); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Run();
  void StartLeg();
  void Move();
  void Jump(float step);
  float LastLane() const;
  void OnFogActivate();
  void OnFogDeactivate();

  RoadPosition _roadState;
  bool _isActivated = false;
  double _activationTime = 0;   // game time
  double _activationDelay = 0;  // game time at which the fog is shown; 0 when none is pending
  // The current leg, in metres.
  float _desiredLongitudalTravel = 0, _desiredLateralTravel = 0, _desiredTotalTravel = 0,
        _currentTotalTravel = 0;
  float _desiredHeadingAngle = 0;  // degrees
  ExpFilterVector3 _headingFilt;
  // The current jump, in metres.
  bool _isJump = false;
  float _desiredJumpTravel = 0, _currentJumpTravel = 0, _currentJumpOffset = 0;
};

// A volume on the road through which a racer lets the dog loose.
class PhantomDogTrigger : public Component {
 public:
  Ref<PhantomDogController> dog;
  Ref<SceneObject> spawnPoint;  // looks along the road; without one the dog starts from the car

  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
