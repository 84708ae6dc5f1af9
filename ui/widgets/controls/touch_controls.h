#pragma once

#include <string>
#include <vector>

#include "platform/canvas/graphic.h"
#include "platform/controls/button.h"
#include "ui/framework/popups/context_menu.h"

// Small controls that turn touches into values and notifications.

namespace zr {

// A horizontal bar for a value from 0 to 1 that follows the finger.
class UISlider : public Component, public PointerDownHandler, public PointerUpHandler, public DragHandler {
 public:
  Ref<AnchoredRect> sliderBox;  // the track
  Ref<Image> barImage;          // a filled image
  Notification<float> onChanged;

  float CurrentValue() const { return _currentValue; }
  void SetCurrentValue(float value);  // raises onChanged if it differs

  void OnPointerDown(PointerEvent& event) override { Follow(event); }
  void OnPointerUp(PointerEvent& event) override { Follow(event); }
  void OnBeginDrag(PointerEvent&) override {}
  void OnDrag(PointerEvent& event) override { Follow(event); }
  void OnEndDrag(PointerEvent&) override {}
  static void Describe(FieldTable& table);

 private:
  void Follow(const PointerEvent& event);

  float _currentValue = -1;  // so that the first value always counts as a change
};

// Passes the drags on its object to whoever listens.
class UIDragDropDetector : public Component, public DragHandler {
 public:
  Notification<PointerEvent&> onBeginDrag, onDrag, onEndDrag;

  void OnBeginDrag(PointerEvent& event) override { onBeginDrag.SafetyInvoke(event); }
  void OnDrag(PointerEvent& event) override { onDrag.SafetyInvoke(event); }
  void OnEndDrag(PointerEvent& event) override { onEndDrag.SafetyInvoke(event); }
  static void Describe(FieldTable&) {}
};

// A button that fires when it is pressed, not when it is released.
class UIFastButton : public Selectable {
 public:
  Notification<> onClick;

  void Press();  // does nothing unless it is active and interactable
  void OnPointerDown(PointerEvent& event) override;
};

// Opens a context menu beside its target when its button is tapped.
class UIContextMenuSpawner : public Component {
 public:
  std::vector<UIContextMenu::Item> items;
  Ref<Button> button;
  Ref<AnchoredRect> target;
  Notification<const std::string&> onMenu;  // the name of the chosen item

  void SetContextMenu(Ref<UIContextMenu> menu) { _contextMenu = menu; }
  void OnEnabled() override { button->onClick.Add(this, &UIContextMenuSpawner::OnClick); }
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnClick();

  Ref<UIContextMenu> _contextMenu;
};

// Tells when a rectangle has come fully into view, once for each entry. It looks twice a second.
class UIViewedNotification : public Component {
 public:
  static constexpr float enableDelay = 0.5f;  // seconds

  Notification<> onViewed;
  bool isViewed = false;

  void OnEnabled() override { _timer = enableDelay; }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<AnchoredRect> _rectTransform;  // without one nothing is watched
  float _timer = 0;                  // seconds until the next look
};

}  // namespace zr
