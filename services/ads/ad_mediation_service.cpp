/*
 * Starts the ad SDK, hands it the player's privacy choices and lets one rewarded video play at a
 * time. Initialize leads to RewardedVideoService, directly if the SDK is ready and otherwise
 * through OnSdkInitialized. Two flags turn away repeated calls until the matching callback clears
 * them.
 */
#include "services/ads/ad_mediation_service.h"

#include "platform/core/log.h"
#include "services/ads/ad_mediation_sdk.h"
#include "services/ads/ads_manager.h"
#include "services/ads/rewarded_video_service.h"
#include "services/social/social_sdk.h"

namespace zr {

namespace {

constexpr std::string_view mediationPrefix = RewardedVideoService::logPrefix;

// Error and cancellation are judged separately, and a result is ok only without either. An empty
// error with a cancellation is cancelled but not failed.
AdVideoResult VideoResultOf(const std::string& error, bool cancelled) {
  if (!error.empty()) LogError("{0}{1}", mediationPrefix, error);
  if (cancelled) LogInfo("{0}Rewarded ad canceled", mediationPrefix);
  return {.isOk = error.empty() && !cancelled,
          .isCanceled = cancelled,
          .isFailed = !error.empty(),
          .errorMessage = error};
}

}  // namespace

void AdMediationService::Initialize() {
  AdMediationSdk& sdk = Outside<AdMediationSdk>::Get();
  // The SDK outlasts this object, which is made anew when the account is reset.
  if (sdk.IsInitialized()) return Get<RewardedVideoService>()->Initialize();
  // The exchange sets the flag and returns its old value, so a second call during the start
  // neither adds a listener nor starts the SDK again.
  if (std::exchange(_isInitializing, true))
    return LogInfo("{0}Skip SDK Initialization. Initialized already scheduled", mediationPrefix);
  LogInfo("{0}SDK Initialization", mediationPrefix);
  // This has to precede Start, since the SDK may raise the notification inside that call.
  sdk.onInitialized.Add(this, &AdMediationService::OnSdkInitialized);
  sdk.Start(sdkKey, AdsManager::TestMode());
}

void AdMediationService::OnSdkInitialized() {
  _isInitializing = false;
  LogInfo("{0}SDK Initialized", mediationPrefix);
  // The SDK may raise this again, and the videos should not be initialized a second time by it.
  Outside<AdMediationSdk>::Get().onInitialized.Remove(this, &AdMediationService::OnSdkInitialized);
  Get<RewardedVideoService>()->Initialize();
}

void AdMediationService::SetAgeRestrictedUser(bool isRestricted) {
  LogInfo("{0}Set Is Age Restricted User = {1}", mediationPrefix, isRestricted);
  Outside<AdMediationSdk>::Get().SetIsAgeRestrictedUser(isRestricted);
}

// This platform has no setting of its own for ad tracking.
void AdMediationService::SetAdvertiserTrackingConsent(bool hasConsent) {
  LogInfo("{0}Set Advertiser Tracking Consent = {1}", mediationPrefix, hasConsent);
}

void AdMediationService::SetGdprConsent(bool hasConsent) {
  LogInfo("{0}Set GDPR Consent = {1}", mediationPrefix, hasConsent);
  Outside<AdMediationSdk>::Get().SetHasUserConsent(hasConsent);
}

void AdMediationService::SetCcpaDoNotSell(bool doNotSell) {
  LogInfo("{0}Set CCPA Do Not Sell = {1}", mediationPrefix, doNotSell);
  Outside<AdMediationSdk>::Get().SetDoNotSell(doNotSell);
  const SocialSdk::DataProcessingOptions limitedDataUse = {.options = {"LDU"}, .country = 1, .state = 1000};
  // The options are also sent when the player allows the sale, so that the defaults replace an
  // earlier restriction.
  Outside<SocialSdk>::Get().SetDataProcessingOptions(doNotSell ? limitedDataUse
                                                               : SocialSdk::DataProcessingOptions());
}

void AdMediationService::TryShowRewardedAd(const std::string& placement, std::function<void()> onShow,
                                           std::function<void(const AdVideoResult&)> onEnd) {
  // The refusal reaches only the new caller's onEnd. The flag stays set, because it belongs to the
  // video that is still playing.
  if (std::exchange(_isPlaying, true)) return onEnd(VideoResultOf("Can`t play, already playing!", false));
  Get<RewardedVideoService>()->TryShowAd(placement, onShow,
                                         [this, onEnd](const std::string& error, bool cancelled) {
                                           // Cleared before onEnd runs, so that onEnd can start
                                           // the next video. Until this callback comes, every
                                           // further request is refused.
                                           _isPlaying = false;
                                           onEnd(VideoResultOf(error, cancelled));
                                         });
}

void AdMediationService::ShowIntegrationDialog() { Outside<AdMediationSdk>::Get().ShowMediationDebugger(); }

void AdMediationService::Describe(FieldTable& table) { table.Field("sdkKey", &AdMediationService::sdkKey); }
template struct Registered<AdMediationService>;

}  // namespace zr
