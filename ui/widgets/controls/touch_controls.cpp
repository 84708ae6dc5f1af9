/*
 * Turns pointer events and frame ticks into notifications that other code listens to. The slider
 * maps a touch to a fraction of its track, the fast button fires on the press itself, the spawner
 * passes a menu choice on to its own listeners, and the view watcher compares two successive looks
 * at a rectangle. They share no state.
 */
#include "ui/widgets/controls/touch_controls.h"

#include <utility>

#include "foundation/objects/canvas_extensions.h"
#include "platform/core/time.h"

namespace zr {

void UISlider::SetCurrentValue(float value) {
  // A press and a release on the same spot give the same value, so listeners hear of it once.
  if (value == _currentValue) return;
  barImage->fillAmount = _currentValue = value;
  onChanged.SafetyInvoke(value);
}

void UISlider::Follow(const PointerEvent& event) {
  const Rect track = sliderBox->ScreenRect();
  // With a track from x 100 to 300, a touch at 150 gives 0.25.
  SetCurrentValue(InverseLerp(track.x, track.x + track.width, event.position.x));
}

void UIFastButton::Press() {
  if (IsActiveAndEnabled() && IsInteractable()) onClick.SafetyInvoke();
}

void UIFastButton::OnPointerDown(PointerEvent& event) {
  Selectable::OnPointerDown(event);
  Press();
}

void UIContextMenuSpawner::OnDisabled() {
  // Undoes the Add in OnEnabled, so that enabling the object again does not register OnClick
  // twice.
  if (button) button->onClick.RemoveAll();
  if (_contextMenu) _contextMenu->Hide();
}

void UIContextMenuSpawner::OnClick() {
  if (!_contextMenu) return;
  // The menu keeps this callback and may call it after the spawner is gone, hence the check of
  // self.
  _contextMenu->Setup(items, target, [self = Ref(this)](const std::string& name) {
    if (self) self->onMenu.SafetyInvoke(name);
  });
}

void UIViewedNotification::OnFrame() {
  if (_timer > 0) {
    _timer -= Time::Delta();
    return;
  }
  _timer = enableDelay;
  if (!_rectTransform || !GetRootCanvas(*_rectTransform)) return;
  // The old answer is swapped out for the new one, so onViewed is raised only on the step from
  // false to true.
  const bool wasViewed = std::exchange(isViewed, IsFullyVisible(*_rectTransform));
  if (isViewed && !wasViewed) onViewed.SafetyInvoke();
}

template struct Registered<UIDragDropDetector>;
template struct Registered<UIFastButton>;
void UISlider::Describe(FieldTable& table) {
  table.Field("sliderBox", &UISlider::sliderBox);
  table.Field("barImage", &UISlider::barImage);
}
template struct Registered<UISlider>;

void UIContextMenuSpawner::Describe(FieldTable& table) {
  table.Field("items", &UIContextMenuSpawner::items);
  table.Field("button", &UIContextMenuSpawner::button);
  table.Field("target", &UIContextMenuSpawner::target);
  table.Field("contextMenu", &UIContextMenuSpawner::_contextMenu, "none");
}
template struct Registered<UIContextMenuSpawner>;

void UIViewedNotification::Describe(FieldTable& table) {
  table.Field("rectTransform", &UIViewedNotification::_rectTransform, "none");
}
template struct Registered<UIViewedNotification>;

}  // namespace zr
