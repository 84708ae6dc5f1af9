#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "foundation/objects/animation_steps.h"
#include "race/creatures/common/victim.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"

// The giant gator trap: knocking a sign down wakes gators, each of which chews one car and spits it out. It reports through
// GiantGatorEvents and TrapStates, and no gator rises in a race on a race server.
namespace zr {

class Animator;
class Participant;
struct PlayerCameraShake;

// One gator: asleep, rising, waiting with its catch volume on, catching, biting, spitting, and asleep again. The catch
// volume is the collider on its own object.
class GiantGator : public Component {
 public:
  static constexpr std::string_view animAppear = "cayman_appears", animAppearTrigger = "cayman_appears",
                                    animBitTrigger = "car_catch", animHideTrigger = "let_car_alive";

  // --- settings ---
  Ref<SceneObject> head, jaw;  // the code turns the head, so no clip may; the car is held at the jaw
  Ref<Animator> animator;
  float damage = 0;
  float timeBit = 2, timeSpit = 0.2f;  // seconds; the spit follows a pause of its own length
  Ref<SceneObject> throwDestination;
  float lengthSpit = 2;             // the spit is straight, whatever this
  Ref<SceneObject> throwHighPoint;  // and this say
  std::shared_ptr<PlayerCameraShake> shakeBit;

  void Enable(CarController& car);  // wakes it
  void ShakeCamera(const CarController& car) const;

  void OnCreated() override;
  void OnFrame() override;
  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  Routine EnableTriggerAsync(float delay);
  Routine EnableBit(float delay);
  void Hurt(CarController& car) const;

  animations::AnimationBehavior _animation;
  Ref<Collider> _collider;
  Ref<Participant> _author;  // has woken it
  Victim _victim;
  Vec3 _catchPosition;  // of the last car when it was caught
  Quat _catchRotation;
};

// A breakable sign that wakes gators.
class GiantGatorTriger : public Component, public IOnBrokenObstacleListener, public IOnRestoreObstacle {
 public:
  Ref<SceneObject> billboard;  // shown while the sign stands

  const Ref<DestructibleObstacle>& Destructible() const { return _destructible; }
  void OnBroken(DestructibleObstacle& obstacle, CarController& car) override;
  void OnRestore() override;

  void OnStarted() override { _destructible = Get<DestructibleObstacle>(); }
  static void Describe(FieldTable& table);

 private:
  Ref<DestructibleObstacle> _destructible;
};

// Links signs and gators in groups, and puts a group's signs up again a few seconds after one of its gators has hidden.
class GameplayGiantGator : public Component {
 public:
  struct OptionsGiantGator {
    std::vector<Ref<GiantGatorTriger>> trigers;
    std::vector<Ref<GiantGator>> giantGators;
    float timeDuration = 0;    // has no effect: a gator waits until it has caught a car
    bool isActivated = false;  // from its waking until its signs stand again

    bool TryActivate(GiantGatorTriger& sign, CarController& car);
    bool HaveTrigger(Ref<GiantGator> gator) const;
    void RestoreTriggers();
    static void Describe(FieldTable& table);
  };

  std::vector<OptionsGiantGator> options;

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnActivateTrigger(Component& sign, Ref<CarController> car);
  void OnGatorDeactivate(SceneObject& gator);
  Routine RestoreTriggerDelayed(Ref<GiantGator> gator);
};

}  // namespace zr
