/*
 * Shows whether Facebook is connected, and signs in or out when pressed. The state is guessed from
 * the local sign-in first and then corrected by the server's list of bindings; a sign-in started
 * here sets it from its own result.
 */
#include "ui/screens/settings/facebook_button.h"

#include "server/calls/account_calls.h"
#include "services/social/social_network_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/settings/social_binding.h"

namespace zr {

using schema::TSocialNetworkType;

void UIFacebookButton::Describe(FieldTable& table) {
  table.Field("linkFacebook", &UIFacebookButton::linkFacebook);
  table.Field("facebookConnectedState", &UIFacebookButton::facebookConnectedState);
  table.Field("warningForLogout", &UIFacebookButton::warningForLogout);
}
template struct Registered<UIFacebookButton>;

void UIFacebookButton::OnEnabled() {
  UIHelper::SetAction(linkFacebook, this, [this] { OnLinkFacebook(); });
  facebookConnected = SocialNetworkManager::IsLoggedIn(TSocialNetworkType::Facebook);
  CheckAndUpdateActualBindingInfo();
}

void UIFacebookButton::CheckAndUpdateActualBindingInfo() {
  server::GetBindings({}).OnResult(this, [this](const schema::TGetBindingsResponse& reply) {
    // Both are needed, as a sign-out leaves the server's binding in place.
    facebookConnected = SocialBinding::IsListed(reply, TSocialNetworkType::Facebook) &&
                        SocialNetworkManager::IsLoggedIn(TSocialNetworkType::Facebook);
    Repaint();
  });
}

// One button does both jobs, and facebookConnected decides which. Only signing out asks first.
void UIFacebookButton::OnLinkFacebook() {
  if (facebookConnected) {
    WarningPopup::Open(warningForLogout.Localized(), [] {
      SocialBinding::FacebookLogout();
      SocialBinding::Reconnect();
    });
    return;
  }
  SocialBinding::LoginAndBind(TSocialNetworkType::Facebook, [self = Ref(this)](bool ok) {
    // The button may be gone by the time the sign-in ends.
    if (!self) return;
    self->facebookConnected = ok;
    self->Repaint();
  });
}

}  // namespace zr
