#pragma once

#include "foundation/objects/animation_steps.h"
#include "platform/maths/maths.h"

// The scripted steps of a GiantGator. Each lists its options in order: objects and the animator are a Ref, triggers a
// string_view, times seconds, and the car a Ref<Victim>, which is empty once the car has been wrecked.
namespace zr::gator_steps {

// Begins in its first frame, and moves in the later ones until its time is over.
class TimedStep : public animations::AnimationAbstract {
 public:
  bool IsFinished() const override { return _isFinished; }
  void Animate() override;

 protected:
  struct Span {
    float pause = 0, duration = 0;  // seconds
  };
  virtual Span Begin() = 0;  // an empty span finishes the step at once
  virtual void Move(float /*share*/) {}
  virtual void End() {}

  Vec3 _carPosition;  // these three as they were at the beginning
  Quat _carRotation, _headRotation;

 private:
  double _start = 0;    // game time
  float _duration = 0;  // seconds
  bool _hasBegun = false, _isFinished = false;
};

// Animator, trigger, head.
class AnimationIdleAppear : public TimedStep {
  Span Begin() override;
};

// Head, jaw, car, catch time.
class AnimationCatch : public TimedStep {
  Span Begin() override;
  void Move(float share) override;
};

// Animator, trigger, bite time, jaw, car, head, throw destination.
class AnimationBit : public TimedStep {
  Span Begin() override;
  void Move(float share) override;

  Quat _headTarget;
};

// Head, car, spit time, length, high point, throw destination.
class AnimationThrow : public TimedStep {
  Span Begin() override;
  void Move(float share) override;
  void End() override;

  Vec3 _target;
};

// Animator, trigger.
class AnimationHide : public TimedStep {
  Span Begin() override;
};

// A pointer to the notification, and the gator's object.
class AnimationSleep : public TimedStep {
  Span Begin() override;
};

}  // namespace zr::gator_steps
