#include "ui/screens/startup/start_screen_manager.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/scenes/partners.h"
#include "platform/core/log.h"
#include "ui/framework/screens/screen_controller.h"

namespace zr {

namespace {

// Real seconds before the reconnect window shows on a first connection.
constexpr float defaultWindowDelay = 5;
constexpr float eraseProfileWindowDelay = 40;

StartupServer& Server() { return Upward<StartupServer>::Get(); }

}  // namespace

void StartScreenManager::OnCreated() { SetActiveSafe(_loadingBackScreen, false); }

void StartScreenManager::OnStarted() {
  if (Server().IsAuth() && !Server().IsWaitingForConnection()) {
    LogInfo(
        "StartEvent: StartScreenManager Client State ConnectedAuthenticated and NOT waiting for connection");
    LoadNextScene();
    return;
  }
  LogInfo("StartEvent: StartScreenManager Client State NOT ConnectedAuthenticated or waiting for connection");
  HandleConnectionAndAuthentication(defaultWindowDelay);
}

void StartScreenManager::OnFrame() {
  if (_isAuthSuccess) LoadNextScene();
}

void StartScreenManager::HandleConnectionAndAuthentication(float windowDelay) {
  LogInfo("StartEvent: StartScreenManager HandleConnectionAndAuthentication");
  Server().CheckMaintenance([self = Ref(this)] {
    if (self && Server().IsUnderMaintenance()) self->ShowReconnectWindow(TypeIssue::Maintenance);
  });
  if (Server().IsWaitingForConnection()) {
    if (Server().IsFirstConnection()) {
      LogInfo("DISCONNECT: StartEvent: StartScreenManager, first connection and waiting for connection");
      LogInfo("StartEvent: StartScreenManager Show Reconnect Window Delayed, Type: {0}, Delay: {1}",
              TypeIssue::Reconnect, windowDelay);
      StartRoutine(ShowReconnectWindowDelayed(windowDelay));
    } else {
      LogInfo("DISCONNECT: StartEvent: StartScreenManager, NOT first connection and waiting for connection");
      ShowReconnectWindow(TypeIssue::Reconnect);
      if (!Server().IsReconnectDisabled()) Server().Connect();
    }
  }
  StopListening();
  StartupServer::onAuthenticatedSuccess.Add(this, &StartScreenManager::OnAuthenticatedSuccess);
  StartupServer::onAuthenticatedFail.Add(this, &StartScreenManager::OnAuthenticatedFail);
}

void StartScreenManager::StopListening() {
  StartupServer::onAuthenticatedSuccess.Remove(this, &StartScreenManager::OnAuthenticatedSuccess);
  StartupServer::onAuthenticatedFail.Remove(this, &StartScreenManager::OnAuthenticatedFail);
}

Routine StartScreenManager::ShowReconnectWindowDelayed(float delay) {
  co_await RealSeconds(delay);
  if (!_isAuthSuccess && !_reconnectWindow->IsShowing() && !Server().IsAuthInProgress())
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

void StartScreenManager::OnAuthenticatedFail(const StartupServer::AuthFailure& failure) {
  LogInfo("DISCONNECT: StartEvent: StartScreenManager On Authenticated Fail");
  if (!failure.code) {
    LogInfo(
        "StartEvent: StartScreenManager On Authenticated Fail Exception Undefined, perhaps it is social "
        "netwok exception");
    StopListening();
    StopAllRoutines();
    _reconnectWindow->HideWindow();
    ScreenController::Instance().UnloadAllScreens();
    Server().Disconnect();
    HandleConnectionAndAuthentication(defaultWindowDelay);
    return;
  }
  LogInfo("StartEvent: StartScreenManager On Authenticated Fail code='{0}' errorMessage='{1}'", *failure.code,
          failure.message);
  if (*failure.code == schema::TRpcErrorCode::TECHNICAL_ERROR && Server().WasEraseRequested()) {
    LogInfo("StartEvent: StartScreenManager On Authenticated Fail EraseWasRequested");
    StopListening();
    StopAllRoutines();
    Server().ResetAccount();
    HandleConnectionAndAuthentication(eraseProfileWindowDelay);
  } else if (*failure.code == schema::TRpcErrorCode::UNSUPPORTED_CLIENT_VERSION) {
    ShowReconnectWindow(TypeIssue::Update);
  }
}

void StartScreenManager::LoadNextScene() {
  LogInfo("DISCONNECT: StartEvent: StartScreenManager Load Next Scene '{0}'", nextScene);
  StopListening();
  StopAllRoutines();
  if (_reconnectWindow) _reconnectWindow->HideWindow();
  Object().SetActive(false);
  SetActiveSafe(_loadingBackScreen, true);
  LoadingSceneManager::StartLoading(nextScene);
}

void StartScreenManager::Describe(FieldTable& table) {
  using Manager = StartScreenManager;
  table.Field("nextScene", &Manager::nextScene).Field("loadingBackScreen", &Manager::_loadingBackScreen);
  table.Field("reconnectWindow", &Manager::_reconnectWindow);
}
template struct Registered<StartScreenManager>;

}  // namespace zr
