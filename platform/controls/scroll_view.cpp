/*
 * Moves a content rectangle behind a viewport by drag, wheel, scrollbars or code. Input writes the
 * content's anchoredPosition directly; OnLateFrame then adds the spring or fling, raises
 * onValueChanged if the place differs from the last one seen, and updates the bars. Drag, wheel
 * and frame step all rely on Excess for the shift that brings the content back to its ends. The
 * bars report back through the Follow methods, so a flag breaks that circle.
 */
#include "platform/controls/scroll_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/canvas/canvas.h"
#include "platform/controls/slider.h"
#include "platform/core/time.h"

namespace zr {

template struct Registered<ScrollView>;

namespace {

constexpr float slowest = 1;  // canvas units a second
// A step of the wheel moves the content by this share of the view at least, or a long row would take a hundred steps.
constexpr float viewsPerStep = 0.15f;

// Beyond an end the content follows the finger less and less.
float RubberBand(float excess, float view) {
  // The result nears the view's size without reaching it: in a view of 400, an excess of 100 gives
  // about 48.
  return view <= 0 ? 0 : (1 - 1 / (std::fabs(excess) * 0.55f / view + 1)) * view * Sign(excess);
}

}  // namespace

void ScrollView::Describe(FieldTable& table) {
  table.Field("content", &ScrollView::content);
  table.Field("viewport", &ScrollView::viewport);
  table.Field("horizontal", &ScrollView::horizontal);
  table.Field("vertical", &ScrollView::vertical);
  table.Field("movement", &ScrollView::movement);
  table.Field("elasticity", &ScrollView::elasticity);
  table.Field("inertia", &ScrollView::inertia);
  table.Field("deceleration", &ScrollView::deceleration);
  table.Field("wheelStep", &ScrollView::wheelStep);
  table.Field("horizontalBar", &ScrollView::horizontalBar);
  table.Field("verticalBar", &ScrollView::verticalBar);
}

AnchoredRect& ScrollView::Viewport() const { return viewport ? *viewport : *Get<AnchoredRect>(); }

// The content's edges relative to the viewport's, in the viewport's units.
Rect ScrollView::ContentArea() const {
  Rect area = content->LocalRect();
  content->Place();
  const SceneObject& object = content->Object();
  Vec3 scale = object.LocalScale(), place = object.LocalPosition();
  area = {place.x + area.x * scale.x, place.y + area.y * scale.y, area.width * scale.x,
          area.height * scale.y};
  // Usually the viewport is the content's parent. Where something stands between them, it only shifts.
  const SceneObject* view = &Viewport().Object();
  for (const SceneObject* above = object.Parent().Get(); above && above != view;
       above = above->Parent().Get())
    area.x += above->LocalPosition().x, area.y += above->LocalPosition().y;
  return area;
}

// The signed correction to add once the content has moved by shift. For a view from 0 to 100 and
// content from 20 to 320 it is -20.
Vec2 ScrollView::Excess(Vec2 shift) const {
  if (movement == Movement::Unrestricted || !content) return {};
  const Rect view = Viewport().LocalRect(), area = ContentArea();
  // Content smaller than the view rests where it is anchored.
  auto excess = [](float viewLow, float viewHigh, float low, float high, float anchor) {
    // Anchor 0 lines up the low ends and 1 the high ones. The vertical call passes 1, so short
    // content hangs from the top.
    if (high - low <= viewHigh - viewLow) return Lerp(viewLow - low, viewHigh - high, anchor);
    return low > viewLow ? viewLow - low : high < viewHigh ? viewHigh - high : 0.0f;
  };
  return {horizontal
              ? excess(view.x, view.Right(), area.x + shift.x, area.Right() + shift.x, content->anchorMin.x)
              : 0,
          vertical ? excess(view.y, view.Top(), area.y + shift.y, area.Top() + shift.y, 1) : 0};
}

Vec2 ScrollView::NormalizedPosition() const {
  if (!content) return {0, 1};
  const Rect view = Viewport().LocalRect(), area = ContentArea();
  auto share = [](float viewLow, float viewSize, float low, float size) {
    // Content that fits has no way to travel, so the division below would have nothing to divide
    // by.
    if (size <= viewSize + 0.01f) return viewLow > low ? 1.0f : 0.0f;
    // A view from 0 to 100 over content from -50 to 250 gives 50 / 200 = 0.25.
    return (viewLow - low) / (size - viewSize);
  };
  return {share(view.x, view.width, area.x, area.width), share(view.y, view.height, area.y, area.height)};
}

// The inverse of NormalizedPosition: finds where the low edge belongs and shifts by the
// difference. The position isn't clamped, so values outside 0 to 1 lead past an end.
void ScrollView::SetNormalizedPosition(Axis axis, float position) {
  if (!content) return;
  const Rect view = Viewport().LocalRect(), area = ContentArea();
  if (axis == Axis::Horizontal)
    content->anchoredPosition.x += view.x - position * (area.width - view.width) - area.x;
  else
    content->anchoredPosition.y += view.y - position * (area.height - view.height) - area.y;
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
  SetNormalizedPosition(Axis::Horizontal, position.x);
  SetNormalizedPosition(Axis::Vertical, position.y);
}

void ScrollView::OnPointerDown(PointerEvent&) { velocity = {}; }

void ScrollView::OnBeginDrag(PointerEvent& event) {
  if (!IsActiveAndEnabled() || !content) return;
  _dragger = event.finger;
  // Both starting points are kept so that OnDrag works from the finger's whole way. Adding up
  // single steps would apply the rubber band again and again.
  _dragStart = Viewport().FromScreen(event.position);
  _contentStart = content->anchoredPosition;
}

void ScrollView::OnDrag(PointerEvent& event) {
  if (_dragger != event.finger || !content) return;
  Vec2 way = Viewport().FromScreen(event.position) - _dragStart;
  Vec2 target = _contentStart + Vec2{horizontal ? way.x : 0, vertical ? way.y : 0};
  Vec2 excess = Excess(target - content->anchoredPosition);
  // Stops the target at the end. Elastic then lets it out again by the damped part; the excess
  // points back inwards, hence the subtraction.
  target += excess;
  if (movement == Movement::Elastic) {
    const Rect view = Viewport().LocalRect();
    target -= Vec2{RubberBand(excess.x, view.width), RubberBand(excess.y, view.height)};
  }
  content->anchoredPosition = target;
}

void ScrollView::OnEndDrag(PointerEvent& event) {
  // A finger that began later has taken over the drag, so the release of the first must not end
  // it.
  if (_dragger == event.finger) _dragger.reset();
}

void ScrollView::OnPointerScroll(PointerEvent& event) {
  if (!content) return;
  const Vec2 view = Viewport().Size();
  const float way = event.scroll * std::max(wheelStep, viewsPerStep * (vertical ? view.y : view.x));
  Vec2 shift = vertical ? Vec2{0, -way} : Vec2{way, 0};
  // The excess of the shifted place stops the wheel at the end, without a spring.
  content->anchoredPosition += shift + Excess(shift);
}

void ScrollView::OnEnabled() {
  _settled = false;
  if (verticalBar) verticalBar->onValueChanged.Add(this, &ScrollView::FollowVerticalBar);
  if (horizontalBar) horizontalBar->onValueChanged.Add(this, &ScrollView::FollowHorizontalBar);
  if (content) _last = content->anchoredPosition;
}

void ScrollView::OnDisabled() {
  if (verticalBar) verticalBar->onValueChanged.Remove(this, &ScrollView::FollowVerticalBar);
  if (horizontalBar) horizontalBar->onValueChanged.Remove(this, &ScrollView::FollowHorizontalBar);
  _dragger.reset();
  velocity = {};
}

void ScrollView::FollowVerticalBar(float value) {
  // ShowBars sets the bar's value, which leads back here. Following it would cancel an elastic
  // overshoot, since the bar holds only 0 to 1.
  if (!_showingBars) SetNormalizedPosition(Axis::Vertical, value);
}
void ScrollView::FollowHorizontalBar(float value) {
  if (!_showingBars) SetNormalizedPosition(Axis::Horizontal, value);
}

void ScrollView::OnLateFrame() {
  if (!content) return;
  const float seconds = Time::RealDelta();
  if (seconds <= 0) return;
  Vec2& place = content->anchoredPosition;
  if (!_settled) {
    place += Excess({});
    // A list that wasn't laid out yet goes to its place at once later, too, and doesn't glide there.
    _settled = (!horizontal || content->Size().x > 0) && (!vertical || content->Size().y > 0);
  }
  if (!_dragger) {
    Vec2 excess = Excess({});
    auto move = [&](float Vec2::*axis) {
      if (movement == Movement::Elastic && std::fabs(excess.*axis) > 0.01f) {
        // A critically damped spring towards the end.
        float omega = 2 / std::max(elasticity, 0.001f), decay = std::exp(-omega * seconds);
        // Here way is the distance from the resting place. The spring is solved exactly for the
        // frame, so a long frame can't make it swing out. From rest at 100, elasticity 0.1 and
        // 1/60 s leave about 95.5.
        float way = -(excess.*axis), push = (velocity.*axis + omega * way) * seconds;
        velocity.*axis = (velocity.*axis - omega * push) * decay;
        float left = (way + push) * decay;
        place.*axis += std::fabs(left) < 0.5f ? excess.*axis : left - way;
        if (std::fabs(left) < 0.5f) velocity.*axis = 0;
      } else if (inertia && std::fabs(velocity.*axis) > slowest) {
        // The power keeps the slowing independent of the frame rate: at 0.135, a speed of 1000 is
        // 135 after a second.
        velocity.*axis *= std::pow(deceleration, seconds);
        place.*axis += velocity.*axis * seconds;
      } else {
        velocity.*axis = 0;
      }
    };
    move(&Vec2::x);
    move(&Vec2::y);
    if (movement == Movement::Clamped) place += Excess({});
  } else if (inertia) {
    // At 60 frames a second each frame blends in a sixth of the newest speed, so the fling fades
    // if the finger rests before it lifts.
    velocity = Lerp(velocity, (place - _last) / seconds, seconds * 10);
  }
  if (place != _last) {
    // Stored before the call, so that a handler that moves the content again is noticed in the
    // next frame.
    _last = place;
    onValueChanged.SafetyInvoke(NormalizedPosition());
  }
  ShowBars();
}

void ScrollView::ShowBars() {
  if (!content || (!verticalBar && !horizontalBar)) return;
  _showingBars = true;
  Vec2 position = NormalizedPosition(), area = content->Size(), view = Viewport().Size();
  if (verticalBar) {
    verticalBar->SetHandleSize(area.y > 0 ? view.y / area.y : 1);
    verticalBar->SetValue(position.y);
  }
  if (horizontalBar) {
    horizontalBar->SetHandleSize(area.x > 0 ? view.x / area.x : 1);
    horizontalBar->SetValue(position.x);
  }
  _showingBars = false;
}

}  // namespace zr
