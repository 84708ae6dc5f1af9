#pragma once

#include "foundation/scenes/scene_name.h"
#include "platform/scene/object.h"
#include "ui/screens/startup/reconnect_window.h"

namespace zr::schema {
struct TRpcException;
}

namespace zr {

// Waits until the connection to the game server is authenticated, then opens the garage. Tells the player when that
// takes long or fails.
class StartScreenManager : public Component {
 public:
  SceneName nextScene = SceneName::Garage_new;

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  using TypeIssue = NetworkReconnectWindow::TypeIssue;
  void HandleConnectionAndAuthentication(float windowDelay);
  SceneName SceneAfterLogin() const;
  void OnAuthenticatedSuccess();
  void OnAuthenticatedFail(const schema::TRpcException* refusal);  // null unless the server refused
  Routine CheckMaintenance();
  void StopListening();
  void ShowReconnectWindow(TypeIssue type);
  Routine ShowReconnectWindowDelayed(float delay);
  void LoadNextScene();

  Ref<SceneObject> _loadingBackScreen;
  Ref<NetworkReconnectWindow> _reconnectWindow;
  bool _isAuthSuccess = false;
};

}  // namespace zr
