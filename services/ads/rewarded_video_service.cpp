/*
 * Keeps a rewarded video loaded and shows it on request. One endless routine does the loading,
 * while each request has its own routine that waits for a ready video and shows it. The two meet
 * in the flags that the SDK's callbacks set and clear. Whichever callback or time-out comes first
 * ends the request through End, and later ones find nothing to report.
 */
#include "services/ads/rewarded_video_service.h"

#include "foundation/upward/game_server_link.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "services/ads/ad_mediation_sdk.h"
#include "services/ads/ads_manager.h"
#include "services/upward/garage_start.h"
#include "sound/sound_manager.h"

namespace zr {

namespace {

void LogVideoStep(std::string_view text) { LogInfo("{0}{1}", RewardedVideoService::logPrefix, text); }

}  // namespace

void RewardedVideoService::Initialize() {
  // A second call would add the callbacks twice and start a second loading loop.
  if (std::exchange(_isInitialized, true)) return;
  AdMediationSdk& sdk = Outside<AdMediationSdk>::Get();
  sdk.onLoaded.Add(this, [this] {
    _isLoading = false;
    _loadRetryAttempt = 0;
    LogVideoStep("Rewarded ad loaded");
  });
  sdk.onLoadFailed.Add(this, [this](int code) {
    _isLoading = false;
    _loadRetryAttempt++;
    LogError("{0}Rewarded load failed with error code: {1}", logPrefix, code);
  });
  sdk.onFailedToDisplay.Add(this, [this](int code) {
    // Unmutes here as well, so that a video that never appeared doesn't depend on onHidden.
    SetShowing(false);
    End(Format("Failed to display with error code: {0}", code), false);
  });
  sdk.onDisplayed.Add(this, [] { LogVideoStep("Rewarded ad displayed"); });
  sdk.onClicked.Add(this, [] { LogVideoStep("Rewarded ad clicked"); });
  // The request ends with the reward, while the video may still be on screen. The sound stays
  // muted until onHidden.
  sdk.onReceivedReward.Add(this, [this] {
    LogVideoStep("Rewarded ad received reward");
    _isAdRewardReceived = true;
    End({}, false);
  });
  sdk.onHidden.Add(this, [this] {
    LogVideoStep("Rewarded ad hidden");
    SetShowing(false);
    if (!_isAdRewardReceived) End({}, true);
  });
  StartRoutine(KeepLoaded());
}

Routine RewardedVideoService::KeepLoaded() {
  LogVideoStep("Wait App Start...");
  while (!Upward<GarageStart>::Get().IsFirstLoaded()) co_await NextFrame();
  LogVideoStep("Start Ads Loader Coroutine...");
  for (AdMediationSdk& sdk = Outside<AdMediationSdk>::Get();; co_await NextFrame()) {
    if (!sdk.IsRewardedAdReady(adUnitId) && !_isLoading) {
      LogVideoStep("Rewarded ad loading...");
      // Set before the call, because the SDK may answer inside it. Set afterwards, it would
      // overwrite that answer and the loop would wait forever.
      _isLoading = true;
      sdk.LoadRewardedAd(adUnitId);
    }
    while (_isLoading) co_await NextFrame();
    while (sdk.IsRewardedAdReady(adUnitId)) co_await RealSeconds(readyCheckSeconds);
    while (_isShowing) co_await NextFrame();
    // After a good load the loop goes on with the next frame. Only failures add a delay.
    if (_loadRetryAttempt == 0) continue;
    const float delay = GetAdLoadRetryDelaySec();
    LogVideoStep(
        Format("Rewarded ad failed to load: Retrying attempt {0} in {1} s...", _loadRetryAttempt, delay));
    co_await RealSeconds(delay);
  }
}

float RewardedVideoService::GetAdLoadRetryDelaySec() const {
  // With base 2 and maximum power 5 the delays are 2, 4, 8, 16 and 32 seconds, then 32 for every
  // further failure.
  return static_cast<float>(
      std::pow(loadAttemptDelayBaseForPower, std::min(loadAttemptDelayMaxPower, _loadRetryAttempt)));
}

void RewardedVideoService::TryShowAd(std::string placement, std::function<void()> onShow, OnEnd onEnd) {
  // Replaces a pending callback without calling it, so the caller must let only one request run at
  // a time.
  _onEnd = std::move(onEnd);
  if (adUnitId.empty()) return End("Rewarded AdUnitId is empty!", false);
  StartRoutine(ShowWhenReady(std::move(placement), std::move(onShow)));
}

Routine RewardedVideoService::ShowWhenReady(std::string placement, std::function<void()> onShow) {
  LogVideoStep("Start Ads Shower Coroutine...");
  AdMediationSdk& sdk = Outside<AdMediationSdk>::Get();
  for (float timeLeft = AdsManager::maxLoadTimeoutSec; !sdk.IsRewardedAdReady(adUnitId);) {
    co_await NextFrame();
    // The screen that waits for the video goes with the connection, and the reward would need it.
    if (Upward<GameServerLink>::Get().IsDisconnected()) co_return End({}, true);
    timeLeft -= Time::RealDelta();
    if (timeLeft <= 0) co_return End(Format("{0}Rewarded ad not ready by timeout!", logPrefix), false);
  }
  LogVideoStep("Rewarded ad showing");
  // The flags are set before the SDK is called, as a failure inside the call has to be able to
  // clear them again.
  SetShowing(true);
  _isAdRewardReceived = false;
  sdk.ShowRewardedAd(adUnitId, placement);
  if (_onEnd && onShow) onShow();  // unless it has failed inside the call
}

void RewardedVideoService::SetShowing(bool isShowing) {
  _isShowing = isShowing;
  SoundManager::SetMute(isShowing, Object());
}

void RewardedVideoService::End(const std::string& error, bool cancelled) {
  // The callback is taken out before it runs, so it is called once, and a new request made inside
  // it keeps its own.
  if (const OnEnd onEnd = std::exchange(_onEnd, nullptr)) onEnd(error, cancelled);
}

void RewardedVideoService::Describe(FieldTable& table) {
  table.Field("adUnitId", &RewardedVideoService::adUnitId)
      .Field("loadAttemptDelayBaseForPower", &RewardedVideoService::loadAttemptDelayBaseForPower)
      .Field("loadAttemptDelayMaxPower", &RewardedVideoService::loadAttemptDelayMaxPower);
}
template struct Registered<RewardedVideoService>;

}  // namespace zr
