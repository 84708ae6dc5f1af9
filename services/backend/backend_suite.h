#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/notification.h"
#include "platform/core/promise.h"
#include "schema/containers.h"
#include "services/outside.h"

namespace zr {

using TextValues = schema::Map<std::string, std::string>;

struct PushMessage {
  struct Alert {
    std::string title, body, icon, sound, badge, tag, color, clickAction, titleKey, bodyKey;
    std::vector<std::string> titleArguments, bodyArguments;
  };
  std::optional<Alert> notification;
  TextValues data;
  std::string from, to, link, messageType, messageId, priority, collapseKey, rawData, error, errorDescription;
  int timeToLive = 0;  // seconds
  bool notificationOpened = false;
};

// The back-end suite: remote settings, app analytics, dynamic links, push messages and the installation token. An
// implementation settles its promises and raises its notifications on the main thread.
class BackendSuite {
 public:
  enum class DependencyStatus { Available, UnavailableDisabled, UnavailableInvalid, UnavailableOther };
  enum class Outcome { Completed, Cancelled, Faulted };
  struct Fetch {
    enum class Status { Success, Throttled, Failed, Pending };
    Outcome outcome = Outcome::Completed;
    Status status = Status::Success;
    std::string throttledUntil;
  };
  struct Completion {
    Outcome outcome = Outcome::Completed;
    std::vector<std::pair<int, std::string>> errors;  // codes and messages
  };

  class Local;
  virtual ~BackendSuite() = default;
  virtual Promise<DependencyStatus> CheckAndFixDependencies() = 0;
  virtual Promise<std::string> GetInstallationToken() = 0;  // always a fresh one

  virtual Promise<Fetch> FetchSettings() = 0;    // past any cache
  virtual Promise<bool> ActivateSettings() = 0;  // tells whether the values have changed
  virtual TextValues AllSettings() const = 0;    // the activated ones

  virtual void SetAnalyticsCollectionEnabled(bool enabled) = 0;
  virtual void LogEvent(std::string_view name, const TextValues& parameters) = 0;

  virtual void SetTokenRegistrationOnInitEnabled(bool enabled) = 0;
  virtual Promise<Completion> RequestPushPermission() = 0;
  virtual Promise<Completion> SetTopicSubscribed(const std::string& topic, bool subscribed) = 0;

  Notification<const std::string&> onDynamicLinkReceived, onTokenReceived;
  Notification<const PushMessage&> onMessageReceived;
};

// The remote settings are the file content/settings/remote_settings.json, and app analytics go to the journal. Push
// messages and the installation token are not available.
class BackendSuite::Local : public BackendSuite {
 public:
  Promise<DependencyStatus> CheckAndFixDependencies() override;
  Promise<std::string> GetInstallationToken() override;
  Promise<Fetch> FetchSettings() override;
  Promise<bool> ActivateSettings() override;
  TextValues AllSettings() const override { return _active; }
  void SetAnalyticsCollectionEnabled(bool enabled) override { _collectsAnalytics = enabled; }
  void LogEvent(std::string_view name, const TextValues& parameters) override;
  void SetTokenRegistrationOnInitEnabled(bool) override {}
  Promise<Completion> RequestPushPermission() override;
  Promise<Completion> SetTopicSubscribed(const std::string&, bool) override {
    return RequestPushPermission();
  }

 private:
  TextValues _fetched, _active;
  bool _collectsAnalytics = false;
};

}  // namespace zr
