/*
 * Turns a ring of car stands by choosing the moment of one animation that moves their locators.
 * While enabled it listens to the touch area: a drag changes _angle through SetAngle, and its end
 * picks a whole step that Snap glides to. RotateToCar uses the same Snap, so it too ends with
 * onRotationStop, though only a drag raises onRotationStart here.
 */
#include "ui/screens/garage/gestures/garage_platforms_mover.h"

#include "graphics/cameras/menu/screen_coefficient.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "ui/screens/garage/gestures/garage_ui_platform_mover.h"

namespace zr {

template struct Registered<GaragePlatformsMover>;

void GaragePlatformsMover::SetIsEnabled(bool isEnabled) {
  const Ref<GarageUIPlatformMover> area = GarageUIPlatformMover::Instance();
  // A repeated call with the same value stops here, so the handlers are not added twice.
  if (std::exchange(_isEnabled, isEnabled) == isEnabled || !area) return;
  const auto connect = [&](auto& gesture, auto handler) {
    isEnabled ? gesture.Add(this, handler) : gesture.Remove(this, handler);
  };
  connect(area->startDrag, &GaragePlatformsMover::OnStartDrag);
  connect(area->inDrag, &GaragePlatformsMover::OnInDrag);
  connect(area->endDrag, &GaragePlatformsMover::OnEndDrag);
}

int GaragePlatformsMover::Index() const {
  const int count = int(_targets.size());
  // Positive angles count backwards through the targets. With three targets and a step of 1/3, an
  // angle of -1/3 gives 1 and +1/3 gives 3 - 1 = 2. The list must not be empty, as its size is the
  // divisor.
  const int steps = std::abs(RoundToInt(_angle / _angleStep) % count);
  return _angle > 0 ? (count - steps) % count : steps;
}

void GaragePlatformsMover::RotateToCar(int index) {
  if (index == Index()) return;
  // Whole turns are dropped and the start is brought into (-1, 0], the range in which target i
  // lies at -i steps.
  float start = std::fmod(_angle, 1.0f);
  if (start > 0) start -= 1;
  float end = float(-index) * _angleStep;
  // Over half a turn, the other way round is shorter. From 0 to index 2 with a step of 1/3, the
  // end is -2/3 and the way 2/3, so it goes to +1/3 instead, where Index() is also 2.
  if (const float way = std::fabs(start - end); way > 0.5f)
    end = end > start ? start - (1 - way) : start + (1 - way);
  Snap(start, end, _snapDuration);
}

void GaragePlatformsMover::SetActiveBackCars(bool shown, bool instant) {
  // Only the first three targets take part, and at() throws if there are fewer.
  constexpr int nearTargets = 3;
  std::vector<TargetAnglePair*> back;
  for (int i = 0; i < nearTargets; i++)
    if (i != Index()) back.push_back(&_targets.at(size_t(i)));
  const bool isFirstOnTheRight = back[0]->locator->Position().x > back[1]->locator->Position().x;
  // The animator is off while the cars are slid aside, as it moves the same locators; it comes
  // back when the last tween of showing them is complete.
  if (!shown) _animator->SetEnabled(false);
  for (size_t i = 0; i < _backCarsTween.size(); i++) {
    const Ref<SceneObject> locator = back[i]->locator;
    const Vec3 from = locator->LocalPosition();
    if (!shown) back[i]->positionX = from.x;
    const float outside = (i == 0) == isFirstOnTheRight ? _carHidePosition : -_carHidePosition;
    _backCarsTween[i].Kill();
    _backCarsTween[i] = Tween::Run(this, from.x, shown ? back[i]->positionX : outside,
                                   instant ? 0 : _carHideDuration, [locator, from](float x) {
                                     locator->SetLocalPosition({x, from.y, from.z});
                                   });
  }
  if (shown) _backCarsTween.back().OnComplete([this] { _animator->SetEnabled(true); });
}

Ref<Animator> GaragePlatformsMover::GetCurrentAnimatePlatform() const {
  return _targets[size_t(Index())].locator->Get<Animator>();
}

Vec3 GaragePlatformsMover::GetCarSize() const {
  return _targets[size_t(Index())].transform->GetInChildren<CarController>(true)->CarSize().extents;
}

void GaragePlatformsMover::OnEnabled() {
  for (const TargetAnglePair& target : _targets) {
    // The stand goes under its locator, so that the animation carries it along.
    target.transform->SetPosition(target.locator->Position());
    target.transform->SetParent(target.locator);
  }
  SetAngle(_angle);
}

void GaragePlatformsMover::OnStartDrag(const PointerEvent&) {
  _snapTween.Kill();
  _dragStartTime = Time::Now();
  onRotationStart.SafetyInvoke();
}

void GaragePlatformsMover::OnInDrag(const PointerEvent& event) {
  const float turn = event.delta.x / float(Screen::Width()) * (_dragSpeedCoef / ScreenCoefficient());
  if ((turn < 0 && disableMoveLeft) || (turn > 0 && disableMoveRight)) return;
  SetAngle(_angle - turn);
}

void GaragePlatformsMover::OnEndDrag(const PointerEvent& event) {
  const Swipe swipe = Swipe::Of(event, _dragStartTime);
  const float steps = _angle / _angleStep;
  // A drag that is both short and slow falls back to the nearest step.
  if (std::fabs(swipe.length) < _minDragLength / ScreenCoefficient() &&
      std::fabs(swipe.speed) < _minSpeed / ScreenCoefficient())
    return Snap(_angle, Round(steps) * _angleStep, _snapDuration);
  // From 1.3 steps, a swipe to the left at 5 widths per second goes to 2 + Round(5 / 4) = 3. That
  // is 1.7 steps away, so at 0.4 s a step it takes 0.68 s.
  const float nextStep = swipe.speed > 0 ? std::ceil(steps) : std::floor(steps);
  const float target = (nextStep + Round(swipe.speed / _dragSpeedToSnap)) * _angleStep;
  Snap(_angle, target, std::fabs(_angle - target) / _angleStep * _snapDuration);
}

void GaragePlatformsMover::Snap(float start, float end, float seconds) {
  _snapTween.Kill();
  _snapTween = Tween::Run(this, start, end, seconds, [this](float angle) {
                 SetAngle(angle);
               }).OnComplete([this] { onRotationStop.SafetyInvoke(); });
}

void GaragePlatformsMover::SetAngle(float angle) {
  _angle = angle;
  // _angle itself is not wrapped, so a snap can run across 0; only the animation's time is, and
  // -0.25 plays at 0.75.
  _animator->Play(_animationName, Repeat(angle, 1));
}

void GaragePlatformsMover::TargetAnglePair::Describe(FieldTable& table) {
  using T = TargetAnglePair;
  table.Field("locator", &T::locator).Field("transform", &T::transform).Field("angle", &T::angle);
}

void GaragePlatformsMover::Describe(FieldTable& table) {
  using T = GaragePlatformsMover;
  table.Field("targets", &T::_targets)
      .Field("animator", &T::_animator)
      .Field("animationName", &T::_animationName);
  table.Field("angleStep", &T::_angleStep).Field("dragSpeedCoef", &T::_dragSpeedCoef);
  table.Field("dragSpeedToSnap", &T::_dragSpeedToSnap).Field("minDragLength", &T::_minDragLength);
  table.Field("minSpeed", &T::_minSpeed).Field("snapDuration", &T::_snapDuration);
  table.Field("carHideDuration", &T::_carHideDuration).Field("carHidePosition", &T::_carHidePosition);
}

}  // namespace zr
