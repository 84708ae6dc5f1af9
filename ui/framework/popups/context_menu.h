#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/canvas/canvas.h"
#include "platform/canvas/layout.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/controls/dropdown.h"
#include "platform/controls/toggle.h"

namespace zr {

// A small menu of buttons beside something. It closes on a choice, on a tap outside, and when the screen stack changes.
class UIContextMenu : public Component {
 public:
  struct Item {
    enum class ButtonStyle { Blue, Purple };
    std::string name;  // reported when it is chosen
    ButtonStyle style = ButtonStyle::Blue;
    std::string buttonLabel;  // localisation key
    static void Describe(FieldTable& table);
  };

  static void Describe(FieldTable& table);

  void Setup(const std::vector<Item>& items, Ref<AnchoredRect> target,
             std::function<void(const std::string&)> onChosen);
  void Show(Ref<AnchoredRect> target);
  void SetOffset(Ref<AnchoredRect> target);
  void SetTop();  // above the target
  void SetBottom();
  void Hide() { Object().SetActive(false); }
  void Clear();

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static Routine Appear(Ref<UIContextMenu> menu, Ref<AnchoredRect> target);

  Ref<Button> blueButtonProto, purpleButtonProto;
  Ref<AnchoredRect> content, root;
  Ref<SceneObject> upArrow, downArrow;
  Ref<Button> closeArea;
  Ref<VerticalLayout> vertLayout;
  Ref<CanvasGroup> canvasGroup;
  std::vector<Ref<Button>> _createdButons;
  bool _isTop = false;
};

class UIDropdownItemHelper;

// Tells its owner of every item that the dropdown makes, so that the owner can paint it.
class UIDropdownItemHandler : public Component {
 public:
  static void Describe(FieldTable&) {}
  Notification<UIDropdownItemHelper&> OnStartDropdownItem;
  void OnStart(UIDropdownItemHelper& item) { OnStartDropdownItem.SafetyInvoke(item); }
};

class UIDropdownItemHelper : public Component {
 public:
  static void Describe(FieldTable& table);
  int DropdownOptionIdx = 0;
  Ref<zr::Toggle> GetToggle() const { return _toggle; }
  void OnStarted() override;

 private:
  Ref<UIDropdownItemHandler> _handler;
  Ref<zr::Toggle> _toggle;
};

// Chooses an option by letting go over its item.
class UIDropdownItem : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  static void Describe(FieldTable& table);
  void OnPointerDown(PointerEvent&) override {}
  void OnPointerUp(PointerEvent& event) override;

 private:
  Ref<Dropdown> _dropdown;
  Ref<Label> _caption;
};

}  // namespace zr
