#pragma once

#include "platform/maths/maths.h"

namespace zr {

struct CameraContext;
struct PostProcessorCommonData;

// Finds where the camera is heading on the screen, which is where the speed blur radiates from, and how fast it
// moves. A sudden jump, such as a cut or a teleport, counts as no movement.
class RadialBlurFocusPointCalculator {
 public:
  struct Focus {
    Vec2 center;          // in the viewport, 0..1; not set after a jump
    float speed = 0;      // km/h
    float deltaMult = 1;  // weakens the blur while the centre lies away from the middle of the screen
  };

  bool enabled = true;  // while off, the camera counts as standing still

  Focus CalcFocusPointAndSpeed(float dt, CameraContext& context, const PostProcessorCommonData& data);
  bool IsLeap(const Vec3& velocity, const Vec3& previous);               // never twice in a row
  static float SuppressLateralMovement(Vec2& point, float suppression);  // also clamps the point

 private:
  bool _prevLeap = false;
  Vec3 _cameraPrevForward, _cameraPrevForwardDelta;
  Vec3 _cameraPrevVelocity;  // metres per second
};

}  // namespace zr
