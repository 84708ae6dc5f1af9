#pragma once

#include <optional>
#include <vector>

#include "foundation/maths/filters.h"
#include "foundation/maths/physical_models.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/gameplay/pickups/power_up_data.h"
#include "race/traffic/obstacles/road_hovering.h"
#include "race/traffic/scripted/pooled_vehicle.h"

namespace zr {

// A flying car that carries a pick-up. It hovers over one place of the road, and lands when a racer comes up behind it, to
// be smashed. It stands still on a client of a race server.
class QuadroCarController : public PooledVehicle,
                            public IOnBrokenObstacleListener,
                            public IOnDestructListener {
 public:
  enum class State { None, Idle, Fly, Drive, ApplyLanding, InterruptLanding };
  struct PowerUpContainer {
    PowerUpData powerUp;
    Ref<SceneObject> container;  // shown while this is carried
    float rate = 1;              // its weight in the draw
    static void Describe(FieldTable& table);
  };

  // --- settings ---
  float flightSpeedMph = 40, driveSpeedMph = 30;
  float flightHeight = 5.5f, landingHeight = 0.5f;  // metres
  SpringDamperModel flySpringModel;
  std::vector<PowerUpContainer> powerUps;

  static const std::vector<Ref<QuadroCarController>>& Instances();  // those that are out of the pool

  bool SetUp(const Vec3& position, const Quat& rotation);  // false when no road is near
  void SetupReward(int index);                             // -1: none
  int RewardIndex() const { return _rewardIndex; }
  State BehaviourState() const { return _state; }

  void Activate() override;
  void OnBroken(DestructibleObstacle& obstacle, CarController& author) override;
  void OnDestruct(Collidable&, DestructReason, Ref<DamageDealer>) override { Deactivate(); }
  void OnCreated() override;
  void OnDisabled() override;
  void OnStep() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  int DrawReward() const;
  float MiddleLane() const;
  void Move(float height, float speedMph, std::optional<float> laneGoal);
  void CheckLanding();
  void Land();
  void InterruptLanding();
  void Enter(State state);
  bool IsAnotherNear(float distance, bool countsRising) const;  // one that doesn't fly

  State _state = State::None;
  double _stateStartTime = 0, _landingCheckDelay = 0;  // game time
  bool _isBroken = false;
  int _rewardIndex = -1;
  PowerUpData _powerUpData;

  RoadPosition _roadState;
  RoadPositionStatic::Sample _roadTracking;
  SteppedPose _pose;
  ExpFilterVector3 _headingForwardFilt;
  ExpFilter _driveFilter;                    // of the correction of its height
  float _currentFlightHeight = 0;            // metres
  float _flightToGroudTransitionFactor = 1;  // 1 hangs on the spring, 0 is fixed to the road
  Vec3 _flightJitterGoal, _flightJitterCurrent;
  float _flightJitterTransition = 0;  // 0 to 1, on the way to the goal
};

}  // namespace zr
