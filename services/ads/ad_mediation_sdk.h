#pragma once

#include <string>

#include "platform/core/notification.h"
#include "services/outside.h"

namespace zr {

// The service that delivers rewarded videos. It raises its notifications on the main thread, possibly inside a call.
class AdMediationSdk {
 public:
  class Local;
  virtual ~AdMediationSdk() = default;
  virtual void Start(const std::string& key, bool verboseLogging) = 0;
  virtual bool IsInitialized() const = 0;
  virtual bool UsesPlayerData() const {
    return true;
  }  // to choose videos, for which the player is asked first
  virtual void SetIsAgeRestrictedUser(bool isRestricted) = 0;
  virtual void SetHasUserConsent(bool hasConsent) = 0;
  virtual void SetDoNotSell(bool doNotSell) = 0;
  virtual void LoadRewardedAd(const std::string& adUnit) = 0;
  virtual bool IsRewardedAdReady(const std::string& adUnit) const = 0;
  virtual void ShowRewardedAd(const std::string& adUnit, const std::string& placement) = 0;
  virtual void ShowMediationDebugger() = 0;

  Notification<> onInitialized, onLoaded, onDisplayed, onClicked, onReceivedReward, onHidden;
  Notification<int /*error code*/> onLoadFailed, onFailedToDisplay;
};

// Has no advertisements. It shows a placeholder that can be watched or closed like one, and is always ready.
class AdMediationSdk::Local : public AdMediationSdk, public Living {
 public:
  void Start(const std::string& key, bool verboseLogging) override;
  bool IsInitialized() const override { return _isInitialized; }
  bool UsesPlayerData() const override { return false; }
  void SetIsAgeRestrictedUser(bool) override {}
  void SetHasUserConsent(bool) override {}
  void SetDoNotSell(bool) override {}
  void LoadRewardedAd(const std::string& adUnit) override;
  bool IsRewardedAdReady(const std::string&) const override { return _isLoaded; }
  void ShowRewardedAd(const std::string& adUnit, const std::string& placement) override;
  void ShowMediationDebugger() override {}

 private:
  bool _isInitialized = false, _isLoaded = false;
};

}  // namespace zr
