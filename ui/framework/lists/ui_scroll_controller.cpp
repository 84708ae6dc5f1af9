/*
 * Gives an item view to each holder on screen and takes it back when the holder leaves. Edits to
 * the entries only set flags, and CheckRefresh, run on each frame and each scroll event, calls
 * Refresh when a flag is set or the content has moved or changed size. Refresh adds missing
 * holders, then walks them all once to attach, repaint or return views and to find the visible
 * range. Holders that were added or switched on need the layout first, so another refresh follows
 * them. Scrolling aims at a holder, so it reaches entries without a view too.
 */
#include "ui/framework/lists/ui_scroll_controller.h"

#include <algorithm>
#include <cmath>

#include "foundation/objects/canvas_extensions.h"
#include "platform/canvas/layout.h"
#include "platform/core/log.h"
#include "platform/input/input.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

template struct Registered<UIScrollController>;

namespace {

constexpr float updateThreshold = 0.01f;  // canvas units

// One of its corners at least. Holders stand in the content where the layout put them, so there is no need to look at
// what is above them a thousand times.
bool IsOnScreen(const AnchoredRect& holder, const Matrix& contentToWorld) {
  const Vec2 size = holder.sizeDelta,
             half{static_cast<float>(Screen::Width()) / 2, static_cast<float>(Screen::Height()) / 2};
  const Vec3 place = holder.Object().LocalPosition();
  // Corners are counted from the pivot: a width of 200 with pivot 0.5 gives -100 and 100. World
  // zero is taken for the middle of the screen, so at 1920 wide a corner must be less than 960
  // from it.
  for (float x : {-holder.pivot.x * size.x, (1 - holder.pivot.x) * size.x})
    for (float y : {-holder.pivot.y * size.y, (1 - holder.pivot.y) * size.y}) {
      const Vec3 corner = contentToWorld.Point(place + Vec3{x, y, 0});
      if (std::fabs(corner.x) < half.x && std::fabs(corner.y) < half.y) return true;
    }
  return false;
}

}  // namespace

void UIScrollController::Describe(FieldTable& table) {
  table.Field("itemPrefab", &UIScrollController::_itemPrefab, "none");
  table.Field("minHoldersCount", &UIScrollController::_minHoldersCount);
  table.Field("autoScrollAnchor", &UIScrollController::_autoScrollAnchor);
  table.Field("autoScrollShift", &UIScrollController::_autoScrollShift);
  table.Field("autoScrollDelay", &UIScrollController::_autoScrollDelay);
  table.Field("autoScrollDuration", &UIScrollController::_autoScrollDuration);
  table.Field("autoScrollEase", &UIScrollController::_autoScrollEase);
  table.Field("useLayoutElement", &UIScrollController::_useLayoutElement);
}

void UIScrollController::OnCreated() {
  _scroll = Get<ScrollView>();
  _scroll->onValueChanged.Add(this, [this](Vec2) { CheckRefresh(); });
  _scrollType = _scroll->horizontal ? ScrollType::Horizontal : ScrollType::Vertical;
  SceneObject& content = _scroll->content->Object();
  // From here on this is the component that paints, since the pool copies it and each copy is cast
  // to IUIScrollItem.
  _itemPrefab = _itemPrefab->Get<IUIScrollItem>()->ItemComponent();
  _itemsPool.Init(_itemPrefab, content);

  // Holders have the item's place in the layout, and the item fills its holder.
  _holderPrefab = SceneObject::Create("holderPrefab", content);
  _holderPrefab->SetActive(false);
  AnchoredRect& holder = _holderPrefab->Add<AnchoredRect>();
  AnchoredRect& item = *_itemPrefab->Get<AnchoredRect>();
  // The holder must take the item's rectangle before the item is changed below, or it would get
  // the stretched one.
  CopyFrom(holder, item);
  if (Ref<LayoutElement> element = _itemPrefab->Get<LayoutElement>(); element && _useLayoutElement) {
    auto& copy = _holderPrefab->Add<LayoutElement>();
    copy.minimum = element->minimum;
    copy.preferred = element->preferred;
    copy.flexible = element->flexible;
  }
  item.pivot = {0.5f, 0.5f};
  item.Stretch();
  AddHolders(_minHoldersCount);
}

void UIScrollController::AddHolders(int count) {
  for (int i = 0; i < count; ++i) {
    Ref<SceneObject> holder = Copy(_holderPrefab, _scroll->content->Object());
    holder->SetActive(true);
    _holders.push_back({holder->Get<AnchoredRect>(), {}});
  }
  _needRepaint = true;
}

// --- entries ---

UIScrollController::Entry UIScrollController::GetItemData(int index) const {
  return index >= 0 && index < ItemsCount() ? _itemsData[index] : nullptr;
}

std::vector<UIScrollController::Entry> UIScrollController::GetVisibleItems() const {
  if (_firstVisibleItem < 0) return {};
  // The range dates from the last refresh, and entries may have gone since: with 3 to 7 visible
  // and 5 entries left, end is min(8, 5), so 3 and 4 are returned.
  int end = std::min(_lastVisibleItem + 1, ItemsCount());
  if (end <= _firstVisibleItem) return {};
  return {_itemsData.begin() + _firstVisibleItem, _itemsData.begin() + end};
}

// For edits that can put another entry behind an index, so that views already on screen are
// painted again. AddRange sets only the first flag, because appending moves nothing.
void UIScrollController::Changed() { _needRepaint = _needRepaintVisible = true; }

void UIScrollController::AddRange(const std::vector<Entry>& entries) {
  _itemsData.insert(_itemsData.end(), entries.begin(), entries.end());
  _needRepaint = true;
}

void UIScrollController::SetItem(int index, Entry entry) {
  if (index < 0 || index >= ItemsCount()) return;
  _itemsData[index] = std::move(entry);
  Changed();
}

void UIScrollController::RemoveItem(const Entry& entry) {
  auto found = std::find(_itemsData.begin(), _itemsData.end(), entry);
  if (found != _itemsData.end()) RemoveRange(static_cast<int>(found - _itemsData.begin()), 1);
}

void UIScrollController::RemoveItemAt(int index) { RemoveRange(index, 1); }

void UIScrollController::RemoveRange(int index, int count) {
  if (index < 0 || index >= ItemsCount()) return;
  auto first = _itemsData.begin() + index;
  // Clamping keeps the end inside the list: of 10 entries, index 8 and count 5 remove 2. A
  // negative count removes none.
  _itemsData.erase(first, first + std::clamp(count, 0, ItemsCount() - index));
  Changed();
}

void UIScrollController::RemoveRange(const std::vector<Entry>& entries) {
  for (const Entry& entry : entries) RemoveItem(entry);
}

void UIScrollController::Clear() {
  _itemsData.clear();
  Changed();
}

// --- showing ---

void UIScrollController::CheckRefresh() {
  if (!_scroll) return;
  const Vec3& place = _scroll->content->Object().LocalPosition();
  float position = _scrollType == ScrollType::Vertical ? place.y : place.x;
  const Vec2 size = _scroll->content->Size();
  // The old position is replaced only once the content is further from it than the threshold, so
  // slow drift adds up: steps of 0.004 refresh on the third.
  if (std::fabs(position - _prevPos) > updateThreshold || size != _prevSize) {
    _prevPos = position;
    _prevSize = size;
  } else if (static_cast<int>(_holders.size()) >= ItemsCount() && !_needRepaint)
    return;
  Refresh();
}

void UIScrollController::Refresh() {
  // Cleared first, because AddHolders and the loop below may set it again for the next check.
  _needRepaint = false;
  _firstVisibleItem = _lastVisibleItem = -1;
  int missing = ItemsCount() - static_cast<int>(_holders.size());
  // New holders get their places from the layout first: AddHolders asks for another refresh.
  if (missing > 0) AddHolders(missing);
  const Matrix toWorld = _scroll->content->Object().LocalToWorld();
  for (int i = 0; i < static_cast<int>(_holders.size()); ++i) {
    Holder& holder = _holders[i];
    bool used = i < ItemsCount();
    // Holders that a removal had switched off come back with new entries.
    if (holder.rect->Object().IsActive() != used) {
      holder.rect->Object().SetActive(used);
      _needRepaint = _needRepaint || used;
    }
    if (used && IsOnScreen(*holder.rect, toWorld)) {
      if (_firstVisibleItem < 0) _firstVisibleItem = i;
      if (!holder.item)
        ShowItem(i);
      else if (_needRepaintVisible)
        dynamic_cast<IUIScrollItem&>(*holder.item).Repaint(*_itemsData[i]);
    } else {
      // The first holder off screen after a visible one ends the range: with 3 to 5 on screen, i
      // is 6 and the last is 5.
      if (_firstVisibleItem >= 0 && _lastVisibleItem < 0) _lastVisibleItem = i - 1;
      if (holder.item) HideItem(holder);
    }
  }
  _needRepaintVisible = false;
  // No holder ended the range, so it runs to the last entry. This also happens when none is
  // visible, so test the first index before using this one.
  if (_lastVisibleItem < 0) _lastVisibleItem = ItemsCount() - 1;
}

void UIScrollController::ShowItem(int index) {
  Ref<Component> item = _itemsPool.GetItem(_holders[index].rect->Object());
  // The item is stretched, so zeros here make it fill its new holder exactly.
  if (Ref<AnchoredRect> rect = item->Get<AnchoredRect>()) rect->anchoredPosition = rect->sizeDelta = {};
  dynamic_cast<IUIScrollItem&>(*item).Repaint(*_itemsData[index]);
  _holders[index].item = item;
  OnShowItem.SafetyInvoke(index);
}

void UIScrollController::HideItem(Holder& holder) {
  _itemsPool.ReleaseItems({holder.item});
  holder.item = {};
}

// --- scrolling ---

void UIScrollController::ScrollTo(const Entry& entry, OnComplete onComplete) {
  auto found = std::find(_itemsData.begin(), _itemsData.end(), entry);
  if (found == _itemsData.end())
    LogError("Item data not found");
  else
    ScrollTo(static_cast<int>(found - _itemsData.begin()), std::move(onComplete));
}

void UIScrollController::ScrollTo(int index, OnComplete onComplete) {
  // Nothing to scroll to counts as done. ScrollToBottom relies on this, as it asks for index -1
  // when the list is empty.
  if (_itemsData.empty()) {
    if (onComplete) onComplete();
    return;
  }
  // Right after entries were added their holders aren't there yet.
  if (index >= static_cast<int>(_holders.size()))
    AddHolders(ItemsCount() - static_cast<int>(_holders.size()));
  StopAutoScroll();
  _scroll->velocity = {};
  CenterOnOptions options;
  options.isHorizontal = _scrollType == ScrollType::Horizontal;
  options.shift = _autoScrollShift;
  options.anchor = _autoScrollAnchor;
  options.delay = _autoScrollDelay;
  options.duration = _autoScrollDuration;
  options.ease = _autoScrollEase;
  options.onComplete = std::move(onComplete);
  // The call to at() throws std::out_of_range for an index without a holder, such as a negative
  // one.
  _autoScrollCoroutine =
      CoroutineStarter::StartCoroutine(UIHelper::CenterOn(_scroll, _holders.at(index).rect, options));
}

}  // namespace zr
