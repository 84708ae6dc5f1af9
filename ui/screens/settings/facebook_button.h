#pragma once

#include "ui/framework/popups/warning_popup.h"

namespace zr {

// Links the profile to Facebook, or signs out there after asking. Signing out leaves the game server's binding alone.
class UIFacebookButton : public Component {
 public:
  bool facebookConnected = false;  // as last known

  void CheckAndUpdateActualBindingInfo();
  void Repaint() { SetFacebookState(facebookConnected); }
  void SetFacebookState(bool connected) { facebookConnectedState->SetActive(connected); }

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnLinkFacebook();

  Ref<Button> linkFacebook;
  Ref<SceneObject> facebookConnectedState;
  WarningPopup::Desc warningForLogout;
};

}  // namespace zr
