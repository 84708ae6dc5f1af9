#pragma once

#include "ui/screens/settings/account_tab.h"

// Earlier forms of the settings' screens. Nothing in the game opens them.
namespace zr {

// The account's controls as SettingsDetailsPopup has them: with a Facebook button of its own, without Apple's sign-in
// and the change of age.
class SettingsDetailsAccount : public AccountPanel {
 public:
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnLinkFacebook();
  void OnBound() override { Refresh(); }
  void RepaintFacebook() override { facebookConnectedState->SetActive(facebookConnected); }
  std::string LogName(Source network) const override;

  Ref<Button> linkFacebook;
  Ref<SceneObject> facebookConnectedState;
  WarningPopup::Desc warningForLogout;
};

class SettingsDetailsPopup : public SimpleScreen<SettingsDetailsPopup> {
 public:
  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> closeBtn, areaClose;
};

// Only informs.
class SettingsPrivacyPopup : public SimpleScreen<SettingsPrivacyPopup> {
 public:
  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> closeBtn, areaClose;
};

// Lets this device forget its account and start a new one. The game server keeps the old one.
class ResetScreen : public SimpleScreen<ResetScreen> {
 public:
  void OnCreated() override;
  void OnShow() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Animator> animator;  // may be missing
  Ref<Button> yesBtn, noBtn;
};

}  // namespace zr
