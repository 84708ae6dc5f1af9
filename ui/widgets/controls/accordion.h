#pragma once

#include "platform/canvas/layout.h"
#include "platform/controls/scroll_view.h"
#include "platform/controls/toggle.h"

namespace zr {

// A toggle that unfolds an element of a row or column while it is on. The element should mask its content.
class AccordionToggle : public Toggle {
 public:
  void SkipTransition() { Unfold(IsOn() ? 1 : 0); }

  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Unfold(float share);

  // --- settings ---
  Ref<LayoutElement> _element;  // hidden while it is folded
  Axis _axis = Axis::Horizontal;
  float _openSize = 100;            // canvas units
  float _transitionSeconds = 0.2f;  // real time

  // --- state ---
  float _unfolded = 0;  // 0..1
};

// A scroll view inside another. It leaves the drags across its own direction to the outer one.
class ScrollRectNested : public ScrollView {
 public:
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;

 private:
  Ref<ScrollView> _dragged;  // the outer view, while the drag is its own
};

}  // namespace zr
