/*
 * Measures and arranges rectangles in rows, columns and grids, and fits single rectangles to their
 * content or to a proportion. LayoutSizeOf gathers what an object wants from the components on it;
 * as a layout group is such a source itself, measuring runs down through nested groups. Arrange
 * then uses these sizes to place the children along one axis. The horizontal pass has to come
 * before the vertical one, because heights of texts and the rows of a flexible grid depend on the
 * width.
 */
#include "platform/canvas/layout.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/canvas_tree.h"
#include "platform/canvas/component_cast.h"
#include "platform/canvas/graphic.h"

namespace zr {

template struct Registered<LayoutElement>;
template struct Registered<HorizontalLayout>;
template struct Registered<VerticalLayout>;
template struct Registered<GridLayout>;
template struct Registered<ContentSizeFitter>;
template struct Registered<AspectFitter>;

namespace {

float Along(Vec2 v, Axis axis) { return axis == Axis::Horizontal ? v.x : v.y; }

// Stands the child at a distance from the parent's left or top edge, with this size.
void Set(AnchoredRect& child, Axis axis, float inset, float size) {
  child.SetInset(axis == Axis::Horizontal ? AnchoredRect::Edge::Left : AnchoredRect::Edge::Top, inset, size);
}

// 0, 0.5 or 1 from the left or the top.
float Share(Anchor alignment, Axis axis) {
  // Relies on Anchor listing its nine values row by row from the upper left: value 5 is column 2
  // of row 1, which gives 1 horizontally and 0.5 vertically.
  int place = static_cast<int>(alignment);
  return 0.5f * static_cast<float>(axis == Axis::Horizontal ? place % 3 : place / 3);
}

float SumOf(const Padding& padding, Axis axis) {
  return static_cast<float>(axis == Axis::Horizontal ? padding.left + padding.right
                                                     : padding.top + padding.bottom);
}

float StartOf(const Padding& padding, Axis axis) {
  return static_cast<float>(axis == Axis::Horizontal ? padding.left : padding.top);
}

}  // namespace

void LayoutElement::Describe(FieldTable& table) {
  table.Field("ignoreLayout", &LayoutElement::ignoreLayout);
  table.Field("minimum", &LayoutElement::minimum);
  table.Field("preferred", &LayoutElement::preferred);
  table.Field("flexible", &LayoutElement::flexible);
  table.Field("priority", &LayoutElement::priority);
}

// Members left at -1 pass through as no preference, so an element can override just one number.
LayoutSize LayoutElement::SizeAlong(Axis axis) {
  return {Along(minimum, axis), Along(preferred, axis), Along(flexible, axis)};
}

void Padding::Describe(FieldTable& table) {
  table.Field("left", &Padding::left);
  table.Field("right", &Padding::right);
  table.Field("top", &Padding::top);
  table.Field("bottom", &Padding::bottom);
}

// Works out minimum, preferred and flexible separately, so they may come from different
// components. A picture that prefers 80 at priority 0, next to an element with a preferred size of
// 50 at priority 1, gives 50, while the element's unset minimum overrides nothing.
LayoutSize LayoutSizeOf(const AnchoredRect& rect, Axis axis) {
  // For each number the highest priority that has an opinion; the largest of equals.
  LayoutSize best{-1, -1, -1};
  int priorities[3] = {-1, -1, -1};
  auto offer = [&](LayoutSize size, int priority) {
    const float offered[] = {size.minimum, size.preferred, size.flexible};
    float* places[] = {&best.minimum, &best.preferred, &best.flexible};
    for (int i = 0; i < 3; ++i) {
      // Priorities start at -1, so a source below that is never heard.
      if (offered[i] < 0 || priority < priorities[i]) continue;
      *places[i] = priority > priorities[i] ? offered[i] : std::max(*places[i], offered[i]);
      priorities[i] = priority;
    }
  };
  for (Component* component : rect.Object().Components()) {
    if (!component->IsEnabled()) continue;
    // The graphic is tried first, so a component that is also a LayoutSource counts only as a
    // graphic.
    if (auto graphic = CastTo<Graphic>(*component)) {
      // The height of a text depends on the width that it got before.
      Vec2 size = graphic->PreferredSize(axis == Axis::Vertical ? rect.Size().x : -1);
      offer({-1, Along(size, axis), -1}, 0);
    } else if (auto source = CastTo<LayoutSource>(*component)) {
      offer(source->SizeAlong(axis), source->LayoutPriority());
    }
  }
  // Callers can rely on the result having no negative numbers and a preferred size of at least the
  // minimum: a minimum of 40 without a preference gives 40 for both.
  best.minimum = std::max(best.minimum, 0.0f);
  best.preferred = std::max(best.preferred, best.minimum);
  best.flexible = std::max(best.flexible, 0.0f);
  return best;
}

void LayoutGroup::Describe(FieldTable& table) {
  table.Field("padding", &LayoutGroup::padding);
  table.Field("childAlignment", &LayoutGroup::childAlignment);
}

// Measuring and arranging both use this list, so they agree on which children count. Objects
// without a rectangle are left out.
std::vector<AnchoredRect*> LayoutGroup::Children() const {
  std::vector<AnchoredRect*> children;
  for (SceneObject* child : Object().Children()) {
    if (!child->IsActive()) continue;
    AnchoredRect* rect = FindOn<AnchoredRect>(*child);
    const LayoutElement* element = FindOn<LayoutElement>(*child);
    if (rect && (!element || !element->ignoreLayout)) children.push_back(rect);
  }
  return children;
}

void LayoutGroup::Rebuild(AnchoredRect& root) {
  // The root gets its own place first, since everything below is laid out inside its rectangle.
  root.Place();
  RectTree tree(root);
  tree.Refresh();
  tree.Lay(root.LocalRect());
}

void LineLayout::Describe(FieldTable& table) {
  LayoutGroup::Describe(table);
  table.Field("spacing", &LineLayout::spacing);
  table.Field("controlWidth", &LineLayout::controlWidth);
  table.Field("controlHeight", &LineLayout::controlHeight);
  table.Field("expandWidth", &LineLayout::expandWidth);
  table.Field("expandHeight", &LineLayout::expandHeight);
  table.Field("reversed", &LineLayout::reversed);
}

void HorizontalLayout::Describe(FieldTable& table) { LineLayout::Describe(table); }
void VerticalLayout::Describe(FieldTable& table) { LineLayout::Describe(table); }

// Both Total and Arrange ask here, so the sum matches what is handed out later.
LayoutSize LineLayout::ChildSize(const AnchoredRect& child, Axis axis) const {
  bool control = axis == Axis::Horizontal ? controlWidth : controlHeight;
  LayoutSize size;
  if (control) {
    size = LayoutSizeOf(child, axis);
  } else {
    // A child that keeps its own size has equal minimum and preferred sizes, so a lack of room
    // doesn't shrink its share.
    size.minimum = size.preferred = Along(child.sizeDelta, axis);
  }
  // Expanding gives each child at least one part of the spare room; a larger flexible size keeps
  // its greater weight.
  if (axis == Axis::Horizontal ? expandWidth : expandHeight) size.flexible = std::max(size.flexible, 1.0f);
  return size;
}

// Adds the children up along the line and takes the largest across it. Three children of 50 with a
// spacing of 10 and a padding of 20 need 20 + 3 * 60 - 10 = 190.
LayoutSize LineLayout::Total(Axis axis) const {
  float padded = SumOf(padding, axis);
  LayoutSize total{padded, padded, 0};
  std::vector<AnchoredRect*> children = Children();
  for (const AnchoredRect* child : children) {
    LayoutSize size = ChildSize(*child, axis);
    if (axis == _along) {
      total.minimum += size.minimum + spacing;
      total.preferred += size.preferred + spacing;
      total.flexible += size.flexible;
    } else {
      total.minimum = std::max(total.minimum, size.minimum + padded);
      total.preferred = std::max(total.preferred, size.preferred + padded);
      total.flexible = std::max(total.flexible, size.flexible);
    }
  }
  // The loop added a gap after each child, and the last one has none. Without children just the
  // padding remains.
  if (axis == _along && !children.empty()) total.minimum -= spacing, total.preferred -= spacing;
  total.preferred = std::max(total.preferred, total.minimum);
  return total;
}

void LineLayout::Arrange(Axis axis) {
  std::vector<AnchoredRect*> children = Children();
  if (reversed) std::reverse(children.begin(), children.end());
  bool control = axis == Axis::Horizontal ? controlWidth : controlHeight;
  float size = Along(Get<AnchoredRect>()->Size(), axis), padded = SumOf(padding, axis);
  float share = Share(childAlignment, axis), start = StartOf(padding, axis);
  // A child whose size isn't controlled keeps it and is aligned within its room: 60 in a room of
  // 100 at a share of 0.5 moves in by 20.
  auto place = [&](AnchoredRect& child, float inset, float room) {
    float own = control ? room : Along(child.sizeDelta, axis);
    Set(child, axis, inset + (room - own) * share, own);
  };

  if (axis != _along) {
    for (AnchoredRect* child : children) {
      LayoutSize wanted = ChildSize(*child, axis);
      // Across the line each child is on its own. With a size of 200 and a padding of 20, a child
      // that prefers 100 gets 100 and the other 80 are split by the alignment; a flexible one gets
      // all 180. A minimum that doesn't fit wins and sticks out.
      float room = Clamp(size - padded, wanted.minimum,
                         wanted.flexible > 0 ? std::max(size, wanted.minimum) : wanted.preferred);
      place(*child, start + (size - padded - room) * share, room);
    }
    return;
  }
  LayoutSize total = Total(axis);
  float at = start;
  // If no child takes the spare room, the alignment moves the line as a whole.
  if (total.flexible == 0 && size > total.preferred) at += (size - total.preferred) * share;
  // Between the two totals all children shrink by the same degree: with totals of 100 and 200 and
  // a size of 150, each gets the middle of its own minimum and preferred size. Below the minimum
  // they keep it and overflow. Equal totals would divide by zero.
  float blend = total.minimum == total.preferred
                    ? 0
                    : Clamp01((size - total.minimum) / (total.preferred - total.minimum));
  // The spare room per flexible unit: 100 left over and a total of 2 give 50 for each unit.
  float extra = size > total.preferred && total.flexible > 0 ? (size - total.preferred) / total.flexible : 0;
  for (AnchoredRect* child : children) {
    LayoutSize wanted = ChildSize(*child, axis);
    float room = LerpUnclamped(wanted.minimum, wanted.preferred, blend) + wanted.flexible * extra;
    place(*child, at, room);
    at += room + spacing;
  }
}

void GridLayout::Describe(FieldTable& table) {
  LayoutGroup::Describe(table);
  table.Field("cellSize", &GridLayout::cellSize);
  table.Field("spacing", &GridLayout::spacing);
  table.Field("constraint", &GridLayout::constraint);
  table.Field("constraintCount", &GridLayout::constraintCount);
  table.Field("startAxis", &GridLayout::startAxis);
}

std::pair<int, int> GridLayout::Cells(int children) const {
  int count = std::max(constraintCount, 1);
  // Rounds up, so that a partly filled line counts: 7 children in 3 columns need 3 rows.
  if (constraint == Constraint::FixedColumnCount) return {count, (children + count - 1) / count};
  if (constraint == Constraint::FixedRowCount) return {(children + count - 1) / count, count};
  Vec2 size = Get<AnchoredRect>()->Size();
  auto fit = [](float room, float cell, float gap) {
    // Some number of cells has one gap less, so a gap is added to the room: 320 with cells of 100
    // and gaps of 10 gives 330 / 110 = 3. The small addition makes up for rounding, and one cell
    // is the least even where none fits.
    return cell + gap <= 0 ? 1 : std::max(1, ToInt((room + gap + 0.001f) / (cell + gap)));
  };
  int columns = fit(size.x - SumOf(padding, Axis::Horizontal), cellSize.x, spacing.x);
  int rows = fit(size.y - SumOf(padding, Axis::Vertical), cellSize.y, spacing.y);
  // Only the count along the start axis comes from the size of the rectangle; the other follows
  // from the number of children.
  return startAxis == Axis::Horizontal ? std::pair(columns, (children + columns - 1) / columns)
                                       : std::pair((children + rows - 1) / rows, rows);
}

LayoutSize GridLayout::SizeAlong(Axis axis) {
  // Prepare may change the cell size, which Cells and the lengths below read, so it has to run
  // first.
  Prepare(axis);
  auto children = static_cast<int>(Children().size());
  auto [columns, rows] = Cells(children);
  auto length = [&](int cells) {
    return SumOf(padding, axis) + (Along(cellSize, axis) + Along(spacing, axis)) * static_cast<float>(cells) -
           (cells > 0 ? Along(spacing, axis) : 0);
  };
  if (axis == Axis::Vertical) return {length(rows), length(rows), 0};
  bool free = constraint == Constraint::Flexible;
  // A flexible grid can get by with one column and prefers to be about square: 10 children ask for
  // 4 columns.
  return {length(free ? 1 : columns),
          length(free ? ToInt(std::ceil(std::sqrt(static_cast<float>(children)))) : columns), 0};
}

void GridLayout::Arrange(Axis axis) {
  Prepare(axis);
  std::vector<AnchoredRect*> children = Children();
  auto count = static_cast<int>(children.size());
  auto [columns, rows] = Cells(count);
  bool byRow = startAxis == Axis::Horizontal;
  // Counts only lines that hold a child, so that two children in a grid of three columns are
  // aligned as two.
  int used = axis == Axis::Horizontal ? (byRow ? std::min(columns, count) : columns)
                                      : (byRow ? rows : std::min(rows, count));
  float cell = Along(cellSize, axis), gap = Along(spacing, axis);
  float taken = static_cast<float>(used) * (cell + gap) - gap;
  // Two cells of 100 with a gap of 10 take 210; in a width of 430 without padding 220 are free,
  // and centring starts at 110. If the cells need more than there is, this is negative and they
  // stick out according to the alignment.
  float free = Along(Get<AnchoredRect>()->Size(), axis) - SumOf(padding, axis) - taken;
  float start = StartOf(padding, axis) + free * Share(childAlignment, axis);
  for (int i = 0; i < count; ++i) {
    // With three to a line, child 5 stands in column 2 of row 1 by rows, and in column 1 of row 2
    // by columns. The loop runs only with children, and then neither divisor is zero.
    int column = byRow ? i % columns : i / rows, row = byRow ? i / columns : i % rows;
    Set(*children[i], axis,
        start + (cell + gap) * static_cast<float>(axis == Axis::Horizontal ? column : row), cell);
  }
}

void ContentSizeFitter::Describe(FieldTable& table) {
  table.Field("horizontal", &ContentSizeFitter::horizontal);
  table.Field("vertical", &ContentSizeFitter::vertical);
}

// Measures the components on the rectangle itself, such as a layout group or a text. The vertical
// pass reads the width, so the horizontal one has to be applied before.
void ContentSizeFitter::Apply(AnchoredRect& rect, Axis axis) const {
  Fit fit = axis == Axis::Horizontal ? horizontal : vertical;
  if (fit == Fit::Unchanged) return;
  LayoutSize size = LayoutSizeOf(rect, axis);
  rect.SetSize(axis, fit == Fit::Minimum ? size.minimum : size.preferred);
}

void AspectFitter::Describe(FieldTable& table) {
  table.Field("mode", &AspectFitter::mode);
  table.Field("aspect", &AspectFitter::aspect);
}

void AspectFitter::Apply(AnchoredRect& rect, Axis axis) const {
  if (aspect <= 0 || mode == Mode::None) return;
  if (mode == Mode::WidthControlsHeight) {
    // Acts only in the pass for the side that it sets and reads the other side as it stands.
    if (axis == Axis::Vertical) rect.SetSize(axis, rect.Size().x / aspect);
  } else if (mode == Mode::HeightControlsWidth) {
    if (axis == Axis::Horizontal) rect.SetSize(axis, rect.Size().y * aspect);
  } else if (Ref<AnchoredRect> parent = rect.ParentRect()) {
    Vec2 outer = parent->Size();
    // In a parent of 400 by 200 with an aspect of 1, fitting takes the height and gives 200 by
    // 200; enveloping takes the width and gives 400 by 400. Both passes compute the same, so the
    // axis doesn't matter here.
    bool wide = outer.x > outer.y * aspect;  // the height is the limit
    bool byHeight = wide == (mode == Mode::FitInParent);
    // With both anchors at one point the size no longer includes a share of the parent's, so
    // sizeDelta is the whole size.
    rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    rect.sizeDelta = byHeight ? Vec2{outer.y * aspect, outer.y} : Vec2{outer.x, outer.x / aspect};
  }
}

}  // namespace zr
