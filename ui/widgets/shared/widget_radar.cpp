/*
 * Hands out arrows by index from a pool that grows on demand and computes where on the rectangle's
 * border an arrow belongs; callers switch on the arrows they use and hide the rest.
 */
#include "ui/widgets/shared/widget_radar.h"

#include "foundation/objects/object_extensions.h"
#include "platform/core/log.h"

namespace zr {

template struct Registered<WidgetRadar>;

SceneObject& WidgetRadar::GetArrow(int index) {
  if (_arrows.empty()) {
    LogError("Can't find arrow proto! arrows.Count == 0");
    _arrows.push_back(SceneObject::Create("arrow", Object()));
  }
  // With one arrow and index 2, two copies are added, with 2 and 3 appended to their names. They
  // start hidden, so the caller has to activate what it gets.
  while (std::ssize(_arrows) <= index) {
    const Ref<SceneObject> arrow = _arrows.emplace_back(Copy(_arrows.front(), Object()));
    arrow->name += std::to_string(_arrows.size());
    arrow->SetActive(false);
  }
  return *_arrows.at(size_t(index));
}

// A caller that has used arrows 0 and 1 passes 2 to hide the leftovers.
void WidgetRadar::HideArrows(int startIndex) {
  for (auto i = size_t(startIndex); i < _arrows.size(); ++i) SetActiveSafe(_arrows[i], false);
}

Vec2 WidgetRadar::FixCanvasPoint(Vec2 point) const {
  const Rect rect = GetRect();
  // The minus sign turns the direction round, and a length of one width reaches an edge of a
  // rectangle no taller than it is wide. In a 100 by 60 one, (3, 4) gives (-60, -80), clamped to
  // (-50, -30). The centre has no direction, so it counts as (0, -1) and lands at (0, 30).
  const Vec2 far = (point == Vec2{} ? Vec2{0, -1} : Normalized(point)) * -rect.width;
  return {Clamp(far.x, -rect.width / 2, rect.width / 2), Clamp(far.y, -rect.height / 2, rect.height / 2)};
}

void WidgetRadar::Describe(FieldTable& table) { table.Field("arrows", &WidgetRadar::_arrows); }

}  // namespace zr
