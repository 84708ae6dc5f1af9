/*
 * Turns the camera's movement between calls into a screen point, a speed and a blur factor. The
 * velocity is checked for leaps, smoothed, combined with the turning and projected ahead of the
 * camera. The last position is kept in the context, the rest of the history in the calculator.
 */
#include "rendering/post/radial_blur_focus.h"

#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "rendering/post/camera_context.h"
#include "rendering/post/post_processor_common_data.h"

namespace zr {

RadialBlurFocusPointCalculator::Focus RadialBlurFocusPointCalculator::CalcFocusPointAndSpeed(
    float dt, CameraContext& context, const PostProcessorCommonData& data) {
  constexpr float pausedTimeScale = 1e-5f, kmhPerMetrePerSecond = 3.6f;
  constexpr float velocityKept = 0.7f, turnKept = 0.8f;  // shares of the previous frame's values
  constexpr float turnScale = 5000;
  const Camera& camera = *context.camera;
  const Vec3 position = camera.Object().Position(), forward = camera.Object().Forward();
  const bool isPaused = Time::Scale() < pausedTimeScale;
  const Vec3 moved = position - context.cameraPrevPosition;
  // Also stored while disabled, so that switching on does not see the whole distance travelled as
  // one step.
  if (!enabled || !isPaused) context.cameraPrevPosition = position;
  if (!enabled) return {.center = {0.5f, 0.5f}};

  // A pause reuses the last velocity, which holds the focus and avoids dividing by dt.
  const Vec3 velocity = isPaused ? _cameraPrevVelocity : moved / dt;
  if (IsLeap(velocity, _cameraPrevVelocity) && !isPaused) {
    _cameraPrevVelocity = {};
    return {};
  }
  const Vec3 smoothed = Lerp(velocity, _cameraPrevVelocity, velocityKept);
  const Vec3 turn = Lerp((forward - _cameraPrevForward) * (dt * turnScale * data.radialBlurRotationInfluence),
                         _cameraPrevForwardDelta, turnKept);
  const Vec3 heading = camera.WorldToViewport(position + smoothed + turn);
  Focus focus{.center = {heading.x, heading.y}, .speed = Length(smoothed) * kmhPerMetrePerSecond};
  focus.deltaMult = SuppressLateralMovement(focus.center, data.lateralMovementSuppression);
  if (isPaused) return focus;

  _cameraPrevVelocity = velocity;
  _cameraPrevForward = forward;
  _cameraPrevForwardDelta = turn;
  return focus;
}

bool RadialBlurFocusPointCalculator::IsLeap(const Vec3& velocity, const Vec3& previous) {
  // From rest, a change above 10 m/s is a leap; from 20 m/s it takes more than about 36, the root
  // of 3 * 400 + 100.
  _prevLeap = !_prevLeap && LengthSquared(velocity - previous) > 3 * LengthSquared(previous) + 100;
  return _prevLeap;
}

float RadialBlurFocusPointCalculator::SuppressLateralMovement(Vec2& point, float suppression) {
  constexpr float middle = 0.5f, reach = 10;  // screens
  point = {Clamp(point.x, middle - reach, middle + reach), Clamp(point.y, middle - reach, middle + reach)};
  // At (1, 0.5) with a suppression of 2 the distance is 0.5 and the factor 0.5.
  return 1 / (Distance(point, Vec2{middle, middle}) * suppression + 1);
}

}  // namespace zr
