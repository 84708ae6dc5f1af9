#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "foundation/text/text.h"
#include "foundation/time/unbiased_time.h"
#include "foundation/upward/current_race.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "platform/network/http.h"
#include "platform/scene/frame.h"
#include "platform/scene/world.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/profile.h"
#include "schema/types/sync.h"
#include "server/calls/account_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "server/upward/start_marks.h"

// The part of the facade that connects, notices lost connections and gets them back.

namespace zr {

using schema::TRpcErrorCode;

namespace {

std::string DateText(DateTime time) {
  std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(time));
  std::chrono::hh_mm_ss clock(std::chrono::floor<std::chrono::seconds>(time - StartOfDay(time)));
  return Format("{0:00}/{1:00}/{2} {3:00}:{4:00}:{5:00}", unsigned(date.month()), unsigned(date.day()),
                int(date.year()), clock.hours().count(), clock.minutes().count(), clock.seconds().count());
}

ServerCall<schema::TTimeResponse> AskServerTime() {
  return server::GetTime().OnResult([](const schema::TTimeResponse& reply) {
    UnbiasedTime::SetServerTime(FromUnixTimeStampMilliseconds(reply.epochMilli));
  });
}

// While the machine sleeps the program's clock stands, and the device's goes on.
class MachineSleep {
 public:
  bool HasPassed() {  // since it last had: short ones add up
    const double now = Ahead();
    // The device's clock can be set back, which hides how long the machine has slept before.
    const bool hasPassed = std::abs(now - _ahead) > 60;
    if (hasPassed || now < _ahead) _ahead = now;
    return hasPassed;
  }

 private:
  static double Ahead() {  // seconds
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count() -
           Time::RealNow();
  }
  double _ahead = Ahead();
};

}  // namespace

void NetworkServiceManager::Connect() {
  if (_enabled) _client->Connect();
}

void NetworkServiceManager::ConnectAgain() {
  if (_isDisconnected && !DisableReconnect()) Connect();
}

void NetworkServiceManager::Disconnect(bool disableReconnect) {
  LogInfo("NetworkServiceManager: Disconnect");
  LogStartEvent("NetworkServiceManager_Disconnect");
  _client->disableReconnect = disableReconnect;
  _client->Close();
}

void NetworkServiceManager::DisconnectAndShowReconnectWindow() {
  Disconnect(false);
  _client->AbortAllCalls();
  ShowDisconnectWindow();
}

void NetworkServiceManager::ShowDisconnectWindow() {
  _waitingForConnection = true;
  if (!DisableReconnect()) _client->Connect();
  if (!std::exchange(_disconnectWindowIsShown, true)) LoadingSceneManager::ShowDisconnectWindow();
}

bool NetworkServiceManager::IsAwaitingServer() {
  return _instance && _instance->_client && _instance->_client->IsAwaitingServer();
}

// The socket's thread writes these flags too, so they are atomics and not world state.
const bool connectionEndsWithTheWorld = JoinFrame(FramePhase::WorldEnd, [](World&) {
  ProfileSaveLoad::wasSync = ProfileSaveLoad::savingToServerAllowed = false;
  NetworkServiceManager::ResetConnectionStatus();
});

void NetworkServiceManager::ResetConnectionStatus() {
  _waitingForConnection = true;
  _firstConnection = true;
}

void NetworkServiceManager::OnDisconnected() {
  if (_isDisconnected) return;
  LogInfo("NetworkServiceManager.OnDisconnected");
  World::Post([] { LogStartEvent("NetworkServiceManager_OnDisconnected"); });
  ProfileSaveLoad::savingToServerAllowed = false;
  if (!_firstConnection) _isDisconnected = true;
}

void NetworkServiceManager::OnFrame() {
  if (!_enabled) return;
  // A frame that the device held up for minutes must not time everything out at once.
  _client->Update(std::min(Time::RealDelta(), Time::longestFrame));
  if (!_isDisconnected || _waitingForConnection || _firstConnection || DisableReconnect() ||
      Upward<CurrentRace>::Get().IsRaceActive())
    return;
  LogInfo("Starting Reconnect!");
  _waitingForConnection = true;
  StartRoutine(Reconnect());
}

Routine NetworkServiceManager::Reconnect() {
  LogInfo("NetworkServiceManager: ReconnectCoroutine: starting");
  _client->Connect();
  Ref<Profile> profile = Profile::Instance();
  if (!profile || !profile->IsAgeChecked()) {
    LoadingSceneManager::ShowDisconnectWindow();
    co_return;
  }
  if (Tutorial().EnableTutorial() && !Tutorial().IsStepComplete(TutorialStepName::Step2ReachFinish)) {
    LogInfo("NetworkServiceManager: ReconnectCoroutine: quiting: tutorial!");
    co_return;
  }
  const NetworkSettings& settings = NetworkSettings::Instance();
  int attempts = settings.numReconnectAttempts;
  for (int i = 1; i < attempts; i++) {
    LogInfo("NetworkServiceManager: ReconnectCoroutine: attempt{0}of {1}", i, attempts);
    co_await RealSeconds(settings.reconnectIntervalSeconds);
    if (IsClientConnected()) continue;
    LogInfo("NetworkServiceManager: ReconnectCoroutine: recon attempt: {0} of {1}", i, attempts);
    _client->Connect();
  }
  if (IsClientConnected() || _disconnectWindowIsShown) co_return;
  LogInfo("NetworkServiceManager: ReconnectCoroutine: showing disconnect window");
  LoadingSceneManager::ShowDisconnectWindow();
  _disconnectWindowIsShown = true;
}

// The server tells on the same port, over the web, whether it is up: "http" for "ws", and "/status" for "/api".
std::string NetworkServiceManager::StatusAddress() const {
  constexpr std::string_view path = "/api";
  std::string address = NetworkSettings::Instance().ServerUrl();
  if (address.starts_with("ws")) address.replace(0, 2, "http");
  if (address.ends_with(path)) address.replace(address.size() - path.size(), path.size(), "/status");
  return address;
}

Routine NetworkServiceManager::CheckMaintenance() {
  int random = Random::Shared().Range(0, std::numeric_limits<int>::max());  // past every cache on the way
  auto call = SendHttp({.url = Format("{0}?random_data={1}", StatusAddress(), random),
                        .timeout = maintenanceRequestTimeoutInSeconds});
  co_await For(call);
  _serverIsUnderMaintenance = call->Response().status == 503;
}

Routine NetworkServiceManager::Ping() {
  std::string address = StatusAddress();
  MachineSleep sleep;
  for (;;) {
    auto call = SendHttp({.url = address, .timeout = disconnectByPingTimeoutInSeconds});
    co_await For(call);
    // A frame that was stalled in the background says nothing about the network.
    if (!call->Response().error.empty() && !_isDisconnected && Time::RealDelta() < 1) {
      ForceReconnect();  // the server may have carried out what is on its way: it is asked again
      co_return;
    }
    co_await RealSeconds(pingIntervalInSeconds);  // a paused race has to know, too
    if (sleep.HasPassed()) AskServerTime();
  }
}

void NetworkServiceManager::CheckIfConnectionIsAlive() {
  _waitingForConnectionIsAliveResponse = true;
  AskServerTime().OnResult(this, [this] {
    if (!_waitingForConnectionIsAliveResponse) return;
    if (_isDisconnected) return LogInfo("    Connection is alive but aready disconnected!");
    LogInfo("    Connection is alive!");
    _waitingForConnectionIsAliveResponse = false;
    StartRoutine(Ping());
  });
  StopAllRoutines();
  StartRoutine(CheckAliveResponse());
}

Routine NetworkServiceManager::CheckAliveResponse() {
  co_await Seconds(waitForAliveResponse);
  if (!_waitingForConnectionIsAliveResponse) co_return;
  LogInfo("    Connection is NOT alive. Reconnecting...");
  DisconnectAndShowReconnectWindow();
}

void NetworkServiceManager::OnFocusChanged(bool hasFocus) {
  auto now = std::chrono::system_clock::now();
  if (hasFocus)
    OnFocusRegained(std::chrono::duration<double>(now - _lostFocusTime).count());
  else
    _lostFocusTime = now;
}

void NetworkServiceManager::OnFocusRegained(double secondsAway) {
  LogInfo("=== OnApplicationFocus: {0}", secondsAway);
  const bool wasLongAway = secondsAway >= minutesInBackgroundToForceReconnect * 60;
  if (wasLongAway) ForceReconnect();
  // An offline race, too, goes on without this server, and the window would end it. To start anew it needs the server.
  if (Upward<CurrentRace>::Get().IsRaceActive()) return ConnectAgain();
  if (wasLongAway || secondsAway < 60) return;
  if (_isDisconnected) {
    LogInfo("  Already disconnected: show disconnect window");
    DisconnectAndShowReconnectWindow();
  } else if (!_firstConnection) {
    CheckIfConnectionIsAlive();
  }
}

void NetworkServiceManager::HandleReceiveRpcException(schema::TRpcMethod method,
                                                      const schema::TRpcException& refusal) {
  auto name = [&](std::string_view colour) { return Format(R"("<color={0}>{1}</color>")", colour, method); };
  auto log = [&](std::string_view what, std::string_view colour) {
    LogError("{0}: {1}\nLast method was {2}", what, *refusal.errorMessage, name(colour));
  };
  switch (*refusal.errorCode) {
    case TRpcErrorCode::INVALID_REQUEST:
      return LogError("Invalid request for method {0} error: {1}", name("red"), *refusal.errorMessage);
    case TRpcErrorCode::TECHNICAL_ERROR: return log("Technical error", "red");
    case TRpcErrorCode::NON_AUTHENTICATED: return log("Non authenticated error", "red");
    case TRpcErrorCode::FUND_VERIFICATION_FAILED: return log("Funds verification failed error", "red");
    case TRpcErrorCode::INVALID_AUTHENTICATION_TOKEN: return log("Invalid authentication token error", "red");
    case TRpcErrorCode::UNSUPPORTED_CLIENT_VERSION: return log("Unsupported version error", "red");
    case TRpcErrorCode::MAINTENANCE: {
      auto before = [](int32_t seconds) {
        return DateText(UnbiasedTime::Now() - std::chrono::seconds(seconds));
      };
      LogError("Maintenance: {0}. Started at {1}, ends at {2}\nLast method was {3}", *refusal.errorMessage,
               before(refusal.maintenanceStarted), before(refusal.maintenanceEnds), name("orange"));
      // In the garage nothing works any more, and the start scene says why. A race reports its result first.
      if (!IsAuth() || LoadingSceneManager::loadingRace) return;
      Disconnect(false);
      return ShowDisconnectWindow();
    }
    case TRpcErrorCode::CONCURRENT_ACCESS:
      // The account is in use elsewhere: coming back by itself, this game would throw the other one out.
      log("Concurrent access error", "orange");
      // This half is older than what the other device uploads, whatever stamp it gets. Only an account's own half is kept.
      if (Ref<Profile> profile = Profile::Instance()) {
        Profile::Client().profileId.Clear();
        profile->ForceSaveProfileLocally();  // the game may be about to end
      }
      Disconnect(true);
      return ShowDisconnectWindow();
  }
}

}  // namespace zr
