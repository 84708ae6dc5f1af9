#pragma once

#include "foundation/maths/filters.h"
#include "foundation/pools/scene_object_pool.h"
#include "platform/core/notification.h"

namespace zr {

class CarController;

// The trigger volume with which a minion notices any car but the boss.
class BossMinionCarVolume : public Component {
 public:
  Notification<CarController&> onCarEnter;

  void OnStep() override { Object().SetLocalPosition({}); }
  void OnTriggerEnter(Collider& other) override;
};

// A small hovering guard of a boss trial. It hangs below its destination, which is a follow point or a victim's car,
// flies to it and then wanders around it. A car or a wall pops it; it does no harm.
class BossMinionControllerV2 : public PoolObject {
 public:
  // --- settings ---
  Curve attractionForceOverDistanceNormalized;  // m/s², over the distance in attach radii
  float attractionDampingFactor = 10;           // 1/s
  float attachRadius = 5;                       // metres within which it moves with its destination
  float destinationReachRadius = 0.5f;          // metres
  float speedLossOnCollision = 0.1f;            // these two are without effect
  Vec3 randomOffset;
  Ref<BossMinionCarVolume> carVolume;
  Ref<SceneObject> effectGuard, effectAttack;  // shown in those phases

  static bool IsDestinationBusy(const SceneObject& destination);

  void Init(SceneObject& destination);
  void SetVictim(CarController& car);
  bool IsReachedDestination() const { return _reachedDestination; }
  void ProcessMovement(float seconds);
  void SetVisual() const;
  void OnCarEnter(CarController&) { Pop(); }

  void Activate() override;
  void Deactivate() override;
  bool IsActive() const override { return Object().IsActive(); }

  void OnCreated() override;
  void OnFrame() override;
  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  void ReleaseDestination();
  Vec3 Hover(float seconds);  // answers the road's normal
  void Wander(const Vec3& normal, float seconds);
  void Pop();

  Ref<SceneObject> _destination;
  Ref<CarController> _victim;
  Vec3 _previousDestinationPosition;  // when it last moved
  bool _reachedDestination = false;
  bool _isAttached = false;                   // its velocity is in the destination's frame
  float _randomTimer = 0;                     // seconds until it wanders elsewhere
  ExpFilter _gravityFilter{0, 0.1f, 0.005f};  // metres by which it rises
  ExpFilterVector3 _velocityFilt{{}, 0.2f, 0.005f};
};

}  // namespace zr
