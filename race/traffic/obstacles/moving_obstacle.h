#pragma once

#include "foundation/maths/filters.h"
#include "foundation/maths/physical_models.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/traffic/obstacles/road_hovering.h"
#include "race/traffic/scripted/pooled_vehicle.h"

namespace zr {

// The base of breakable obstacles that hover over the road. Each step looks a short way ahead of the place where the
// obstacle was attached, so it keeps that place, and its speeds only say how far ahead and aside it hovers.
class MovingObstacleAbstract : public PooledVehicle,
                               public IOnBrokenObstacleListener,
                               public IOnDestructListener {
 public:
  enum class MovingObstacleType { None, BossMinion };
  struct MovementSettings {
    // Weights from 0 to 1; 0 switches the effect off. The lengthwise tilt has none.
    float keepDistanceAboveGroundFactor = 0, followSpringDamperFactor = 0, lateralTiltFactor = 0,
          longitudalTiltFactor = 0;
    float speed = 0, strafeSpeed = 0;  // metres per second; sideways towards higher lanes
    float desiredHeight = 0;           // metres
    Vec3 positionDisturbance;
  };

  // --- settings ---
  MovingObstacleType obstacleType = MovingObstacleType::None;
  SpringDamperModel targetFollowModel;
  LateralInertiaModel lateralTiltModel;

  void Init(const SceneObject& spawnPoint) { Init(spawnPoint.Position(), spawnPoint.Rotation()); }
  virtual void Init(const Vec3& position, const Quat& rotation);
  virtual bool IsSegmentAllowed(const RoadSegment& segment) const = 0;

  void Activate() override;
  void OnBroken(DestructibleObstacle& obstacle, CarController& author) override;
  void OnDestruct(Collidable&, DestructReason, Ref<DamageDealer>) override { Deactivate(); }
  void OnDisabled() override;
  void OnStep() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 protected:
  virtual void ProcessMovement(float seconds) = 0;
  virtual void OnBeforeBroken(CarController& author) = 0;
  void ProcessMovementInternal(float seconds, const MovementSettings& movement);
  void ProcessCrossRoad();  // it can't turn, and keeps to its lane

  DestructibleObstacle& Destructible() const { return *Get<DestructibleObstacle>(); }
  bool IsMoving() const;

  RoadPosition _roadState;
  RoadPositionStatic::Sample _roadTracking;  // the point of the road that it hovers towards

 private:
  static bool TryTurnLeft() { return false; }
  static bool TryTurnRight() { return false; }

  SteppedPose _pose;
  ExpFilter _driveFilter;           // of the correction of its height
  double _crossroadEnterDelay = 0;  // game time before which it considers no turn
  bool _isBroken = false;
};

}  // namespace zr
