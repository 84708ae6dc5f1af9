/*
 * Asks the suite for push permission, listens for tokens and messages, and copies the token into
 * the client profile. The saved askFBMessagePermission flag makes later starts ask again without a
 * call from the game. A token is written when it arrives and again after each successful sync.
 */
#include "services/backend/messaging_manager.h"

#include "platform/core/log.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "services/backend/backend_initializer.h"

namespace zr {

namespace {

void LogCompletion(std::string_view operation, const BackendSuite::Completion& completion) {
  switch (completion.outcome) {
    case BackendSuite::Outcome::Completed: return LogInfo("{0} completed", operation);
    case BackendSuite::Outcome::Cancelled: return LogInfo("{0} canceled.", operation);
    // The only case that doesn't return, so just a fault goes on to list its errors.
    case BackendSuite::Outcome::Faulted: LogInfo("{0} encounted an error.", operation);
  }
  for (const auto& [code, message] : completion.errors) LogInfo("Error.{0}: {1}", code, message);
}

// The answer may come later and the lambda keeps only a view of the operation name, so callers
// must pass text that lives on, such as the literals below.
void ChangeTopic(std::string_view operation, const std::string& topic, bool subscribed) {
  Outside<BackendSuite>::Get()
      .SetTopicSubscribed(topic, subscribed)
      .Then([operation](const auto& completion) { LogCompletion(operation, completion); });
}

}  // namespace

void MessagingManager::OnStarted() {
  if (const Ref<NetworkServiceManager> network = NetworkServiceManager::Instance())
    network->onSyncSuccess.Add(this, &MessagingManager::SetupTokenToProfile);
  if (Profile::Client().askFBMessagePermission) RequestPermission();
}

void MessagingManager::Subscribe(const std::string& topic) { ChangeTopic("Subscribe", topic, true); }
void MessagingManager::Unsubscribe(const std::string& topic) { ChangeTopic("Unsubscribe", topic, false); }

void MessagingManager::RequestPermission() {
  // The flag is saved before the instance is looked up, so a request made while no manager exists
  // is still made up for at the next start.
  if (!Profile::Client().askFBMessagePermission) {
    Profile::Client().askFBMessagePermission = true;
    Profile::Instance()->SaveProfile();
  }
  MessagingManager* self = Instance().Get();
  // The second condition holds only after an answer; until then a repeated call goes through to
  // the suite again.
  if (!self || self->_wasRequestPermission) return;
  LogInfo("MessagingManager: asking for the permission to send push messages");
  BackendInitializer::RunAfterInit(self, [self] { self->RequestPermissionOfSuite(); });
}

void MessagingManager::RequestPermissionOfSuite() {
  BackendSuite& suite = Outside<BackendSuite>::Get();
  suite.SetTokenRegistrationOnInitEnabled(false);
  // An earlier request may still be waiting for the player.
  suite.onMessageReceived.Remove(this, &MessagingManager::OnMessageReceived);
  // Removing before adding keeps one subscription per handler, so a repeated request doesn't
  // handle each token twice.
  suite.onTokenReceived.Remove(this, &MessagingManager::OnTokenReceived);
  suite.onMessageReceived.Add(this, &MessagingManager::OnMessageReceived);
  suite.onTokenReceived.Add(this, &MessagingManager::OnTokenReceived);
  suite.RequestPushPermission().Then(this, [this](const BackendSuite::Completion& completion) {
    // Set on any outcome, also a cancelled or faulted one, so after an answer this manager doesn't
    // ask again.
    _wasRequestPermission = true;
    LogCompletion("RequestPermission", completion);
  });
}

void MessagingManager::OnTokenReceived(const std::string& token) {
  LogInfo("Received a registration token");
  _token = token;
  SetupTokenToProfile();
}

// The token of an earlier run stays in the profile until a new one comes.
void MessagingManager::SetupTokenToProfile() {
  // Syncs can succeed before a token has come; returning here keeps the stored one from being
  // overwritten.
  if (!_token) return;
  Profile::Client().firebaseToken = *_token;
  Profile::Instance()->SaveProfile();
}

void MessagingManager::OnMessageReceived(const PushMessage& message) {
  for (const std::string& line : DescribeMessage(message)) LogInfo("{0}", line);
}

// Title "Hi", body "Yo" and data k = v give five lines: the heading, "title: Hi", "body: Yo",
// "data:" and "  k: v". Without a notification or data, those lines are left out.
std::vector<std::string> MessagingManager::DescribeMessage(const PushMessage& message) {
  std::vector<std::string> lines = {"Received a new message"};
  if (message.notification)
    lines.insert(lines.end(),
                 {"title: " + message.notification->title, "body: " + message.notification->body});
  if (!message.data.empty()) lines.push_back("data:");
  for (const auto& [key, value] : message.data) lines.push_back(Format("  {0}: {1}", key, value));
  return lines;
}

template struct Registered<MessagingManager>;

}  // namespace zr
