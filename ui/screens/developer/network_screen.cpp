/*
 * Starts a race in a network role picked by button. Every button ends in Start(), which locks the
 * buttons and loads one fixed scene with the role and an address; OnStopClient() unlocks them when
 * the client stops. Only Join() takes a typed address, and it remembers that address in the
 * preferences for the next visit.
 */
#include "ui/screens/developer/network_screen.h"

#include <cctype>

#include "foundation/time/coroutine_starter.h"
#include "meta/modes/mode_race.h"
#include "platform/content/storage.h"
#include "platform/controls/text_input.h"
#include "race/net/u_network.h"
#include "race/session/participants/team_competition_manager.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

void NetworkScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("txtMyIP", &NetworkScreen::_txtMyIP);
  table.Field("txtServerIP", &NetworkScreen::_txtServerIP);
  table.Field("txtLog", &NetworkScreen::_txtLog);
  table.Field("btnCreateServer", &NetworkScreen::_btnCreateServer);
  table.Field("btnCreateLocalServer", &NetworkScreen::_btnCreateLocalServer);
  table.Field("btnJoinToServer", &NetworkScreen::_btnJoinToServer);
  table.Field("btnJoinToGameLiftServer", &NetworkScreen::_btnJoinToGameLiftServer);
  table.Field("btnJoinToRemoteServer", &NetworkScreen::_btnJoinToRemoteServer);
  table.Field("remoteAddress", &NetworkScreen::_remoteAddress);
}
template struct Registered<NetworkScreen>;

void NetworkScreen::OnCreated() {
  using Role = LoadingSceneManager::TypeHandle;
  // Server, host and GameLift client pass no address and so get the default "localhost" from the
  // declaration of Start().
  UIHelper::SetAction(_btnCreateServer, this, [this] { Start(Role::Server, "Starting server..."); });
  UIHelper::SetAction(_btnCreateLocalServer, this, [this] { Start(Role::Host, "Starting server..."); });
  UIHelper::SetAction(_btnJoinToServer, this, [this] { Join(); });
  UIHelper::SetAction(_btnJoinToGameLiftServer, this,
                      [this] { Start(Role::ClientGameLift, "Connecting to game lift server..."); });
  UIHelper::SetAction(_btnJoinToRemoteServer, this,
                      [this] { Start(Role::Client, "Connecting to remote...", _remoteAddress); });
  _txtServerIP->SetTextSilently(Preferences::GetText(ipKeyPrefs));
}

// The subscription lasts as long as the screen is enabled. OnDisabled() must remove the same
// handler, or the static event would keep calling a screen that is off.
void NetworkScreen::OnEnabled() { UNetwork::onStopClient.Add(this, &NetworkScreen::OnStopClient); }

void NetworkScreen::OnDisabled() { UNetwork::onStopClient.Remove(this, &NetworkScreen::OnStopClient); }

void NetworkScreen::OnShow() {
  SetButtonsInteractable(AreCheatsAllowed());
  // Hiding waits one frame so that OnShow() can finish first. The buttons are already locked by
  // then, so no race can be started in between.
  if (!AreCheatsAllowed()) return void(CoroutineStarter::InvokeAfterFrames(this, 1, &Hide));
  TeamCompetitionManager::Instance()->ClearTeams();
  SetLogText("Game not started");
  _txtMyIP->text = UNetwork::IPAddress();
}

void NetworkScreen::SetLogText(const std::string& text) { _txtLog->text = text; }

void NetworkScreen::SetButtonsInteractable(bool interactable) {
  for (const Ref<Button>& button : {_btnCreateServer, _btnCreateLocalServer, _btnJoinToServer,
                                    _btnJoinToGameLiftServer, _btnJoinToRemoteServer})
    button->interactable = interactable;
}

void NetworkScreen::Start(LoadingSceneManager::TypeHandle role, const std::string& status,
                          const std::string& address) {
  SetLogText(status);
  // Locked before loading begins, so a second click cannot start another game on top of this one.
  SetButtonsInteractable(false);
  LoadingSceneManager::StartGame(role, scene, address);
}

std::string NetworkScreen::CleanAddress(std::string address) {
  // The parameter is unsigned char because std::isalnum is undefined for negative values, which a
  // plain char can hold for non-ASCII text. For example, " my_pc.lan " becomes "my_pc.lan".
  std::erase_if(address,
                [](unsigned char letter) { return !std::isalnum(letter) && letter != '.' && letter != '_'; });
  return address;
}

void NetworkScreen::Join() {
  const std::string address = CleanAddress(_txtServerIP->Text());
  // An input with nothing usable leaves the stored address alone and joins "localhost" instead, so
  // the fallback never replaces what was typed earlier.
  if (!address.empty()) Preferences::Set(ipKeyPrefs, address);
  Start(LoadingSceneManager::TypeHandle::Client, "Connecting...", address.empty() ? "localhost" : address);
}

void NetworkScreen::OnStopClient() {
  SetLogText("Disconnected.");
  SetButtonsInteractable(true);
}

}  // namespace zr
