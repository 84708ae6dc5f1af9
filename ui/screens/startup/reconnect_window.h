#pragma once

#include "platform/controls/button.h"
#include "ui/framework/screens/base_screen.h"

namespace zr::schema {
struct TRpcException;
}

namespace zr {

// Tells the player about trouble with the connection, maintenance and updates that are needed.
class NetworkReconnectWindow : public SimpleScreen<NetworkReconnectWindow> {
 public:
  enum class TypeIssue {
    Reconnect,
    Update,  // of this game
    ServerUpdate,
    GameServerIssue,
    Maintenance,
    None,
    ConcurrentAccess,
    UnknownAccount,
    UntrustedServer
  };

  // Nothing happens when it shows that already. In place of Reconnect it tells why there is no connection, where that is known.
  void ShowWindow(TypeIssue type);
  void HideWindow();
  // Which of the two is older, where the server has refused the game's version.
  static TypeIssue NeededUpdate(const schema::TRpcException& refusal);
  // Over the race, which stands still meanwhile: its server is lost.
  static void ShowGameServerDissconnect();
  bool IsShowing() const { return Object().IsActive(); }

  void OnDisabled() override { StopAllRoutines(); }
  void HandleBackPressed(OnComplete onComplete) override;
  static void Describe(FieldTable& table);

 private:
  void Reconnect();
  void OpenStorePage();
  void OpenGarage();
  void StartAnew();
  Routine EnableReconnectLater();

  Ref<SceneObject> _reconnectHolder, _updateHolder, _serverUpdateHolder, _gameServerHolder,
      _maintenanceTextHolder, _concurrentAccessHolder, _unknownAccountHolder, _untrustedServerHolder;
  Ref<Button> _buttonReconnect, _buttonToStore, _buttonExitToGarage, _buttonPlayHere, _buttonStartAnew;
  float _pressDelay = 3;  // seconds for which a pressed reconnect button stays off
  TypeIssue _currentTypeIssue = TypeIssue::None;
};

}  // namespace zr
