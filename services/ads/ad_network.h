#pragma once

#include <functional>
#include <string>

namespace zr {

// How a rewarded video has ended. Without any flag, no video was attempted.
struct AdVideoResult {
  bool isOk = false;        // it was watched up to its reward
  bool isCanceled = false;  // the player closed it before that
  bool isFailed = false;    // it couldn't be loaded or shown
  std::string errorMessage;
};

// What the ads manager and the consent service need of an ad network.
class IAdNetwork {
 public:
  virtual ~IAdNetwork() = default;
  virtual void Initialize() = 0;
  virtual void SetAgeRestrictedUser(bool isRestricted) = 0;
  virtual void SetAdvertiserTrackingConsent(bool hasConsent) = 0;
  virtual void SetGdprConsent(bool hasConsent) = 0;
  virtual void SetCcpaDoNotSell(bool doNotSell) = 0;
  // `onShow` comes when the video starts, `onEnd` exactly once.
  virtual void TryShowRewardedAd(const std::string& placement, std::function<void()> onShow,
                                 std::function<void(const AdVideoResult&)> onEnd) = 0;
};

}  // namespace zr
