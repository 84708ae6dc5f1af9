/*
 * Reports an activation to the social SDK when the singleton is created and whenever the game
 * regains the focus. If the SDK isn't initialized yet, the report waits for Facebook::Init, and
 * without a provider it is not sent.
 */
#include "services/social/social_app_analytics.h"

#include "platform/core/application.h"
#include "platform/core/log.h"
#include "services/ads/ads_consent_service.h"
#include "services/ads/ads_manager.h"
#include "services/analytics/analytics_service.h"
#include "services/social/social_network_manager.h"
#include "services/social/social_sdk.h"

namespace zr {

void SocialAppAnalytics::OnCreated() {
  Application::onFocusChanged.Add(this, [this](bool hasFocus) {
    if (hasFocus) InitSdk();
  });
  InitSdk();
}

void SocialAppAnalytics::InitSdk() {
  if (Outside<SocialSdk>::Get().IsInitialized())
    ActivateApp();
  else
    SocialNetworkManager::Facebook::Init().Then(this, &ActivateApp);
}

// The id and the privacy settings are set again each time and before the event, so that a choice
// changed in the meantime already applies to it.
void SocialAppAnalytics::ActivateApp() {
  SocialSdk& sdk = Outside<SocialSdk>::Get();
  sdk.SetUserId(AnalyticsService::DeviceId());
  sdk.SetAutoLogAppEvents(false);
  sdk.SetAdvertiserIdCollection(AnalyticsService::MayIdentifyDevice());
  SetupAdvertiserTracking();
  LogInfo("SocialAppAnalytics: event ActivateApp");
  sdk.ActivateApp();
}

void SocialAppAnalytics::SetupAdvertiserTracking() {
  // Until the player's choice is known, the SDK's own setting is left as it is.
  if (AdsManager::Instance() && AdsConsentService::IsAdTrackConsentDefined())
    Outside<SocialSdk>::Get().SetAdvertiserTracking(AdsConsentService::HasAdTrackConsent());
}

template struct Registered<SocialAppAnalytics>;

}  // namespace zr
