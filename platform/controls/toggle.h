#pragma once

#include "platform/controls/button.h"

namespace zr {

class ToggleGroup;

// A check box, or one choice of a group.
class Toggle : public Selectable, public PointerClickHandler {
 public:
  static void Describe(FieldTable& table);

  Ref<Graphic> mark;  // shown while it is on
  Ref<ToggleGroup> group;
  Notification<bool> onValueChanged;  // raised by taps, and by what they change in the group

  bool IsOn() const { return _isOn; }
  void SetIsOn(bool on);         // raises nothing; in a group, switches the others off
  void ChangeByPlayer(bool on);  // the same with its notifications

  void OnEnabled() override;
  void OnPointerClick(PointerEvent& event) override;

 private:
  void Change(bool on, bool notify);
  bool _isOn = false;
};

// Keeps at most one of its toggles on.
class ToggleGroup : public Component {
 public:
  static void Describe(FieldTable& table);

  bool allowSwitchOff = false;  // a tap on the chosen toggle switches it off

  Ref<Toggle> Chosen() const;  // the first that is on
  std::vector<Ref<Toggle>> Toggles() const;
};

}  // namespace zr
