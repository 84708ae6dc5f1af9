#pragma once

#include <optional>
#include <string>
#include <vector>

#include "schema/enumerations/common.h"
#include "ui/framework/popups/warning_popup.h"

namespace zr::schema {
struct TSocialNetwork;
}

namespace zr {

class GeneratedNameConstructor;
class UIFacebookButton;

// The player's name and where it comes from, the outside accounts that the game's account is bound to, and the way to
// erase the account. It offers the networks that this platform can sign in to; the buttons of the others stay hidden.
class AccountPanel : public Component {
 public:
  using Source = schema::TSocialNetworkType;  // of the name; None stands for the generated one

  struct Data {
    Source type = Source::None;
    std::string name;  // a localisation key

    static void Describe(FieldTable& table);
  };

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  void Refresh();
  void CheckBindings();
  void LoginSocnet(Source network);
  void FacebookLogout();  // and falls back to another name
  virtual void OnBound() = 0;
  virtual void RepaintFacebook() = 0;
  virtual void HideSignInPopups() { gameCenterUnlinkPopup->SetActive(false); }
  virtual std::string LogName(Source network) const { return ToText(network); }

  // Bound and signed in, as last known.
  bool facebookConnected = false, gameCenterConnected = false, googlePlayConnected = false;

 private:
  void OnLogin(const schema::TSocialNetwork&);
  void OnFocusChanged(bool hasFocus);
  void BuildNameRing();
  void SetupCustomName();
  void OnNextSocnet();
  void OnApplySocnetName();
  void SetServerName(std::optional<std::string> name, Source source, bool makeFavourite);
  void OnGameCenter();
  void OnGooglePlay();
  void OnUnlinkFacebook();
  void Repaint();
  void RepaintName();

  // --- settings ---
  Ref<Button> eraseBtn, changeSocnetForNameBtn, socnetNameApplyBtn;
  Ref<Label> changeSocnetForNameBtnLabel, nameFromSocnet;
  Ref<GeneratedNameConstructor> generatedName;
  std::vector<Data> socnetNames;  // one for every source
  Ref<SceneObject> socialBlock;
  std::vector<Ref<SceneObject>> unlinkFacebookBlock;
  Ref<Button> unlinkFacebook;
  WarningPopup::Desc warningForUnlink;
  Ref<Button> gameCenterBtn, googlePlayBtn;
  Ref<SceneObject> gameCenterConnectedState, gameCenterUnlinkPopup, googlePlayConnectedState,
      googlePlayUnlinkPopup;
  Ref<Label> gameCenterUnlinkPopupText, googlePlayUnlinkPopupText;
  std::string gameCenterUnlinkText, gameCenterCannotConnectText;  // localisation keys
  std::string googlePlayUnlinkText;                               // shown as it is

  // --- state ---
  Source selectedSocnet = Source::None;
  std::string selectedName;
  std::vector<Source> availableNetworks;  // the sources that the button steps through
};

// The account tab of the settings. It adds Apple's sign-in and the way back to the age gate.
class SettingsPopup_Account : public AccountPanel {
 public:
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnAppleSignIn();
  static void ChangeAccountType();
  void OnBound() override { CheckBindings(); }  // the check that the sign-in caused came before the binding
  void RepaintFacebook() override;
  void HideSignInPopups() override;

  Ref<Button> changeAccountTypeBtn, appleSignInBtn;
  Ref<UIFacebookButton> facebookButton;
  Ref<Label> appleSignInLabel, appleSignInUnlinkPopupText;
  Ref<SceneObject> appleSignInUnlinkPopup;
  std::string appleSignInUnlinkText, appleSignInText, appleSignedInText;  // localisation keys

  bool appleSignInConnected = false;
};

}  // namespace zr
