/*
 * Registers examples that open the settings popups, so that each can be brought up by name and
 * variant. Those for the tabs share OpenSettingsTab, which opens the settings and presses a tab's
 * button; the others just show their popup.
 */
#include "platform/controls/button.h"
#include "platform/core/format.h"
#include "race/car/input/car_input.h"
#include "ui/examples/screen_examples.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/screens/settings/older_popups.h"
#include "ui/screens/settings/promocode_popup.h"
#include "ui/screens/settings/settings_popup.h"
#include "ui/screens/settings/settings_warning_popup.h"

namespace zr {
namespace {

Routine OpenSettingsTab(int tab) {
  SettingsPopup::Show();
  // Gives the popup a frame to come up before its tab button is looked up by name.
  co_await NextFrame();
  NamedControls::Find(Format("UITabs.tabs[{0}]", tab))->Get<Button>()->onClick.SafetyInvoke();
}

const bool settingsExamplesAdded = AddScreenExamples({
    {"SettingsPopUp_Tab", "general", [] { return OpenSettingsTab(0); }},
    {"SettingsPopUp_Tab", "gestures",
     [] {
       // Set before the popup opens, because the general tab reads the current input type when it
       // is enabled.
       InputManager::SetCurrentInputType(InputType::InputF);
       return OpenSettingsTab(0);
     }},
    {"SettingsPopUp_Tab", "quality", [] { return OpenSettingsTab(1); }},
    {"SettingsPopUp_Tab", "account", [] { return OpenSettingsTab(2); }},
    {"SettingsPopUp_Warning", "", []() -> Routine { co_return SettingsWarningPopup::Show(); }},
    {"SettingsDetails_PopUp", "", []() -> Routine { co_return SettingsDetailsPopup::Show(); }},
    {"SettingsPrivacy_PopUp", "", []() -> Routine { co_return SettingsPrivacyPopup::Show(); }},
    {"ResetScreen", "", []() -> Routine { co_return ResetScreen::Show(); }},
    {"PromoCode_PopUp", "", []() -> Routine { co_return PromocodePopup::Show(); }},
});

}  // namespace
}  // namespace zr
