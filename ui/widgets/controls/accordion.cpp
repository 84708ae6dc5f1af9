/*
 * Drives a folding element and a scroll view nested in another. The accordion moves a share
 * between 0 and 1 towards the toggle's state and derives the element's size from it. The nested
 * view chooses the receiver when a drag begins, and the rest of that drag follows the choice.
 */
#include "ui/widgets/controls/accordion.h"

#include <cmath>

#include "platform/core/time.h"

namespace zr {

template struct Registered<AccordionToggle>;
template struct Registered<ScrollRectNested>;

void AccordionToggle::OnEnabled() {
  Toggle::OnEnabled();
  SkipTransition();
}

void AccordionToggle::OnFrame() {
  const float goal = IsOn() ? 1 : 0;
  // With 0.2 seconds per transition, a frame of 0.05 seconds moves the share by 0.25.
  if (_unfolded != goal) Unfold(MoveTowards(_unfolded, goal, Time::RealDelta() / _transitionSeconds));
}

void AccordionToggle::Unfold(float share) {
  _unfolded = share;
  (_axis == Axis::Horizontal ? _element->preferred.x : _element->preferred.y) = share * _openSize;
  _element->Object().SetActive(share > 0);
}

void AccordionToggle::Describe(FieldTable& table) {
  using T = AccordionToggle;
  Toggle::Describe(table);
  table.Field("element", &T::_element).Field("axis", &T::_axis).Field("openSize", &T::_openSize);
  table.Field("transitionSeconds", &T::_transitionSeconds);
}

void ScrollRectNested::OnBeginDrag(PointerEvent& event) {
  const Vec2 way = event.position - event.pressPosition;
  // A drag of 30 across and 10 up is horizontal; equal distances count as vertical.
  const bool isOwn = std::abs(way.x) > std::abs(way.y) ? horizontal : vertical;
  // The search starts at the parent so that it cannot find this view itself.
  _dragged = isOwn ? Ref<ScrollView>() : Object().Parent()->GetInParents<ScrollView>();
  _dragged ? _dragged->OnBeginDrag(event) : ScrollView::OnBeginDrag(event);
}

void ScrollRectNested::OnDrag(PointerEvent& event) {
  _dragged ? _dragged->OnDrag(event) : ScrollView::OnDrag(event);
}

void ScrollRectNested::OnEndDrag(PointerEvent& event) {
  _dragged ? _dragged->OnEndDrag(event) : ScrollView::OnEndDrag(event);
}

}  // namespace zr
