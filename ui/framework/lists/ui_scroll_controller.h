#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/animation/ease.h"
#include "platform/canvas/rectangle.h"
#include "platform/controls/scroll_view.h"
#include "ui/framework/lists/ui_pool.h"

namespace zr {

// Base of what a recycling list shows. Entries are compared by identity.
class UIScrollItemData {
 public:
  virtual ~UIScrollItemData() = default;
};

// A component that paints one entry.
class IUIScrollItem {
 public:
  virtual ~IUIScrollItem() = default;
  virtual void Repaint(const UIScrollItemData& data) = 0;
  virtual Component& ItemComponent() = 0;
};

// A list of any length: an empty holder stands for every entry, so that the layout knows the whole, and only holders on
// screen have an item view, taken from a pool. Changes show with the next refresh, in the same frame or the next.
class UIScrollController : public Component {
 public:
  using Entry = std::shared_ptr<UIScrollItemData>;
  using OnComplete = std::function<void()>;
  enum class ScrollType { Horizontal, Vertical };

  static void Describe(FieldTable& table);

  Notification<int> OnShowItem;  // the index, each time an item view is attached

  int FirstVisibleItemIndex() const { return _firstVisibleItem; }  // -1: none was on screen
  int LastVisibleItemIndex() const { return _lastVisibleItem; }
  int ItemsCount() const { return static_cast<int>(_itemsData.size()); }
  std::vector<Entry> GetVisibleItems() const;
  Entry GetItemData(int index) const;

  void AddItem(Entry entry) { AddRange({std::move(entry)}); }
  void AddRange(const std::vector<Entry>& entries);
  void SetItem(int index, Entry entry);
  void RemoveItem(const Entry& entry);
  void RemoveItemAt(int index);
  void RemoveRange(int index, int count);
  void RemoveRange(const std::vector<Entry>& entries);
  void Clear();

  // A new request stops the one that runs, whose callback is then never called.
  void ScrollTo(const Entry& entry, OnComplete onComplete = {});
  void ScrollTo(int index, OnComplete onComplete = {});
  void ScrollToTop(OnComplete onComplete = {}) { ScrollTo(0, std::move(onComplete)); }
  void ScrollToBottom(OnComplete onComplete = {}) { ScrollTo(ItemsCount() - 1, std::move(onComplete)); }
  void StopAutoScroll() { _autoScrollCoroutine.Stop(); }

  void AddHolders(int count);

  void OnCreated() override;
  void OnFrame() override { CheckRefresh(); }

 private:
  struct Holder {
    Ref<AnchoredRect> rect;
    Ref<Component> item;  // none while it is off screen
  };
  void Changed();
  void CheckRefresh();
  void Refresh();
  void ShowItem(int index);
  void HideItem(Holder& holder);

  // --- settings ---
  Ref<Component> _itemPrefab;
  int _minHoldersCount = 0;
  float _autoScrollAnchor = 0.5f;
  Vec2 _autoScrollShift;
  float _autoScrollDelay = 0.1f;     // seconds
  float _autoScrollDuration = 0.5f;  // seconds
  Ease _autoScrollEase = Ease::InOutQuad;
  bool _useLayoutElement = false;

  // --- state ---
  Ref<ScrollView> _scroll;
  ScrollType _scrollType = ScrollType::Vertical;
  int _firstVisibleItem = -1, _lastVisibleItem = -1;
  std::vector<Holder> _holders;  // one for each entry, then spare ones
  std::vector<Entry> _itemsData;
  UIPool<Component> _itemsPool;
  Ref<SceneObject> _holderPrefab;
  bool _needRepaint = true;
  bool _needRepaintVisible = true;
  float _prevPos = 0;  // at the last refresh, like the size
  Vec2 _prevSize;
  Routine _autoScrollCoroutine;
};

}  // namespace zr
