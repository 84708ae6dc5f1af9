/*
 * Controls which touches reach the interface, by switching a graphic's raycasts or by asking a
 * button.
 */
#include "ui/framework/screens/input_blocking.h"

namespace zr {

template struct Registered<UIBlockInput>;
template struct Registered<RaycastFilterByButtonInteractable>;

void UIBlockInput::SetIsBlocked(bool blocked) {
  if (Ref<Graphic> area = Get<Graphic>()) area->raycastTarget = blocked;
  _isBlocked = blocked;
}

void UIBlockInput::OnFrame() {
  // Repeated each frame, because a sibling added later would otherwise come after this object and
  // lie above it.
  if (Ref<SceneObject> parent = Object().Parent()) Object().SetSiblingIndex(parent->ChildCount() - 1);
}

void RaycastFilterByButtonInteractable::Describe(FieldTable& table) {
  table.Field("button", &RaycastFilterByButtonInteractable::_button, "none");
}

void RaycastFilterByButtonInteractable::OnCreated() {
  if (!_button) _button = Get<Button>();
}

}  // namespace zr
