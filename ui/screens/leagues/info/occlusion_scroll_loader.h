#pragma once

#include <vector>

#include "platform/canvas/rectangle.h"
#include "platform/core/notification.h"

namespace zr {

class ScrollView;

// Switches off the items of the scroll view on its object while they are out of view. Hidden items would lose their
// room in a row or column, so it lays the content out once and then switches the layout off.
class UI_ScrollRectOcclusion : public Component {
 public:
  Notification<> onRepainted;

  void Init();
  void Add(Ref<AnchoredRect> item) { _items.push_back(item); }
  void Clear() { _items.clear(); }
  void LayOut();   // needs every item switched on
  void Repaint();  // in the next frame

 private:
  Routine RepaintLater();
  void Evaluate();

  Ref<ScrollView> _scroll;
  std::vector<Ref<AnchoredRect>> _items;
};

// The heavy content of one place of an OcclusionScrollLoader.
class OcclusionScrollContentAbstract : public Component {
 public:
  AnchoredRect& Rect() const { return *Get<AnchoredRect>(); }
  virtual void Init(int scrollIndex) = 0;
};

// One place of the list. It has a content only while it is switched on.
class OcclusionScrollContainer : public Component {
 public:
  Ref<OcclusionScrollContentAbstract> content;
  int scrollIndex = 0;
  Notification<OcclusionScrollContainer&> onContainerActivated, onContainerDeactivated;

  AnchoredRect& Rect() const { return *Get<AnchoredRect>(); }

  void OnEnabled() override { onContainerActivated.SafetyInvoke(*this); }
  void OnDisabled() override;
};

// Fills the scroll view on its object with many equal places, and makes contents only for those in view. A content
// that leaves the view is reused. The indices of Init and ScrollTo count from the far end: 0 is the last place.
class OcclusionScrollLoader : public Component {
 public:
  void Init(int count,
            int scrollToIndex = -1);  // of a new or cleared loader; a negative index starts at an end
  void Add(int count);
  void ScrollTo(int index);
  void Clear();
  int ItemsCount() const { return int(_containers.size()); }

  static void Describe(FieldTable& table);

 private:
  void InitComponents();
  void InstantiateContainers(int count);
  void InitVisibleItems(int scrollToIndex);
  void InitVisibleItemsFrom(int position);
  void InstantiateContent(OcclusionScrollContainer& container);
  void FillShownContainers();
  void OnContainerActivate(OcclusionScrollContainer& container);
  void OnContainerDeactivate(OcclusionScrollContainer& container);

  // --- settings ---
  Ref<OcclusionScrollContainer> _containerPrototype;
  Ref<OcclusionScrollContentAbstract> _contentPrototype;
  Ref<SceneObject> _contentHolder;
  bool _startFromTopLeft = true, _isHorizontal = false;

  // --- state ---
  Ref<UI_ScrollRectOcclusion> _occlusion;
  Ref<ScrollView> _scrollRect;
  int _itemsVisible = 0;  // places that fill the view
  std::vector<Ref<OcclusionScrollContainer>> _containers;
  std::vector<Ref<OcclusionScrollContentAbstract>> _contentPool;
  bool _skipInitializeContent = false;
};

}  // namespace zr
