#pragma once

#include <memory>
#include <string_view>

#include "race/creatures/common/car_volumes.h"
#include "race/creatures/common/victim.h"

namespace zr {

class AnimationClip;
class Animator;

class DinoAttackDetector : public AttackDetector {};

class DinoChops : public AttackDetector {
 public:
  Ref<SceneObject> eatPoint;

  static void Describe(FieldTable& table);
};

// Whatever enters it makes the dinosaur turn to its other side.
class DinoTail : public Component {
 public:
  Notification<bool /*turned*/> onRunOver;

  void OnTriggerEnter(Collider&) override { onRunOver.SafetyInvoke(_turned = !_turned); }

 private:
  bool _turned = false;
};

// A dinosaur that faces one of two detectors. It watches a car that enters there, strikes so that its jaws meet the car at
// the attack point, lifts it and destroys it. A car that survives or is dropped goes back onto the road.
class DinoController : public Component {
 public:
  enum class State { Idle, VictimDetected, MoveUp, MoveDown, Rotation };

  static constexpr std::string_view attackTrigger = "Attack", turnedFlag = "Turned",
                                    turnLayerName = "Position";
  static constexpr std::string_view baseLayerName = "Base Layer", eatAnimatorStateName = "eat";

  // --- settings ---
  Ref<Animator> animator;
  std::shared_ptr<AnimationClip> attackClip, turnClip;  // the jaws are lowest in the middle of the first
  float eatStateTime = 1;                               // speed of the state that plays the attack
  Ref<DinoTail> tail;
  Ref<DinoChops> chops;
  Ref<SceneObject> attackPoint;
  Ref<DinoAttackDetector> leftDetector, rightDetector;
  Ref<SceneObject> leftShadow, rightShadow;  // the left one is shown while it is turned to the right detector
  float cooldown = 3;                        // seconds, from the moment at which it begins to watch
  float victimDetectedTimeout = 2;           // seconds for which it watches

  State CurrentState() const { return _state; }
  void SetState(State state) { _state = state; }
  void DetectVictim(CarController& car);
  void OnTailRunOver(bool turned);

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override { DropVictim(); }
  static void Describe(FieldTable& table);

 private:
  void OnLeftAttackDetectorCollision(CarController& car);
  void OnRightAttackDetectorCollision(CarController& car);
  bool IsReady() const;
  Routine Strike();
  Routine Turn();
  void DropVictim();  // and breaks off the strike
  void ShowShadows() const;

  bool _turned = false;  // faces the right detector
  State _state = State::Idle;
  Victim _victim;
  Routine _strike;
  double _restUntil = 0;  // game time
};

}  // namespace zr
