/*
 * Decides whether a control can be used and how it is tinted, and turns a click on a button into
 * its notification. The pointer handlers keep _pressed, which Tint reads; only a press that begins
 * on a usable control sets it, so a pointer that leaves and comes back doesn't press again.
 */
#include "platform/controls/button.h"

#include "platform/canvas/canvas.h"

namespace zr {

template struct Registered<Selectable>;
template struct Registered<Button>;

void Selectable::Describe(FieldTable& table) {
  table.Field("interactable", &Selectable::interactable);
  table.Field("transition", &Selectable::transition);
  table.Field("pressedColor", &Selectable::pressedColor);
  table.Field("disabledColor", &Selectable::disabledColor);
  table.Field("pressedScale", &Selectable::pressedScale);
}

bool Selectable::IsInteractable() const {
  if (!interactable) return false;
  // Starts at the object itself and goes up. A group's own switch is asked before
  // ignoreParentGroups, so a group that ignores its parents can still forbid; disabled groups
  // don't count.
  for (const SceneObject* object = &Object(); object; object = object->Parent().Get())
    if (Ref<CanvasGroup> group = object->Get<CanvasGroup>(); group && group->IsEnabled()) {
      if (!group->interactable) return false;
      if (group->ignoreParentGroups) break;
    }
  return true;
}

// The caller brings the answer of the groups, which spares a walk up the parents here. Being
// disabled goes before being pressed.
Color Selectable::Tint(bool groupsAllow) const {
  if (transition == Transition::None) return {};
  if (!interactable || !groupsAllow) return disabledColor;
  return _pressed ? pressedColor : Color{};
}

void Selectable::OnPointerDown(PointerEvent&) { _pressed = IsActiveAndEnabled() && IsInteractable(); }
void Selectable::OnPointerUp(PointerEvent&) { _pressed = false; }
void Selectable::OnPointerExit(PointerEvent&) { _pressed = false; }
void Selectable::OnDisabled() { _pressed = false; }

void Button::Describe(FieldTable& table) { Selectable::Describe(table); }

void Button::Click() {
  if (IsActiveAndEnabled() && IsInteractable()) onClick.SafetyInvoke();
}

void Button::OnPointerClick(PointerEvent&) { Click(); }

}  // namespace zr
