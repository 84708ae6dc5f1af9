/*
 * Shows one notice at a time about why the game can't go on, and wires the button that answers it.
 * ShowWindow picks the notice, clears what an earlier one left on the buttons and remembers the
 * type, which the back key consults later. The buttons then connect again, open the store page, go
 * to the garage or start with a new account. Loss of the race's server also stops time, and
 * OpenGarage sets it going again.
 */
#include "ui/screens/startup/reconnect_window.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/network_settings.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/core/application.h"
#include "platform/core/time.h"
#include "platform/scene/world.h"
#include "schema/types/rpc.h"
#include "server/facade/network_service_manager.h"
#include "server/facade/unknown_account.h"
#include "server/profile/profile.h"
#include "server/rules/game_version.h"
#include "services/events/first_run/analytic_event_debug.h"

namespace zr {

void NetworkReconnectWindow::ShowWindow(TypeIssue type) {
  const NetworkServiceManager& server = *NetworkServiceManager::Instance();
  // Order matters: once DisableReconnect has turned the type into ConcurrentAccess, the next test
  // no longer matches, so ConcurrentAccess wins where both conditions hold. Other types pass
  // through unchanged.
  if (type == TypeIssue::Reconnect && server.DisableReconnect()) type = TypeIssue::ConcurrentAccess;
  if (type == TypeIssue::Reconnect && server.IsServerUntrusted()) type = TypeIssue::UntrustedServer;
  // Callers may ask for the same notice over and over. Going on would turn a pressed reconnect
  // button back on before its delay is over and send the analytic event again.
  if (Object().IsActiveInHierarchy() && _currentTypeIssue == type) return;
  if (Tutorial().EnableTutorial()) Tutorial().Clear();
  Object().SetActive(true);
  SetActiveSafe(_reconnectHolder, type == TypeIssue::Reconnect);
  SetActiveSafe(_updateHolder, type == TypeIssue::Update);
  SetActiveSafe(_serverUpdateHolder, type == TypeIssue::ServerUpdate);
  SetActiveSafe(_gameServerHolder, type == TypeIssue::GameServerIssue);
  SetActiveSafe(_maintenanceTextHolder, type == TypeIssue::Maintenance);
  SetActiveSafe(_concurrentAccessHolder, type == TypeIssue::ConcurrentAccess);
  SetActiveSafe(_unknownAccountHolder, type == TypeIssue::UnknownAccount);
  SetActiveSafe(_untrustedServerHolder, type == TypeIssue::UntrustedServer);
  _buttonReconnect->interactable = type == TypeIssue::Reconnect;
  SetActiveSafe(_buttonToStore, !NetworkSettings::Instance().StorePage().empty());

  // The window is reused, so handlers from the last notice must go first. Without this, showing
  // Reconnect, hiding it and showing it again would make one press call Connect twice.
  for (Ref<Button> button :
       {_buttonReconnect, _buttonToStore, _buttonExitToGarage, _buttonPlayHere, _buttonStartAnew})
    button->onClick.RemoveAll();
  if (type == TypeIssue::Reconnect) _buttonReconnect->onClick.Add(this, &NetworkReconnectWindow::Reconnect);
  if (type == TypeIssue::Update) _buttonToStore->onClick.Add(this, &NetworkReconnectWindow::OpenStorePage);
  if (type == TypeIssue::GameServerIssue)
    _buttonExitToGarage->onClick.Add(this, &NetworkReconnectWindow::OpenGarage);
  if (type == TypeIssue::ConcurrentAccess)
    _buttonPlayHere->onClick.Add(this, &NetworkReconnectWindow::Reconnect);
  if (type == TypeIssue::UnknownAccount)
    _buttonStartAnew->onClick.Add(this, &NetworkReconnectWindow::StartAnew);
  _currentTypeIssue = type;
  AnalyticEventDebug::SendShowReconnect(ToText(type));
}

void NetworkReconnectWindow::HideWindow() {
  // This may cut off EnableReconnectLater and leave the button off. The next ShowWindow sets the
  // button's state again, as a hidden window does not take the early return there.
  StopAllRoutines();
  Object().SetActive(false);
}

NetworkReconnectWindow::TypeIssue NetworkReconnectWindow::NeededUpdate(const schema::TRpcException& refusal) {
  // Only the exact text serverIsTooOld blames the server; a refusal with another text or none
  // counts as an outdated game.
  return refusal.errorMessage == serverIsTooOld ? TypeIssue::ServerUpdate : TypeIssue::Update;
}

void NetworkReconnectWindow::ShowGameServerDissconnect() {
  Time::SetScale(0);
  if (Ref<NetworkReconnectWindow> window = Open()) window->ShowWindow(TypeIssue::GameServerIssue);
}

void NetworkReconnectWindow::Reconnect() {
  NetworkServiceManager::Instance()->Connect();
  _buttonReconnect->interactable = false;
  StartRoutine(EnableReconnectLater());
}

Routine NetworkReconnectWindow::EnableReconnectLater() {
  co_await RealSeconds(_pressDelay);
  _buttonReconnect->interactable = true;
}

void NetworkReconnectWindow::OpenStorePage() {
  Application::OpenWebPage(NetworkSettings::Instance().StorePage());
}

// Loaded anew, it would lose what has opened below the window, such as the result of the lost race.
void NetworkReconnectWindow::OpenGarage() {
  Time::SetScale(1);
  if (World::Current().ActiveScene().Name().starts_with(GetName(SceneName::Garage_new))) return Hide();
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
}

// The old account may lie on another server, or come back to this one.
void NetworkReconnectWindow::StartAnew() {
  // The account is put aside before the reset, so that a later login can return to it after a new
  // one has taken its place.
  HideWindow();
  SetAccountAside();
  Profile::Instance()->Reset();
}

// Over a lost race time stands still, so merely closing the window would leave a frozen game.
void NetworkReconnectWindow::HandleBackPressed(OnComplete onComplete) {
  if (_currentTypeIssue == TypeIssue::GameServerIssue) return OpenGarage();
  SimpleScreen::HandleBackPressed(std::move(onComplete));
}

void NetworkReconnectWindow::Describe(FieldTable& table) {
  using Window = NetworkReconnectWindow;
  BaseScreen::Describe(table);
  table.Field("reconnectHolder", &Window::_reconnectHolder).Field("updateHolder", &Window::_updateHolder);
  table.Field("serverUpdateHolder", &Window::_serverUpdateHolder);
  table.Field("gameServerHolder", &Window::_gameServerHolder);
  table.Field("maintenanceTextHolder", &Window::_maintenanceTextHolder);
  table.Field("concurrentAccessHolder", &Window::_concurrentAccessHolder);
  table.Field("unknownAccountHolder", &Window::_unknownAccountHolder);
  table.Field("untrustedServerHolder", &Window::_untrustedServerHolder);
  table.Field("buttonPlayHere", &Window::_buttonPlayHere);
  table.Field("buttonStartAnew", &Window::_buttonStartAnew);
  table.Field("buttonReconnect", &Window::_buttonReconnect).Field("buttonToStore", &Window::_buttonToStore);
  table.Field("buttonExitToGarage", &Window::_buttonExitToGarage).Field("pressDelay", &Window::_pressDelay);
}
template struct Registered<NetworkReconnectWindow>;

}  // namespace zr
