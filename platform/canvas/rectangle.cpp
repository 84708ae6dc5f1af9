/*
 * Computes where interface rectangles lie from their anchors, pivot, position and size. Both sizes
 * and positions follow from the top down: Size asks the parent for its size first, and Place puts
 * the parent in its place before the object. The result goes into the object's local position;
 * corners, screen box and the way back from a pixel are then read from its matrix, after a call of
 * Place.
 */
#include "platform/canvas/rectangle.h"

#include <algorithm>

#include "platform/canvas/canvas.h"
#include "platform/canvas/component_cast.h"
#include "platform/input/input.h"

namespace zr {

template struct Registered<AnchoredRect>;

void AnchoredRect::Describe(FieldTable& table) {
  table.Field("anchorMin", &AnchoredRect::anchorMin);
  table.Field("anchorMax", &AnchoredRect::anchorMax);
  table.Field("pivot", &AnchoredRect::pivot);
  table.Field("anchoredPosition", &AnchoredRect::anchoredPosition);
  table.Field("sizeDelta", &AnchoredRect::sizeDelta);
  table.Field("placed", &AnchoredRect::_placed, "runtime");
}

void AnchoredRect::Stretch(float left, float bottom, float right, float top) {
  SetAnchors({0, 0}, {1, 1});
  SetOffsets({left, bottom}, {-right, -top});
}

// Each corner counts from its own anchor. Stretch(10, 0, 20, 0) in a parent 200 wide passes 10 and
// -20: `sizeDelta.x` is -30, the width 170, and with the pivot at 0.5 `anchoredPosition.x` is 10 -
// 15 = -5. The pivot is used as it is now, so set it before.
void AnchoredRect::SetOffsets(Vec2 min, Vec2 max) {
  sizeDelta = max - min;
  anchoredPosition = min + Vec2{sizeDelta.x * pivot.x, sizeDelta.y * pivot.y};
}

void AnchoredRect::SetInset(Edge edge, float inset, float size) {
  bool horizontal = edge == Edge::Left || edge == Edge::Right;
  bool atEnd = edge == Edge::Right || edge == Edge::Top;
  float Vec2::*axis = horizontal ? &Vec2::x : &Vec2::y;
  anchorMin.*axis = anchorMax.*axis = atEnd ? 1 : 0;
  sizeDelta.*axis = size;
  // Right edge, inset 10, size 50 and pivot 0.5 give -10 - 25 = -35, which puts the own right edge
  // 10 inside the parent's.
  anchoredPosition.*axis = atEnd ? -inset - size * (1 - pivot.*axis) : inset + size * pivot.*axis;
}

Ref<AnchoredRect> AnchoredRect::ParentRect() const {
  Ref<SceneObject> parent = Object().Parent();
  // Size and Place climb through here with every call, so the component is looked up again only
  // when the parent is another one.
  if (parent.Life() != _parent.Life()) {
    _parent = parent;
    _parentRect = parent ? FindOn<AnchoredRect>(*parent) : nullptr;
  }
  return _parentRect;
}

Ref<Canvas> AnchoredRect::NearestCanvas() const { return Object().GetInParents<Canvas>(true); }

Vec2 AnchoredRect::Size() const {
  Ref<AnchoredRect> parent = ParentRect();
  if (!parent)
    if (const Canvas* canvas = FindOn<Canvas>(Object()); canvas && canvas->space == Canvas::Space::Screen)
      return Vec2{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())} /
             canvas->PixelsPerUnit();
  // Without a parent rectangle the size is just `sizeDelta`. In a parent 200 wide, anchors at 0.25
  // and 0.75 with a delta of 20 give 100 + 20 = 120.
  Vec2 outer = parent ? parent->Size() : Vec2{};
  return {outer.x * (anchorMax.x - anchorMin.x) + sizeDelta.x,
          outer.y * (anchorMax.y - anchorMin.y) + sizeDelta.y};
}

// Solves the sum in Size for `sizeDelta`. Where the anchors part, the size holds only until the
// parent's changes. The root of a screen canvas keeps the screen's size whatever is set here.
void AnchoredRect::SetSize(Axis axis, float size) {
  Ref<AnchoredRect> parent = ParentRect();
  Vec2 outer = parent ? parent->Size() : Vec2{};
  if (axis == Axis::Horizontal)
    sizeDelta.x = size - outer.x * (anchorMax.x - anchorMin.x);
  else
    sizeDelta.y = size - outer.y * (anchorMax.y - anchorMin.y);
}

Rect AnchoredRect::LocalRect() const {
  Vec2 size = Size();
  return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

void AnchoredRect::PlaceIn(const Rect& parent) {
  auto anchor = [&](float Vec2::*axis, float origin, float size) {
    // The pivot also tells the place between the anchors: 0 and 1 with pivot 0.25, in a parent
    // that starts at -100 and is 200 wide, give -100 + 50 = -50.
    return origin + size * LerpUnclamped(anchorMin.*axis, anchorMax.*axis, pivot.*axis);
  };
  const Vec2 base{anchor(&Vec2::x, parent.x, parent.width), anchor(&Vec2::y, parent.y, parent.height)};
  const Vec3& current = Object().LocalPosition();
  // A move from outside wins over a change of `anchoredPosition` in the meantime. It has to be
  // taken over before `wanted` is computed, or the next lines would undo it.
  if (current.x != _placed.x || current.y != _placed.y) anchoredPosition = Vec2{current.x, current.y} - base;
  Vec2 wanted = base + anchoredPosition;
  if (current.x != wanted.x || current.y != wanted.y)
    Object().SetLocalPosition({wanted.x, wanted.y, current.z});
  _placed = wanted;
}

void AnchoredRect::Place() {
  if (Ref<AnchoredRect> parent = ParentRect()) {
    parent->Place();
    PlaceIn(parent->LocalRect());
  } else if (const Canvas* canvas = FindOn<Canvas>(Object());
             canvas && canvas->space == Canvas::Space::Screen) {
    float scale = canvas->PixelsPerUnit();
    // Only what differs: setting a pose makes everything below count as moved.
    if (Object().LocalPosition() != Vec3{} || Object().LocalRotation() != Quat{})
      Object().SetLocalPose({}, {});
    if (Object().LocalScale() != Vec3{scale, scale, scale}) Object().SetLocalScale({scale, scale, scale});
  }
}

std::array<Vec3, 4> AnchoredRect::WorldCorners() {
  Place();
  Rect rect = LocalRect();
  const Matrix& world = Object().LocalToWorld();
  return {world.Point({rect.x, rect.y, 0}), world.Point({rect.x, rect.Top(), 0}),
          world.Point({rect.Right(), rect.Top(), 0}), world.Point({rect.Right(), rect.y, 0})};
}

Rect AnchoredRect::ScreenRect() {
  const Vec2 center{static_cast<float>(Screen::Width()) / 2, static_cast<float>(Screen::Height()) / 2};
  Vec2 min{INFINITY, INFINITY}, max{-INFINITY, -INFINITY};
  for (const Vec3& corner : WorldCorners()) {
    // A screen canvas has its origin in the middle of the screen: at 1920 x 1080 the corner (-960,
    // -540) becomes (0, 0).
    Vec2 pixel = Vec2{corner.x, corner.y} + center;
    min = {std::min(min.x, pixel.x), std::min(min.y, pixel.y)};
    max = {std::max(max.x, pixel.x), std::max(max.y, pixel.y)};
  }
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

Vec2 AnchoredRect::FromScreen(Vec2 pixel) {
  Place();
  const Vec2 center{static_cast<float>(Screen::Width()) / 2, static_cast<float>(Screen::Height()) / 2};
  Vec3 local = Object().WorldToLocal().Point({pixel.x - center.x, pixel.y - center.y, 0});
  return {local.x, local.y};
}

}  // namespace zr
