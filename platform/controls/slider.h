#pragma once

#include "platform/canvas/rectangle.h"
#include "platform/controls/button.h"

namespace zr {

// A value that the player drags between two ends. Setting it by code raises its notification, too.
class Slider : public Selectable, public DragHandler {
 public:
  static void Describe(FieldTable& table);

  float minimum = 0, maximum = 1;
  bool wholeNumbers = false;
  Axis axis = Axis::Horizontal;
  Ref<AnchoredRect> fill;    // reaches from the low end to the value
  Ref<AnchoredRect> handle;  // stands at the value
  Notification<float> onValueChanged;

  float Value() const { return _value; }
  void SetValue(float value);  // clamped to the range; raises the notification when it changes
  void SetValueSilently(float value);
  float Share() const;  // 0..1; 0 when the ends are equal

  void OnEnabled() override;
  void OnPointerDown(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent&) override {}
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent&) override {}

 private:
  void Follow(const PointerEvent& event);
  void Show();
  float _value = 0;
};

// The bar beside a scroll view.
class Scrollbar : public Selectable, public DragHandler {
 public:
  static void Describe(FieldTable& table);

  Axis axis = Axis::Vertical;
  Ref<AnchoredRect> handle;
  Notification<float> onValueChanged;

  float Value() const { return _value; }      // 0 is the left or lower end
  void SetValue(float value);                 // raises the notification when it changes
  float HandleSize() const { return _size; }  // share of the bar, 0..1
  void SetHandleSize(float size);

  void OnEnabled() override;
  void OnPointerDown(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent&) override {}
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent&) override {}

 private:
  void Follow(const PointerEvent& event);
  void Show();
  float _value = 0, _size = 0.2f;
};

}  // namespace zr
