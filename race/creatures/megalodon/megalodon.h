#pragma once

#include "race/creatures/common/bite.h"
#include "race/creatures/common/car_volumes.h"

// The giant shark, which hunts only the local player's car. MegalodonMain, MegalodonState and MoveToPoint stand on one
// object.
namespace zr {

class MegalodonState;
class MoveToPoint;

// Its bite volume, which shows an effect whenever the local player's car enters or leaves.
class ColliderMoveToPoint : public BiteVolume {
 public:
  Ref<SceneObject> effect;  // without one it reports nothing
  float duration = 5;       // seconds for which the effect is shown

  void OnStarted() override;
  void OnTriggerEnter(Collider& other) override { Report(other, onEnter); }
  void OnTriggerExit(Collider& other) override { Report(other, onExit); }
  static void Describe(FieldTable& table);

 private:
  void Report(const Collider& other, const Notification<CarController&>& event);
  Routine HideEffect();
};

// Its bite.
class MegalodonMain : public BitingCreature {
 public:
  static inline Notification<Participant&> onDestructedByGator;

  Ref<MegalodonState> megalodonState;

  void OnBiteVolume1Enter(CarController& car) override;
  void OnBiteExitTrigger(CarController& car) override;
  void OnCarDestroyed(CarController& car) override { ReportRacer(onDestructedByGator, car); }

  void OnCreated() override;
};

// Its attack: 0 locks on, 1 waits until the car is near, 2 pulls it in and kills it, 3 holds, 4 swims on.
class MegalodonState : public Component {
 public:
  enum class State { None, Step0, Step1, Step2, Step3, Step4 };

  // --- settings ---
  float magnitTime = 0.1f;   // seconds that the pull takes
  float minDistatance = 20;  // metres within which it bites
  Ref<SceneObject> carLink;  // in the mouth

  State state = State::None;
  bool active = false;
  Ref<SceneObject> target;
  BiteTimer myTimer;
  float curDist = 0;         // metres to the target
  float startMoveSpeed = 0;  // metres per second
  Ref<MegalodonMain> megalodonMain;
  Ref<MoveToPoint> moveToPoint;

  void ChangeCurrentState(State next);
  void StateActions(State current);

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void LockOn();
  void BiteWhenNear();
  void Pull();
  void Hold();
  void SwimOn();
};

// Starts the swimming clip of the animator beside it.
class FastOrSlowAnimation : public Component {
 public:
  enum class AnimationType { Slow, Fast };

  AnimationType animationType = AnimationType::Slow;

  void OnStarted() override;
  static void Describe(FieldTable& table);
};

// Hides the skin that the shark doesn't wear, among the children of its object.
class MegalodonSkinType : public Component {
 public:
  enum class SkinType { Mega, Mecha };

  SkinType skinType = SkinType::Mega;

  void OnStarted() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
