#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "race/session/events/track_events.h"

// The city ape. Triggers on the road make it appear at one of three points and throw bombs at markers. It reports through
// GorvakEvents and TrapStates.
namespace zr {

class Animator;
class GameplayGorvak;
class GorvakBomb;
class GorvakBombMarker;
class GorvakMarkerHolder;
struct PlayerCameraShake;

enum class GorillaPosition { None = -1, IdlePoint, Active01, Active02, Active03 };
enum class GorillaTriggerType { Start, End, Attack };

// One of the ape's points. Each name is that of an animator's state and of its clip.
struct GorillaLocationData {
  Ref<SceneObject> location;
  std::string startAnimationName, endAnimationName, attackAnimationName;

  static void Describe(FieldTable& table);
};

// How the ape attacks after a trigger has called it.
struct GorvakAttack {
  float shootInterval = 1, shootDuration = 5, bombFlyingTime = 1;  // seconds
  int shootRepetitions = 1;                                        // passes over the marker groups

  static void Describe(FieldTable& table);
};

// A volume on the road that calls the ape to a point, or sends it away.
class GorvakColliderTrigger : public Component {
 public:
  Ref<GameplayGorvak> gorvak;
  GorillaPosition gorillaPoint = GorillaPosition::IdlePoint;
  Ref<GorvakMarkerHolder> markerHolder;
  GorvakAttack attack;
  int maxActivationsPerRace = 1;    // below 1: any number
  bool isActivationTrigger = true;  // otherwise it sends the ape away

  static bool CanBeActivatedByThisCar(Ref<CarController> car);
  static bool CarIsPlayerOrBot(Ref<CarController> car);
  static bool CarIsPlayer(Ref<CarController> car);
  bool AlreadyActiveOnThisTrigger() const;
  bool IsMaxNumberOfActivationsReached() const;
  void IncreaseCurrentActivationsNumber();

  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  int _currentActivationsNumber = 0;
};

// The trap. The ends of the ape's clips and the moment of a throw are events, which it serves in the next frame.
class GameplayGorvak : public Component {
 public:
  // --- settings ---
  Ref<SceneObject> gorvak;  // the body, hidden until it is called
  Ref<SceneObject> handPoint;
  Ref<Animator> gorvakAnimator;
  std::vector<Ref<GorvakBomb>> bombPrefabs;
  std::vector<GorillaLocationData> locationData;  // by GorillaPosition
  float animationThrowTime = 2;                   // seconds into the attack clip
  float distanceToBoulderForCameraShake = 50;     // metres
  std::shared_ptr<PlayerCameraShake> gorillaBombShake;

  bool Activated() const { return _gorvakIsActive; }
  const Ref<GorvakColliderTrigger>& CurrentTrigger() const { return _currentTrigger; }

  void StartGorvakEvent(GorvakColliderTrigger& trigger, Ref<Collidable> activator,
                        Ref<GorvakMarkerHolder> markerHolder, const GorvakAttack& attack);
  void StartTransitionToIdle();
  void StartTransitionToActive(GorvakColliderTrigger& trigger, Ref<Collidable> activator,
                               Ref<GorvakMarkerHolder> markerHolder, const GorvakAttack& attack);
  void StartTransitionToHidden();
  void DisableTrigger(GorvakColliderTrigger& trigger);
  void EnableDisabledTriggers();

  void PlayAnimation(GorillaPosition point, GorillaTriggerType type) const;
  void PlayFinalDesappearingAnimation();
  void SpawnGorvak(SceneObject& anchor);
  void ThrowBomb() const;
  void SpawnBomb(Ref<Collidable> activator, const Vec3& target, float timeFlying) const;

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  enum class ChangeStateType { None, ToAttack, ToHidden };

  void AddClipEvent(const std::string& clip, std::string_view event, std::optional<float> time) const;
  void OnThrow();
  void OnFinishStartOrEndAnimation() { _timeToChangeState = true; }
  Routine Attack(Ref<Collidable> activator, GorvakAttack attack);
  void SetInactive();
  void OnBombHitTheGround(const Vec3& point) const;
  static void Relay(const TrapHit& event, Collidable& victim, const Collidable& obstacle);

  bool _gorvakIsActive = false;                               // from its activation to the end of the attack
  bool _timeToThrowBomb = false, _timeToChangeState = false;  // requests
  ChangeStateType _changeStateType = ChangeStateType::None;
  GorillaPosition _currentPosition = GorillaPosition::None;
  Ref<GorvakColliderTrigger> _currentTrigger;
  std::vector<Ref<GorvakColliderTrigger>> _disabledTriggers;
  Ref<GorvakMarkerHolder> _markerHolder;
  // Held while the ape appears.
  Ref<Collidable> _delayedActivator;
  GorvakAttack _delayedAttack;
  // Of the running attack.
  Routine _attack;
  Ref<Collidable> _activator;
  Ref<GorvakBombMarker> _currentMarker;
  float _timeFlying = 0;  // seconds
};

// Stands beside the trap, and puts the ape at a point's location when it starts to appear there. So all points can share
// their clips.
class GorvakStage : public Component {
 public:
  void OnCreated() override;
};

}  // namespace zr
