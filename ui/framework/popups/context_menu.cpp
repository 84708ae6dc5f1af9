/*
 * Builds a menu of buttons next to a target, and lets dropdown items be painted and chosen. Setup
 * copies a prototype for each entry, picks the side with Show, places the menu, and leaves it
 * transparent until Appear has placed it again. Hiding switches the object off, and OnDisabled
 * then destroys the buttons, so each opening needs a new Setup. The dropdown helpers are separate:
 * one reports its option index to a handler, another sets the dropdown's value when the pointer is
 * released.
 */
#include "ui/framework/popups/context_menu.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/input/input.h"
#include "ui/framework/screens/screen_controller.h"

namespace zr {

template struct Registered<UIContextMenu>;
template struct Registered<UIDropdownItemHandler>;
template struct Registered<UIDropdownItemHelper>;
template struct Registered<UIDropdownItem>;

void UIContextMenu::Item::Describe(FieldTable& table) {
  table.Field("name", &Item::name);
  table.Field("style", &Item::style);
  table.Field("buttonLabel", &Item::buttonLabel);
}

void UIContextMenu::Describe(FieldTable& table) {
  table.Field("closeArea", &UIContextMenu::closeArea, "backdrop");
  table.Field("root", &UIContextMenu::root, "column");
  table.Field("upArrow", &UIContextMenu::upArrow, "in root");
  table.Field("content", &UIContextMenu::content, "in root, column, panel");
  table.Field("vertLayout", &UIContextMenu::vertLayout, "of content");
  table.Field("blueButtonProto", &UIContextMenu::blueButtonProto, "in content");
  table.Field("purpleButtonProto", &UIContextMenu::purpleButtonProto, "in content, accent");
  table.Field("downArrow", &UIContextMenu::downArrow, "in root");
  table.Field("canvasGroup", &UIContextMenu::canvasGroup, "here");
}

void UIContextMenu::Clear() {
  for (const Ref<Button>& button : _createdButons) {
    // A button may have been destroyed already along with its parent.
    if (!button) continue;
    button->onClick.RemoveAll();
    Destroy(Ref<SceneObject>(button->Object()));
  }
  _createdButons.clear();
}

void UIContextMenu::Setup(const std::vector<Item>& items, Ref<AnchoredRect> target,
                          std::function<void(const std::string&)> onChosen) {
  // Calling Setup on an open menu replaces its buttons instead of adding to them.
  Clear();
  for (const Item& item : items) {
    Ref<Button> button = Copy(item.style == Item::ButtonStyle::Purple ? purpleButtonProto : blueButtonProto,
                              content->Object());
    if (Ref<Label> label = button->Object().GetInChildren<Label>(true))
      label->text = Localize(item.buttonLabel);
    // The callback and the name are captured by value, since the caller's items may be gone by the
    // time of the tap.
    button->onClick.Add(this, [this, onChosen, name = item.name] {
      if (onChosen) onChosen(name);
      Hide();
    });
    _createdButons.push_back(button);
  }
  Show(target);
  Object().SetActive(true);
  SetOffset(target);
  // Transparent but active: the layout can run while the first, provisional position stays unseen.
  canvasGroup->alpha = 0;
  CoroutineStarter::StartCoroutine(Appear(this, target));
}

// The layout needs a frame to know how high the buttons are.
Routine UIContextMenu::Appear(Ref<UIContextMenu> menu, Ref<AnchoredRect> target) {
  co_await NextFrame();
  // Either one may have been destroyed during the wait, so both are checked again.
  if (menu && target) menu->SetOffset(target);
  co_await NextFrame();
  if (menu) menu->canvasGroup->alpha = 1;
}

void UIContextMenu::Show(Ref<AnchoredRect> target) {
  const Rect area = target->ScreenRect();
  // Takes the side with more room. On a screen 1000 high, a target from 200 to 300 has 200 below
  // and 700 above, so the menu goes above; a tie puts it below.
  if (area.y < static_cast<float>(Screen::Height()) - area.Top())
    SetTop();
  else
    SetBottom();
  for (const Ref<Button>& button : _createdButons) SetActiveSafe(button, true);
}

void UIContextMenu::SetTop() {
  _isTop = true;
  SetActiveSafe(upArrow, false);
  SetActiveSafe(downArrow, true);
  // The wide padding of 10 changes sides together with the arrow.
  vertLayout->padding = {2, 2, 2, 10};
}

void UIContextMenu::SetBottom() {
  _isTop = false;
  SetActiveSafe(upArrow, true);
  SetActiveSafe(downArrow, false);
  vertLayout->padding = {2, 2, 10, 2};
}

// Starts from the target's position each time, so calling it again corrects the place and doesn't
// add a second offset.
void UIContextMenu::SetOffset(Ref<AnchoredRect> target) {
  target->Place();
  root->Place();
  root->Object().SetPosition(target->Object().Position());
  root->Place();
  // Half of each height brings the edges together and 30 adds the gap: a content of 200 and a
  // target of 80 give 100 + 40 + 30 = 170.
  float way = content->Size().y / 2 + target->Size().y / 2 + 30;
  root->anchoredPosition.y += _isTop ? way : -way;
}

void UIContextMenu::OnStarted() {
  ScreenController::Instance().onScreenStackChanged.Add(this, &UIContextMenu::Hide);
}

void UIContextMenu::OnEnabled() {
  if (closeArea) closeArea->onClick.Add(this, &UIContextMenu::Hide);
}

void UIContextMenu::OnDisabled() {
  // Balances OnEnabled; without it every opening would add one more listener.
  if (closeArea) closeArea->onClick.RemoveAll();
  Clear();
}

void UIDropdownItemHelper::Describe(FieldTable& table) {
  table.Field("handler", &UIDropdownItemHelper::_handler, "none");
  table.Field("toggle", &UIDropdownItemHelper::_toggle, "here");
}

void UIDropdownItemHelper::OnStarted() {
  // Set before the handler is told, because its listeners receive this helper and may read the
  // index. The second child gives 0.
  DropdownOptionIdx = Object().SiblingIndex() - 1;  // the original is the first child
  if (_handler) _handler->OnStart(*this);
}

void UIDropdownItem::Describe(FieldTable& table) {
  table.Field("dropdown", &UIDropdownItem::_dropdown, "none");
  table.Field("caption", &UIDropdownItem::_caption);
}

// Works on the selected item, which need not be this one. It is matched by caption, so of options
// with equal texts the first is chosen.
void UIDropdownItem::OnPointerUp(PointerEvent&) {
  Ref<UIDropdownItem> item =
      Pointers::Selected() ? Pointers::Selected()->Get<UIDropdownItem>() : Ref<UIDropdownItem>();
  if (!item || !item->_caption || !_dropdown) return;
  const auto& options = _dropdown->options;
  for (size_t i = 0; i < options.size(); ++i) {
    if (options[i].text != item->_caption->text) continue;
    _dropdown->SetValue(static_cast<int>(i));
    _dropdown->Close();
    return;
  }
}

}  // namespace zr
