#pragma once

#include "foundation/upward.h"

namespace zr {

class Camera;

// The cameras for which equal objects are gathered into batches.
class InstancingCameras {
 public:
  class Absent;
  virtual ~InstancingCameras() = default;

  virtual void AddCamera(Camera& camera) = 0;
  virtual void RemoveCamera(Camera& camera) = 0;
};

class InstancingCameras::Absent : public InstancingCameras {
  void AddCamera(Camera&) override {}
  void RemoveCamera(Camera&) override {}
};

}  // namespace zr
