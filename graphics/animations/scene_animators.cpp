#include "graphics/animations/scene_animators.h"

#include "foundation/text/text.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"

namespace zr {

template struct Registered<DragonAnimation>;
template struct Registered<ObjectMover>;

// The triggers are the members' names in lower case.
void DragonAnimation::SetAnimation(int num) {
  if (num < 0 || num > int(CurrentAnimationIs::Path_05)) return;
  Get<Animator>()->SetTrigger(ToLower(ToText(CurrentAnimationIs(num))));
}

void DragonAnimation::Describe(FieldTable& table) {
  table.Field("currentAnimationIs", &DragonAnimation::currentAnimationIs);
}

// Each frame's own length counts: the frame in which an object wakes is usually the long one of a scene load.
void ObjectMover::OnFrame() {
  const Quat rotation = Object().Rotation();
  Object().SetPose(Object().Position() + rotation * (_movementSpeedMps * Time::Delta()),
                   Normalized(rotation * Quat::Euler(_rotationSpeedDps * Time::Delta())));
}

void ObjectMover::Describe(FieldTable& table) {
  table.Field("movementSpeedMps", &ObjectMover::_movementSpeedMps);
  table.Field("rotationSpeedDps", &ObjectMover::_rotationSpeedDps);
}

}  // namespace zr
