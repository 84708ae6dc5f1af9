#pragma once

#include "foundation/upward.h"

namespace zr {

class SceneObject;

// Prepares freshly copied objects for drawing.
class ScenePreparation {
 public:
  class Absent;
  virtual ~ScenePreparation() = default;

  virtual void AddToInitialize(SceneObject& parent) = 0;  // queues the objects below it for instancing
  // To the object of every particle renderer on `root` and its active children.
  virtual void AddParticleSystemOptimizers(SceneObject& root) = 0;
};

class ScenePreparation::Absent : public ScenePreparation {
  void AddToInitialize(SceneObject&) override {}
  void AddParticleSystemOptimizers(SceneObject&) override {}
};

}  // namespace zr
