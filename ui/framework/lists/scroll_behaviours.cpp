/*
 * Behaviours that move a scroll view or keep something in step with it. Paged scrolling turns a
 * drag or a turn of the wheel into a normalised goal, and a routine glides there while the marker
 * already shows the goal's page. Others reset the position, play a curve, go to a target or couple
 * a scrollbar; the button only manages its own look and state. Normalised positions depend on
 * laid-out sizes, which is why some steps first update the canvases or wait for the frame's end.
 */
#include "ui/framework/lists/scroll_behaviours.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "ui/framework/lists/paged_views.h"

namespace zr {

template struct Registered<UIScrollrectFixedScroll>;
template struct Registered<UIScrollRectReset>;
template struct Registered<UIScrollrectAnimation>;
template struct Registered<UIScrollrectAutoScroll>;
template struct Registered<UIScrollBarFix>;
template struct Registered<ScrollDownButton>;

void ScrollRectHelper::Reset(ScrollView& scroll, Vec2 position) {
  Canvas::ForceUpdate();
  scroll.SetNormalizedPosition(position);
}
void ScrollRectHelper::ResetHorizontal(ScrollView& scroll, float value) {
  Canvas::ForceUpdate();
  scroll.SetNormalizedPosition(Axis::Horizontal, value);
}
void ScrollRectHelper::ResetVertical(ScrollView& scroll, float value) {
  Canvas::ForceUpdate();
  scroll.SetNormalizedPosition(Axis::Vertical, value);
}

// --- UIScrollrectFixedScroll ---

void UIScrollrectFixedScroll::Describe(FieldTable& table) {
  ScrollView::Describe(table);
  table.Field("children", &UIScrollrectFixedScroll::_children, "none");
  table.Field("pages", &UIScrollrectFixedScroll::_pages, "none");
  table.Field("thresholdSwipe", &UIScrollrectFixedScroll::_thresholdSwipe);
  table.Field("initByUser", &UIScrollrectFixedScroll::_initByUser);
  table.Field("sizeItemPrototype", &UIScrollrectFixedScroll::_sizeItemPrototype, "none");
}

void UIScrollrectFixedScroll::OnCreated() {
  // At 270 dpi a threshold of 50 becomes 100 pixels; at 96 dpi the factor stays 1.
  _thresholdSwipeDPI = _thresholdSwipe * std::max(1.0f, Screen::Dpi() / 135);
}

void UIScrollrectFixedScroll::Init(std::vector<Ref<AnchoredRect>> pages) {
  _children = std::move(pages);
  if (_pages) _pages->Init(static_cast<int>(_children.size()));
}

void UIScrollrectFixedScroll::OnEnabled() {
  ScrollView::OnEnabled();
  // The parameter is a copy, so moving it back into _children loses nothing.
  if (!_initByUser) Init(_children);
}

void UIScrollrectFixedScroll::OnFrame() {
  // Set anew in each frame, so the pages follow a viewport or prototype that changes its size.
  Vec2 size = _sizeItemPrototype ? _sizeItemPrototype->Size() : Viewport().Size();
  for (const Ref<AnchoredRect>& page : _children)
    if (page) page->SetSize(size);
  // During a glide the marker keeps the goal's page, which Glide has already selected.
  if (_pages && !_glide.IsRunning()) {
    const Vec2 position = NormalizedPosition();
    const float last = static_cast<float>(_children.size()) - 1;
    _pages->SelectPage(RoundToInt((vertical ? position.y : position.x) * last));
  }
}

int UIScrollrectFixedScroll::GetPage(float position) const {
  return ToInt(std::floor(position * std::max(1.0f, static_cast<float>(_children.size()) - 1)));
}

// Cuts the range into as many equal bands as there are pages, each leading to its page. With five
// pages 0.45 gives floor(2.25) = 2, and 2 / 4 = 0.5. Position 1 gives 5 / 4, which the clamp
// brings back to 1.
float UIScrollrectFixedScroll::GetFixedPositionByItems(float position) const {
  auto count = static_cast<float>(_children.size());
  return Clamp01(std::floor(position * std::max(1.0f, count)) / std::max(1.0f, count - 1));
}

// One page is 1 / (count - 1). With five pages a swipe to the right from 0.5 gives 0.25, in the
// band of page 1; from the first page it gives -0.25, clamped to 0.
float UIScrollrectFixedScroll::GetPositionBySwipe(float position, float swipe) const {
  if (swipe != 0) position -= Sign(swipe) / std::max(1.0f, static_cast<float>(_children.size()) - 1);
  return GetFixedPositionByItems(position);
}

void UIScrollrectFixedScroll::OnBeginDrag(PointerEvent& event) {
  ScrollView::OnBeginDrag(event);
  // A running glide leaves its goal in place, so a quick second swipe counts from the page that
  // the first was heading for.
  if (!_glide.IsRunning()) _goal = NormalizedPosition().x;
  _glide.Stop();
}

// A swipe counts from the page at which it began: from where it ends, a long one would skip a page.
void UIScrollrectFixedScroll::OnEndDrag(PointerEvent& event) {
  ScrollView::OnEndDrag(event);
  velocity = {};  // only the glide moves it now
  if (vertical) {
    _glide = StartRoutine(Glide(Axis::Vertical, GetFixedPositionByItems(NormalizedPosition().y)));
  } else if (horizontal) {
    float way = event.position.x - event.pressPosition.x;
    float swipe = std::fabs(way) > _thresholdSwipeDPI ? way : 0;
    // Below the threshold the place of release decides, and the row settles on the page of that
    // band.
    const float from = swipe != 0 ? _goal : NormalizedPosition().x;
    _glide = StartRoutine(Glide(Axis::Horizontal, GetPositionBySwipe(from, swipe)));
  }
}

// The wheel turns pages as swipes do, one after the other, and doesn't leave the row between two of them.
void UIScrollrectFixedScroll::OnPointerScroll(PointerEvent& event) {
  if (!horizontal) return ScrollView::OnPointerScroll(event);
  constexpr float arrived = 0.05f;  // pages
  const float position = NormalizedPosition().x;
  const float page = position * (static_cast<float>(_children.size()) - 1);
  // With five pages, 0.26 is page 1.04 and the wheel is heeded; 0.27 is page 1.08, and the event
  // is dropped.
  if (std::fabs(page - std::round(page)) > arrived) return;
  _glide.Stop();
  _glide = StartRoutine(Glide(Axis::Horizontal, GetPositionBySwipe(position, event.scroll)));
}

// Each step covers the share `time` of what is left, not of the whole way: steps of 0.1 s leave
// 0.9, then 0.72, then 0.504 of it. The last line sets the goal exactly, whatever the frames left
// over.
Routine UIScrollrectFixedScroll::Glide(Axis axis, float goal) {
  _goal = goal;
  if (_pages) _pages->SelectPage(GetPage(goal));
  for (float time = 0; time <= 1;) {
    time += Time::Delta();
    Vec2 position = NormalizedPosition();
    SetNormalizedPosition(axis, Lerp(axis == Axis::Horizontal ? position.x : position.y, goal, time));
    co_await NextFrame();
  }
  SetNormalizedPosition(axis, goal);
}

// --- UIScrollRectReset ---

void UIScrollRectReset::Describe(FieldTable& table) {
  table.Field("resetType", &UIScrollRectReset::resetType);
  table.Field("verticalNormalizedPosition", &UIScrollRectReset::verticalNormalizedPosition);
  table.Field("horizontalNormalizedPosition", &UIScrollRectReset::horizontalNormalizedPosition);
}

void UIScrollRectReset::OnEnabled() {
  if (resetType != ResetType::None) StartRoutine(Reset());
}

Routine UIScrollRectReset::Reset() {
  co_await EndOfFrame();
  Ref<ScrollView> scroll = Get<ScrollView>();
  switch (resetType) {
    // Vertical and Horizontal go to the lower or left end whatever the two position fields say;
    // only All reads them.
    case ResetType::Vertical: ScrollRectHelper::ResetVertical(*scroll, 0); break;
    case ResetType::Horizontal: ScrollRectHelper::ResetHorizontal(*scroll, 0); break;
    case ResetType::All:
      ScrollRectHelper::Reset(*scroll, {horizontalNormalizedPosition, verticalNormalizedPosition});
      break;
    default: LogError("Don't support resetType={0}", resetType);
  }
}

// --- UIScrollrectAnimation ---

void UIScrollrectAnimation::Describe(FieldTable& table) {
  table.Field("scrollRect", &UIScrollrectAnimation::_scrollRect, "here");
  table.Field("animationCurveY", &UIScrollrectAnimation::_animationCurveY);
}

// Measures the lower end by going there: the view is set to 0, the content's place is read, and
// the old position is put back before the method returns.
void UIScrollrectAnimation::OnEnabled() {
  AnchoredRect& content = *_scrollRect->content;
  float before = _scrollRect->NormalizedPosition().y;
  _curScroll = content.anchoredPosition;
  _scrollRect->SetNormalizedPosition(Axis::Vertical, 0);
  _maxScroll = content.anchoredPosition;
  _scrollRect->SetNormalizedPosition(Axis::Vertical, before);
}

void UIScrollrectAnimation::OnFrame() {
  _time += Time::Delta();
  // With the lower end at 800, a curve value of 0.25 puts the content at 200. x stays where it was
  // on enabling.
  _scrollRect->content->anchoredPosition = {_curScroll.x, _animationCurveY.Evaluate(_time) * _maxScroll.y};
  const std::vector<CurveKey>& keys = _animationCurveY.Keys();
  // Disabling also returns _time to 0 through OnDisabled, so Animate can play the curve again. The
  // check for no keys must come first, as back() needs one.
  if (keys.empty() || _time > keys.back().time - keys.front().time) SetEnabled(false);
}

// --- UIScrollrectAutoScroll ---

void UIScrollrectAutoScroll::Describe(FieldTable& table) {
  table.Field("scrollRect", &UIScrollrectAutoScroll::_scrollRect, "here");
  table.Field("typeScroll", &UIScrollrectAutoScroll::_typeScroll);
}

void UIScrollrectAutoScroll::Scroll() {
  _scrollRect->SetNormalizedPosition(Axis::Vertical, _typeScroll == TypeScroll::ScrollDown ? 0 : 1);
}

// The way from the target to the content's origin in the view's space becomes the content's local
// position: for a target 300 below that origin, y is 300. An axis that doesn't scroll keeps its
// present value.
Vec2 UIScrollrectAutoScroll::GoalFor(AnchoredRect& target) const {
  Canvas::ForceUpdate();
  SceneObject& content = _scrollRect->content->Object();
  const Matrix toView = _scrollRect->Object().WorldToLocal();
  Vec3 way = toView.Point(content.Position()) - toView.Point(target.Object().Position());
  const Vec3& now = content.LocalPosition();
  return {_scrollRect->horizontal ? way.x : now.x, _scrollRect->vertical ? way.y : now.y};
}

void UIScrollrectAutoScroll::ScrollTo(Ref<AnchoredRect> target) {
  Vec2 goal = GoalFor(*target);
  const Vec3& now = _scrollRect->content->Object().LocalPosition();
  // Twice the distance per second: 300 units to go start at 600, and the scroll view carries the
  // content on from there.
  _scrollRect->velocity = (goal - Vec2{now.x, now.y}) * 2;
}

void UIScrollrectAutoScroll::ScrollToPermanent(Ref<AnchoredRect> target) {
  Vec2 goal = GoalFor(*target);
  SceneObject& content = _scrollRect->content->Object();
  content.SetLocalPosition({goal.x, goal.y, content.LocalPosition().z});
}

// --- UIScrollBarFix ---

void UIScrollBarFix::Describe(FieldTable& table) {
  table.Field("scrollRect", &UIScrollBarFix::_scrollRect, "none");
}

void UIScrollBarFix::OnStarted() {
  _scrollBar = Get<Scrollbar>();
  _scrollBar->onValueChanged.Add(this, &UIScrollBarFix::UpdateScrollRect);
  _scrollRect->onValueChanged.Add(this, &UIScrollBarFix::UpdateScrollbar);
  StartRoutine(SettleLater());
}

Routine UIScrollBarFix::SettleLater() {
  co_await EndOfFrame();
  UpdateScrollbar(_scrollRect->NormalizedPosition());
  // UpdateScrollbar has just marked the frame as its own. Without clearing that, UpdateScrollRect
  // would return at once and the view would not take the bar's value.
  _thisFrameUpdate = UpdateValue::None;
  UpdateScrollRect(_scrollBar->Value());
}

// The mark names the side that is being moved. A press sets the next mark to ScrollRect, so after
// this step the view follows the bar and its own movement is kept from it.
void UIScrollBarFix::OnLateFrame() { _thisFrameUpdate = std::exchange(_nextFrameUpdate, UpdateValue::None); }

void UIScrollBarFix::UpdateScrollRect(float value) {
  if (_thisFrameUpdate == UpdateValue::ScrollBar) return;
  // Marked before the view moves, because its change can come back through UpdateScrollbar, which
  // then refuses it.
  _thisFrameUpdate = UpdateValue::ScrollRect;
  if (_scrollRect->horizontal)
    _scrollRect->SetNormalizedPosition(Axis::Horizontal, value);
  else if (_scrollRect->vertical)
    _scrollRect->SetNormalizedPosition(Axis::Vertical, value);
}

void UIScrollBarFix::UpdateScrollbar(Vec2 position) {
  if (_thisFrameUpdate == UpdateValue::ScrollRect) return;
  _thisFrameUpdate = UpdateValue::ScrollBar;
  Vec2 content = _scrollRect->content ? _scrollRect->content->Size() : Vec2{},
       view = _scrollRect->Viewport().Size();
  auto follow = [&](float viewSize, float contentSize, float value) {
    // A view of 400 on a content of 1000 gives a handle of 0.4; a content without length gives a
    // full one.
    _scrollBar->SetHandleSize(contentSize > 0 ? viewSize / contentSize : 1);
    _scrollBar->SetValue(value);
  };
  if (_scrollRect->horizontal)
    follow(view.x, content.x, position.x);
  else if (_scrollRect->vertical)
    follow(view.y, content.y, position.y);
}

// --- ScrollDownButton ---

void ScrollDownButton::Describe(FieldTable& table) {
  table.Field("button", &ScrollDownButton::_button, "here");
}

void ScrollDownButton::Show() {
  if (_canvasGroup) _canvasGroup->alpha = 1;
}

void ScrollDownButton::Hide() {
  if (_canvasGroup) _canvasGroup->alpha = 0;
  _button->interactable = false;
  // Without this, a later SetFlashing(true) would meet its early return and leave the button
  // hidden.
  _isFlashing = false;
}

void ScrollDownButton::Enable() {
  Show();
  _button->interactable = true;
}

void ScrollDownButton::Disable() { _button->interactable = false; }

void ScrollDownButton::SetFlashing(bool flashing) {
  if (_isFlashing == flashing) return;
  _isFlashing = flashing;
  // Flashing needs a button that can be seen and clicked. Ending it doesn't hide the button again.
  if (flashing && !_button->interactable) Enable();
  // Off and on again: the animator starts anew.
  _button->SetEnabled(false);
  _button->SetEnabled(true);
  if (Ref<Animator> animator = _button->Get<Animator>()) animator->SetBool("Flashing", flashing);
}

}  // namespace zr
