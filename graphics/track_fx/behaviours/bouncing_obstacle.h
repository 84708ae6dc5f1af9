#pragma once

#include "platform/scene/object.h"

namespace zr {

class Body;

// A loose thing that hops whenever it touches something, each time less than before. It regains its strength whenever it
// is enabled, since the thing may be pooled.
class BouncingObstacle : public Component {
 public:
  Ref<Body> rigidbody;           // its object's when not set
  float maxForce = 0;            // newtons
  float forceConsumption = 0;    // newtons that each bounce uses up
  Ref<SceneObject> collisionFx;  // shown while it slides or rolls
  float minSqrVelocityVfx = 0;   // the square of the speed from which on

  float Force() const { return _force; }  // of the next bounce

  void OnEnabled() override;
  void OnContactBegin(const Contact&) override;
  void OnContactStay(const Contact&) override;
  void OnContactEnd(const Contact&) override;
  static void Describe(FieldTable& table);

 private:
  float _force = 0;
};

}  // namespace zr
