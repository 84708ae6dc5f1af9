#pragma once

#include <vector>

#include "platform/canvas/rectangle.h"

namespace zr {

// Lengths in canvas units. A negative value means no preference.
struct LayoutSize {
  float minimum = 0, preferred = 0, flexible = 0;
};

// Tells the parent layout what size an object wants. If an object has several, the one with the highest priority and a
// preference wins.
class LayoutSource {
 public:
  virtual ~LayoutSource() = default;
  virtual LayoutSize SizeAlong(Axis axis) = 0;
  virtual int LayoutPriority() const { return 0; }
};

class LayoutElement : public Component, public LayoutSource {
 public:
  static void Describe(FieldTable& table);

  bool ignoreLayout = false;  // the parent layout skips this object
  Vec2 minimum{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
  int priority = 1;

  LayoutSize SizeAlong(Axis axis) override;
  int LayoutPriority() const override { return priority; }
};

struct Padding {
  int left = 0, right = 0, top = 0, bottom = 0;
  static void Describe(FieldTable& table);
  bool operator==(const Padding&) const = default;
};

// Places its active children. Runs every frame before drawing, wherever something changed, or at once by
// Rebuild.
class LayoutGroup : public Component, public LayoutSource {
 public:
  static void Describe(FieldTable& table);

  Padding padding;
  Anchor childAlignment = Anchor::UpperLeft;

  // Lays out the rectangle and everything below it now, inner ones measured first.
  static void Rebuild(AnchoredRect& root);

  virtual void Arrange(Axis axis) = 0;  // called for all horizontally, then for all vertically, parents first

 protected:
  std::vector<AnchoredRect*> Children() const;  // active, and not ignoring the layout
};

// A row or a column.
class LineLayout : public LayoutGroup {
 public:
  static void Describe(FieldTable& table);
  explicit LineLayout(Axis along) : _along(along) {}

  float spacing = 0;
  bool controlWidth = true, controlHeight = true;  // sets the children's sizes
  bool expandWidth = false, expandHeight = false;  // shares out room that is left over
  bool reversed = false;

  LayoutSize SizeAlong(Axis axis) override { return Total(axis); }
  void Arrange(Axis axis) override;

 protected:
  virtual LayoutSize ChildSize(const AnchoredRect& child, Axis axis) const;

 private:
  LayoutSize Total(Axis axis) const;
  Axis _along;
};

class HorizontalLayout : public LineLayout {
 public:
  static void Describe(FieldTable& table);
  HorizontalLayout() : LineLayout(Axis::Horizontal) {}
};

class VerticalLayout : public LineLayout {
 public:
  static void Describe(FieldTable& table);
  VerticalLayout() : LineLayout(Axis::Vertical) {}
};

// Cells of one size, row by row.
class GridLayout : public LayoutGroup {
 public:
  enum class Constraint { Flexible, FixedColumnCount, FixedRowCount };

  static void Describe(FieldTable& table);

  Vec2 cellSize{100, 100};
  Vec2 spacing;
  Constraint constraint = Constraint::Flexible;
  int constraintCount = 2;
  Axis startAxis = Axis::Horizontal;  // filled first

  LayoutSize SizeAlong(Axis axis) override;
  void Arrange(Axis axis) override;

 protected:
  virtual void Prepare(Axis) {}                   // before each pass: last chance to set the cell size
  std::pair<int, int> Cells(int children) const;  // columns and rows
};

// Gives its own rectangle the size that its content wants.
class ContentSizeFitter : public Component {
 public:
  enum class Fit { Unchanged, Minimum, Preferred };
  static void Describe(FieldTable& table);
  Fit horizontal = Fit::Unchanged, vertical = Fit::Unchanged;
  void Apply(AnchoredRect& rect, Axis axis) const;
};

// Keeps the proportions of its rectangle.
class AspectFitter : public Component {
 public:
  enum class Mode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent };
  static void Describe(FieldTable& table);
  Mode mode = Mode::FitInParent;
  float aspect = 1;  // width / height
  void Apply(AnchoredRect& rect, Axis axis) const;
};

// What the object wants along an axis, from everything on it.
LayoutSize LayoutSizeOf(const AnchoredRect& rect, Axis axis);

}  // namespace zr
