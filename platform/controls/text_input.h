#pragma once

#include <string>

#include "platform/controls/button.h"

namespace zr {

class Label;

// One line, or several, that the player types.
class TextInput : public Selectable, public PointerClickHandler {
 public:
  enum class Content { Any, Integer, Decimal, Letters, Email, Password };

  static void Describe(FieldTable& table);

  Ref<Label> label;
  Ref<Label> placeholder;  // shown while there is no text
  Content content = Content::Any;
  int longest = 0;  // characters; 0: no limit
  bool multiline = false;
  bool focusWhenShown = false;  // so that the player can type at once
  Ref<Button> enterButton;      // Enter presses it as well
  Notification<std::string> onValueChanged;
  Notification<std::string> onEndEdit;  // Enter, a tap elsewhere, or the control goes away

  const std::string& Text() const { return _text; }
  void SetText(std::string text);  // raises the notification when it changes
  void SetTextSilently(std::string text);
  void Focus();

  void OnFrame() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnPointerClick(PointerEvent& event) override;

 private:
  void Change(std::string text, bool notify);
  void Insert(const std::string& typed);
  void MoveCaret();
  void EndEdit();
  void Show();
  std::string _text;
  size_t _caret = 0;            // bytes
  bool _isAllSelected = false;  // by Ctrl+A; the next key replaces or removes it
  bool _editing = false;
};

}  // namespace zr
