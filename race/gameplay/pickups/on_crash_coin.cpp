/*
 * Takes a crash coin from its flight to rest on the road. Enabling resets what the last use left
 * behind, each contact with the road spends one bounce, and the last bounce starts a short turn
 * that lays the coin along the road. The frame update carries that turn on, opens the trigger
 * after a second and gives the coin back to its pool when its time is over.
 */
#include "race/gameplay/pickups/on_crash_coin.h"

#include "foundation/objects/object_extensions.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/gameplay/pickups/on_crash_coins_pool.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/track/road.h"

namespace zr {

Body& OnCrashCoin::Rigidbody() const { return *Get<Body>(); }
PowerUp& OnCrashCoin::Coin() const { return *Object().GetInChildren<PowerUp>(true); }

void OnCrashCoin::OnEnabled() {
  Coin().isDynamic = true;
  SetActiveSafe(shadow, false);
  // Undoes the lock on its position that settling left; it may turn only about the vertical.
  Rigidbody().SetFreeAxes(Vec3::One(), Vec3::Up());
  Object().SetRotation({});
  triggerCollider->SetEnabled(false);
  _enabledAt = Time::Now();
  _currentBounceCount = 0;
  _isAdjustingToRoadActive = false;
}

void OnCrashCoin::OnFrame() {
  constexpr float enableTriggerAfterTime = 1;  // seconds
  const double age = Time::Now() - _enabledAt;
  // Releasing switches the coin off, so nothing more is done in this frame.
  if (age > disableAfterTime) return OnCrashCoinsPool::Instance()->ReleaseCoin(Object());
  if (age > enableTriggerAfterTime) triggerCollider->SetEnabled(true);
  if (_isAdjustingToRoadActive) OnAdjustToRoad(Time::Delta());
}

void OnCrashCoin::OnContactBegin(const Contact& contact) {
  const Vec3 normal = contact.points[0].normal;
  if (contact.other->Object().layer == Road::Layer() && _currentBounceCount < bounceCount) {
    SetActiveSafe(shadow, true);
    // The count rises before the division, so the divisor starts at 1: with a force of 8 the three
    // bounces get 8, 4 and about 2.7.
    Rigidbody().Add(normal * (maxBounceForce / static_cast<float>(++_currentBounceCount)),
                    Body::Push::Impulse);
  }
  if (_currentBounceCount == bounceCount) StartAdjustToRoad(normal);
}

void OnCrashCoin::StartAdjustToRoad(const Vec3& roadNormal) {
  _isAdjustingToRoadActive = true;
  _adjustingProgress = 0;
  _startRotation = Object().Rotation();
  // On a flat road this points sideways. A normal parallel to forward gives a zero vector, and up
  // takes its place.
  const Vec3 side = Cross(roadNormal, Vec3::Forward());
  _rotationOnRoad =
      Quat::LookAlong(Normalized(side) == Vec3() ? Cross(roadNormal, Vec3::Up()) : side, roadNormal);
}

// The end is tested before the progress grows, so the last turn is still applied. With frames of
// 0.1 s progress goes to 0.5, then 1, and the third call pins the coin in place.
void OnCrashCoin::OnAdjustToRoad(float dt) {
  constexpr float adjustingToRoadSpeed = 5;  // per second
  if (_adjustingProgress >= 1) {
    Rigidbody().SetFreeAxes({}, Vec3::Up());
    Coin().isDynamic = _isAdjustingToRoadActive = false;
    return;
  }
  _adjustingProgress += dt * adjustingToRoadSpeed;
  Quat rotation = Slerp(_startRotation, _rotationOnRoad, _adjustingProgress);
  rotation.y = Object().Rotation().y;  // it goes on turning about the vertical
  // Replacing one component breaks the unit length that a rotation needs.
  Object().SetRotation(Normalized(rotation));
}

void OnCrashCoin::Describe(FieldTable& table) {
  table.Field("triggerCollider", &OnCrashCoin::triggerCollider).Field("shadow", &OnCrashCoin::shadow);
  table.Field("disableAfterTime", &OnCrashCoin::disableAfterTime)
      .Field("bounceCount", &OnCrashCoin::bounceCount);
  table.Field("maxBounceForce", &OnCrashCoin::maxBounceForce);
}
template struct Registered<OnCrashCoin>;

}  // namespace zr
