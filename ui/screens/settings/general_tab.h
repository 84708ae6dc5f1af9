#pragma once

#include <string>
#include <vector>

#include "foundation/localization/localization.h"
#include "race/car/input/car_input.h"

namespace zr {

class Button;
class Dropdown;
class Label;
class UISlider;

// Language, volumes and controls. Every change is applied and stored at once.
class SettingsPopup_General : public Component {
 public:
  struct LangData {
    Lang lang = Lang::ENG;
    std::string name;  // in that language
    static void Describe(FieldTable& table);
  };

  const std::vector<LangData>& AvailableLanguages() const { return availableLanguages; }
  void ChangeControls(int index);  // into the available control schemes

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void ShowLanguages();
  int SchemeIndex() const;  // -1 when the current scheme isn't listed
  void ShowScheme(int index);

  Ref<UISlider> musicSlider, soundSlider, controlSlider;
  Ref<Dropdown> languages;
  Ref<Button> schemeBtn, usePromoBtn;
  Ref<Label> schemeBtnLabel, schemeHint;
  std::vector<LangData> availableLanguages;
  std::vector<InputType> availableControlTypes;
  std::vector<std::string> controlToggleLabels;  // one for each control scheme
  std::vector<std::string> controlHints;         // the same; empty for one that explains itself
  float minSensetivity = 0, maxSensetivity = 1;  // at the ends of the slider
};

}  // namespace zr
