/*
 * Works out a camera pose that leaves the chase camera, swings round two objects and follows a
 * curve back. Start stores the targets and settings and asks for slow motion; Process then has to
 * run each frame with the chase pose, after which Position, Rotation and Colorize give the result.
 * One clock in real seconds drives the pose and the tint, each through its own curve.
 */
#include "graphics/cameras/slo_mo_rotation.h"

#include "foundation/time/slomo_manager.h"
#include "graphics/cameras/car_camera.h"

namespace zr {

template struct Registered<PlayerCameraSloMoRotation>;

// The settings must not be null. A start during a running effect replaces its targets and begins
// again from 0.
void SloMoRotation::Start(SceneObject& main, SceneObject& secondary,
                          std::shared_ptr<PlayerCameraSloMoRotation> settings) {
  _targetMain = main;
  _targetSecondary = secondary;
  _settings = std::move(settings);
  _effectTime = 0;
  // Without a manager the camera still swings, only at the usual speed of the game.
  if (const Ref<SloMoManager> slowMotion = SloMoManager::Instance())
    slowMotion->SetAndResetAsync(*this, _settings->effectDuration, _settings->timeScale);
  _isActive = true;
}

void SloMoRotation::Process(float dt, const Quat& basicRotation, const Vec3& basicPosition) {
  if (!_isActive) return;
  _effectTime += dt;
  // The chase pose is the fallback: if a target is gone, the method leaves with it in place and
  // the picture doesn't keep a stale view.
  _effectPosition = basicPosition;
  _effectRotation = basicRotation;
  const bool hasTargets = _targetMain && _targetSecondary;
  // The frame that reaches the duration still gets a blended pose below, though the effect already
  // counts as over.
  _isActive = hasTargets && _effectTime < _settings->effectDuration;
  if (!hasTargets) return;

  const Vec3 center = Center(), up = _targetMain->Up();
  const float share = _settings->GetInterpolationFactor(_effectTime);
  // The direction from the main object to the secondary one, flattened against the main object's
  // up, so a difference in height doesn't change the pitch.
  const Vec3 level =
      Normalized(ProjectOnPlane(Normalized(_targetSecondary->Position() - _targetMain->Position()), up));
  const Vec3 side = Cross(up, level);
  // Tilts the view downwards, which puts the viewpoint above the centre. At 30 degrees and 15 m it
  // lies 7.5 m up and about 13 m back from the centre, on the side away from the secondary object.
  const Vec3 view = Quat::AngleAxis(_settings->desiredViewPitchAngle, side) * level;
  _effectPosition =
      InterpolatePosition(basicPosition, center - view * _settings->desiredViewDistance, center, share);
  // Aims from the blended position, not from the final viewpoint, so the centre is the target all
  // along the swing.
  _effectRotation =
      Slerp(basicRotation, Quat::LookAlong(Normalized(center - _effectPosition), Cross(view, side)), share);
}

Vec3 SloMoRotation::Center() const {
  using enum PlayerCameraSloMoRotation::Target;
  switch (_settings->rotationTarget) {
    case Main: return _targetMain->Position();
    case Secondary: return _targetSecondary->Position();
    case Average: return (_targetMain->Position() + _targetSecondary->Position()) / 2;
  }
  return {};
}

// Blends direction and distance from the centre separately, so the camera goes round the centre
// and doesn't cut past it. From 6 m to 15 m, a share of 0.5 gives 10.5 m; a curve that overshoots
// to 1.1 gives 15.9 m.
Vec3 SloMoRotation::InterpolatePosition(const Vec3& from, const Vec3& to, const Vec3& center,
                                        float share) const {
  using enum PlayerCameraSloMoRotation::Axis;
  using enum PlayerCameraSloMoRotation::Method;
  const Vec3 a = Normalized(from - center), b = Normalized(to - center);
  const Vec3 axis = _settings->rotationAxis == Main        ? _targetMain->Up()
                    : _settings->rotationAxis == Secondary ? _targetSecondary->Up()
                                                           : Cross(b, a);
  Vec3 direction;
  switch (_settings->rotationMethod) {
    case MethodA: direction = Quat::AngleAxis(share * SignedAngle(a, b, axis), axis) * a; break;
    case MethodB: direction = SlerpDirection(a, b, share); break;
    // The chord is divided evenly, not the angle: for directions 90 degrees apart, a share of 0.25
    // turns about 18 degrees, where the great circle gives 22.5.
    case MethodC: direction = Normalized(Lerp(a, b, share)); break;
  }
  return center + direction * LerpUnclamped(Distance(from, center), Distance(to, center), share);
}

Color SloMoRotation::Colorize(const Color& usual) const {
  if (!_isActive) return usual;
  return Lerp(usual, _settings->colorize, _settings->GetColorizationFactor(_effectTime));
}

void PlayerCameraSloMoRotation::Describe(FieldTable& table) {
  using T = PlayerCameraSloMoRotation;
  table.Field("effectDuration", &T::effectDuration);
  table.Field("timeScale", &T::timeScale);
  table.Field("desiredViewPitchAngle", &T::desiredViewPitchAngle);
  table.Field("desiredViewDistance", &T::desiredViewDistance);
  table.Field("viewSwitchFactor", &T::viewSwitchFactor);
  table.Field("colorize", &T::colorize);
  table.Field("colorizeSwitchFactor", &T::colorizeSwitchFactor);
  table.Field("rotationTarget", &T::rotationTarget);
  table.Field("rotationAxis", &T::rotationAxis);
  table.Field("rotationMethod", &T::rotationMethod);
}

}  // namespace zr
