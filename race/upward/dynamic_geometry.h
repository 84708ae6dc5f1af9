#pragma once

#include "foundation/upward.h"

namespace zr {

class SceneObject;

// The batches in which small moving objects are drawn, answered by whoever builds them.
class DynamicGeometry {
 public:
  class Absent;
  virtual ~DynamicGeometry() = default;

  // For an object that was made after its scene was loaded.
  virtual void AddToInitialize(SceneObject& object) = 0;
};

class DynamicGeometry::Absent : public DynamicGeometry {
  void AddToInitialize(SceneObject&) override {}
};

}  // namespace zr
