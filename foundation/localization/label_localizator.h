#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "foundation/localization/localization.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/dropdown.h"

namespace zr {

// Translates the label on its object. Any text written to the label is taken as a key, and is translated again when the
// language changes.
class LabelLocalizator : public Component {
 public:
  static void Describe(FieldTable&) {}

  Ref<Label> TextLabel();
  void Localize(std::string text);
  void ForceLocalize();     // translates the last key again
  void SetAsLocalizated();  // the label's text stays as it is, until another one is written

  void OnCreated() override;
  void OnEnabled() override { TryLocalize(); }
  void OnLateFrame() override { TryLocalize(); }

 protected:
  virtual std::string GetLocalizatedText(const std::string& originalText);

 private:
  void TryLocalize();

  Ref<Label> _label;
  std::optional<std::string> _originalText;  // the key
  // The last translation; any other text in the label is a new key.
  std::optional<std::string> _localizatedText;
};

// A translated text with values: "{0} of {1} cars". The only localiser of its label.
class FormatLabel : public LabelLocalizator {
 public:
  static void Describe(FieldTable& table);

  std::string format;  // a key; it is applied by the next SetText

  template <class... Values>
  void SetText(const Values&... values) {
    _parameters = {Keep(values)...};
    Localize(format);
  }
  void SetListText(const std::vector<std::string>& values);

  void OnCreated() override;

 protected:
  std::string GetLocalizatedText(const std::string& originalText) override;

 private:
  using Parameter = std::variant<std::string, int64_t, float, double>;
  template <class T>
  static Parameter Keep(const T& value) {
    if constexpr (std::is_floating_point_v<T>)
      return value;
    else if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>)
      return static_cast<int64_t>(value);
    else
      return Format("{0}", value);
  }
  std::vector<Parameter> _parameters;
};

// The localiser on the label's object; a label without one is an error in the log. A null label has none.
Ref<LabelLocalizator> GetTextLocalizator(Ref<Label> label);
// Marks the label's current text as translated already. Does nothing if the label has no localiser.
void SetAsLocalizated(Ref<Label> label);

// Opens its list with the chosen option in the middle.
class DropdownAutoCenterOption : public Dropdown {
 public:
  static void Describe(FieldTable& table) { Dropdown::Describe(table); }
  void OnPointerClick(PointerEvent& event) override;
  void CenterOnValueOption();
};

}  // namespace zr
