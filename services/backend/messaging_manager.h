#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "services/backend/backend_suite.h"

namespace zr {

// Asks for the permission to send push messages, logs those that come, and puts the push token into the client profile,
// with which it reaches the game server. Once the player was asked, the permission is requested at every start.
class MessagingManager : public SingletonWhileEnabled<MessagingManager> {
 public:
  static void RequestPermission();
  static void Subscribe(const std::string& topic);
  static void Unsubscribe(const std::string& topic);

  static std::vector<std::string> DescribeMessage(const PushMessage& message);  // as lines of a log

  void OnStarted() override;

 private:
  void RequestPermissionOfSuite();
  void OnTokenReceived(const std::string& token);
  void OnMessageReceived(const PushMessage& message);
  void SetupTokenToProfile();

  std::optional<std::string> _token;
  bool _wasRequestPermission = false;
};

}  // namespace zr
