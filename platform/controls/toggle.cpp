/*
 * Switches a mark on and off and keeps the toggles of a group exclusive. Taps and code both end in
 * Change, which asks the group for its members and switches the others off; only the player's way
 * notifies. A toggle names its group, and the group looks its members up in the scene on each call
 * instead of keeping a list.
 */
#include "platform/controls/toggle.h"

#include "platform/canvas/graphic.h"

namespace zr {

template struct Registered<Toggle>;
template struct Registered<ToggleGroup>;

void Toggle::Describe(FieldTable& table) {
  Selectable::Describe(table);
  table.Field("mark", &Toggle::mark);
  table.Field("group", &Toggle::group);
  table.Field("isOn", &Toggle::_isOn);
}

void Toggle::Change(bool on, bool notify) {
  if (group && _isOn && !on && !group->allowSwitchOff) {
    // The chosen one stays on until another takes over.
    bool another = false;
    for (const Ref<Toggle>& toggle : group->Toggles())
      another = another || (toggle.Get() != this && toggle->_isOn);
    // This turns the request into no change, so the check below returns without a notification.
    if (!another) on = true;
  }
  if (_isOn == on) return;
  // Must be set before the others are switched off: each of them looks for another toggle that is
  // on, and would refuse if it didn't find this one.
  _isOn = on;
  if (mark) mark->SetEnabled(on);
  if (on && group)
    for (const Ref<Toggle>& toggle : group->Toggles())
      if (toggle && toggle.Get() != this && toggle->_isOn) toggle->Change(false, notify);
  if (notify) onValueChanged.SafetyInvoke(on);
}

void Toggle::SetIsOn(bool on) { Change(on, false); }
void Toggle::ChangeByPlayer(bool on) { Change(on, true); }

void Toggle::OnEnabled() {
  if (mark) mark->SetEnabled(_isOn);
}

void Toggle::OnPointerClick(PointerEvent&) {
  if (IsActiveAndEnabled() && IsInteractable()) ChangeByPlayer(!_isOn);
}

void ToggleGroup::Describe(FieldTable& table) { table.Field("allowSwitchOff", &ToggleGroup::allowSwitchOff); }

std::vector<Ref<Toggle>> ToggleGroup::Toggles() const {
  // Members usually stand below the group; others are found from its root.
  const SceneObject* root = &Object();
  while (root->Parent()) root = root->Parent().Get();
  std::vector<Ref<Toggle>> toggles = root->GetAllInChildren<Toggle>(true);
  std::erase_if(toggles, [this](auto& toggle) { return toggle->group.Get() != this; });
  return toggles;
}

Ref<Toggle> ToggleGroup::Chosen() const {
  for (const Ref<Toggle>& toggle : Toggles())
    if (toggle->IsOn()) return toggle;
  return {};
}

}  // namespace zr
