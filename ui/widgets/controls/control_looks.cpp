/*
 * Makes controls follow their state in two ways. The switch repaints when UpdateView is called,
 * while the button's holders and the resized layout element are checked on each frame, so they
 * need no call when a button or a sibling changes.
 */
#include "ui/widgets/controls/control_looks.h"

#include <utility>

#include "foundation/objects/object_extensions.h"

namespace zr {

void UISwitchToggle::UpdateView() {
  SetActiveSafe(_notification, _showNotification);
  const ToggleState& state = IsOn() ? _onState : _offState;
  // Hiding comes second, so an object listed in both lists of a state ends up hidden.
  SetActiveSafe(state.showObjects, true);
  SetActiveSafe(state.hideObjects, false);
  for (const auto& [label, color] : state.labels)
    if (label) label->color = color;
}

void UISwitchToggle::ShowNotification(bool show) {
  _showNotification = show;
  UpdateView();
}

void UIButtonStatesController::OnFrame() {
  const bool enabled = Get<Button>()->interactable;
  // The exchange stores the new state and compares the old one. On the first frame the old one is
  // empty, which equals neither true nor false, so the holders are set at least once.
  if (std::exchange(_prevState, enabled) == enabled) return;
  SetActiveSafe(_enabledStateHolder, enabled);
  SetActiveSafe(_disabledStateHolder, !enabled);
}

void UILayoutResizer::OnFrame() {
  LayoutElement& own = *Get<LayoutElement>();
  if (!_firstSize) _firstSize = own.flexible;
  // Each frame starts again from the remembered size, or the siblings' shares would pile up. An
  // own width of 1 and a hidden sibling's 2 give 3 on each frame, and 1 again once the sibling is
  // shown. Changes made to this size elsewhere are overwritten.
  own.flexible = *_firstSize;
  for (const SizeData& sibling : elements) {
    if (sibling.element->Object().IsActive()) continue;
    if (sibling.useWidth) own.flexible.x += sibling.element->flexible.x;
    if (sibling.useHeight) own.flexible.y += sibling.element->flexible.y;
  }
}

void UISwitchToggle::LabelColor::Describe(FieldTable& table) {
  table.Field("label", &LabelColor::label);
  table.Field("color", &LabelColor::color);
}

void UISwitchToggle::ToggleState::Describe(FieldTable& table) {
  table.Field("showObjects", &ToggleState::showObjects);
  table.Field("hideObjects", &ToggleState::hideObjects);
  table.Field("labels", &ToggleState::labels);
}

void UISwitchToggle::Describe(FieldTable& table) {
  ToggleBase::Describe(table);
  table.Field("onState", &UISwitchToggle::_onState);
  table.Field("offState", &UISwitchToggle::_offState);
  table.Field("notification", &UISwitchToggle::_notification, "none");
  table.Field("showNotification", &UISwitchToggle::_showNotification);
}
template struct Registered<UISwitchToggle>;

void UIAnimationToggle::Describe(FieldTable& table) {
  // The name must be that of a bool parameter of the animator on the same object, since Show sets
  // it there.
  table.Field("animationFlag", &UIAnimationToggle::_animationFlag);
}
template struct Registered<UIAnimationToggle>;

void UIButtonStatesController::Describe(FieldTable& table) {
  table.Field("enabledStateHolder", &UIButtonStatesController::_enabledStateHolder);
  table.Field("disabledStateHolder", &UIButtonStatesController::_disabledStateHolder);
}
template struct Registered<UIButtonStatesController>;

void UILayoutResizer::SizeData::Describe(FieldTable& table) {
  table.Field("element", &SizeData::element);
  table.Field("useHeight", &SizeData::useHeight);
  table.Field("useWidth", &SizeData::useWidth);
}

void UILayoutResizer::Describe(FieldTable& table) { table.Field("elements", &UILayoutResizer::elements); }
template struct Registered<UILayoutResizer>;

}  // namespace zr
