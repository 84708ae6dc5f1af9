/*
 * Turns a pointer's place along a control into a value, and shows the value by moving the anchors
 * of child rectangles. In both controls a press or drag goes through Follow to SetValue, which
 * clamps, stores, redraws and notifies only on a change. The slider maps onto its own range, while
 * the scrollbar works in 0 to 1 and allows for the length of its handle.
 */
#include "platform/controls/slider.h"

#include <algorithm>

namespace zr {

template struct Registered<Slider>;
template struct Registered<Scrollbar>;

namespace {

// Where the pointer is along the control, 0..1.
float ShareUnder(AnchoredRect& rect, Axis axis, Vec2 screen) {
  const Rect area = rect.LocalRect();
  Vec2 point = rect.FromScreen(screen);
  return axis == Axis::Horizontal ? InverseLerp(area.x, area.Right(), point.x)
                                  : InverseLerp(area.y, area.Top(), point.y);
}

void PlaceBetween(AnchoredRect& rect, Axis axis, float from, float to) {
  (axis == Axis::Horizontal ? rect.anchorMin.x : rect.anchorMin.y) = from;
  (axis == Axis::Horizontal ? rect.anchorMax.x : rect.anchorMax.y) = to;
}

}  // namespace

void Slider::Describe(FieldTable& table) {
  Selectable::Describe(table);
  table.Field("minimum", &Slider::minimum);
  table.Field("maximum", &Slider::maximum);
  table.Field("wholeNumbers", &Slider::wholeNumbers);
  table.Field("axis", &Slider::axis);
  table.Field("fill", &Slider::fill);
  table.Field("handle", &Slider::handle);
  table.Field("value", &Slider::_value);
}

float Slider::Share() const { return InverseLerp(minimum, maximum, _value); }

void Slider::SetValueSilently(float value) {
  // The ends may be swapped: with minimum 10 and maximum 0 the value still stays between 0 and 10,
  // and rises towards the low end of the control.
  value = Clamp(value, std::min(minimum, maximum), std::max(minimum, maximum));
  _value = wholeNumbers ? Round(value) : value;
  Show();
}

void Slider::SetValue(float value) {
  float before = _value;
  SetValueSilently(value);
  // Compares the stored values, after clamping and rounding. With whole numbers, a drag from 2.1
  // to 2.3 raises nothing.
  if (_value != before) onValueChanged.SafetyInvoke(_value);
}

void Slider::Show() {
  if (fill) PlaceBetween(*fill, axis, 0, Share());
  if (handle) PlaceBetween(*handle, axis, Share(), Share());
}

// The field table reaches _value directly, without SetValue, so the parts are placed here.
void Slider::OnEnabled() { Show(); }

void Slider::Follow(const PointerEvent& event) {
  if (!IsActiveAndEnabled() || !IsInteractable()) return;
  SetValue(LerpUnclamped(minimum, maximum, ShareUnder(*Get<AnchoredRect>(), axis, event.position)));
}

void Slider::OnPointerDown(PointerEvent& event) {
  Selectable::OnPointerDown(event);
  Follow(event);
}

void Slider::OnDrag(PointerEvent& event) { Follow(event); }

void Scrollbar::Describe(FieldTable& table) {
  Selectable::Describe(table);
  table.Field("axis", &Scrollbar::axis);
  table.Field("handle", &Scrollbar::handle);
  table.Field("value", &Scrollbar::_value);
  table.Field("handleSize", &Scrollbar::_size);
}

void Scrollbar::SetValue(float value) {
  value = Clamp01(value);
  // An unchanged value ends here, which keeps a scroll view that sets it every frame from raising
  // notifications.
  if (value == _value) return;
  _value = value;
  Show();
  onValueChanged.SafetyInvoke(_value);
}

void Scrollbar::SetHandleSize(float size) {
  _size = Clamp01(size);
  Show();
}

void Scrollbar::Show() {
  // The handle travels only the part of the bar it doesn't fill: value 0.5 and size 0.2 put it
  // from 0.4 to 0.6.
  float start = _value * (1 - _size);
  if (handle) PlaceBetween(*handle, axis, start, start + _size);
}

void Scrollbar::OnEnabled() { Show(); }

void Scrollbar::Follow(const PointerEvent& event) {
  // A full handle has no room to move, and the division below would be by zero.
  if (!IsActiveAndEnabled() || !IsInteractable() || _size >= 1) return;
  float share = ShareUnder(*Get<AnchoredRect>(), axis, event.position);
  // Undoes Show with the handle's middle under the pointer: at size 0.2, a share of 0.5 gives 0.5
  // and 0.9 gives 1.
  SetValue((share - _size / 2) / (1 - _size));
}

void Scrollbar::OnPointerDown(PointerEvent& event) {
  Selectable::OnPointerDown(event);
  Follow(event);
}

void Scrollbar::OnDrag(PointerEvent& event) { Follow(event); }

}  // namespace zr
