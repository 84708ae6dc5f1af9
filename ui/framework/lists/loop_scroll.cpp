/*
 * Shows a list of any length with cells for just the part in view. On each late frame
 * LoopScrollList returns the cells that have left the viewport to the pool and fetches others for
 * the indices that came in. Cell positions are a running sum of lengths, computed anew only when
 * totalCount changes or after RefillCells, so changed data or lengths need that call. The demo
 * classes supply such a list with sample texts and heights.
 */
#include "ui/framework/lists/loop_scroll.h"

#include <algorithm>

#include "platform/core/format.h"
#include "platform/core/world_state.h"

namespace zr {

template struct Registered<LoopScrollList>;
template struct Registered<LoopScrollDataDemoProvider>;
template struct Registered<LoopScrollHeightDataDemoProvider>;
template struct Registered<ScrollIndexHeightCallback>;

// --- the list ---

void LoopScrollList::Describe(FieldTable& table) {
  table.Field("cell", &LoopScrollList::cell, "none");
  table.Field("provider", &LoopScrollList::provider, "none");
  table.Field("totalCount", &LoopScrollList::totalCount);
  table.Field("spacing", &LoopScrollList::spacing);
}

float LoopScrollList::LengthOf(int index) const {
  bool horizontal = Get<ScrollView>()->horizontal;
  if (provider && (horizontal ? provider->IsWidthProvider() : provider->IsHeightProvider())) {
    provider->GetDataObject(index);  // providers settle a cell's length with its data
    return horizontal ? provider->GetWidth(index) : provider->GetHeight(index);
  }
  Vec2 size = cell->Get<AnchoredRect>()->sizeDelta;
  return horizontal ? size.x : size.y;
}

void LoopScrollList::Release(const Shown& shown) {
  if (shown.item) SceneObjectPool::Destroy(shown.item);
}

void LoopScrollList::RefillCells() {
  for (const Shown& shown : _shown) Release(shown);
  _shown.clear();
  // No real count is -1, so the next late frame measures all cells again even if totalCount is the
  // same.
  _counted = -1;
}

void LoopScrollList::OnDisabled() { RefillCells(); }

void LoopScrollList::OnLateFrame() {
  if (!cell) return;
  ScrollView& scroll = *Get<ScrollView>();
  AnchoredRect& content = *scroll.content;
  const bool horizontal = scroll.horizontal;
  if (_counted != totalCount) {
    _counted = totalCount;
    // Lengths of 100 and 150 with spacing 10 give starts of 0, 110 and 270, one more than there
    // are cells. The content is 260 long, without the last spacing; the maximum covers an empty
    // list.
    _starts.assign(1, 0);
    for (int i = 0; i < totalCount; ++i) _starts.push_back(_starts.back() + LengthOf(i) + spacing);
    content.SetSize(horizontal ? Axis::Horizontal : Axis::Vertical, std::max(0.0f, _starts.back() - spacing));
  }
  Vec2 view = scroll.Viewport().Size(), moved = content.anchoredPosition;
  // Scrolling on moves the content to negative x or to positive y, hence the different signs.
  float from = horizontal ? -moved.x : moved.y, to = from + (horizontal ? view.x : view.y);
  auto isOn = [&](int index) {
    // The count is checked first, which keeps index + 1 within _starts.
    return index < totalCount && _starts[index + 1] > from && _starts[index] < to;
  };
  std::erase_if(_shown, [&](const Shown& shown) {
    if (isOn(shown.index)) return false;
    Release(shown);
    return true;
  });
  // Finds the last cell that starts at or before the view's edge: with starts of 0, 110 and 270,
  // an edge at 120 gives 1. Pulled back before the beginning it gives -1, which the loop raises to
  // 0. The starts must ascend for this search.
  auto first = std::upper_bound(_starts.begin(), _starts.end(), from) - _starts.begin() - 1;
  for (int i = std::max(0, static_cast<int>(first)); isOn(i); ++i) {
    if (std::any_of(_shown.begin(), _shown.end(), [i](const Shown& shown) { return shown.index == i; }))
      continue;
    Ref<LoopScrollItem> item = SceneObjectPool::Create(cell);
    // Nothing was recorded for this index, so the next frame tries again.
    if (!item) return;
    item->Object().SetParent(content.Object(), false);
    AnchoredRect& rect = *item->Get<AnchoredRect>();
    // The length is asked for again because the difference between two starts includes the
    // spacing.
    rect.SetInset(horizontal ? AnchoredRect::Edge::Left : AnchoredRect::Edge::Top, _starts[i], LengthOf(i));
    item->ScrollCellIndex(i, provider ? provider->GetDataObject(i) : std::any(Format("{0}", i)));
    _shown.push_back({i, item});
  }
}

// --- for trying lists out ---

namespace {
struct DemoHeights : std::vector<float> {};  // of the cells asked for so far, shared by all demo providers
}  // namespace

std::string LoopScrollDataDemoProvider::GetData(int index) { return Format("{0}", index); }

std::string LoopScrollHeightDataDemoProvider::GetData(int index) {
  constexpr float table[] = {100, 150, 50, 10, 80};
  // Fills every height up to the index, whichever is asked for first: index 6 gets table[1], which
  // is 150.
  while (static_cast<int>(WorldState<DemoHeights>().size()) <= index)
    WorldState<DemoHeights>().push_back(table[WorldState<DemoHeights>().size() % std::size(table)]);
  return Format("{0}. H: {1}", index, GetHeight(index));
}

float LoopScrollHeightDataDemoProvider::GetHeight(int index) const {
  // Gives -1 until GetData has reached the index, which is why LengthOf fetches the data before
  // the height.
  return index >= 0 && index < static_cast<int>(WorldState<DemoHeights>().size())
             ? WorldState<DemoHeights>()[index]
             : -1;
}

void ScrollIndexHeightCallback::Describe(FieldTable& table) {
  table.Field("text", &ScrollIndexHeightCallback::text);
  table.Field("element", &ScrollIndexHeightCallback::element, "here");
  table.Field("heights", &ScrollIndexHeightCallback::heights, "none");
}

void ScrollIndexHeightCallback::ScrollCellIndex(const LoopScrollData<std::string>& data) {
  if (text) text->text = "Cell " + data.data;
  if (element && heights) element->preferred.y = heights->GetHeight(data.index);
}

}  // namespace zr
