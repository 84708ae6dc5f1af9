#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class Label;
class TextInput;

// Asks for a small sum before a child leaves the game for an outside page. Adults pass without seeing it.
class ParentsGatePopup : public SimpleScreen<ParentsGatePopup> {
 public:
  static void Open(std::function<void()> onSuccess, std::function<void()> onClose = {});

  void OnCreated() override;
  void HandleBackPressed(OnComplete onComplete) override;
  static void Describe(FieldTable& table);

 private:
  void Repaint();
  void Accept();

  // --- settings ---
  Ref<Label> _mathLabel, _wrongLabel;
  Vec2 _range{1, 10};  // each addend is a whole number from x up to but not including y
  Ref<Button> _button;
  std::vector<Ref<Button>> _closeButtons;
  std::string _mathText;  // a localisation key; {0} and {1} are the addends
  Ref<TextInput> _inputField;

  // --- state ---
  int _sum = 0;
  std::function<void()> _onSuccess, _onClose;
};

}  // namespace zr
