/*
 * Ways to leaf through content, and the markers that go with them. The tabbed scroll listens to
 * both its scroll view and its toggle group, and a flag keeps a glide begun by a tab from being
 * taken for scrolling by hand. The page row stores no offset: its current page is read from the
 * pages' local positions, which drags, jumps and the curve in OnFrame all write. The swipe pages
 * keep just an index, by which one object and one dot are shown.
 */
#include "ui/framework/lists/paged_views.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "foundation/objects/object_extensions.h"
#include "platform/canvas/canvas.h"
#include "platform/core/time.h"
#include "platform/input/input.h"

namespace zr {

template struct Registered<UIScrollWithTabs>;
template struct Registered<UIMultiPage>;
template struct Registered<SwipeArea>;
template struct Registered<UIDot>;
template struct Registered<UISwipePages>;
template struct Registered<PageMarker>;
template struct Registered<UIPagesMarker>;

// --- UIScrollWithTabs ---

void UIScrollWithTabs::TabData::Describe(FieldTable& table) {
  table.Field("toggle", &TabData::toggle);
  table.Field("content", &TabData::content);
}

void UIScrollWithTabs::Describe(FieldTable& table) {
  table.Field("tabs", &UIScrollWithTabs::_tabs, "none");
  table.Field("tabsGroup", &UIScrollWithTabs::_tabsGroup, "none");
  table.Field("scroll", &UIScrollWithTabs::_scroll);
  table.Field("content", &UIScrollWithTabs::_content, "none");
  table.Field("alignToContent", &UIScrollWithTabs::_alignToContent);
  table.Field("alignTime", &UIScrollWithTabs::_alignTime);
}

// Listen(false) has to come before the group is replaced, since it unhooks from the group held at
// that moment. Each toggle needs a section: at() throws when they run out.
void UIScrollWithTabs::SetTabs(Ref<ToggleBaseGroup> group, const std::vector<Ref<ToggleBase>>& toggles,
                               const std::vector<Ref<AnchoredRect>>& sections) {
  if (IsActiveAndEnabled()) Listen(false);
  _tabsGroup = group;
  _tabs.clear();
  for (size_t i = 0; i < toggles.size(); ++i) _tabs.push_back({toggles[i], sections.at(i)});
  if (IsActiveAndEnabled()) Listen(true);
}

// Removing first and adding after keeps a repeated call from hooking up twice. RemoveAll also
// drops what others have added to the scroll view.
void UIScrollWithTabs::Listen(bool on) {
  if (!_scroll) _scroll = Get<ScrollView>();
  if (!_content && _scroll) _content = _scroll->content;
  if (!_scroll || !_tabsGroup) return;
  _scroll->onValueChanged.RemoveAll();
  _tabsGroup->OnSelected.Remove(this, &UIScrollWithTabs::OnTabSelected);
  if (!on) return;
  _scroll->onValueChanged.Add(this, [this](Vec2) { OnScrolled(); });
  _tabsGroup->OnSelected.Add(this, &UIScrollWithTabs::OnTabSelected);
}

void UIScrollWithTabs::OnEnabled() {
  // Glide puts this flag and `horizontal` back only in its last lines, so enabling sets both to
  // rest in case one was cut short.
  _scrollerAnimated = false;
  Listen(true);
  if (_scroll) _scroll->horizontal = true;
}

void UIScrollWithTabs::OnDisabled() { Listen(false); }

float UIScrollWithTabs::GoalFor(AnchoredRect& target) const {
  AnchoredRect& view = _scroll->Viewport();
  target.Place();
  const Matrix toView = view.Object().WorldToLocal();
  float width = view.Size().x;
  float x =
      toView.Point(_content->Object().Position()).x - toView.Point(target.Object().Position()).x + width / 2;
  // Held within the content's ends. With a view of 400 and a content of 1000, a target 500 to the
  // right of the content's origin gives -500 + 200 = -300; one at 900 gives -700, held at -600. A
  // content narrower than the view gets 0.
  return Clamp(x, std::min(width - _content->Size().x, 0.0f), 0);
}

void UIScrollWithTabs::CenterOn(Ref<AnchoredRect> target, bool animated) {
  if (!target) return;
  if (animated)
    StartRoutine(Glide(target));
  else
    _content->anchoredPosition.x = GoalFor(*target);
}

// Covers a twentieth of what is left in each sixtieth of a second, however long the frames are.
Routine UIScrollWithTabs::Glide(Ref<AnchoredRect> target) {
  const Vec2 goal{GoalFor(*target), _content->anchoredPosition.y};
  // Dragging and inertia would work against the glide, so both are off until it ends, within 10
  // units of the goal.
  _scroll->horizontal = false;
  _scroll->velocity = {};
  while (std::fabs(_content->anchoredPosition.x - goal.x) > 10) {
    // A frame of 1/60 s gives 0.05, one of 1/30 s gives 1 - 0.95 * 0.95 = 0.0975, just what two
    // short frames cover.
    const float share = 1 - std::pow(0.95f, Time::RealDelta() * 60);
    _content->anchoredPosition = Lerp(_content->anchoredPosition, goal, share);
    co_await NextFrame();
  }
  _scroll->horizontal = true;
  _scrollerAnimated = false;
}

void UIScrollWithTabs::OnTabSelected(int index, const std::any&) {
  // Ends a glide to another tab and a waiting alignment alike; two glides at once would pull
  // towards different goals.
  StopAllRoutines();
  _alignCoroutine = {};
  if (index >= 0 && index < static_cast<int>(_tabs.size())) StartRoutine(GlideToTab(_tabs[index].content));
}

Routine UIScrollWithTabs::GlideToTab(Ref<AnchoredRect> target) {
  // Set before the wait, so that OnScrolled doesn't choose another tab meanwhile.
  _scrollerAnimated = true;
  co_await NextFrame();
  co_await NextFrame();
  if (target)
    CenterOn(target, true);
  else
    _scroll->horizontal = true, _scrollerAnimated = false;
}

void UIScrollWithTabs::OnScrolled() {
  if (_scrollerAnimated) return;
  Ref<ToggleBase> nearest;
  float best = INFINITY;
  for (const TabData& tab : _tabs) {
    if (!tab.content) continue;
    tab.content->Place();
    // Measured from the world's origin. Squares rank as lengths do, so no root is needed.
    float distance = LengthSquared(tab.content->Object().Position());
    if (distance < best) best = distance, nearest = tab.toggle;
  }
  if (nearest) _tabsGroup->Select(nearest);

  // Input calls off a waiting alignment and notes that one is due; the first scroll event without
  // input then starts the wait, once.
  if (!Input::Touches().empty() || Input::AnyKeyWentDown()) {
    _shouldBeAlign = true;
    _alignCoroutine.Stop();
    _alignCoroutine = {};
  } else if (_shouldBeAlign) {
    _shouldBeAlign = false;
    if (_alignToContent && !_alignCoroutine.IsRunning()) _alignCoroutine = StartRoutine(AlignLater());
  }
}

Routine UIScrollWithTabs::AlignLater() {
  co_await Seconds(_alignTime);
  for (const TabData& tab : _tabs) {
    if (!tab.toggle || !tab.toggle->IsOn()) continue;
    CenterOn(tab.content, true);
    break;
  }
}

// --- UIMultiPage ---

void UIMultiPage::Describe(FieldTable& table) {
  table.Field("pages", &UIMultiPage::pages);
  table.Field("indicators", &UIMultiPage::indicators);
}

float UIMultiPage::ScreenWidth() const {
  Ref<Canvas> canvas = Object().GetInParents<Canvas>(true);
  return static_cast<float>(Screen::Width()) / (canvas ? canvas->PixelsPerUnit() : 1);
}

// A page counts while its x is less than half its width from 0. At a width of 600, 299 counts and
// 300 does not, so a row exactly between two pages yields -1.
int UIMultiPage::CurrentIdx() const {
  for (size_t i = 0; i < pages.size(); ++i)
    if (std::fabs(pages[i]->Object().LocalPosition().x) < pages[i]->Size().x / 2) return static_cast<int>(i);
  return -1;
}

Ref<AnchoredRect> UIMultiPage::CurrentPage() const {
  int index = CurrentIdx();
  return index < 0 ? Ref<AnchoredRect>() : pages[index];
}

// A page has to show by more than MaxOffset. With pages and screen 600 wide that is 60: a page at
// 520 counts, one at 560 does not.
std::vector<Ref<AnchoredRect>> UIMultiPage::VisiblePages() const {
  std::vector<Ref<AnchoredRect>> visible;
  for (const Ref<AnchoredRect>& page : pages)
    if (page->Size().x > std::fabs(page->Object().LocalPosition().x) + MaxOffset()) visible.push_back(page);
  return visible;
}

void UIMultiPage::MoveAll(float way) {
  for (const Ref<AnchoredRect>& page : pages)
    page->Object().SetLocalPosition(page->Object().LocalPosition() + Vec3{way, 0, 0});
}

void UIMultiPage::SetPage(int index) {
  for (int i = 0; i < static_cast<int>(pages.size()); ++i)
    pages[i]->Object().SetLocalPosition({pages[i]->Size().x * static_cast<float>(i - index), 0, 0});
}

void UIMultiPage::GotoPage(int index, float seconds) {
  if (index == CurrentIdx() || index < 0 || index >= static_cast<int>(pages.size())) return;
  _goTo = index;
  _animTime = seconds;
  StartAnim(pages[index]->Object().LocalPosition().x, 0, seconds);
}

// _goTo must be set before the call, as listeners are told its value. A time of 0 is replaced by
// at least a millisecond, which keeps the curve's two keys apart.
void UIMultiPage::StartAnim(float from, float to, float seconds) {
  _animCurve = Curve::Smooth({{0, from}, {seconds > 0 ? seconds : std::max(Time::RealDelta(), 0.001f), to}});
  _animElapsed = 0;
  OnPageStartChange.SafetyInvoke(_goTo);
}

// Also called when a drag begins, so a finger halts a running animation. Listeners are told only
// if the page in the middle differs from _prevIndex.
void UIMultiPage::Stop() {
  _goTo = -1;
  int index = CurrentIdx();
  if (index == _prevIndex) return;
  _prevIndex = index;
  OnPageChanged.SafetyInvoke();
}

void UIMultiPage::OnBeginDrag(PointerEvent&) { Stop(); }

void UIMultiPage::OnDrag(PointerEvent& event) {
  Ref<AnchoredRect> page = CurrentPage();
  if (std::exchange(_isDragged, true) || !page) return;
  // Pixels to canvas units: on a screen of 1080 pixels and 540 units, 20 pixels move the row by
  // 10.
  float way = event.delta.x * ScreenWidth() / static_cast<float>(std::max(1, Screen::Width()));
  _lastDrag = way;
  float x = page->Object().LocalPosition().x;
  // With MaxOffset at 54 and the first page at 50, a step of 10 is cut to 4.
  if (way > 0 && x >= 0 && page == pages.front()) way = std::min(way, MaxOffset() - x);
  if (way < 0 && x <= 0 && page == pages.back()) way = std::max(way, -MaxOffset() - x);
  MoveAll(way);
}

void UIMultiPage::OnEndDrag(PointerEvent&) {
  _prevIndex = CurrentIdx();
  std::vector<Ref<AnchoredRect>> visible = VisiblePages();
  if (visible.empty()) return Stop();
  // Visible pages come in row order, so after a pull to the left the second is the one moving in.
  // With pages and screen 600 wide, a pull of 40 leaves one page counted and the row springs back;
  // one of 80 brings in the next.
  Ref<AnchoredRect> target = visible.size() > 1 && _lastDrag <= 0 ? visible[1] : visible[0];
  _goTo = static_cast<int>(std::find(pages.begin(), pages.end(), target) - pages.begin());
  _animTime = 0.5f;
  StartAnim(target->Object().LocalPosition().x, 0, _animTime);
}

void UIMultiPage::OnFrame() {
  _isDragged = false;
  if (_goTo >= 0) {
    _animElapsed += Time::RealDelta();
    // The whole row shifts by what the target page lacks to the curve's value, so small errors
    // don't add up.
    MoveAll(_animCurve.Evaluate(_animElapsed) - pages[_goTo]->Object().LocalPosition().x);
    if (_animElapsed >= _animTime) Stop();
  }
  int index = CurrentIdx();
  for (int i = 0; i < static_cast<int>(indicators.size()); ++i) SetActiveSafe(indicators[i], i == index);
}

// --- swipes and markers ---

void SwipeArea::Describe(FieldTable& table) {
  EmptyGraphic::Describe(table);
  table.Field("MinLength", &SwipeArea::MinLength);
}

void SwipeArea::OnEndDrag(PointerEvent& event) {
  Vec2 way = event.position - event.pressPosition;
  if (Length(way) >= MinLength) OnSwipe.SafetyInvoke(Normalized(way));
}

void UIDot::Describe(FieldTable& table) {
  table.Field("activeColor", &UIDot::activeColor);
  table.Field("deactiveColor", &UIDot::deactiveColor);
}

void UISwipePages::Describe(FieldTable& table) {
  table.Field("content", &UISwipePages::content);
  table.Field("dots", &UISwipePages::dots);
  table.Field("swipeChecker", &UISwipePages::swipeChecker, "here");
  table.Field("back", &UISwipePages::_back);
  table.Field("next", &UISwipePages::_next);
}

void UISwipePages::OnEnabled() {
  if (swipeChecker) swipeChecker->OnSwipe.Add(this, &UISwipePages::OnSwipe);
  if (_back) _back->onClick.Add(this, &UISwipePages::Back);
  if (_next) _next->onClick.Add(this, &UISwipePages::Next);
  Repaint();
}

void UISwipePages::OnDisabled() {
  if (swipeChecker) swipeChecker->OnSwipe.Remove(this, &UISwipePages::OnSwipe);
  if (_back) _back->onClick.Remove(this, &UISwipePages::Back);
  if (_next) _next->onClick.Remove(this, &UISwipePages::Next);
}

void UISwipePages::Page(int step) {
  int count = static_cast<int>(content.size());
  // Among three pages 2 + 1 wraps to 0 and 0 - 1 to 2. Without pages the index ends at 0.
  currentIdx += step;
  if (currentIdx < 0) currentIdx = std::max(0, count - 1);
  if (currentIdx >= count) currentIdx = 0;
  Repaint();
}

void UISwipePages::Repaint() {
  for (int i = 0; i < static_cast<int>(content.size()); ++i) SetActiveSafe(content[i], i == currentIdx);
  // Enabling is what lights a dot: UIDot sets its colour in OnEnabled and OnDisabled.
  for (int i = 0; i < static_cast<int>(dots.size()); ++i)
    if (dots[i]) dots[i]->SetEnabled(i == currentIdx);
}

void UIPagesMarker::Init(int pages) {
  // The markers must exist first, since SelectPage walks those that Count() reports.
  Create(pages);
  SelectPage(0);
}

void UIPagesMarker::SelectPage(int index) {
  for (int i = 0; i < Count(); ++i) SetActiveSafe((*this)[i].Marker(), i == index);
}

}  // namespace zr
