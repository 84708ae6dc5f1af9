/*
 * Places tooltips in two ways. UITooltipWithPosition shows its holder at its own position plus a
 * fixed shift while it is pressed. TooltipWithArrows turns on the arrow for one side and then
 * moves its own object so that the middle of that side lands on the target point.
 */
#include "ui/widgets/kit/placed_tooltips.h"

#include <tuple>

namespace zr {

void UITooltipWithPosition::OnPointerDown(PointerEvent&) {
  tooltipHolder->Object().SetActive(true);
  tooltipHolder->Object().SetPosition(Object().Position() + shift);
}

void TooltipWithArrows::SetArrow(Side side) {
  constexpr float arrowBorder = 10, plainBorder = 2;  // canvas units
  const std::tuple<Side, Ref<SceneObject>, Ref<AnchoredRect>, Axis> sides[] = {
      {Side::Top, topArrow, topBorder, Axis::Vertical},
      {Side::Right, rightArrow, rightBorder, Axis::Horizontal},
      {Side::Bottom, bottomArrow, bottomBorder, Axis::Vertical},
      {Side::Left, leftArrow, leftBorder, Axis::Horizontal}};
  // Each side is set, not just the chosen one, so the arrow and thick border of an earlier call
  // are taken back.
  for (const auto& [each, arrow, border, thickness] : sides) {
    arrow->SetActive(each == side);
    border->SetSize(thickness, each == side ? arrowBorder : plainBorder);
  }
}

// Half the diagonal between opposite corners gives half the width and height. A frame of 200 by
// 100, attached by its top to (300, 400), moves to (300, 350), which puts its top edge at 400.
// This holds for a frame whose position is its middle.
void TooltipWithArrows::AttachTo(const Vec3& target, Side side) {
  SetArrow(side);
  const std::array<Vec3, 4> corners = Get<AnchoredRect>()->WorldCorners();
  const Vec3 half = (corners[2] - corners[0]) / 2;
  const Vec3 offsets[] = {{0, -half.y, 0}, {-half.x, 0, 0}, {0, half.y, 0}, {half.x, 0, 0}};  // by side
  Object().SetPosition(target + offsets[static_cast<int>(side)]);
}

template struct Registered<BoosterWithTooltip>;
void UITooltipWithPosition::Describe(FieldTable& table) {
  table.Field("tooltipHolder", &UITooltipWithPosition::tooltipHolder);
  table.Field("shift", &UITooltipWithPosition::shift);
}
template struct Registered<UITooltipWithPosition>;

void TooltipWithArrows::Describe(FieldTable& table) {
  table.Field("topArrow", &TooltipWithArrows::topArrow);
  table.Field("topBorder", &TooltipWithArrows::topBorder);
  table.Field("rightArrow", &TooltipWithArrows::rightArrow);
  table.Field("rightBorder", &TooltipWithArrows::rightBorder);
  table.Field("bottomArrow", &TooltipWithArrows::bottomArrow);
  table.Field("bottomBorder", &TooltipWithArrows::bottomBorder);
  table.Field("leftArrow", &TooltipWithArrows::leftArrow);
  table.Field("leftBorder", &TooltipWithArrows::leftBorder);
}
template struct Registered<TooltipWithArrows>;

}  // namespace zr
