/*
 * Runs the general tab of the settings: volumes, steering sensitivity, language, control scheme
 * and the way to the promo code popup. Opening the tab fills the controls from the stored values
 * and then attaches listeners, which pass each change straight on to the sound, input and language
 * code. There is no step to confirm or undo. Closing the tab detaches the slider and language
 * listeners again.
 */
#include "ui/screens/settings/general_tab.h"

#include <algorithm>

#include "platform/controls/dropdown.h"
#include "platform/core/log.h"
#include "race/car/processor/car_network_processor.h"
#include "sound/sound_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/settings/promocode_popup.h"
#include "ui/widgets/controls/touch_controls.h"

namespace zr {

void SettingsPopup_General::LangData::Describe(FieldTable& table) {
  table.Field("lang", &LangData::lang);
  table.Field("name", &LangData::name);
}

void SettingsPopup_General::Describe(FieldTable& table) {
  table.Field("musicSlider", &SettingsPopup_General::musicSlider);
  table.Field("soundSlider", &SettingsPopup_General::soundSlider);
  table.Field("controlSlider", &SettingsPopup_General::controlSlider);
  table.Field("languages", &SettingsPopup_General::languages);
  table.Field("schemeBtn", &SettingsPopup_General::schemeBtn);
  table.Field("schemeBtnLabel", &SettingsPopup_General::schemeBtnLabel);
  table.Field("usePromoBtn", &SettingsPopup_General::usePromoBtn);
  table.Field("availableLanguages", &SettingsPopup_General::availableLanguages);
  table.Field("availableControlTypes", &SettingsPopup_General::availableControlTypes);
  table.Field("minSensetivity", &SettingsPopup_General::minSensetivity);
  table.Field("maxSensetivity", &SettingsPopup_General::maxSensetivity);
  table.Field("controlToggleLabels", &SettingsPopup_General::controlToggleLabels);
  table.Field("schemeHint", &SettingsPopup_General::schemeHint);
  table.Field("controlHints", &SettingsPopup_General::controlHints);
}
template struct Registered<SettingsPopup_General>;

// The controls show the stored values before anybody listens to them, so showing the tab changes nothing.
void SettingsPopup_General::OnEnabled() {
  using SoundType = SoundManager::SoundType;
  ShowLanguages();
  soundSlider->SetCurrentValue(SoundManager::GetVolume(SoundType::Sfx));
  musicSlider->SetCurrentValue(SoundManager::GetVolume(SoundType::Music));
  // A current scheme that isn't on offer gives -1, and the first one is shown in its place.
  ShowScheme(std::max(SchemeIndex(), 0));
  // The slider holds a share from 0 to 1. With limits of 0.5 and 1.5 a sensitivity of 1 puts it at
  // 0.5, and the listener below turns 0.5 back into 1.
  controlSlider->SetCurrentValue(
      InverseLerp(minSensetivity, maxSensetivity, CarNetworkProcessor::GetSensivity()));

  musicSlider->onChanged.Add(this, [](float volume) {
    SoundManager::SetSavedMusicVolume(volume);
    SoundManager::SetVolume(SoundType::Music, volume);
  });
  soundSlider->onChanged.Add(this, [](float volume) {
    SoundManager::SetSavedSoundVolume(volume);
    // One slider drives three kinds of sound; on opening, its position is read back from Sfx
    // alone.
    for (const SoundType type : {SoundType::Sfx, SoundType::UI, SoundType::CarEngine})
      SoundManager::SetVolume(type, volume);
  });
  controlSlider->onChanged.Add(this, [this](float share) {
    CarNetworkProcessor::SetSensivity(Lerp(minSensetivity, maxSensetivity, share));
  });
  languages->onValueChanged.Add(this, [this](int index) {
    LogInfo("Change Language. New language index: {0}", index);
    // The index fits because ShowLanguages adds the options in the order of availableLanguages.
    LocalizationManager::SetLanguage(availableLanguages.at(index).lang);
  });
  // Steps to the next scheme and wraps: of three, index 2 goes to 3 % 3 = 0. A scheme that isn't
  // on offer has index -1 and so steps to the first.
  UIHelper::SetAction(schemeBtn, this,
                      [this] { ChangeControls((SchemeIndex() + 1) % int(availableControlTypes.size())); });
  UIHelper::SetAction(usePromoBtn, this, [] { PromocodePopup::Show(); });
}

void SettingsPopup_General::OnDisabled() {
  // Without this the listeners would pile up with each opening, and the values set by the next
  // OnEnabled would reach the old ones.
  for (const Ref<UISlider>& slider : {musicSlider, soundSlider, controlSlider})
    if (slider) slider->onChanged.RemoveAll();
  if (languages) languages->onValueChanged.RemoveAll();
}

void SettingsPopup_General::ShowLanguages() {
  std::vector<Dropdown::Option> options;
  int current = 0;
  for (const LangData& language : availableLanguages) {
    // The option isn't added yet, so the size so far is the index it will get. If no language
    // matches, the first stays selected.
    if (language.lang == LocalizationManager::CurrentLang()) current = int(options.size());
    options.push_back({language.name, IconManager::GetLanguageIcon(ToText(language.lang))});
  }
  languages->SetOptions(std::move(options));
  // Set silently, and after the options, since the index refers to them.
  languages->SetValueSilently(current);
}

int SettingsPopup_General::SchemeIndex() const {
  const auto found = std::ranges::find(availableControlTypes, InputManager::CurrentInputType());
  return found == availableControlTypes.end() ? -1 : int(found - availableControlTypes.begin());
}

void SettingsPopup_General::ChangeControls(int index) {
  InputManager::SetCurrentInputType(availableControlTypes.at(index));
  ShowScheme(index);
}

// availableControlTypes, controlToggleLabels and controlHints run in parallel, so a new scheme
// needs an entry in each; at() throws if one is too short. A scheme without a hint has an empty
// text there, which hides the label.
void SettingsPopup_General::ShowScheme(int index) {
  schemeBtnLabel->text = controlToggleLabels.at(index);
  schemeHint->text = controlHints.at(index);
  schemeHint->Object().SetActive(!schemeHint->text.empty());
}

}  // namespace zr
