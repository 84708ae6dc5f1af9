/*
 * Holds three independent components that set rotations: one writes the same rotation again in
 * each frame, one turns its object once at the start, and one copies a car's rotation on touch,
 * using its collider's enabled state as the memory of whether that has happened.
 */
#include "graphics/track_fx/behaviours/rotations.h"

#include <utility>

#include "platform/maths/random.h"
#include "platform/physics/physics.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

template struct Registered<PreserveRotationAfterEnabled>;
template struct Registered<SetRandomRotationOnStart>;
template struct Registered<SetRotationOnCarCollision>;

void PreserveRotationAfterEnabled::OnFrame() {
  // The exchange sets the flag and returns its old value, so the rotation is read in one frame and
  // then kept until OnEnabled clears the flag.
  if (!std::exchange(_isInitialized, true)) _initialRotation = Object().Rotation();
  Object().SetRotation(_initialRotation);
}

void SetRandomRotationOnStart::OnStarted() {
  SceneObject& turned = transform ? *transform : Object();
  // One draw scales the whole axis: (0, 1, 0) and a draw of 90 give 90 degrees about y.
  turned.SetLocalRotation(turned.LocalRotation() * Quat::Euler(axis * Random::Shared().Range(0.0f, 360.0f)));
}

void SetRandomRotationOnStart::Describe(FieldTable& table) {
  table.Field("_axis", &SetRandomRotationOnStart::axis)
      .Field("_transform", &SetRandomRotationOnStart::transform);
}

void SetRotationOnCarCollision::OnEnabled() {
  if (!collider) collider = Get<Collider>();
  collider->SetEnabled(true);
}

void SetRotationOnCarCollision::OnTriggerEnter(Collider& other) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(other);
  if (!car || !collider->IsEnabled()) return;
  target->SetRotation(car->Object().Rotation());
  // Makes later touches return early above, until OnEnabled switches the collider on again.
  collider->SetEnabled(false);
}

void SetRotationOnCarCollision::OnContactBegin(const Contact& contact) {
  if (contact.other) OnTriggerEnter(*contact.other);
}

void SetRotationOnCarCollision::Describe(FieldTable& table) {
  table.Field("_target", &SetRotationOnCarCollision::target)
      .Field("_collider", &SetRotationOnCarCollision::collider);
}

}  // namespace zr
