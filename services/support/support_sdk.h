#pragma once

#include <string>
#include <string_view>

#include "platform/core/json.h"
#include "platform/core/notification.h"
#include "services/outside.h"

namespace zr {

// The customer-support service, with its FAQs and conversations.
class SupportSdk {
 public:
  class Local;
  virtual ~SupportSdk() = default;
  virtual bool SupportsPlatform() const = 0;
  virtual void Install(std::string_view apiKey, std::string_view domain, std::string_view appId,
                       const Json& configuration) = 0;
  virtual void Login(const std::string& userId, const std::string& name) = 0;
  virtual void Logout() = 0;
  virtual void ShowFAQs() = 0;
  virtual void OnApplicationQuit() = 0;

  Notification<> onSessionEnded;
  Notification<const std::string&> onUnreadCount;  // a whole number as text
};

// Support is not available on this platform.
class SupportSdk::Local : public SupportSdk {
 public:
  bool SupportsPlatform() const override { return false; }
  void Install(std::string_view, std::string_view, std::string_view, const Json&) override {}
  void Login(const std::string&, const std::string&) override {}
  void Logout() override {}
  void ShowFAQs() override {}
  void OnApplicationQuit() override {}
};

}  // namespace zr
