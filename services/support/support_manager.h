#pragma once

#include <string>

#include "foundation/startup/singletons.h"
#include "server/upward/support_session.h"

namespace zr {

// Keeps the player logged in to the customer-support service under the player tag, opens its FAQs and knows whether
// there are unread answers. It is made once the player's age is known; for a child nothing is installed.
class SupportManager : public SingletonDontdestroy<SupportManager>, public SupportSession {
 public:
  std::string apiKey, domainName, appId;  // of the account with the service

  // Without it the other entries do nothing, and screens should hide their support button.
  static bool IsAvailable() { return Instance() && Instance()->_isInstalled; }
  static void ShowFAQs();
  static void ReloginIfNeeded();
  static bool HasUnreadMessages() { return Instance() && Instance()->_hasUnreadMessages; }

  void Init() override;
  void OnStarted() override { ReloginIfNeeded(); }
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  void Logout() override;
  void OnUnreadCount(const std::string& count);

  bool _isInstalled = false, _hasUnreadMessages = false;
  std::string _loggedInUserId;
};

}  // namespace zr
