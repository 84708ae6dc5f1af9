#pragma once

#include "platform/canvas/graphic.h"
#include "platform/canvas/layout.h"

namespace zr {

class Camera;

namespace UIFast {

// A column for many children: only a child's first layout element counts, one without has no size, and the layout above
// isn't told what it needs.
class UIVerticalLayout : public VerticalLayout {
 public:
  static void Describe(FieldTable& table) { VerticalLayout::Describe(table); }
  LayoutSize SizeAlong(Axis) override { return {-1, -1, -1}; }

 protected:
  LayoutSize ChildSize(const AnchoredRect& child, Axis axis) const override;
};

// The canvas shares its mesh builder among all images; this one is like any other.
class ImageFast : public Image {
 public:
  static void Describe(FieldTable& table) { Image::Describe(table); }
};

}  // namespace UIFast

// Cells that fill the width, or the height where the rows are fixed.
class FlexibleGrid : public GridLayout {
 public:
  static void Describe(FieldTable& table) { GridLayout::Describe(table); }

 protected:
  void Prepare(Axis axis) override;
};

class FlexibleGridWithSquareCells : public FlexibleGrid {
 public:
  static void Describe(FieldTable& table) { GridLayout::Describe(table); }

 protected:
  void Prepare(Axis axis) override;
};

// Square cells between two sizes, as many as fit the width.
class UIGridLayoutCellSizeFitter : public Component {
 public:
  static void Describe(FieldTable& table);
  void OnStarted() override;
  void OnFrame() override { Fit(); }

 private:
  void Fit();
  Ref<GridLayout> _gridLayout;
  float _minSize = 100, _maxSize = 200;
  bool _updateJustOnStart = false;
  float _containerSize = -1;  // when it was last computed
};

// Side paddings that grow with the display's width.
class HorizontalLayoutDynamicPadding : public Component {
 public:
  static void Describe(FieldTable& table);
  void OnEnabled() override;

 private:
  Vec2 LeftOffset, RightOffset;  // at the narrowest and the widest display
  Vec2 MinMaxAspect{1.3334f, 2.1653f};
};

// As large as another rectangle, plus an offset.
class UIContentSizeFitter : public Component {
 public:
  static void Describe(FieldTable& table);
  void OnFrame() override;

 private:
  Ref<AnchoredRect> _targetTransform;
  Vec2 _offset;
  bool _vertical = true, _horizontal = false;
  bool _resizeOnDisable = false;  // nothing while the target is hidden
  Vec2 _size;                     // of the target when it was last seen
};

// As wide as the text on the same object.
class FitRectToText : public Component {
 public:
  static void Describe(FieldTable&) {}
  void Recalculate();
  void OnStarted() override { Recalculate(); }
};

class AspectToScale : public Component {
 public:
  static void Describe(FieldTable& table);
  float StartScale = 1;  // at _startAspect
  void OnEnabled() override;

 private:
  Ref<AnchoredRect> _rectTransform;  // none: its own
  float _startAspect = 1.7777778f;
  bool _copySize = false;
};

// Draws a layout of a fixed size as large as its parent has room for, so that a display that isn't as wide as most
// shows no empty stripes above and below it.
class ScaleToParent : public Component {
 public:
  static void Describe(FieldTable& table);
  void OnLateFrame() override;

 private:
  float _largest = 1.5f;
};

class AspectToSize : public Component {
 public:
  static void Describe(FieldTable& table);
  void OnEnabled() override;

 private:
  Axis _axis = Axis::Horizontal;
  Ref<AnchoredRect> _rectTransform;
  float _startSize = 100, _startAspect = 1.7777778f, _aspectBias = 0, _testAspect = 1.7777778f;
};

// Keeps a moving object on whole pixels.
class PixelPerfect : public Component {
 public:
  static void Describe(FieldTable&) {}
  void OnStarted() override;
  void OnEnabled() override { _remain = {}; }
  void OnLateFrame() override;

 private:
  Vec2 _worldToPixel{1, 1};
  Vec2 _remain;  // part of a pixel that is carried on
};

}  // namespace zr
