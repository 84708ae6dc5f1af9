#pragma once

#include "foundation/upward.h"
#include "platform/maths/maths.h"

namespace zr {

// The cameras that show the grid before the start.
class StartCameras {
 public:
  class Absent;
  virtual ~StartCameras() = default;

  // Nothing unless the current camera flies around.
  virtual void SetFlyAroundPosition(const Vec3& position) = 0;
  virtual void SkipStaticTeamFlyAround() = 0;
  virtual bool IsCountdownCamera() const = 0;  // the current one
};

class StartCameras::Absent : public StartCameras {
  void SetFlyAroundPosition(const Vec3&) override {}
  void SkipStaticTeamFlyAround() override {}
  bool IsCountdownCamera() const override { return false; }
};

}  // namespace zr
