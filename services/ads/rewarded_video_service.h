#pragma once

#include <functional>
#include <string>

#include "platform/scene/object.h"

namespace zr {

// Owns the one rewarded ad unit. It keeps a video loaded, with growing delays after failures, shows it on request and
// mutes the game meanwhile. The end of each request is reported exactly once.
class RewardedVideoService : public Component {
 public:
  using OnEnd = std::function<void(const std::string& error, bool cancelled)>;
  static constexpr std::string_view logPrefix = "AdMediation: ";

  std::string adUnitId;
  // After n failed loads the next one waits base^min(n, maxPower) seconds.
  int loadAttemptDelayBaseForPower = 2;
  int loadAttemptDelayMaxPower = 5;

  void Initialize();
  void TryShowAd(std::string placement, std::function<void()> onShow, OnEnd onEnd);
  float GetAdLoadRetryDelaySec() const;

  static void Describe(FieldTable& table);

 private:
  static constexpr float readyCheckSeconds = 0.5f;

  Routine KeepLoaded();
  Routine ShowWhenReady(std::string placement, std::function<void()> onShow);
  void SetShowing(bool isShowing);
  void End(const std::string& error, bool cancelled);

  bool _isInitialized = false, _isLoading = false, _isShowing = false, _isAdRewardReceived = false;
  int _loadRetryAttempt = 0;  // failed loads since the last good one
  OnEnd _onEnd;
};

}  // namespace zr
