#pragma once

#include "foundation/upward.h"

namespace zr {

// The fog that the garage screen's camera state lays over the scene.
class GarageFog {
 public:
  class Absent;
  virtual ~GarageFog() = default;

  virtual void ClearFogOfMainCamera() = 0;
};

class GarageFog::Absent : public GarageFog {
  void ClearFogOfMainCamera() override {}
};

}  // namespace zr
