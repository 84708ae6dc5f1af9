/*
 * Fits canvas objects to the room they have, to the camera's aspect or to another rectangle. The
 * grids do this within the layout pass, by setting cellSize in Prepare; the other components act
 * when started or enabled, or on each frame. The two size fitters remember the size they last
 * handled, so that they react to changes only. Those that depend on the camera's aspect read it in
 * OnEnabled alone, so a later change takes effect when they're next enabled.
 */
#include "ui/framework/lists/layout_components.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/canvas.h"
#include "platform/canvas/text/label.h"
#include "platform/drawing/camera.h"
#include "platform/input/input.h"
#include "platform/scene/world.h"

namespace zr {

template struct Registered<UIFast::UIVerticalLayout>;
template struct Registered<UIFast::ImageFast>;
template struct Registered<FlexibleGrid>;
template struct Registered<FlexibleGridWithSquareCells>;
template struct Registered<UIGridLayoutCellSizeFitter>;
template struct Registered<HorizontalLayoutDynamicPadding>;
template struct Registered<UIContentSizeFitter>;
template struct Registered<FitRectToText>;
template struct Registered<AspectToScale>;
template struct Registered<ScaleToParent>;
template struct Registered<AspectToSize>;
template struct Registered<PixelPerfect>;

LayoutSize UIFast::UIVerticalLayout::ChildSize(const AnchoredRect& child, Axis axis) const {
  LayoutSize size;
  const Ref<LayoutSource> source = child.Get<LayoutSource>();
  // Controlling either axis makes a child without a source count as empty on both.
  if ((controlWidth || controlHeight) && !source) return {};
  if (axis == Axis::Horizontal ? controlWidth : controlHeight) {
    size = source->SizeAlong(axis);
    // A source may answer with negative sizes, as this class's own SizeAlong does: {-1, -1, -1}
    // becomes {0, 0, 0}. The preferred size is also kept from falling below the minimum.
    size.minimum = std::max(size.minimum, 0.0f);
    size.preferred = std::max(size.preferred, size.minimum);
    size.flexible = std::max(size.flexible, 0.0f);
  } else {
    size.minimum = size.preferred = axis == Axis::Horizontal ? child.sizeDelta.x : child.sizeDelta.y;
  }
  // A flexible size of at least 1 gives the child a share of the spare room; a larger one of its
  // own is kept.
  if (axis == Axis::Horizontal ? expandWidth : expandHeight) size.flexible = std::max(size.flexible, 1.0f);
  return size;
}

void FlexibleGrid::Prepare(Axis) {
  const Vec2 size = Get<AnchoredRect>()->Size();
  auto count = static_cast<float>(std::max(constraintCount, 1));
  // Between n cells lie n - 1 gaps: a width of 340 with paddings of 10 and 10, spacing 10 and 3
  // columns gives (340 - 20 - 20) / 3 = 100. The other side of the cell is left as it was.
  if (constraint == Constraint::FixedColumnCount)
    cellSize.x =
        (size.x - static_cast<float>(padding.left + padding.right) - spacing.x * (count - 1)) / count;
  else if (constraint == Constraint::FixedRowCount)
    cellSize.y =
        (size.y - static_cast<float>(padding.top + padding.bottom) - spacing.y * (count - 1)) / count;
}

void FlexibleGridWithSquareCells::Prepare(Axis axis) {
  // Must run first, as the side it computes is then copied to the other one.
  FlexibleGrid::Prepare(axis);
  (constraint == Constraint::FixedRowCount ? cellSize.x : cellSize.y) =
      constraint == Constraint::FixedRowCount ? cellSize.y : cellSize.x;
}

void UIGridLayoutCellSizeFitter::Describe(FieldTable& table) {
  table.Field("minSize", &UIGridLayoutCellSizeFitter::_minSize);
  table.Field("maxSize", &UIGridLayoutCellSizeFitter::_maxSize);
  table.Field("updateJustOnStart", &UIGridLayoutCellSizeFitter::_updateJustOnStart);
}

void UIGridLayoutCellSizeFitter::OnStarted() {
  // Stays off, and so gets no OnFrame, unless the grid has layout elements and has to follow later
  // changes of width.
  SetEnabled(false);
  _gridLayout = Get<GridLayout>();
  if (!_gridLayout || Object().GetAllInChildren<LayoutElement>(true).empty()) return;
  if (_updateJustOnStart)
    Fit();
  else
    SetEnabled(true);
}

void UIGridLayoutCellSizeFitter::Fit() {
  if (!_gridLayout || _minSize <= 0 || _maxSize <= 0) return;
  float width = Get<AnchoredRect>()->Size().x;
  // Saves a forced canvas update on every frame. The initial -1 lets the first call through.
  if (std::fabs(width - _containerSize) < 0.01f) return;
  _containerSize = width;
  // The mean of the most and the fewest columns: for a width of 850 and sizes 100 to 200, (8 + 4)
  // / 2 = 6.
  int columns = ToInt((std::floor(width / _minSize) + std::floor(width / _maxSize)) * 0.5f);
  if (columns < 1) return;  // narrower than a single cell
  const Padding& padding = _gridLayout->padding;
  // Counts two gaps more than lie between the cells. With 6 columns, spacing 10 and no padding, 70
  // is taken from 850, which leaves cells of 130.
  float taken = _gridLayout->spacing.x * static_cast<float>(columns + 1) +
                static_cast<float>(padding.left + padding.right);
  float cell = (width - taken) / static_cast<float>(columns);
  _gridLayout->cellSize = {cell, cell};
  Canvas::ForceUpdate();
}

void HorizontalLayoutDynamicPadding::Describe(FieldTable& table) {
  table.Field("LeftOffset", &HorizontalLayoutDynamicPadding::LeftOffset);
  table.Field("RightOffset", &HorizontalLayoutDynamicPadding::RightOffset);
  table.Field("MinMaxAspect", &HorizontalLayoutDynamicPadding::MinMaxAspect);
}

void HorizontalLayoutDynamicPadding::OnEnabled() {
  Ref<Camera> camera = World::Current().FindAny<Camera>();
  Ref<HorizontalLayout> layout = Get<HorizontalLayout>();
  // Equal limits would make the next line divide by zero.
  if (!camera || !layout || MinMaxAspect.x == MinMaxAspect.y) return;
  // 0 at the narrowest aspect and 1 at the widest, but outside that range for displays beyond
  // either.
  float share = 1 - (MinMaxAspect.y - camera->Aspect()) / (MinMaxAspect.y - MinMaxAspect.x);
  // Offsets of 20 and 60 give 40 at a share of 0.5. A share of 1.2 would give 68, which is clamped
  // to 60. The range has to ascend for the clamp to work.
  auto side = [share](Vec2 range) {
    return RoundToInt(Clamp(Round((range.y - range.x) * share + range.x), range.x, range.y));
  };
  layout->padding.left = side(LeftOffset);
  layout->padding.right = side(RightOffset);
}

void UIContentSizeFitter::Describe(FieldTable& table) {
  table.Field("targetTransform", &UIContentSizeFitter::_targetTransform, "none");
  table.Field("offset", &UIContentSizeFitter::_offset);
  table.Field("vertical", &UIContentSizeFitter::_vertical);
  table.Field("horizontal", &UIContentSizeFitter::_horizontal);
  table.Field("resizeOnDisable", &UIContentSizeFitter::_resizeOnDisable);
}

void UIContentSizeFitter::OnFrame() {
  if (!_targetTransform || (!_vertical && !_horizontal)) return;
  AnchoredRect& own = *Get<AnchoredRect>();
  if (_resizeOnDisable && !_targetTransform->Object().IsActive()) {
    // Clears both sides whichever axes are followed. As the remembered size is cleared too, the
    // target's size counts as a change once it's shown again.
    own.sizeDelta = _size = {};
  } else if (_targetTransform->sizeDelta != _size) {
    // Kept without the offset, so that it can be compared with the target's size on the next
    // frame.
    _size = _targetTransform->sizeDelta;
    if (_horizontal) own.sizeDelta.x = _size.x + _offset.x;
    if (_vertical) own.sizeDelta.y = _size.y + _offset.y;
  }
}

void FitRectToText::Recalculate() {
  Ref<AnchoredRect> rect = Get<AnchoredRect>();
  Ref<Label> label = Get<Label>();
  // Measured on start only; whoever changes the text later has to call Recalculate.
  if (rect && label) rect->sizeDelta.x = label->PreferredSize().x;
}

void AspectToScale::Describe(FieldTable& table) {
  table.Field("startScale", &AspectToScale::StartScale);
  table.Field("rectTransform", &AspectToScale::_rectTransform, "none");
  table.Field("startAspect", &AspectToScale::_startAspect);
  table.Field("copySize", &AspectToScale::_copySize);
}

void AspectToScale::OnEnabled() {
  Ref<Camera> camera = World::Current().FindAny<Camera>();
  if (!camera || _startAspect == 0) return;
  if (!_rectTransform) _rectTransform = Get<AnchoredRect>();
  // At an aspect of 2, with the defaults 1 and 1.7777778, the scale is 1.125.
  float scale = camera->Aspect() * StartScale / _startAspect;
  _rectTransform->Object().SetLocalScale({scale, scale, scale});
  if (_copySize) Get<AnchoredRect>()->sizeDelta = _rectTransform->sizeDelta * scale;
}

void ScaleToParent::Describe(FieldTable& table) { table.Field("largest", &ScaleToParent::_largest); }

void ScaleToParent::OnLateFrame() {
  const AnchoredRect& own = *Get<AnchoredRect>();
  const Ref<AnchoredRect> parent = own.ParentRect();
  const Vec2 size = own.Size(), room = parent ? parent->Size() : size;
  // Empty sizes would lead to a division by zero or to a scale of zero.
  if (size.x <= 0 || size.y <= 0 || room.x <= 0 || room.y <= 0) return;
  // The tighter side decides, so that the whole layout fits: 800 x 600 in a parent of 1000 x 900
  // gives 1.25 rather than 1.5. There is an upper limit but no lower one, so it can also shrink.
  const float scale = std::min({room.x / size.x, room.y / size.y, _largest});
  Object().SetLocalScale({scale, scale, scale});
}

void AspectToSize::Describe(FieldTable& table) {
  table.Field("axis", &AspectToSize::_axis);
  table.Field("rectTransform", &AspectToSize::_rectTransform, "here");
  table.Field("startSize", &AspectToSize::_startSize);
  table.Field("startAspect", &AspectToSize::_startAspect);
  table.Field("aspectBias", &AspectToSize::_aspectBias);
  table.Field("testAspect", &AspectToSize::_testAspect);
}

void AspectToSize::OnEnabled() {
  Ref<Camera> camera = Camera::Main();
  if (!camera || !_rectTransform || _startAspect == 0) return;
  // With no bias the size grows in proportion to the aspect: 100 at 1.7777778 becomes 112.5 at 2.
  _rectTransform->SetSize(
      _axis, _startSize / _startAspect * camera->Aspect() + (_startAspect - _testAspect) * _aspectBias);
}

void PixelPerfect::OnStarted() {
  Ref<Canvas> canvas = Object().GetInParents<Canvas>(true);
  Ref<Camera> camera = canvas && canvas->camera ? canvas->camera : Camera::Main();
  if (!camera || camera->orthographicSize <= 0) return;
  // An orthographic size is half the height of the view, so 1080 pixels at a size of 5.4 make 100
  // pixels per unit. Without a camera the factor stays 1.
  float scale = static_cast<float>(Screen::Height()) / (2 * camera->orthographicSize);
  _worldToPixel = {scale, scale};
}

void PixelPerfect::OnLateFrame() {
  const Vec3 position = Object().Position();
  // Adds what was cut off last time; otherwise steps smaller than a pixel would be lost each frame
  // and a slow object would stand still. At 100 pixels per unit, 0.017 becomes 0.01 and 0.007 is
  // carried; a further step of 0.005 then makes 0.022, shown as 0.02.
  Vec2 wanted = Vec2{position.x, position.y} + _remain;
  Vec2 snapped{std::trunc(wanted.x * _worldToPixel.x) / _worldToPixel.x,
               std::trunc(wanted.y * _worldToPixel.y) / _worldToPixel.y};
  _remain = wanted - snapped;
  Object().SetPosition({snapped.x, snapped.y, position.z});
}

}  // namespace zr
