/*
 * Lets collisions and abilities shake the chase camera without depending on the camera's own code.
 * Absent accepts the same requests and does nothing.
 */
#pragma once

#include "foundation/upward.h"
#include "platform/maths/maths.h"

namespace zr {

// Shakes are passed by reference, so this declaration is enough; whoever reads their fields needs
// the full type.
struct PlayerCameraShake;

// Shakes that collisions and abilities ask of the race's chase camera. Directions are 1 or -1.
class CameraShakes {
 public:
  virtual ~CameraShakes() = default;
  virtual void AddShake(const PlayerCameraShake& shake) = 0;
  virtual void AddLandingShake(const PlayerCameraShake& shake) = 0;
  virtual void AddJumpFailLandingShake(float direction, float carSpeedKmh) = 0;
  virtual void AddCameraShakeCollision(const Vec3& offset) = 0;
  virtual void AddCameraCarShakeCollision(float direction) = 0;
  virtual void AddCameraShakeWallCollision(float direction) = 0;

  class Absent;
};

// A new pure virtual function above needs an empty override here, or Absent can't be created.
class CameraShakes::Absent : public CameraShakes {
 public:
  void AddShake(const PlayerCameraShake&) override {}
  void AddLandingShake(const PlayerCameraShake&) override {}
  void AddJumpFailLandingShake(float, float) override {}
  void AddCameraShakeCollision(const Vec3&) override {}
  void AddCameraCarShakeCollision(float) override {}
  void AddCameraShakeWallCollision(float) override {}
};

}  // namespace zr
