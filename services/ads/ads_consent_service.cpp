/*
 * Turns the player's answer, age and country, as the profile has them, into flags for the ad
 * network, and asks for the answer where it is missing. The flags are computed anew at every read,
 * so a choice must be in the profile before the popup reports back. A request goes through the
 * checks to the popup, then sends the new flags to the network and ends in one of the caller's
 * callbacks.
 */
#include "services/ads/ads_consent_service.h"

#include "platform/core/log.h"
#include "server/profile/profile.h"
#include "services/ads/ad_mediation_sdk.h"
#include "services/upward/ads_consent_popup.h"

namespace zr {

namespace {

void CallIfSet(const AdsConsentService::Callback& callback) {
  if (callback) callback();
}

}  // namespace

schema::TBoolWithNone AdsConsentService::GDPRConsent() { return Profile::Client().gdprConsent; }
// A missing answer counts as a refusal here: a US player with None is already do-not-sell.
bool AdsConsentService::IsCCPADoNotSell() { return Profile::IsCCPAAccount() && !HasGDPRConsent(); }
bool AdsConsentService::IsAgeRestrictedUserDefined() { return Profile::IsAgeChecked(); }
bool AdsConsentService::IsAgeRestrictedUser() { return Profile::IsChild(); }

bool AdsConsentService::HasQuestion() {
  return Profile::IsCCPAAccount() || Outside<AdMediationSdk>::Get().UsesPlayerData();
}

std::string_view AdsConsentService::USPrivacyString() {
  if (!Profile::IsCCPAAccount()) return "1---";
  return IsCCPADoNotSell() ? "1YYN" : "1YNN";
}

void AdsConsentService::TrySetPrivacy(IAdNetwork& network) {
  LogInfo("AdsConsentService: Try Set Privacy...");
  if (IsAgeRestrictedUserDefined()) network.SetAgeRestrictedUser(IsAgeRestrictedUser());
  TrySetGdprRelatedConsent(network);
  network.SetAdvertiserTrackingConsent(HasAdTrackConsent());
}

void AdsConsentService::TrySetGdprRelatedConsent(IAdNetwork& network) {
  // With None nothing is sent, because HasGDPRConsent would pass it on as a refusal.
  if (!IsGDPRConsentDefined()) return;
  network.SetGdprConsent(HasGDPRConsent());
  network.SetCcpaDoNotSell(IsCCPADoNotSell());
}

void AdsConsentService::TryRequestAllConsentOnAppStart(Ref<IAdNetwork> network, Callback onComplete) {
  if (IsAgeRestrictedUser() || IsAllConsentDefined()) return CallIfSet(onComplete);
  LogInfo("AdsConsentService: Try Request All Consent On App Start...");
  // Both outcomes lead to onComplete, so a popup left without a choice doesn't hold up the start.
  if (Profile::IsCCPAAccount())
    TryRequestGdprRelatedConsent(network, onComplete, onComplete);
  else
    CallIfSet(onComplete);
}

void AdsConsentService::TryRequestGdprRelatedConsent(Ref<IAdNetwork> network, Callback onSuccess,
                                                     Callback onFail) {
  if (!HasQuestion() || IsAgeRestrictedUser() || IsGDPRConsentDefined()) return CallIfSet(onSuccess);
  LogInfo("AdsConsentService: Request GDPR Consent...");
  OpenGdprRelatedConsentPopup(network, onSuccess, onFail);
}

void AdsConsentService::OpenGdprRelatedConsentPopup(Ref<IAdNetwork> network, Callback onSuccess,
                                                    Callback onFail) {
  // A child ends in onFail here, but in onSuccess when coming through
  // TryRequestGdprRelatedConsent.
  if (IsAgeRestrictedUser()) return CallIfSet(onFail);
  LogInfo("AdsConsentService: Open GDPR Consent Popup...");
  Upward<AdsConsentPopup>::Get().Open([=](bool chosen) {
    // A choice may also be a no. The flags go out before onSuccess, which may start a video at
    // once.
    if (chosen && network) TrySetGdprRelatedConsent(*network);
    CallIfSet(chosen ? onSuccess : onFail);
  });
}

}  // namespace zr
