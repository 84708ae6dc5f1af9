#pragma once

#include "platform/scene/object.h"

namespace zr {

class Body;

// Stands on a box that marks a volume, such as water, in which thrown props fall differently.
class OverrideObstacleBehaviour : public Component {
 public:
  float gravityFactor = 1;
  float drag = 0, angularDrag = 0;  // shares of the speed lost per second

  static bool HaveInstances();
  static Ref<OverrideObstacleBehaviour> Check(const Collider& collider);  // the enabled one on its object
  void ApplyDrag(Body& prop) const;

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
