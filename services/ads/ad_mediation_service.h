#pragma once

#include <string>

#include "platform/scene/object.h"
#include "services/ads/ad_network.h"

namespace zr {

// The ads manager's ad network. It starts the mediation SDK, passes the privacy flags on, and shows one video at a time
// through the RewardedVideoService beside it.
class AdMediationService : public Component, public IAdNetwork {
 public:
  std::string sdkKey;

  void Initialize() override;
  void SetAgeRestrictedUser(bool isRestricted) override;
  void SetAdvertiserTrackingConsent(bool hasConsent) override;
  void SetGdprConsent(bool hasConsent) override;
  void SetCcpaDoNotSell(bool doNotSell) override;
  void TryShowRewardedAd(const std::string& placement, std::function<void()> onShow,
                         std::function<void(const AdVideoResult&)> onEnd) override;
  static void ShowIntegrationDialog();

  static void Describe(FieldTable& table);

 private:
  void OnSdkInitialized();

  bool _isInitializing = false, _isPlaying = false;
};

}  // namespace zr
