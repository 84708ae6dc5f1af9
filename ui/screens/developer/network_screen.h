#pragma once

#include <string>
#include <string_view>

#include "foundation/scenes/loading_scene_manager.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class Label;
class TextInput;

// For developers: starts a race directly as race server, host or client, without matchmaking. In the game that players
// get it closes at once, because a deep link could name it.
class NetworkScreen : public SimpleScreen<NetworkScreen> {
 public:
  static constexpr std::string_view ipKeyPrefs = "zrServerIP";  // the preference with the address typed last

  static std::string CleanAddress(std::string address);  // keeps letters, digits, full stops and underscores
  void SetLogText(const std::string& text);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnShow() override;
  static void Describe(FieldTable& table);

 private:
  static constexpr SceneName scene = SceneName::NY_BIG;

  void Start(LoadingSceneManager::TypeHandle role, const std::string& status,
             const std::string& address = "localhost");
  void Join();
  void OnStopClient();
  void SetButtonsInteractable(bool interactable);

  Ref<Label> _txtMyIP, _txtLog;
  Ref<TextInput> _txtServerIP;
  Ref<Button> _btnCreateServer, _btnCreateLocalServer, _btnJoinToServer, _btnJoinToGameLiftServer,
      _btnJoinToRemoteServer;
  std::string _remoteAddress;
};

}  // namespace zr
