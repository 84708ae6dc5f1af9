#pragma once

#include <functional>
#include <vector>

#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/controls/button.h"
#include "platform/controls/scroll_view.h"
#include "platform/controls/slider.h"
#include "platform/maths/curve.h"

// One behaviour each for a scroll view. Normalised positions: 0 is the left or lower end.

namespace zr {

class UIPagesMarker;

// Equal pages: after a drag it glides to one of them.
class UIScrollrectFixedScroll : public ScrollView {
 public:
  static void Describe(FieldTable& table);

  void Init(std::vector<Ref<AnchoredRect>> pages);
  int GetPage(float position) const;
  float GetFixedPositionByItems(float position) const;
  float GetPositionBySwipe(float position, float swipe) const;  // a swipe to the right goes a page back

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnPointerScroll(PointerEvent& event) override;

 private:
  Routine Glide(Axis axis, float goal);

  std::vector<Ref<AnchoredRect>> _children;
  Ref<UIPagesMarker> _pages;             // shows the page that it stands at or glides to
  float _thresholdSwipe = 50;            // pixels at 135 dpi and less
  bool _initByUser = false;              // the owner calls Init
  Ref<AnchoredRect> _sizeItemPrototype;  // none: pages are as large as the viewport
  float _thresholdSwipeDPI = 50;         // pixels on this device
  Routine _glide;
  float _goal = 0;  // the normalised position that it glides to, or at which the drag began
};

// Back to its place whenever it is enabled.
class UIScrollRectReset : public Component {
 public:
  enum class ResetType { None, Vertical, Horizontal, All };
  static void Describe(FieldTable& table);

  ResetType resetType = ResetType::None;
  float verticalNormalizedPosition = 0, horizontalNormalizedPosition = 0;  // of All
  Routine Reset();
  void OnEnabled() override;
};

// Moves the content once along a curve.
class UIScrollrectAnimation : public Component {
 public:
  static void Describe(FieldTable& table);
  void Animate() { SetEnabled(true); }
  void OnCreated() override { SetEnabled(false); }
  void OnEnabled() override;
  void OnDisabled() override { _time = 0; }
  void OnFrame() override;

 private:
  Ref<ScrollView> _scrollRect;
  Curve _animationCurveY;  // share of the way to the lower end, over seconds
  Vec2 _maxScroll, _curScroll;
  float _time = 0;
};

class UIScrollrectAutoScroll : public Component {
 public:
  enum class TypeScroll { ScrollUp, ScrollDown };
  static void Describe(FieldTable& table);

  void Scroll();                                     // to its end
  void ScrollTo(Ref<AnchoredRect> target);           // thrown there
  void ScrollToPermanent(Ref<AnchoredRect> target);  // at once
  void OnEnabled() override { Scroll(); }

 private:
  Vec2 GoalFor(AnchoredRect& target) const;
  Ref<ScrollView> _scrollRect;
  TypeScroll _typeScroll = TypeScroll::ScrollUp;
};

// Keeps a scrollbar and a scroll view in step: in each frame only one of them drives the other.
class UIScrollBarFix : public Component, public PointerDownHandler {
 public:
  static void Describe(FieldTable& table);

  void SetScroll(Ref<ScrollView> scroll) { _scrollRect = scroll; }  // before it starts
  void UpdateScrollRect(float value);
  void UpdateScrollbar(Vec2 position);
  void OnPointerDown(PointerEvent&) override { _nextFrameUpdate = UpdateValue::ScrollRect; }
  void OnStarted() override;
  void OnLateFrame() override;

 private:
  enum class UpdateValue { ScrollRect, ScrollBar, None };
  Routine SettleLater();
  Ref<ScrollView> _scrollRect;
  Ref<Scrollbar> _scrollBar;
  UpdateValue _thisFrameUpdate = UpdateValue::None, _nextFrameUpdate = UpdateValue::None;
};

class ScrollDownButton : public Component {
 public:
  static void Describe(FieldTable& table);

  void SetOnClickListener(const Living* owner, std::function<void()> action) {
    _button->onClick.Add(owner, std::move(action));
  }
  void Show();
  void Hide();
  void Enable();
  void Disable();
  void SetFlashing(bool flashing);
  void OnCreated() override { _canvasGroup = Get<CanvasGroup>(); }

 private:
  Ref<Button> _button;
  Ref<CanvasGroup> _canvasGroup;  // may be missing
  bool _isFlashing = false;
};

// Normalised positions, set after every canvas has been laid out.
struct ScrollRectHelper {
  static void Reset(ScrollView& scroll, Vec2 position);
  static void ResetHorizontal(ScrollView& scroll, float value);
  static void ResetVertical(ScrollView& scroll, float value);
};

}  // namespace zr
