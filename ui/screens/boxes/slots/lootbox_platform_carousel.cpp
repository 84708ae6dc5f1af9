/*
 * Turns a ring of platforms with inertia and lets it settle on one of them. While a finger drags,
 * the touch surface writes the rotation directly, and on release it passes on a swipe speed;
 * OnFrame lets that speed run down, snaps to the nearest platform and places all platforms from
 * the one rotation value. Platform i stands at i steps plus the rotation, so selecting it means a
 * rotation of minus i steps. The touch surface finds the enabled carousel through world state.
 */
#include "ui/screens/boxes/slots/lootbox_platform_carousel.h"

#include <limits>

#include "foundation/containers/lists.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/input/input.h"
#include "platform/physics/physics.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/screens/boxes/slots/lootbox_platform.h"

namespace zr {

template struct Registered<LootboxPlatformCarousel>;
template struct Registered<LootboxPlatformRotator>;

namespace {

constexpr float restAngle = 0.1f;  // a smaller speed or distance counts as none

struct ShownCarousel {
  Ref<LootboxPlatformCarousel> instance;
};

}  // namespace

Ref<LootboxPlatformCarousel> LootboxPlatformCarousel::Instance() {
  return WorldState<ShownCarousel>().instance;
}

void LootboxPlatformCarousel::DestroyBoxAt(int index) {
  if (!Instance()) return;
  if (const Ref<LootboxPlatform> platform = At(Instance()->platforms, index)) platform->AnimateDestruction();
}

void LootboxPlatformCarousel::OnEnabled() {
  WorldState<ShownCarousel>().instance = this;
  // Degrees between neighbours, 90 with four platforms. The list has to be filled before enabling,
  // as the step isn't computed again.
  _step = 360.0f / float(platforms.size());
}

void LootboxPlatformCarousel::OnDisabled() {
  WorldState<ShownCarousel>().instance = {};
  isHeld = false;
}

void LootboxPlatformCarousel::SetSelectedPlatformIdx(int index) {
  // Ends the coast; otherwise Coast would snap anew on every frame at rest.
  _isRotating = false;
  _selectedPlatformIdx = MenuSelection::Current().lootboxSlot = index;
  onSelectedPlatformChanged.SafetyInvoke(index);
}

void LootboxPlatformCarousel::SelectPlatform(int index, bool animated) {
  // Comes first because it clears _snap, which is set again below. It also drops leftover speed
  // that would pull the ring off its target.
  Reset();
  SetSelectedPlatformIdx(index);
  _wantedRotation = -_step * float(index);
  _snap = animated;
  if (!animated) rotation = _wantedRotation;
}

void LootboxPlatformCarousel::SetSpeed(float swipeSpeed) {
  _isRotating = true;
  onStartRotating.SafetyInvoke();
  _speed = _speedCoef * swipeSpeed;
}

void LootboxPlatformCarousel::Reset() {
  _snap = false;
  _speed = 0;
}

void LootboxPlatformCarousel::Snap() {
  // With four platforms a rotation of -100 gives 100 / 90, rounded to platform 1. A rotation of 20
  // wraps to 340 and rounds to 4, which the remainder turns into platform 0.
  const int nearest = RoundToInt(Repeat(-rotation, 360) / _step) % int(platforms.size());
  SetSelectedPlatformIdx(nearest);
  _wantedRotation = -_step * float(nearest);
  _snap = true;
}

void LootboxPlatformCarousel::TurnTowards(float angle) {
  // Takes the shorter way round and covers a fraction of it per frame: from 350 towards 10 the
  // distance is 20, not -340, and a fraction of 0.1 leads to 352.
  rotation += DeltaAngle(rotation, angle) * Clamp01(Time::Delta() * _snapingSpeed);
}

// Every coast ends in a snap, however weak it was, or the screen would stay without its controls.
void LootboxPlatformCarousel::Coast() {
  if (std::abs(_speed) > restAngle) {
    TurnTowards(rotation + _speed);
    _speed = Lerp(_speed, 0, Time::Delta() * _decelerationSpeed);
    // The snap starts while the ring still rolls, so both movements blend. Checking _snap keeps
    // the target from being chosen again on each frame.
    if (std::abs(_speed) < _snapOnSpeed && !_snap) Snap();
  } else {
    _speed = 0;
    // A finger that catches a coasting ring leaves _isRotating set at zero speed, so isHeld has to
    // hold the snap back until the release.
    if (_isRotating && !isHeld) Snap();
  }
}

void LootboxPlatformCarousel::OnFrame() {
  Coast();
  // TurnTowards closes in by fractions, so the last bit is set outright to end the snap.
  if (_snap && std::abs(DeltaAngle(rotation, _wantedRotation)) < restAngle) {
    rotation = _wantedRotation;
    _snap = false;
  } else if (_snap) {
    TurnTowards(_wantedRotation);
  }

  const Vec3 scale = _pivot->LocalScale() * _radius;
  for (size_t i = 0; i < platforms.size(); i++) {
    const Vec3 point =
        _pivot->Position() + Quat::Euler(0, _step * float(i) + rotation, 0) * _pivot->Forward();
    SceneObject& platform = platforms[i]->Object();
    platform.SetPosition({point.x * scale.x, platform.Position().y, point.z * scale.z});
  }
}

void LootboxPlatformCarousel::Describe(FieldTable& table) {
  using T = LootboxPlatformCarousel;
  table.Field("pivot", &T::_pivot).Field("radius", &T::_radius).Field("platforms", &T::platforms);
  table.Field("snapingSpeed", &T::_snapingSpeed).Field("speedCoef", &T::_speedCoef);
  table.Field("decelerationSpeed", &T::_decelerationSpeed).Field("snapOnSpeed", &T::_snapOnSpeed);
}

// --- the touch surface ---

void LootboxPlatformRotator::OnStarted() {
  constexpr float referenceDpi = 135;
  // At 270 dpi this is 2, which halves the turn for a drag across the same share of the screen.
  _screenCoef = Screen::Dpi() / referenceDpi;
}

void LootboxPlatformRotator::OnDisabled() {
  _isDrag = false;
  // The end of a drag may not arrive once this is disabled, and a ring still marked as held
  // wouldn't settle.
  if (const Ref<LootboxPlatformCarousel> carousel = LootboxPlatformCarousel::Instance())
    carousel->isHeld = false;
}

void LootboxPlatformRotator::OnBeginDrag(PointerEvent&) {
  _isDrag = true;
  _dragStartTime = Time::Now();
}

void LootboxPlatformRotator::OnDrag(PointerEvent& event) {
  const Ref<LootboxPlatformCarousel> carousel = LootboxPlatformCarousel::Instance();
  if (!carousel) return;
  carousel->isHeld = true;
  // Drops coast and snap on each move, so that they don't pull against the finger.
  carousel->Reset();
  carousel->rotation -= event.delta.x / float(Screen::Width()) * _dragSpeed / _screenCoef;
}

void LootboxPlatformRotator::OnEndDrag(PointerEvent& event) {
  _isDrag = false;
  const Ref<LootboxPlatformCarousel> carousel = LootboxPlatformCarousel::Instance();
  if (!carousel) return;
  carousel->isHeld = false;
  const float seconds = float(Time::Now() - _dragStartTime);
  if (seconds <= 0) return;
  // The average over the whole drag, in screen widths per second: 300 of 1000 pixels to the left
  // in 0.2 seconds give 1.5. The sign matches OnDrag, so the ring coasts on the way it was
  // dragged.
  carousel->SetSpeed((event.pressPosition.x - event.position.x) / float(Screen::Width()) / seconds);
}

void LootboxPlatformRotator::OnPointerClick(PointerEvent& event) {
  const Ref<LootboxPlatformCarousel> carousel = LootboxPlatformCarousel::Instance();
  if (_isDrag || !Camera::Main() || !carousel) return;
  RayHit hit;
  if (!PhysicsWorld::Main().RayCast(Camera::Main()->ScreenToRay(event.position),
                                    std::numeric_limits<float>::infinity(), Layers::allButIgnored, hit))
    return;
  for (size_t i = 0; i < carousel->platforms.size(); i++)
    if (carousel->platforms[i]->collider == hit.collider) return onBoxClicked.SafetyInvoke(int(i));
}

}  // namespace zr
