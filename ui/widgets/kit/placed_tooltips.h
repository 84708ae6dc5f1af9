#pragma once

#include "platform/canvas/pointer.h"
#include "platform/canvas/rectangle.h"

namespace zr {

// Shows its tooltip, at a fixed shift from itself, for as long as a finger lies on it.
class UITooltipWithPosition : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  Ref<AnchoredRect> tooltipHolder;
  Vec3 shift;

  void OnStarted() override { tooltipHolder->Object().SetActive(false); }
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override { tooltipHolder->Object().SetActive(false); }
  static void Describe(FieldTable& table);
};

// A tooltip's frame with an arrow on one of its sides, which places itself so that the arrow points at something.
class TooltipWithArrows : public Component {
 public:
  enum class Side { Top, Right, Bottom, Left };

  Ref<SceneObject> topArrow, rightArrow, bottomArrow, leftArrow;
  Ref<AnchoredRect> topBorder, rightBorder, bottomBorder, leftBorder;

  void SetArrow(Side side);  // the border on that side is drawn thicker
  void AttachTo(const Vec3& target, Side side);
  static void Describe(FieldTable& table);
};

// The place of the boosters' widget. The game shows no such widget, so it hides itself whenever it is shown.
class BoosterWithTooltip : public Component {
 public:
  void OnEnabled() override { Object().SetActive(false); }
  static void Describe(FieldTable&) {}
};

}  // namespace zr
