/*
 * Keeps a long list cheap by giving contents only to the places near or in view. Init and Add make
 * a light container for each place, lay them all out once and ask for a repaint. From then on each
 * scroll makes UI_ScrollRectOcclusion compare the places with the view and switch them on or off.
 * A place that goes off hands its content to the loader's pool, and one that comes on takes a
 * content from there, or a new copy if the pool is empty. Contents must therefore bear repeated
 * calls of Init with different indices.
 */
#include "ui/screens/leagues/info/occlusion_scroll_loader.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>

#include "foundation/objects/object_extensions.h"
#include "platform/canvas/layout.h"
#include "ui/framework/lists/scroll_behaviours.h"

namespace zr {

template struct Registered<UI_ScrollRectOcclusion>;
template struct Registered<OcclusionScrollContainer>;
template struct Registered<OcclusionScrollLoader>;

// --- which places are in view ---

void UI_ScrollRectOcclusion::Init() {
  _scroll = Get<ScrollView>();
  _scroll->onValueChanged.Add(this, [this](Vec2) { Evaluate(); });
}

void UI_ScrollRectOcclusion::LayOut() {
  const auto arrange = [this](bool on) {
    SetEnableComponentSafety<LayoutGroup>(_scroll->content->Object(), on);
    SetEnableComponentSafety<ContentSizeFitter>(_scroll->content->Object(), on);
  };
  arrange(true);
  LayoutGroup::Rebuild(*_scroll->content);
  arrange(false);
}

void UI_ScrollRectOcclusion::Repaint() { StartRoutine(RepaintLater()); }

Routine UI_ScrollRectOcclusion::RepaintLater() {
  // Places just made are all switched on and may just have been scrolled, so they are measured a
  // frame later. The listeners come after Evaluate, when only the places in view are still on.
  co_await NextFrame();
  Evaluate();
  onRepainted.SafetyInvoke();
}

// Those that leave go first, so that their contents are free for those that enter.
void UI_ScrollRectOcclusion::Evaluate() {
  constexpr float sliver = 1;  // pixels of an item that don't count as in view
  const Rect view = _scroll->Viewport().ScreenRect();
  const auto isInView = [&](AnchoredRect& item) {
    const Rect area = item.ScreenRect();
    const Vec2 distance = area.Center() - view.Center();
    // The rectangles must overlap on both axes by more than the sliver. For a view 300 high and an
    // item 200 high, the centres must be less than 249 apart; at 250 they merely touch.
    return std::abs(distance.x) < (area.width + view.width) / 2 - sliver &&
           std::abs(distance.y) < (area.height + view.height) / 2 - sliver;
  };
  for (const bool inView : {false, true})
    for (const Ref<AnchoredRect>& item : _items)
      if (item && isInView(*item) == inView) item->Object().SetActive(inView);
}

void OcclusionScrollContainer::OnDisabled() {
  // The loader reads the container's content in this call to pool it, so the reference is emptied
  // only afterwards.
  onContainerDeactivated.SafetyInvoke(*this);
  SetActiveSafe(std::exchange(content, {}), false);
}

// --- the list ---

void OcclusionScrollLoader::Init(int count, int scrollToIndex) {
  InitComponents();
  // The places must exist before ScrollTo and InitVisibleItems, which both work from ItemsCount.
  InstantiateContainers(count);

  if (scrollToIndex >= 0)
    ScrollTo(scrollToIndex);
  else
    ScrollTo(_startFromTopLeft ? count - 1 : 0);
  InitVisibleItems(scrollToIndex);
  _occlusion->Repaint();
}

void OcclusionScrollLoader::Add(int count) {
  if (count <= 0) return;
  InitComponents();
  InstantiateContainers(count);
  _occlusion->Repaint();
}

void OcclusionScrollLoader::Clear() {
  if (_occlusion) _occlusion->Clear();
  DestroyAndClear(_contentPool);
  for (const Ref<OcclusionScrollContainer>& container : _containers | std::views::reverse) {
    // Without listeners, a container that is switched off while it is destroyed can't put its
    // content back into the pool just emptied.
    container->onContainerActivated.RemoveAll();
    container->onContainerDeactivated.RemoveAll();
    DestroyNow(Ref<SceneObject>(container->Object()));
  }
  _containers.clear();
}

void OcclusionScrollLoader::ScrollTo(int index) {
  const int last = ItemsCount() - 1;
  // A single place has nowhere to scroll to, and its share would divide by zero.
  if (!_scrollRect || last < 1) return;

  // With 50 places, index 0 gives share 0, the bottom of a column, and index 49 gives 1, its top.
  // A row runs the other way, hence 1 - share. Indices out of range are clamped.
  const float share = float(std::clamp(index, 0, last)) / float(last);
  _scrollRect->SetNormalizedPosition(_isHorizontal ? Axis::Horizontal : Axis::Vertical,
                                     _isHorizontal ? 1 - share : share);
}

void OcclusionScrollLoader::InitComponents() {
  // Done once, so that a later Init or Add doesn't subscribe to the repaint a second time.
  if (!_occlusion) {
    _occlusion = Get<UI_ScrollRectOcclusion>();
    _occlusion->Init();
    _occlusion->onRepainted.Add(this, &OcclusionScrollLoader::FillShownContainers);
    _scrollRect = Get<ScrollView>();
  }

  if (_itemsVisible <= 0) {
    constexpr int fewestVisible = 2;
    const Vec2 view = _scrollRect->Viewport().Size(), place = _containerPrototype->Rect().Size();
    // A view of 300 over places of 200 gives 1.5, rounded up to 2.
    _itemsVisible =
        std::max(ToInt(std::ceil(_isHorizontal ? view.x / place.x : view.y / place.y)), fewestVisible);
  }
  SetActiveSafe(_containerPrototype, false);
  SetActiveSafe(_contentPrototype, false);
}

void OcclusionScrollLoader::InstantiateContainers(int count) {
  for (int i = 0; i < count; ++i) {
    const Ref<OcclusionScrollContainer> container = Copy(_containerPrototype, _contentHolder);
    // Taken before the container joins the list, so numbering starts at 0 and goes on through
    // later calls of Add.
    container->scrollIndex = ItemsCount();
    container->onContainerActivated.Add(this, &OcclusionScrollLoader::OnContainerActivate);
    container->onContainerDeactivated.Add(this, &OcclusionScrollLoader::OnContainerDeactivate);
    _occlusion->Add(container->Rect());
    _containers.push_back(container);
  }

  // The layout needs all places on, older hidden ones too. The flag keeps this from making a
  // content for each of them.
  _skipInitializeContent = true;
  SetActiveSafe(_containers, true);
  _skipInitializeContent = false;
  _occlusion->LayOut();

  if (auto* paged = dynamic_cast<UIScrollrectFixedScroll*>(_scrollRect.Get())) {
    std::vector<Ref<AnchoredRect>> pages;
    for (const Ref<OcclusionScrollContainer>& container : _containers) pages.push_back(container->Rect());
    paged->Init(std::move(pages));
  }
}

// --- contents ---

void OcclusionScrollLoader::InitVisibleItems(int scrollToIndex) {
  if (_containers.empty()) return;
  // Turns the index from the far end into a position from the start: index 0 of 50 is position 49.
  if (scrollToIndex >= 0) return InitVisibleItemsFrom(ItemsCount() - 1 - scrollToIndex);

  for (int i = 0; i < std::min(_itemsVisible, ItemsCount()); ++i)
    InstantiateContent(*_containers[size_t(_startFromTopLeft ? i : ItemsCount() - 1 - i)]);
}

void OcclusionScrollLoader::InitVisibleItemsFrom(int position) {
  const int last = ItemsCount() - 1;
  int start = std::clamp(position - 1, 0, last);
  const int end = std::min(start + _itemsVisible, last);
  // Both ends count, so this fills one place more than _itemsVisible. With 50 places, 2 visible
  // and position 49, start 48 and end 49 fall short, so start moves back to 47. The check on last
  // keeps start from going below 0.
  if (end - start < _itemsVisible && last > _itemsVisible) start = end - _itemsVisible;

  for (int i = start; i <= end; ++i) InstantiateContent(*_containers[size_t(i)]);
}

// Evaluate raises no activation for places that were on already, such as those Add has just made.
// This gives them their contents.
void OcclusionScrollLoader::FillShownContainers() {
  for (const Ref<OcclusionScrollContainer>& container : _containers)
    if (container->Object().IsActive()) OnContainerActivate(*container);
}

void OcclusionScrollLoader::InstantiateContent(OcclusionScrollContainer& container) {
  if (_contentPool.empty()) _contentPool.push_back(Copy(_contentPrototype, container.Object()));
  container.content = _contentPool.back();
  _contentPool.pop_back();

  OcclusionScrollContentAbstract& content = *container.content;
  content.Object().SetParent(container.Object(), false);
  // A reused content comes from another place, so its size and position are set again from the
  // prototype.
  content.Rect().sizeDelta = _contentPrototype->Rect().sizeDelta;
  content.Rect().anchoredPosition = _contentPrototype->Rect().anchoredPosition;
  content.Object().SetActive(true);
  content.Init(container.scrollIndex);
}

void OcclusionScrollLoader::OnContainerActivate(OcclusionScrollContainer& container) {
  // A place may already have its content from InitVisibleItems; a second one would displace it
  // without returning it to the pool.
  if (!_skipInitializeContent && !container.content) InstantiateContent(container);
}

void OcclusionScrollLoader::OnContainerDeactivate(OcclusionScrollContainer& container) {
  if (container.content) _contentPool.push_back(container.content);
}

void OcclusionScrollLoader::Describe(FieldTable& table) {
  using Self = OcclusionScrollLoader;
  table.Field("containerPrototype", &Self::_containerPrototype)
      .Field("contentPrototype", &Self::_contentPrototype);
  table.Field("contentHolder", &Self::_contentHolder).Field("startFromTopLeft", &Self::_startFromTopLeft);
  table.Field("isHorizontal", &Self::_isHorizontal);
}

}  // namespace zr
