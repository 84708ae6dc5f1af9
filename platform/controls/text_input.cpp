/*
 * Edits a UTF-8 string with a caret and draws both into a label. While editing, OnFrame takes the
 * typed text, then caret keys, then erasing, then Enter, and redraws. Edits and the setters pass
 * through Change, which applies the length limit, keeps the caret inside the text and notifies.
 * The caret counts bytes but must stand at the start of a character, so it moves by Before and
 * After. Editing lasts as long as the control stays selected.
 */
#include "platform/controls/text_input.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "platform/canvas/rectangle.h"
#include "platform/canvas/text/label.h"
#include "platform/core/time.h"
#include "platform/input/input.h"

namespace zr {

template struct Registered<TextInput>;

namespace {

// In UTF-8 the later bytes of a character have the form 10xxxxxx.
bool IsStart(char byte) { return (byte & 0xC0) != 0x80; }  // of a character

// Steps back over at least one byte, then on to the start of that character. From 2 in a text that
// begins with a two-byte letter it returns 0; at 0 it stays.
size_t Before(const std::string& text, size_t at) {
  while (at > 0 && !IsStart(text[--at])) {
  }
  return at;
}

size_t After(const std::string& text, size_t at) {
  if (at < text.size()) ++at;
  while (at < text.size() && !IsStart(text[at])) ++at;
  return at;
}

// Judges one typed byte against the text accepted so far. Insert passes its growing copy, so
// typing 1.2.3 into an empty Decimal leaves 1.23. Text set by code isn't filtered.
bool Allows(TextInput::Content content, const std::string& text, char byte) {
  auto c = static_cast<unsigned char>(byte);
  switch (content) {
    case TextInput::Content::Integer: return std::isdigit(c) || (c == '-' && text.empty());
    case TextInput::Content::Decimal:
      return std::isdigit(c) || (c == '-' && text.empty()) ||
             (c == '.' && text.find('.') == std::string::npos);
    // Bytes from 0x80 up are parts of longer characters and must all pass, or a letter would be
    // torn apart.
    case TextInput::Content::Letters: return c >= 0x80 || std::isalnum(c);
    case TextInput::Content::Email:
      return c < 0x80 && (std::isalnum(c) || std::string_view("@._-+").find(byte) != std::string_view::npos);
    default: return true;
  }
}

}  // namespace

void TextInput::Describe(FieldTable& table) {
  Selectable::Describe(table);
  table.Field("label", &TextInput::label);
  table.Field("placeholder", &TextInput::placeholder);
  table.Field("content", &TextInput::content);
  table.Field("longest", &TextInput::longest);
  table.Field("multiline", &TextInput::multiline).Field("enterButton", &TextInput::enterButton);
  table.Field("focusWhenShown", &TextInput::focusWhenShown);
  table.Field("text", &TextInput::_text);
}

void TextInput::Change(std::string text, bool notify) {
  if (longest > 0) {
    size_t end = 0;
    // Walks whole characters, so the cut can't split one: a limit of 2 on a two-byte letter
    // followed by "ab" keeps 3 bytes.
    for (int i = 0; i < longest && end < text.size(); ++i) end = After(text, end);
    text.resize(end);
  }
  bool changed = text != _text;
  _text = std::move(text);
  // Callers set the caret for the uncut text, so it can lie beyond the new end.
  _caret = std::min(_caret, _text.size());
  _isAllSelected = false;
  Show();
  if (changed && notify) onValueChanged.SafetyInvoke(_text);
}

void TextInput::SetText(std::string text) {
  // The size has to be read before the text is moved away.
  _caret = text.size();
  Change(std::move(text), true);
}

void TextInput::SetTextSilently(std::string text) {
  _caret = text.size();
  Change(std::move(text), false);
}

void TextInput::Focus() {
  if (!IsActiveAndEnabled() || !IsInteractable()) return;
  Pointers::Select(Object());
  _editing = true;
  _isAllSelected = false;
  _caret = _text.size();
  Show();
}

void TextInput::EndEdit() {
  // A second call does nothing, so onEndEdit is raised once for each edit.
  if (!_editing) return;
  _editing = _isAllSelected = false;
  // When the player has selected another control, that selection must stay.
  if (Pointers::Selected().Get() == &Object()) Pointers::Select({});
  Show();
  onEndEdit.SafetyInvoke(_text);
}

void TextInput::Insert(const std::string& typed) {
  std::string text = _isAllSelected ? "" : _text;
  size_t caret = _isAllSelected ? 0 : _caret;
  // Bytes go in one by one with the caret moving along, which keeps those of a longer character in
  // order. A single line drops control characters such as line breaks.
  for (char byte : typed)
    if (Allows(content, text, byte) && (multiline || static_cast<unsigned char>(byte) >= ' '))
      text.insert(caret++, 1, byte);
  _caret = caret;
  Change(std::move(text), true);
}

void TextInput::MoveCaret() {
  if (Input::WentDown(Key::SelectAll)) _isAllSelected = !_text.empty();
  const size_t before = _caret;
  if (Input::Strikes(Key::Left)) _caret = Before(_text, _caret);
  if (Input::Strikes(Key::Right)) _caret = After(_text, _caret);
  if (Input::WentDown(Key::Home)) _caret = 0;
  if (Input::WentDown(Key::End)) _caret = _text.size();
  if (_caret != before) _isAllSelected = false;
}

void TextInput::OnFrame() {
  if (!_editing) return;
  if (Pointers::Selected().Get() != &Object()) return EndEdit();
  if (!Input::Typed().empty()) Insert(Input::Typed());
  MoveCaret();
  // Copied after Insert and MoveCaret, so erasing works on what was typed in this same frame.
  std::string text = _text;
  if (_isAllSelected && (Input::Strikes(Key::Backspace) || Input::Strikes(Key::Delete))) {
    Change("", true);
  } else if (Input::Strikes(Key::Backspace) && _caret > 0) {
    size_t from = Before(text, _caret);
    text.erase(from, _caret - from);
    _caret = from;
    Change(std::move(text), true);
  } else if (Input::Strikes(Key::Delete)) {
    // At the end of the text this erases nothing, and Change then raises nothing.
    text.erase(_caret, After(text, _caret) - _caret);
    Change(std::move(text), true);
  }
  if (Input::WentDown(Key::Enter)) {
    if (multiline) {
      Insert("\n");
    } else {
      // The edit ends before the click, so onEndEdit handlers have the final text before the
      // button acts. Returning skips the request for more text below.
      EndEdit();
      if (enterButton) enterButton->Click();
      return;
    }
  }
  Input::ExpectText(Get<AnchoredRect>()->ScreenRect());
  Show();
}

void TextInput::Show() {
  if (placeholder) placeholder->SetEnabled(_text.empty() && !_editing);
  if (!label) return;
  std::string shown = _text;
  size_t caret = _caret;
  if (content == Content::Password) {
    auto characters = [&](size_t end) {
      return std::count_if(_text.begin(), _text.begin() + static_cast<std::ptrdiff_t>(end), IsStart);
    };
    shown.assign(static_cast<size_t>(characters(_text.size())), '*');
    // Each character becomes one star of one byte, so the caret changes from a byte offset to a
    // count of characters.
    caret = static_cast<size_t>(characters(_caret));
  }
  // Caret and underline are tags, so rich text is on while editing and the player's own text is
  // escaped. It is split at the caret first, because escaping may change its length.
  label->richText = _editing;
  if (_editing) {
    // The caret blinks twice a second and takes the same room all the time.
    bool visible = std::fmod(Time::RealNow(), 1.0) < 0.5;
    shown = EscapeRichText(std::string_view(shown).substr(0, caret)) +
            (visible ? "|" : "<alpha=#00>|</alpha>") + EscapeRichText(std::string_view(shown).substr(caret));
    if (_isAllSelected) shown = "<u>" + shown + "</u>";
  }
  label->text = shown;
}

void TextInput::OnEnabled() {
  Show();
  if (focusWhenShown) Focus();
}

void TextInput::OnDisabled() {
  Selectable::OnDisabled();
  EndEdit();
}

void TextInput::OnPointerClick(PointerEvent&) { Focus(); }

}  // namespace zr
