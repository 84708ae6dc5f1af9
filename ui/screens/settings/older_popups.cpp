/*
 * Handles an account panel with its own Facebook button, two popups that can just be closed, and a
 * confirmation for resetting the local profile. The panel leaves most of its work to AccountPanel
 * and adds the Facebook login and logout. The screens wire their buttons once in OnCreated.
 */
#include "ui/screens/settings/older_popups.h"

#include "server/profile/profile.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/settings/social_binding.h"

namespace zr {

void SettingsDetailsAccount::Describe(FieldTable& table) {
  AccountPanel::Describe(table);
  table.Field("linkFacebook", &SettingsDetailsAccount::linkFacebook);
  table.Field("facebookConnectedState", &SettingsDetailsAccount::facebookConnectedState);
  table.Field("warningForLogout", &SettingsDetailsAccount::warningForLogout);
}
template struct Registered<SettingsDetailsAccount>;

void SettingsDetailsAccount::OnEnabled() {
  // The flags are cleared and the button is wired before the base class runs, so its set-up starts
  // from "not connected" instead of the state of an earlier showing.
  facebookConnected = gameCenterConnected = googlePlayConnected = false;
  UIHelper::SetAction(linkFacebook, this, [this] { OnLinkFacebook(); });
  AccountPanel::OnEnabled();
}

// Google Play gets a fixed spelling; the other networks use the text of their enum value.
std::string SettingsDetailsAccount::LogName(Source network) const {
  return network == Source::GooglePlay ? "Google play" : ToText(network);
}

// Signing out leaves the game server's binding alone.
void SettingsDetailsAccount::OnLinkFacebook() {
  // One button serves both ways: without a connection it logs in at once, with one it asks first.
  // Declining leaves the connection as it is.
  if (!facebookConnected) return LoginSocnet(Source::Facebook);
  WarningPopup::AskPlayer(warningForLogout.Localized()).Then(this, [this](bool confirmed) {
    if (!confirmed) return;
    FacebookLogout();
    SocialBinding::Reconnect();
  });
}

void SettingsDetailsPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("closeBtn", &SettingsDetailsPopup::closeBtn);
  table.Field("areaClose", &SettingsDetailsPopup::areaClose);
}
template struct Registered<SettingsDetailsPopup>;

void SettingsDetailsPopup::OnCreated() { UIHelper::SetAction({closeBtn, areaClose}, this, &Hide); }

void SettingsPrivacyPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("closeBtn", &SettingsPrivacyPopup::closeBtn);
  table.Field("areaClose", &SettingsPrivacyPopup::areaClose);
}
template struct Registered<SettingsPrivacyPopup>;

void SettingsPrivacyPopup::OnCreated() { UIHelper::SetAction({closeBtn, areaClose}, this, &Hide); }

void ResetScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("animator", &ResetScreen::animator, "none");
  table.Field("yesBtn", &ResetScreen::yesBtn);
  table.Field("noBtn", &ResetScreen::noBtn);
}
template struct Registered<ResetScreen>;

void ResetScreen::OnCreated() {
  UIHelper::SetAction(noBtn, this, &Hide);
  // The screen is hidden before the profile is reset, so it is no longer shown while the profile
  // is replaced.
  UIHelper::SetAction(yesBtn, this, [] {
    Hide();
    Profile::Instance()->Reset();
  });
}

void ResetScreen::OnShow() {
  // The animator is optional, and without one the screen appears with no animation trigger.
  if (animator) animator->SetTrigger("View");
}

}  // namespace zr
