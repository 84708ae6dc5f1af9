/*
 * Implements the items that a lesson's steps switch on and off: zones that catch presses, a label,
 * an object to show or hide, a copy of an object and a lifted layer. StepsFor finds the steps that
 * an item serves, from its own list or from what stands above it. The desired and the initial
 * state mostly come down to SetActive, which each kind of item carries out in its own way. Zones
 * are graphics rather than tagged items, so they register themselves with the tutorial manager.
 */
#include "ui/tutorial/items/generic_items.h"

#include "foundation/objects/object_extensions.h"
#include "meta/tutorial/tutorial_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "ui/tutorial/popup/dynamic_tutorial_popup.h"
#include "ui/tutorial/popup/tutorial_layer_controller.h"

namespace zr {

template struct Registered<DynamicTutorialUIBlockZoneItem>;
template struct Registered<DynamicTutorialUITapZoneItem>;
template struct Registered<DynamicTutorialUITextItem>;
template struct Registered<DynamicTutorialUIComponentItem>;
template struct Registered<DynamicTutorialUIInstantiateItem>;
template struct Registered<DynamicTutorialUILayerItem>;

const DynamicTutorialStepTags::References& DynamicTutorialStepTags::StepsFor(
    const SceneObject& object) const {
  // The item's own steps win over anything found above it.
  if (!_steps.empty()) return _steps;
  for (const SceneObject* above = &object; above; above = above->Parent().Get()) {
    // On each object, starting with the item's own, tags are tried before the popup element. Tags
    // without steps are passed over, while an element ends the search whatever its settings hold.
    for (const Ref<DynamicTutorialStepTags>& tags : above->GetAll<DynamicTutorialStepTags>())
      if (!tags->_steps.empty()) return tags->_steps;
    if (const auto element = above->Get<DynamicTutorialPopupUIItem>()) return element->showSettings;
  }
  // The list is empty here. Returning the member keeps the reference valid after the call.
  return _steps;
}

void DynamicTutorialUITaggedItem::Describe(FieldTable& table) {
  // The member is declared in the base class DynamicTutorialStepTags, so its pointer has that
  // class's type. The cast turns it into a pointer to a member of this class.
  table.Field("steps",
              static_cast<References DynamicTutorialUITaggedItem::*>(&DynamicTutorialUITaggedItem::_steps));
}

// --- zones ---

void DynamicTutorialUIBlockZoneItem::OnCreated() {
  // Turns the raycast target off before the zone is registered, so it lets presses through until a
  // step asks for it.
  SetInitialState();
  if (const Ref<TutorialManager> manager = TutorialManager::Instance())
    manager->UIItemService().RegisterItem({this, Life()}, Steps());
}

void DynamicTutorialUIBlockZoneItem::OnDestroyed() {
  if (const Ref<TutorialManager> manager = TutorialManager::Instance())
    manager->UIItemService().UnRegisterItem(*this);
}

std::string DynamicTutorialUIBlockZoneItem::ToString() const { return GetFullPath(Object()); }

void DynamicTutorialUIBlockZoneItem::Describe(FieldTable& table) {
  using Self = DynamicTutorialUIBlockZoneItem;
  EmptyGraphic::Describe(table);
  table.Field("steps", static_cast<References Self::*>(&Self::_steps));
}

void DynamicTutorialUITapZoneItem::OnEnabled() {
  if (_readingTime > 0) StartRoutine(GoOnByItself());
}

Routine DynamicTutorialUITapZoneItem::GoOnByItself() {
  co_await RealSeconds(_readingTime);
  // Ends in the same notification as a tap, so listeners can't tell the two apart.
  onTap.SafetyInvoke();
}

void DynamicTutorialUITapZoneItem::Describe(FieldTable& table) {
  DynamicTutorialUIBlockZoneItem::Describe(table);
  table.Field("readingTime", &DynamicTutorialUITapZoneItem::_readingTime);
}

// Only what is a click for the control counts, or the lesson would go on without the thing that it asked for.
void DynamicTutorialUITapZoneItem::OnPointerUp(PointerEvent& event) {
  // Without a control the release only has to hit this very object and not belong to a drag. With
  // one, the control must be interactable too.
  const Ref<Selectable> control = Object().GetInParents<Selectable>();
  if (event.hit.Get() == &Object() && !event.dragging && (!control || control->IsInteractable()))
    onTap.SafetyInvoke();
}

// --- texts and objects ---

Label& DynamicTutorialUITextItem::GetLabel() {
  // Looked up on first use and then kept. The item's object must carry a label, as the result is
  // dereferenced.
  if (!_text) _text = Get<Label>();
  return *_text;
}

const std::string& DynamicTutorialUITextItem::Text() { return GetLabel().text; }

void DynamicTutorialUITextItem::SetText(std::string text) { GetLabel().text = std::move(text); }

void DynamicTutorialUIComponentItem::Describe(FieldTable& table) {
  DynamicTutorialUITaggedItem::Describe(table);
  table.Field("targetGO", &DynamicTutorialUIComponentItem::_targetGO, "none");
  table.Field("desiredState", &DynamicTutorialUIComponentItem::_desiredState);
}

void DynamicTutorialUIInstantiateItem::SetItem(bool state) {
  // Switching off, a missing prototype and a missing parent all lead to an empty parent, and so to
  // hiding the copy.
  const Ref<SceneObject> parent = state && _itemPrototype ? ItemPrototypeParent() : nullptr;
  if (!parent) return SetActiveSafe(_itemInstance, false);
  // One copy serves all later calls. The parent can differ from call to call, so it is set again
  // below.
  if (!_itemInstance) _itemInstance = Copy(_itemPrototype, parent);
  _itemInstance->SetParent(parent, false);
  // The copy is already a child at this point and is counted: with 3 children it gets index 2, the
  // last.
  _itemInstance->SetSiblingIndex(parent->ChildCount() - 1);
  _itemInstance->SetLocalScale(Vec3::One());
  _itemInstance->SetActive(true);
}

void DynamicTutorialUIInstantiateItem::Describe(FieldTable& table) {
  DynamicTutorialUITaggedItem::Describe(table);
  table.Field("itemPrototype", &DynamicTutorialUIInstantiateItem::_itemPrototype);
}

// --- layers ---

DynamicTutorialUILayerItem::DynamicTutorialUILayerItem() = default;
// Defined here because unique_ptr needs the complete controller type to delete it, and the header
// only declares that type.
DynamicTutorialUILayerItem::~DynamicTutorialUILayerItem() = default;

void DynamicTutorialUILayerItem::Initialize() {
  // Has to exist before SetInitialState, which reaches it through SetActive. OnEnabled uses it as
  // well.
  _layerController =
      std::make_unique<DynamicTutorialUILayerController>(Object(), _onTopOfTutorialPopup, _exactLayer);
  SetInitialState();
}

void DynamicTutorialUILayerItem::SetActive(bool state) { _layerController->SetActive(state); }

void DynamicTutorialUILayerItem::OnEnabled() { _layerController->UpdateDesiredState(); }

void DynamicTutorialUILayerItem::Describe(FieldTable& table) {
  DynamicTutorialUITaggedItem::Describe(table);
  table.Field("onTopOfTutorialPopup", &DynamicTutorialUILayerItem::_onTopOfTutorialPopup);
  table.Field("exactLayer", &DynamicTutorialUILayerItem::_exactLayer);
}

}  // namespace zr
