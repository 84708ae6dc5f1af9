/*
 * Plays the gator's movements as steps that are driven through Animate, once per frame. The first
 * call runs Begin, which notes the starting poses and returns the timing; later calls pass Move
 * the share of the time gone, and End closes the step. Steps that just fire a trigger or a
 * notification return an empty span and are over in that first call. The car can be wrecked
 * midway, so the steps ask the victim for it again before they move it.
 */
#include "race/creatures/gators/giant_gator_animations.h"

#include <utility>

#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/creatures/common/victim.h"

namespace zr::gator_steps {
namespace {

using Node = Ref<SceneObject>;

Node ObjectOf(Ref<Victim> car) { return *car ? Node(car->Car()->Object()) : Node(); }

}  // namespace

void TimedStep::Animate() {
  if (_isFinished) return;
  if (!std::exchange(_hasBegun, true)) {
    const Span span = Begin();
    _start = Time::Now() + span.pause;
    _duration = span.duration;
    _isFinished = span.duration <= 0;
  } else {
    // During a pause the share is clamped to 0, so Move already runs and holds the start pose: a
    // pause and a duration of 0.2 s each give 0 at 0.1 s, 0.5 at 0.3 s and the end after 0.4 s.
    // The duration can't be 0 here, as such a step has ended in its first frame.
    Move(Clamp01(static_cast<float>(Time::Now() - _start) / _duration));
    // By now Move has had a share of 1, so the end pose is reached exactly even when a frame
    // overshoots.
    _isFinished = _start + _duration < Time::Now();
  }
  if (_isFinished) End();
}

TimedStep::Span AnimationIdleAppear::Begin() {
  // The head still has the rotation that the last bite gave it, and no clip turns it back.
  Get<Node>(2)->SetLocalRotation({});
  Get<Ref<Animator>>(0)->SetTrigger(Get<std::string_view>(1));
  return {};
}

TimedStep::Span AnimationCatch::Begin() {
  const Node car = ObjectOf(Get<Ref<Victim>>(2));
  if (!car) return {};
  Get<Ref<Victim>>(2)->AttachTo(*Get<Node>(1));
  _carPosition = car->Position();
  _carRotation = car->Rotation();
  _headRotation = Get<Node>(0)->Rotation();
  return {.duration = Get<float>(3)};
}

void AnimationCatch::Move(float share) {
  SceneObject &head = *Get<Node>(0), &jaw = *Get<Node>(1);
  // Flattened, so that the head turns sideways to the car without tipping up or down.
  const Quat towardsCar = Quat::LookAlong(ProjectOnPlane(_carPosition - head.Position(), Vec3::Up()));
  head.SetRotation(Lerp(_headRotation, towardsCar, share));
  if (const Node car = ObjectOf(Get<Ref<Victim>>(2)))
    car->SetPose(Lerp(_carPosition, jaw.Position(), share), Lerp(_carRotation, jaw.Rotation(), share));
}

TimedStep::Span AnimationBit::Begin() {
  Get<Ref<Animator>>(0)->SetTrigger(Get<std::string_view>(1));
  if (const Node car = ObjectOf(Get<Ref<Victim>>(4))) {
    Get<Ref<Victim>>(4)->AttachTo(*Get<Node>(3));  // a catch shorter than a frame has not done so
    car->SetLocalPosition({});
  }
  const SceneObject& head = *Get<Node>(5);
  _headRotation = head.Rotation();
  _headTarget = Quat::LookAlong(Get<Node>(6)->Position() - head.Position(), head.Up());
  return {.duration = Get<float>(2)};
}

void AnimationBit::Move(float share) {
  if (const Node car = ObjectOf(Get<Ref<Victim>>(4))) car->SetLocalPose({}, {});
  Get<Node>(5)->SetRotation(Slerp(_headRotation, _headTarget, share));
}

TimedStep::Span AnimationThrow::Begin() {
  const SceneObject& destination = *Get<Node>(5);
  _target = destination.Position() + destination.Up();
  if (const Node car = ObjectOf(Get<Ref<Victim>>(1))) {
    _carPosition = car->Position();
    _carRotation = car->Rotation();
  }
  return {Get<float>(2), Get<float>(2)};
}

void AnimationThrow::Move(float share) {
  // The root makes the spit fast at first and slower later: a quarter of the time covers half of
  // the way.
  const float way = std::sqrt(share);
  if (const Node car = ObjectOf(Get<Ref<Victim>>(1)))
    car->SetPose(Lerp(_carPosition, _target, way), Lerp(_carRotation, Get<Node>(5)->Rotation(), way));
}

void AnimationThrow::End() { Get<Ref<Victim>>(1)->Release(); }

TimedStep::Span AnimationHide::Begin() {
  Get<Ref<Animator>>(0)->SetTrigger(Get<std::string_view>(1));
  return {};
}

TimedStep::Span AnimationSleep::Begin() {
  Get<Notification<SceneObject&>*>(0)->SafetyInvoke(*Get<Node>(1));
  return {};
}

}  // namespace zr::gator_steps
