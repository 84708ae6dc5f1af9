/*
 * Measures canvas rectangles on the screen and in the world, finds the canvas above one and copies
 * layout between two. The functions keep no state and work directly on the rectangles passed in.
 */
#include "foundation/objects/canvas_extensions.h"

#include <algorithm>

#include "platform/input/input.h"

namespace zr {

int CountCornersVisibleFrom(AnchoredRect& rectangle) {
  const Rect area = rectangle.ScreenRect(),
             screen{0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
  int visible = 0;
  for (Vec2 corner : {Vec2{area.x, area.y}, Vec2{area.x, area.Top()}, Vec2{area.Right(), area.Top()},
                      Vec2{area.Right(), area.y}})
    visible += screen.Contains(corner);
  return visible;
}

Vec2 GetWorldSize(AnchoredRect& rectangle) {
  const std::array<Vec3, 4> corners = rectangle.WorldCorners();
  // The comparison uses one coordinate but yields whole corners. Searching all four keeps the
  // result right after a turn: 200 by 100 turned by 90 degrees measures 100 by 200.
  const auto [left, right] = std::ranges::minmax(corners, {}, &Vec3::x);
  const auto [bottom, top] = std::ranges::minmax(corners, {}, &Vec3::y);
  return {right.x - left.x, top.y - bottom.y};
}

Ref<Canvas> GetRootCanvas(const AnchoredRect& rectangle) {
  Ref<Canvas> root;
  // The walk goes on to the root and each match replaces the one before, so the outermost canvas
  // wins. Inactive ones are passed over.
  for (Ref<SceneObject> object = rectangle.Object(); object; object = object->Parent())
    if (Ref<Canvas> canvas = object->Get<Canvas>(); canvas && object->IsActiveInHierarchy()) root = canvas;
  return root;
}

void CopyFrom(AnchoredRect& rectangle, const AnchoredRect& source) {
  rectangle.pivot = source.pivot;
  rectangle.anchorMin = source.anchorMin;
  rectangle.anchorMax = source.anchorMax;
  rectangle.sizeDelta = source.sizeDelta;
  rectangle.anchoredPosition = source.anchoredPosition;
  // The scale is relative to the parent but the rotation is the world's, so both face the same way
  // even under differently turned parents.
  rectangle.Object().SetLocalScale(source.Object().LocalScale());
  rectangle.Object().SetRotation(source.Object().Rotation());
}

}  // namespace zr
