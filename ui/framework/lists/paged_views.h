#pragma once

#include <vector>

#include "foundation/startup/singleton_instantiator.h"
#include "platform/controls/button.h"
#include "platform/controls/scroll_view.h"
#include "platform/maths/curve.h"
#include "ui/framework/lists/toggles.h"

namespace zr {

// A row of sections with a tab for each. A tap on a tab glides to its section; scrolling by hand lights the tab of the
// section nearest the screen's centre, and a moment after the finger was lifted that section is centred.
class UIScrollWithTabs : public Component {
 public:
  static void Describe(FieldTable& table);

  void SetTabs(Ref<ToggleBaseGroup> group, const std::vector<Ref<ToggleBase>>& toggles,
               const std::vector<Ref<AnchoredRect>>& sections);
  void CenterOn(Ref<AnchoredRect> target, bool animated);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct TabData {
    Ref<ToggleBase> toggle;
    Ref<AnchoredRect> content;
    static void Describe(FieldTable& table);
  };
  void Listen(bool on);
  float GoalFor(AnchoredRect& target) const;
  void OnTabSelected(int index, const std::any& data);
  void OnScrolled();
  Routine GlideToTab(Ref<AnchoredRect> target);
  Routine Glide(Ref<AnchoredRect> target);
  Routine AlignLater();

  std::vector<TabData> _tabs;
  Ref<ToggleBaseGroup> _tabsGroup;
  Ref<ScrollView> _scroll;
  Ref<AnchoredRect> _content;
  bool _alignToContent = false;
  float _alignTime = 1;  // seconds

  bool _scrollerAnimated = false;  // a tab's glide runs: scrolling is no news
  bool _shouldBeAlign = false;
  Routine _alignCoroutine;
};

// Pages side by side, dragged with the finger; on release the row goes on to the next page that way. Runs on real time.
class UIMultiPage : public Component, public DragHandler {
 public:
  static void Describe(FieldTable& table);

  Notification<int> OnPageStartChange;  // the page it goes to
  Notification<> OnPageChanged;

  Ref<AnchoredRect> CurrentPage() const;
  int CurrentIdx() const;  // -1: none stands in the middle
  std::vector<Ref<AnchoredRect>> VisiblePages() const;
  float ScreenWidth() const;                              // canvas units
  float MaxOffset() const { return ScreenWidth() / 10; }  // how far the row can be dragged beyond an end
  void SetPages(std::vector<Ref<AnchoredRect>> rectangles) { pages = std::move(rectangles); }
  void SetPage(int index);  // jumps
  void GotoPage(int index, float seconds);
  virtual void StartAnim(float from, float to, float seconds);

  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnFrame() override;

 private:
  void Stop();
  void MoveAll(float way);

  std::vector<Ref<AnchoredRect>> pages;
  std::vector<Ref<SceneObject>> indicators;
  bool _isDragged = false;  // a step was taken in this frame
  int _goTo = -1;
  float _lastDrag = 0;
  Curve _animCurve;
  float _animElapsed = 0, _animTime = 0.5f;  // real seconds
  int _prevIndex = -1;
};

// A long drag, told by its direction.
class SwipeArea : public EmptyGraphic, public DragHandler {
 public:
  static void Describe(FieldTable& table);
  float MinLength = 50;  // pixels
  Notification<Vec2> OnSwipe;

  void OnBeginDrag(PointerEvent&) override {}
  void OnDrag(PointerEvent&) override {}
  void OnEndDrag(PointerEvent& event) override;
};

// A page indicator that is lit while the component is enabled.
class UIDot : public Component {
 public:
  Color activeColor, deactiveColor{1, 1, 1, 0.35f};

  void OnCreated() override { OnDisabled(); }
  void OnEnabled() override { Get<Image>()->color = activeColor; }
  void OnDisabled() override { Get<Image>()->color = deactiveColor; }
  static void Describe(FieldTable& table);
};

// One page at a time, turned by swipes or buttons, round and round.
class UISwipePages : public Component {
 public:
  static void Describe(FieldTable& table);

  void SetContent(std::vector<Ref<SceneObject>> objects) { content = std::move(objects); }
  int CurrentIdx() const { return currentIdx; }
  void Reset() { currentIdx = 0; }
  void Page(int step);
  void Repaint();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnSwipe(Vec2 direction) { Page(direction.x < 0 ? 1 : -1); }
  void Back() { Page(-1); }
  void Next() { Page(1); }

  std::vector<Ref<SceneObject>> content;
  std::vector<Ref<UIDot>> dots;  // enabled for the current page
  Ref<SwipeArea> swipeChecker;
  Ref<Button> _back, _next;
  int currentIdx = 0;
};

class PageMarker : public Component {
 public:
  static void Describe(FieldTable& table) { table.Field("marker", &PageMarker::_marker, "mark"); }
  Ref<SceneObject> Marker() const { return _marker; }

 private:
  Ref<SceneObject> _marker;  // shown while its page is the current one
};

// A row of markers of which exactly one is lit.
class UIPagesMarker : public AutoCreateInstances<PageMarker> {
 public:
  static void Describe(FieldTable& table) { AutoCreateInstances<PageMarker>::Describe(table); }
  void Init(int pages);
  void SelectPage(int index);
};

}  // namespace zr
