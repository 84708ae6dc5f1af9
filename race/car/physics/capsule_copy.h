#pragma once

#include "platform/physics/physics.h"

namespace zr {

// Gives a car's double in another physics scene the shape, the material and the layer of one of its capsules.
inline void CopyCapsuleShape(const CapsuleCollider& from, CapsuleCollider& to) {
  to.center = from.center;
  to.radius = from.radius;
  to.height = from.height;
  to.axis = from.axis;
  to.material = from.material;
  to.Object().layer = from.Object().layer;
  to.Rebuild();
}

}  // namespace zr
