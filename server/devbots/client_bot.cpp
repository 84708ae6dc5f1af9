/*
 * Runs the game as a client that nobody plays: it connects, synchronises the profile, settles the
 * question of age and calls StartTest, with a log of each stage. OnCreated chooses the server and
 * starts Authenticate, which registers the handlers for success and failure. OnSync is reached
 * through the network's notification or directly from Synchronise, and the test begins there.
 * Failures come to OnFailed, which connects again, quits or clears the local account.
 */
#include "server/devbots/client_bot.h"

#include "foundation/saves/local_saves.h"
#include "foundation/text/text.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/canvas/canvas.h"
#include "platform/core/application.h"
#include "platform/core/json.h"
#include "platform/core/log.h"
#include "platform/network/http.h"
#include "platform/scene/world.h"
#include "schema/enumerations/common.h"
#include "schema/types/account.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "server/calls/account_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/unknown_account.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"

namespace zr {
namespace {

// Takes the system clock without a time zone, so the date is that of UTC. Parts are padded:
// 9:05:02 and 40 milliseconds gives 09:05:02.040.
std::string TimeText() {
  DateTime now = std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now());
  std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(now));
  std::chrono::hh_mm_ss clock(std::chrono::floor<std::chrono::milliseconds>(now - StartOfDay(now)));
  return Format("{0:00}-{1:00}-{2:00} {3:00}:{4:00}:{5:00}.{6:000}", unsigned(date.day()),
                unsigned(date.month()), int(date.year()) % 100, clock.hours().count(),
                clock.minutes().count(), clock.seconds().count(), clock.subseconds().count());
}

// Takes the strings by value, because the routine goes on after Send has returned, when references
// to its arguments could be dangling.
Routine Post(std::string url, std::string message) {
  Json body = Json::Object{{"text", message}};
  auto call = SendHttp({.url = url,
                        .method = "POST",
                        .headers = {{"content-type", "application/json"}},
                        .body = body.Write()});
  co_await For(call);
  const HttpResponse& response = call->Response();
  if (response.IsSuccess())
    LogInfo("SlackBot: Form upload complete!");
  else  // never the address: whoever has it can write to the chat
    LogError("SlackBot: {0}", response.error.empty() ? std::to_string(response.status) : response.error);
}

}  // namespace

void SlackBot::Send(const std::string& webhookUrl, const std::string& message) {
  if (!webhookUrl.empty()) CoroutineStarter::StartCoroutine(Post(webhookUrl, message));
}

void ClientBot::DescribeBot(FieldTable& table) {
  table.Field("showLogs", &ClientBot::showLogs)
      .Field("serverType", &ClientBot::serverType)
      .Field("gameServerVersion", &ClientBot::gameServerVersion)
      .Field("webhookUrl", &ClientBot::webhookUrl)
      .Field("logLabel", &ClientBot::_logLabel)
      .Field("clockLabel", &ClientBot::_clockLabel)
      .Field("copyButton", &ClientBot::_copyButton);
}

void ClientBot::OnCreated() {
  Ref<Canvas> own = _logLabel ? _logLabel->Object().GetInParents<Canvas>(true) : Ref<Canvas>();
  // Only the canvas with the log is spared. Without a log label, own is empty and each canvas
  // found is disabled.
  for (Ref<Canvas> canvas : World::Current().FindAll<Canvas>())
    if (canvas != own) canvas->SetEnabled(false);
  if (own) own->Object().SetActive(showLogs);
  if (_copyButton) _copyButton->onClick.Add(this, [this] { Application::CopyText(_logs); });
  // Has to come before Authenticate, which may already connect.
  NetworkSettings::Instance().SetServerType(ToText(serverType));
  Log("Run client bot version {0}, server: {1} ({2}), platform: {3}", Application::version, ServerName(),
      gameServerVersion, *NetworkServiceManager::GetClientInfo().platform);
  StartRoutine(Authenticate());
}

void ClientBot::OnFrame() {
  if (_clockLabel) _clockLabel->text = "[" + TimeText() + "]";
}

void ClientBot::Write(const std::string& line) {
  std::string text = Format("[{0}] {1}\n", TimeText(), line);
  // Without showLogs nothing is gathered here, so the label and the copy button get no new lines;
  // the program's own log still receives them.
  if (showLogs) _logs += text;
  if (_logLabel) _logLabel->text = EscapeRichText(_logs);
  LogInfo("{0}", text);
}

void ClientBot::Report(const std::string& text) {
  Log("{0}", text);
  SlackBot::Send(webhookUrl, text);
}

Routine ClientBot::Authenticate() {
  Log("-> Auth");
  NetworkServiceManager& network = *NetworkServiceManager::Instance();
  if (network.IsAuth() && !network.IsWaitingForConnection()) {
    Log("-> Already auth");
    co_return;
  }
  // Registered before the calls to Connect below, so that a quick answer isn't missed.
  network.onAuthenticatedSuccess.Add(this, &ClientBot::OnSuccess);
  network.onAuthenticatedFail.Add(this, &ClientBot::OnFailed);
  if (network.IsWaitingForConnection() && network.IsFirstConnection()) {
    Log("-> Waiting connection...");
    Synchronise();
  } else if (network.IsWaitingForConnection()) {
    Log("-> ReConnecting...");
    if (!network.DisableReconnect()) network.Connect();
  }
  co_await network.CheckMaintenance();
  Log("-> Check maintence: {0}", network.ServerIsUnderMaintenance());
}

void ClientBot::OnSuccess() {
  Log("-> Auth Success!");
  // Makes OnFailed count failures in a row rather than over the whole run.
  _countAttemptConnection = 0;
}

void ClientBot::OnFailed(const schema::TRpcException* refusal) {
  Log("-> Auth Failed!");
  // From 0, four failures without a refusal raise the count to 4 and connect again each time; the
  // fifth finds it above 3 and quits. Refusals don't add to it, and below that limit one that
  // isn't about an unknown account is only logged.
  if (_countAttemptConnection > 3) {
    Application::quitRequested = true;
  } else if (!refusal) {
    _countAttemptConnection++;
    NetworkServiceManager::Instance()->Disconnect(false);
    NetworkServiceManager::Instance()->Connect();
  } else if (IsAboutUnknownAccount(*refusal)) {
    // The next start registers anew.
    ProfileSaveLoad::DeleteProfileFile();
    Authenticator::ForgetCredentials();
    LocalSaves::Delete();
  }
}

void ClientBot::Synchronise() {
  Log("-> Sync...");
  if (!Profile::Instance()) return Log("--> Null profile!");
  // With saving already allowed the sync counts as done, so no notification is awaited.
  if (ProfileSaveLoad::savingToServerAllowed) return OnSync();
  NetworkServiceManager& network = *NetworkServiceManager::Instance();
  network.onSyncSuccess.Add(this, &ClientBot::OnSync);
  // The handler just added waits for the sync that is under way, so no second connection is
  // started.
  if (network.SyncInProgress()) return;
  Log("--> Try connecting...");
  network.Connect();
}

void ClientBot::OnSync() {
  Log("--> Sync success.");
  Log("--> Player Tag: {0}", *Profile::Instance()->profile.playerTag);
  // Taken out so that a later sync doesn't start the test again.
  NetworkServiceManager::Instance()->onSyncSuccess.Remove(this, &ClientBot::OnSync);
  if (!Profile::IsAgeChecked()) {
    Log("--> Set age");
    server::SetAccountAgeType({.accountType = schema::TAccountType::Adult}).OnResult([] {
      // As the age gate does, which would otherwise ask at the next start.
      Profile::Instance()->profile.playerAge = RemotePrefabsManager::Prefabs().settingsGameplay->adultAge;
      Profile::Client().acceptedAccount = true;
      // Saved after both changes, so that neither is left out.
      Profile::Instance()->SaveProfile();
    });
  }
  // Called without regard to the answer about the age, which is handled whenever it comes.
  StartTest();
}

}  // namespace zr
