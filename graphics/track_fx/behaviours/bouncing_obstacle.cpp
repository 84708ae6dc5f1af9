/*
 * Pushes a body up and back when a contact begins, with a force that shrinks from bounce to
 * bounce, and shows an effect while a contact lasts and the body moves fast enough.
 */
#include "graphics/track_fx/behaviours/bouncing_obstacle.h"

#include "platform/physics/physics.h"

namespace zr {

template struct Registered<BouncingObstacle>;

void BouncingObstacle::OnEnabled() {
  if (!rigidbody) rigidbody = Get<Body>();
  _force = maxForce;
  if (collisionFx) collisionFx->SetActive(false);
}

void BouncingObstacle::OnContactBegin(const Contact&) {
  rigidbody->Add(Vec3{0, 1, -0.5f} * _force);
  // Reduced after the push, so the first bounce gets the whole maxForce: with 10 and a consumption
  // of 4 the pushes are 10, 6, 2 and then 0.
  _force = Clamp(_force - forceConsumption, 0, maxForce);
}

void BouncingObstacle::OnContactStay(const Contact&) {
  if (collisionFx) collisionFx->SetActive(LengthSquared(rigidbody->Velocity()) > minSqrVelocityVfx);
}

void BouncingObstacle::OnContactEnd(const Contact&) {
  if (collisionFx) collisionFx->SetActive(false);
}

void BouncingObstacle::Describe(FieldTable& table) {
  using B = BouncingObstacle;
  table.Field("_rigidbody", &B::rigidbody).Field("_maxForce", &B::maxForce);
  table.Field("_forceConsumption", &B::forceConsumption).Field("_collisionFx", &B::collisionFx);
  table.Field("_minSqrVelocityVfx", &B::minSqrVelocityVfx);
}

}  // namespace zr
