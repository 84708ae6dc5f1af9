#pragma once

#include <string>
#include <string_view>

#include "platform/core/notification.h"
#include "services/outside.h"

namespace zr {

// The service in which players earn rewards by completing outside offers. Placements go by their names. It raises its
// notifications on the main thread, possibly inside a call.
class OfferWallSdk {
 public:
  struct PrivacyPolicy {
    std::string_view userConsent;  // "1" or "0"
    bool belowConsentAge = false;
    std::string_view usPrivacy;
  };

  class Local;
  virtual ~OfferWallSdk() = default;
  virtual bool IsAvailable() const { return true; }
  virtual void EnableDebugMode() = 0;
  virtual void SetUserId(const std::string& id) = 0;
  virtual void Connect() = 0;
  virtual bool IsConnected() const = 0;
  virtual void SetPrivacyPolicy(const PrivacyPolicy& policy) = 0;
  virtual void RequestContent(const std::string& placement) = 0;
  virtual void ShowContent(const std::string& placement) = 0;

  Notification<> onConnectSuccess, onConnectFailure, onUserIdSuccess, onContentShown, onContentDismissed;
  Notification<const std::string& /*placement*/> onRequestSuccess;
  Notification<const std::string& /*error*/> onUserIdFailure, onRequestFailure;
};

// The offer wall is not available: every connection fails.
class OfferWallSdk::Local : public OfferWallSdk {
 public:
  bool IsAvailable() const override { return false; }
  void EnableDebugMode() override {}
  void SetUserId(const std::string&) override { onUserIdSuccess.SafetyInvoke(); }
  void Connect() override { onConnectFailure.SafetyInvoke(); }
  bool IsConnected() const override { return false; }
  void SetPrivacyPolicy(const PrivacyPolicy&) override {}
  void RequestContent(const std::string&) override { onRequestFailure.SafetyInvoke("Not connected"); }
  void ShowContent(const std::string&) override { onContentDismissed.SafetyInvoke(); }
};

}  // namespace zr
