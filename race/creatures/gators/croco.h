#pragma once

#include <optional>

#include "race/creatures/common/bite.h"

// The gator that turns its head after a car and drags it into its mouth. Its three components stand on one object, with
// its animator.
namespace zr {

class Animator;
class CrocoState;

// Its bite. It takes no other car while it drags one.
class CrocoMain : public BitingCreature {
 public:
  static inline Notification<Participant&> onDestructedByGator;

  Ref<CrocoState> crocoState;

  void OnBiteVolume1Enter(CarController& car) override;
  void OnCarDestroyed(CarController& car) override { ReportRacer(onDestructedByGator, car); }

  void OnCreated() override;
};

// Turns a bone towards a target, on top of what the clips do. The snout points along the bone's -x, and its y points down.
class CrocoLook : public Component {
 public:
  Ref<SceneObject> bone;
  Vec3 offset{0, 90, 15};  // degrees

  float weight = 0;  // 0..1
  Ref<SceneObject> target;

  Vec3 LookDirection(const SceneObject& to) { return _dir = to.Position() - bone->Position(); }
  Quat XLookRotation(const Vec3& direction) const;

  void OnFrame() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  Vec3 _dir;
  std::optional<Quat> _unturned;  // the bone's local rotation, while it is turned
};

// Its steps: 1 to 3 open the jaws, turn the head and close them, 4 and 5 drag the car in and kill it, 6 to 9 relax.
class CrocoState : public Component {
 public:
  enum class State { Step0, Step1, Step2, Step3, Step4, Step5, Step6, Step7, Step8, Step9, Step10 };

  // --- settings ---
  BiteTimer myTimer;
  Ref<SceneObject>
      carLink;  // in the mouth; has to lie over the road, because a car that escapes is left there

  State state = State::Step0;
  bool inAction = false;
  Ref<SceneObject> target;

  bool IsDragging() const { return state == State::Step4 || state == State::Step5; }
  void ChangeCurrentState(State next);
  void StateActions(State current);
  void Step0();
  void Step10() {}
  void CreatHeperPoint();

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Step1();
  void Step2();
  void Step3();
  void Step4();
  void Step5();
  void Step6();
  void Step7() { ChangeCurrentState(State::Step8); }
  void Step8() { ChangeCurrentState(State::Step9); }
  void Step9();
  void LookBack();
  void ResetTimers();

  Ref<CrocoMain> _crocoMain;
  Ref<CrocoLook> _crocoLook;
  Ref<Animator> _animator;
  Vec3 _startPosition, _endPosition;  // of the look-back point
  Ref<SceneObject> _pointForLookBack;
};

}  // namespace zr
