#pragma once

#include <vector>

#include "platform/canvas/rectangle.h"

namespace zr {

// A pool of arrows along the edges of its rectangle, which point at what is out of view.
class WidgetRadar : public Component {
 public:
  Rect GetRect() const { return Get<AnchoredRect>()->LocalRect(); }
  SceneObject& GetArrow(int index);  // new ones are hidden copies of the first
  void HideArrows(int startIndex = 0);
  // The place on the edge that lies opposite the point's direction.
  Vec2 FixCanvasPoint(Vec2 point) const;

  void OnEnabled() override { HideArrows(); }
  void OnDisabled() override { HideArrows(); }
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<SceneObject>> _arrows;
};

}  // namespace zr
