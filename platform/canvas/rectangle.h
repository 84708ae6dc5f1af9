#pragma once

#include <array>

#include "platform/scene/object.h"

namespace zr {

class Canvas;

// Nine places in a rectangle, row by row from the upper left. Aligns texts and the children of layouts.
enum class Anchor {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight,
};

enum class Axis { Horizontal, Vertical };

// The rectangle of an interface object, tied to its parent's rectangle by two anchors. Where the anchors meet
// on an axis, the size is fixed; where they part, the rectangle stretches with its parent. Lengths are canvas
// units, y up.
//
// The object's local position follows from these numbers. Moving the object itself works as well: the
// difference goes into `anchoredPosition`. Everything but `size` of a layout's children may be changed at any
// time; it shows in the same frame.
class AnchoredRect : public Component {
 public:
  static void Describe(FieldTable& table);

  Vec2 anchorMin{0.5f, 0.5f};  // shares of the parent's size, (0, 0) is its lower left corner
  Vec2 anchorMax{0.5f, 0.5f};
  Vec2 pivot{0.5f, 0.5f};    // share of the own size: the point that is placed, turned and scaled
  Vec2 anchoredPosition;     // of the pivot, from its place between the anchors
  Vec2 sizeDelta{100, 100};  // own size minus the distance of the anchors

  void SetAnchors(Vec2 min, Vec2 max) { anchorMin = min, anchorMax = max; }
  // Covers the parent but for the margins.
  void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);
  // Distances of the lower left and upper right corners from the anchors.
  void SetOffsets(Vec2 min, Vec2 max);
  // Places one edge at a distance from the parent's same edge, with a fixed size on that axis.
  enum class Edge { Left, Right, Top, Bottom };
  void SetInset(Edge edge, float inset, float size);

  Vec2 Size() const;                    // as it comes out now, from the parents down
  void SetSize(Axis axis, float size);  // whatever the anchors are
  void SetSize(Vec2 size) { SetSize(Axis::Horizontal, size.x), SetSize(Axis::Vertical, size.y); }
  Rect LocalRect() const;  // around the pivot, which is (0, 0)

  std::array<Vec3, 4> WorldCorners();  // from the lower left, clockwise
  Rect ScreenRect();                   // pixels, the box around the corners
  // The point of this rectangle's plane under a pixel, in local units.
  Vec2 FromScreen(Vec2 pixel);

  Ref<AnchoredRect> ParentRect() const;
  Ref<Canvas> NearestCanvas() const;

  // Updates the object's position now, after those of its parents. Every frame does this anyway.
  void Place();

 private:
  friend class RectTree;
  void PlaceIn(const Rect& parent);

  Vec2 _placed;  // local position that was written last; a different one was set from outside
  mutable Ref<SceneObject> _parent;  // for which `_parentRect` was looked up
  mutable Ref<AnchoredRect> _parentRect;
};

}  // namespace zr
