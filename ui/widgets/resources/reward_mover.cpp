/*
 * Flies an icon along a cubic Bezier curve and hands it back to its pool. MoveTo places the icon,
 * stores the callback and starts Move, which steps once a frame until the icon lands or the flight
 * is cut short. Deactivating and disabling both lead to Finish, which empties the callback before
 * running it.
 */
#include "ui/widgets/resources/reward_mover.h"

#include <utility>

#include "foundation/maths/math_utils.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/canvas/canvas.h"
#include "platform/maths/random.h"

namespace zr {

template struct Registered<RewardMover>;

void RewardMover::MoveTo(SceneObject& from, SceneObject& to, std::function<void()> onFinish) {
  SetPositions(from, to);
  Object().SetPosition(_start);
  _onFinish = std::move(onFinish);
  // An earlier flight has to end first, or two coroutines would move the same icon.
  _flight.Stop();
  _flight = CoroutineStarter::StartCoroutine(Move(this));
}

void RewardMover::SetPositions(SceneObject& from, SceneObject& to) {
  _to = to;
  _p1 = _start = from.Position();
  _p2 = to.Position();
  // The longer axis sets the swing. From (0, 0) to (300, 100) both control points get height 50,
  // and WithUp shifts each sideways by -600 to 300, the other style by -75 to 75.
  const float distance = std::max(std::abs(_p2.x - _p1.x), std::abs(_p2.y - _p1.y));
  _p1.y = _p2.y = (_p1.y + _p2.y) / 2;
  const Vec2 swing = distance * (_style == Style::WithUp ? Vec2{-2, 1} : Vec2{-0.25f, 0.25f});
  for (Vec3* point : {&_p1, &_p2}) point->x += Random::Shared().Range(swing.x, swing.y);
}

// Runs on the shared host, so that an icon whose screen is hidden still returns to its pool.
Routine RewardMover::Move(Ref<RewardMover> self) {
  const auto vary = [](float value) { return value * Random::Shared().Range(0.85f, 1.15f); };
  const float acceleration = vary(self->_acceleration), speed = vary(self->_speed);
  const double began = Time::Now();
  for (float progress = 0; progress < 1 && self->_to && self->Object().IsActiveInHierarchy();) {
    const auto t = float(Time::Now() - began);
    // Distance under constant acceleration: with speed and acceleration both 1, half a second
    // gives 0.5 + 0.125 = 0.625 of the way. The clamp makes the last step land exactly on the
    // goal.
    progress = Clamp01(speed * t + acceleration * t * t / 2);
    SceneObject& icon = self->Object();
    // The goal's position is read anew each frame, so the end of the curve follows a goal that
    // moves, while the control points stay.
    icon.SetPosition(
        CalculateBezierPoint(progress, self->_start, self->_p1, self->_p2, self->_to->Position()));
    icon.SetLocalScale(Vec3::One() * CalculateBezierPoint(progress, self->_scaleFrom, self->_scaleP1,
                                                          self->_scaleP2, self->_scaleTo));
    icon.SetLocalRotation(icon.LocalRotation() * Quat::Euler(0, 0, self->_rotationSpeed * Time::Delta()));
    co_await NextFrame();
    // The icon may have been destroyed during the wait, and the loop condition would then read
    // through an empty reference.
    if (!self) co_return;
  }
  SceneObjectPool::Destroy(self);
}

void RewardMover::Deactivate() {
  Finish();
  if (const Ref<SceneObjectPool> pool = SceneObjectPool::Instance())
    Object().SetParent(pool->Object(), false);
  Object().SetActive(false);
}

void RewardMover::Finish() {
  if (const Ref<Canvas> canvas = Get<Canvas>()) canvas->overrideSorting = false;
  // Emptied before the call, so a callback that leads back here can't run twice.
  if (const auto onFinish = std::exchange(_onFinish, {})) onFinish();
}

void RewardMover::Describe(FieldTable& table) {
  table.Field("style", &RewardMover::_style);
  table.Field("speed", &RewardMover::_speed);
  table.Field("acceleration", &RewardMover::_acceleration);
  table.Field("rotationSpeed", &RewardMover::_rotationSpeed);
  table.Field("scaleFrom", &RewardMover::_scaleFrom);
  table.Field("scaleP1", &RewardMover::_scaleP1);
  table.Field("scaleP2", &RewardMover::_scaleP2);
  table.Field("scaleTo", &RewardMover::_scaleTo);
}

}  // namespace zr
