/*
 * Places children in rows, shrinking them where needed, and draws a turning ring. Arrange works in
 * two passes: the horizontal one sets widths, the vertical one sets heights, breaks the rows and
 * positions the children. The second pass builds on the widths of the first, so the order matters.
 * Spinner builds its triangles once and afterwards just rotates its object.
 */
#include "ui/framework/templates/flow_layout.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/graphic.h"
#include "platform/core/time.h"

namespace zr {

template struct Registered<FlowLayout>;
template struct Registered<Spinner>;

void FlowLayout::Describe(FieldTable& table) {
  LayoutGroup::Describe(table);
  table.Field("spacing", &FlowLayout::spacing);
  table.Field("smallestScale", &FlowLayout::smallestScale);
}

std::vector<FlowLayout::Row> FlowLayout::Rows(const std::vector<AnchoredRect*>& children, float width) const {
  std::vector<Row> rows;
  for (size_t i = 0; i < children.size(); ++i) {
    Vec2 size = children[i]->sizeDelta;
    // A new row starts at -spacing.x, which cancels the gap before its first child. With a width
    // of 300 and children of 100, the row grows to 100 and 224; the third would make 348 and opens
    // the next row. A child that is too wide still gets a row to itself.
    if (rows.empty() || rows.back().size.x + spacing.x + size.x > width)
      rows.push_back({i, i, {-spacing.x, 0}});
    Row& row = rows.back();
    row.end = i + 1;
    row.size = {row.size.x + spacing.x + size.x, std::max(row.size.y, size.y)};
  }
  return rows;
}

// Narrows the widest row as long as that takes no further row: eight cards stand four and four, not seven and one.
void FlowLayout::Balance(const std::vector<AnchoredRect*>& children, std::vector<Row>& rows) const {
  // Needs at least one row; Arrange returns early when there are no children.
  const auto widest = [](const std::vector<Row>& of) {
    return std::ranges::max(of, {}, [](const Row& row) { return row.size.x; }).size.x;
  };
  for (;;) {
    // One unit less than the widest row forces a child out of it. The widest row shrinks with each
    // accepted step, so the loop ends.
    std::vector<Row> narrower = Rows(children, widest(rows) - 1);
    if (narrower.size() > rows.size() || widest(narrower) >= widest(rows)) return;
    rows = std::move(narrower);
  }
}

// The children's sizes aren't passed on: Arrange fits them into the room that this object has.
LayoutSize FlowLayout::SizeAlong(Axis) { return {}; }

void FlowLayout::Arrange(Axis axis) {
  std::vector<AnchoredRect*> children = Children();
  const Vec2 room = Get<AnchoredRect>()->Size();
  for (AnchoredRect* child : children) {
    child->SetAnchors({0, 1}, {0, 1});
    child->pivot = {0.5f, 0.5f};
    LayoutSize size = LayoutSizeOf(*child, axis);
    if (axis == Axis::Horizontal)
      child->sizeDelta.x = size.flexible > 0 ? room.x : std::min(size.preferred, room.x);
    else
      child->sizeDelta.y = size.preferred;
  }
  if (axis == Axis::Horizontal || children.empty()) return;

  auto heightOf = [&](const std::vector<Row>& rows) {
    // Starts below zero so that the gaps number one less than the rows: two rows of 100 give -24 +
    // 124 + 124 = 224.
    float height = -spacing.y;
    for (const Row& row : rows) height += row.size.y + spacing.y;
    return height;
  };
  std::vector<Row> rows = Rows(children, room.x);
  auto flexible = std::find_if(children.begin(), children.end(), [](AnchoredRect* child) {
    return LayoutSizeOf(*child, Axis::Vertical).flexible > 0;
  });
  // Only the first flexible child takes up the difference, which may also be negative. The rows
  // store heights, so they are built again.
  if (flexible != children.end()) {
    (*flexible)->sizeDelta.y = std::max(0.0f, (*flexible)->sizeDelta.y + room.y - heightOf(rows));
    rows = Rows(children, room.x);
  }
  float scale = 1;
  while (scale > smallestScale && heightOf(rows) * scale > room.y) {
    scale -= 0.05f;
    // Smaller children need fewer rows: at a scale of 0.8, a room of 1000 holds 1250 units of
    // unscaled width.
    rows = Rows(children, room.x / scale);
  }
  // The alignment's remainder by 3 is the column and its quotient the row: 4 is the middle of
  // both.
  if (static_cast<int>(childAlignment) % 3 == 1) Balance(children, rows);

  auto share = 0.5f * static_cast<float>(static_cast<int>(childAlignment) / 3);
  float top = -(room.y - heightOf(rows) * scale) * share;
  for (const Row& row : rows) {
    float x = (room.x - row.size.x * scale) * 0.5f * static_cast<float>(static_cast<int>(childAlignment) % 3);
    for (size_t i = row.begin; i < row.end; ++i) {
      Vec2 size = children[i]->sizeDelta * scale;
      // The pivot is the child's middle, hence the half sizes. Rows go down from the upper edge,
      // so their y is negative.
      children[i]->anchoredPosition = {x + size.x / 2, top - row.size.y * scale / 2};
      children[i]->Object().SetLocalScale({scale, scale, scale});
      x += size.x + spacing.x * scale;
    }
    top -= (row.size.y + spacing.y) * scale;
  }
}

void Spinner::Describe(FieldTable& table) { table.Field("turnsPerSecond", &Spinner::turnsPerSecond); }

void Spinner::OnCreated() {
  auto& ring = Object().Add<ShapeGraphic>();
  ring.raycastTarget = false;
  constexpr int dots = 10, sides = 12;
  for (int i = 0; i < dots; ++i) {
    // From the first dot to the last the radius grows from 7 to 16 and the opacity from 0.15 to 1.
    float angle = 2 * pi * static_cast<float>(i) / dots, size = 7 + static_cast<float>(i);
    Vec2 center{60 * std::sin(angle), 60 * std::cos(angle)};
    Color color{1, 1, 1, 0.15f + 0.85f * static_cast<float>(i) / (dots - 1)};
    auto corner = [&](int side) {
      float way = 2 * pi * static_cast<float>(side) / sides;
      return center + Vec2{size * std::sin(way), size * std::cos(way)};
    };
    for (int side = 0; side < sides; ++side)
      ring.triangles.push_back({{center, corner(side), corner(side + 1)}, {color, color, color}});
  }
}

// Real time: it turns while the game is paused.
void Spinner::OnFrame() {
  // Keeps the fraction of a turn: after 1.5 seconds at 0.8 turns per second, 1.2 turns become 0.2,
  // or -72 degrees.
  auto turn = static_cast<float>(std::fmod(Time::RealNow() * turnsPerSecond, 1.0));
  Object().SetLocalRotation(Quat::Euler(0, 0, -360 * turn));
}

}  // namespace zr
