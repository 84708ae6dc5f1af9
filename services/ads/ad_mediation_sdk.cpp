/*
 * Acts as a video service that succeeds at once: starting and loading raise their notifications
 * inside the call, so listeners have to be added before it.
 */
#include "services/ads/ad_mediation_sdk.h"

#include "foundation/time/late_callback.h"
#include "services/upward/ad_screens.h"

namespace zr {

void AdMediationSdk::Local::Start(const std::string&, bool) {
  _isInitialized = true;
  onInitialized.SafetyInvoke();
}

void AdMediationSdk::Local::LoadRewardedAd(const std::string&) {
  _isLoaded = true;
  onLoaded.SafetyInvoke();
}

void AdMediationSdk::Local::ShowRewardedAd(const std::string&, const std::string&) {
  constexpr int noScreenError = -1;
  // Showing uses the video up, even when no screen displays it.
  _isLoaded = false;
  const LateCallback<> reward(this, [this] { onReceivedReward.SafetyInvoke(); });
  const LateCallback<> hidden(this, [this] { onHidden.SafetyInvoke(); });
  if (Upward<AdScreens>::Get().ShowShortBreak(reward, hidden))
    onDisplayed.SafetyInvoke();
  else
    onFailedToDisplay.SafetyInvoke(noScreenError);
}

}  // namespace zr
