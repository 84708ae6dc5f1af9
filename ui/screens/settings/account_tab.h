#pragma once

#include <optional>
#include <string>
#include <vector>

#include "schema/types/enumerations.h"
#include "ui/framework/popups/warning_popup.h"

namespace zr::schema {
struct TSocialNetwork;
}

namespace zr {

class GeneratedNameConstructor;
class UIFacebookButton;

// The player's name and where it comes from, the outside accounts that the game's account is bound to, and the ways to
// answer the age gate again and to erase the account. It offers the networks that this platform can sign in to.
class SettingsPopup_Account : public Component {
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

 private:
  void Refresh();
  void OnLogin(const schema::TSocialNetwork&) { Refresh(); }
  void OnFocusChanged(bool hasFocus);
  void CheckBindings();
  void BuildNameRing();
  void SetupCustomName();
  void OnNextSocnet();
  void OnApplySocnetName();
  void SetServerName(std::optional<std::string> name, Source source, bool makeFavourite);
  void OnGooglePlay();
  void OnUnlinkFacebook();
  static void ChangeAccountType();
  void Repaint();
  void RepaintName();

  // --- settings ---
  Ref<Button> eraseBtn, changeAccountTypeBtn, changeSocnetForNameBtn, socnetNameApplyBtn;
  Ref<Label> changeSocnetForNameBtnLabel, nameFromSocnet;
  Ref<GeneratedNameConstructor> generatedName;
  std::vector<Data> socnetNames;  // one for every source

  Ref<UIFacebookButton> facebookButton;
  std::vector<Ref<SceneObject>> unlinkFacebookBlock;
  Ref<Button> unlinkFacebook;
  WarningPopup::Desc warningForUnlink;

  Ref<Button> googlePlayBtn;
  Ref<SceneObject> googlePlayConnectedState, googlePlayUnlinkPopup;
  Ref<Label> googlePlayUnlinkPopupText;
  std::string googlePlayUnlinkText;

  // --- state ---
  bool facebookConnected = false, googlePlayConnected = false;  // bound and signed in, as last known
  Source selectedSocnet = Source::None;
  std::string selectedName;
  std::vector<Source> availableNetworks;  // the sources that the button steps through
};

}  // namespace zr
