/*
 * Holds the player on the start scene until the login is through, then loads the scene that fits
 * the profile. OnStarted goes straight on when there is nothing to wait for; otherwise
 * HandleConnectionAndAuthentication starts the maintenance check, the reconnect notice and the
 * listeners. A success only sets _isAuthSuccess, which OnFrame picks up, while a failure either
 * begins the wait again or leads to a notice or another account. Before a new start and before
 * leaving, listeners and routines are stopped, so nothing from an earlier attempt shows a window
 * later.
 */
#include "ui/screens/startup/start_screen_manager.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/core/log.h"
#include "schema/types/rpc.h"
#include "server/facade/network_service_manager.h"
#include "server/facade/unknown_account.h"
#include "server/profile/profile.h"
#include "ui/framework/screens/screen_controller.h"

namespace zr {

namespace {

// Real seconds before the reconnect window shows on a first connection.
constexpr float defaultWindowDelay = 5;
// Used after an erased profile was reset: the next login then gets 40 seconds instead of 5 before
// the notice may appear.
constexpr float eraseProfileWindowDelay = 40;

NetworkServiceManager& Server() { return *NetworkServiceManager::Instance(); }

}  // namespace

void StartScreenManager::OnCreated() { SetActiveSafe(_loadingBackScreen, false); }

void StartScreenManager::OnStarted() {
  if (!NetworkSettings::Instance().network || (Server().IsAuth() && !Server().IsWaitingForConnection())) {
    LogInfo(
        "StartEvent: StartScreenManager Client State ConnectedAuthenticated and NOT waiting for connection");
    LoadNextScene();
    return;
  }
  LogInfo("StartEvent: StartScreenManager Client State NOT ConnectedAuthenticated or waiting for connection");
  HandleConnectionAndAuthentication(defaultWindowDelay);
}

void StartScreenManager::OnFrame() {
  // Polled, so that the scene change begins from a frame and not from inside the server's
  // notification. LoadNextScene then turns this object off.
  if (_isAuthSuccess) LoadNextScene();
}

void StartScreenManager::HandleConnectionAndAuthentication(float windowDelay) {
  LogInfo("StartEvent: StartScreenManager HandleConnectionAndAuthentication");
  StartRoutine(CheckMaintenance());
  if (Server().IsWaitingForConnection()) {
    if (Server().IsFirstConnection()) {
      LogInfo("DISCONNECT: StartEvent: StartScreenManager, first connection and waiting for connection");
      LogInfo("StartEvent: StartScreenManager Show Reconnect Window Delayed, Type: {0}, Delay: {1}",
              TypeIssue::Reconnect, windowDelay);
      StartRoutine(ShowReconnectWindowDelayed(windowDelay));
    } else {
      LogInfo("DISCONNECT: StartEvent: StartScreenManager, NOT first connection and waiting for connection");
      ShowReconnectWindow(TypeIssue::Reconnect);
      // Where reconnecting is disabled the window has turned the type into ConcurrentAccess, and
      // connecting waits for the player's press.
      if (!Server().DisableReconnect()) Server().Connect();
    }
  }
  // Removed first, so that a repeated call leaves each handler registered once.
  StopListening();
  Server().onAuthenticatedSuccess.Add(this, &StartScreenManager::OnAuthenticatedSuccess);
  Server().onAuthenticatedFail.Add(this, &StartScreenManager::OnAuthenticatedFail);
}

Routine StartScreenManager::CheckMaintenance() {
  co_await Server().CheckMaintenance();
  if (!Server().ServerIsUnderMaintenance()) co_return;
  ShowReconnectWindow(TypeIssue::Maintenance);
  // Asks again after every interval until maintenance ends, then connects. The notice is not
  // closed here: LoadNextScene hides it after the login.
  while (Server().ServerIsUnderMaintenance()) {
    co_await RealSeconds(NetworkSettings::Instance().reconnectIntervalSeconds);
    co_await Server().CheckMaintenance();
  }
  Server().Connect();
}

void StartScreenManager::StopListening() {
  Server().onAuthenticatedSuccess.Remove(this, &StartScreenManager::OnAuthenticatedSuccess);
  Server().onAuthenticatedFail.Remove(this, &StartScreenManager::OnAuthenticatedFail);
}

Routine StartScreenManager::ShowReconnectWindowDelayed(float delay) {
  co_await RealSeconds(delay);
  // The state is looked at after the delay, not before: a finished login needs no window, a notice
  // already up, such as maintenance, must not be replaced, and a login in progress may still
  // succeed.
  if (!_isAuthSuccess && !_reconnectWindow->IsShowing() && !Server().AuthInProgress())
    ShowReconnectWindow(TypeIssue::Reconnect);
}

void StartScreenManager::ShowReconnectWindow(TypeIssue type) {
  LogInfo("StartEvent: StartScreenManager Show Reconnect Window, Type: {0}", type);
  _reconnectWindow->ShowWindow(type);
}

void StartScreenManager::OnAuthenticatedSuccess() {
  LogInfo("DISCONNECT: StartEvent: StartScreenManager On Authenticated Success");
  _isAuthSuccess = true;
}

void StartScreenManager::OnAuthenticatedFail(const schema::TRpcException* refusal) {
  LogInfo("DISCONNECT: StartEvent: StartScreenManager On Authenticated Fail");
  if (!refusal) {
    LogInfo(
        "StartEvent: StartScreenManager On Authenticated Fail Exception Undefined, perhaps it is social "
        "netwok exception");
    StopListening();
    // Ends the maintenance loop and a delayed notice of this attempt.
    // HandleConnectionAndAuthentication starts its own below, and two sets would otherwise run
    // side by side.
    StopAllRoutines();
    _reconnectWindow->HideWindow();
    ScreenController::Instance().UnloadAllScreens();
    Server().Disconnect(false);
    HandleConnectionAndAuthentication(defaultWindowDelay);
    return;
  }
  LogInfo("StartEvent: StartScreenManager On Authenticated Fail code='{0}' errorMessage='{1}'",
          *refusal->errorCode, *refusal->errorMessage);
  // Must come before the test for an unknown account: once the account is erased both may match,
  // and a player who asked for the erasure begins anew without a notice.
  if (*refusal->errorCode == schema::TRpcErrorCode::TECHNICAL_ERROR && Profile::Client().eraseWasRequested) {
    LogInfo("StartEvent: StartScreenManager On Authenticated Fail EraseWasRequested");
    StopListening();
    StopAllRoutines();
    Profile::Instance()->Reset();
    NetworkServiceManager::ResetConnectionStatus();
    HandleConnectionAndAuthentication(eraseProfileWindowDelay);
  } else if (*refusal->errorCode == schema::TRpcErrorCode::UNSUPPORTED_CLIENT_VERSION) {
    ShowReconnectWindow(NetworkReconnectWindow::NeededUpdate(*refusal));
  } else if (IsAboutUnknownAccount(*refusal) && !TakeUpEarlierAccount()) {
    // Reached only when no earlier account could be taken up. The && asks for one only after a
    // refusal about an unknown account, so other failures leave the stored login alone.
    ShowReconnectWindow(TypeIssue::UnknownAccount);
  }
}

void StartScreenManager::LoadNextScene() {
  LogInfo("DISCONNECT: StartEvent: StartScreenManager Load Next Scene '{0}'", nextScene);
  StopListening();
  StopAllRoutines();
  if (_reconnectWindow) _reconnectWindow->HideWindow();
  Object().SetActive(false);
  SetActiveSafe(_loadingBackScreen, true);
  LoadingSceneManager::StartLoading(SceneAfterLogin());
}

// A connection that was lost at the age gate leads back there, because most services wait for the age. One that was
// lost in the intro race leads to its start: without it there is no first car.
SceneName StartScreenManager::SceneAfterLogin() const {
  // The age gate comes first, then the intro, then nextScene. With the network off the first test
  // is skipped.
  if (NetworkSettings::Instance().network && !Profile::Client().acceptedAccount) return SceneName::Auth;
  return Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step2ReachFinish) ? SceneName::Intro
                                                                                            : nextScene;
}

void StartScreenManager::Describe(FieldTable& table) {
  using Manager = StartScreenManager;
  table.Field("nextScene", &Manager::nextScene).Field("loadingBackScreen", &Manager::_loadingBackScreen);
  table.Field("reconnectWindow", &Manager::_reconnectWindow);
}
template struct Registered<StartScreenManager>;

}  // namespace zr
