#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "server/profile/profile.h"
#include "server/upward/sign_in_warning.h"
#include "server/upward/social_login.h"
#include "services/social/social_network_manager.h"
#include "services/upward/ads_consent_popup.h"
#include "ui/framework/popups/warning_popup.h"
#include "ui/screens/first_start/ads_data_popup.h"
#include "ui/screens/settings/settings_warning_popup.h"

namespace zr {

// Answers what the server connection and the ad consent need from the player: a sign-in, a warning, a choice. And lets
// the game forget an account that this device no longer uses.
class AccountScreenOpener : public Component,
                            public AdsConsentPopup,
                            public SocialLogin,
                            public SignInWarning {
 public:
  void OnCreated() override {
    Upward<AdsConsentPopup>::Offer(this);
    Upward<SocialLogin>::Offer(this);
    Upward<SignInWarning>::Offer(this);
    Profile::onReset.Add(this, [] { SettingsWarningPopup::ForgetAccount(); });
  }

  static void Describe(FieldTable&) {}

 private:
  void Open(std::function<void(bool)> onComplete) override { AdsDataPopup::Open(std::move(onComplete)); }

  Promise<schema::TSocialNetwork> Login(schema::TSocialNetworkType type) override {
    return SocialNetworkManager::Login(type);
  }

  void Show(std::function<void()> onClosed) override {
    const AdditionalLocalizedIds& texts = GameplaySettings::AdditionalLocalized();
    WarningPopup::Open({.title = Localize(texts.facebookWLTitle),
                        .message = Localize(texts.facebookWLDescription),
                        .okBtn = Localize(texts.facebookWLButton)},
                       onClosed, onClosed);
  }
};

template struct Registered<AccountScreenOpener>;

}  // namespace zr
