#pragma once

#include "foundation/scenes/scene_name.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "ui/screens/startup/reconnect_window.h"

namespace zr::schema {
struct TRpcException;
struct TSocialNetwork;
}  // namespace zr::schema

namespace zr {

// Sees to it that the profile has been synchronised once, asks a new player's age and consents, and binds the account
// of the platform's shop.
class AuthSceneManager : public Component {
 public:
  SceneName nextScene = SceneName::Start;
  Ref<SceneObject> connectingMessage;           // hidden once there is a connection
  Ref<NetworkReconnectWindow> reconnectWindow;  // tells why there is none yet
  static Notification<> onShowNext;

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  using TypeIssue = NetworkReconnectWindow::TypeIssue;
  Routine KeepConnecting();
  void OnAuthenticatedFail(const schema::TRpcException* refusal);  // null unless the server refused
  void CheckAge();
  void OnSetAge();
  void RequestConsents(bool bindSocial);
  void BindSocialNetwork();
  void Bind(const schema::TSocialNetwork& identity);
  void Finish();
  void LoadNextScene();

  bool _isRefused = false;  // the server has given a reason, which the window tells
};

}  // namespace zr
