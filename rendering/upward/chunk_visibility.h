#pragma once

#include "foundation/upward.h"
#include "platform/maths/maths.h"

namespace zr {

// Hides the pieces of a track that are far from the camera.
class SceneChunks {
 public:
  class Absent;
  virtual ~SceneChunks() = default;

  virtual void UpdateVisibility(const Vec3& cameraPosition) = 0;
  virtual void Reset() = 0;  // shows them all
};

class SceneChunks::Absent : public SceneChunks {
  void UpdateVisibility(const Vec3&) override {}
  void Reset() override {}
};

}  // namespace zr
