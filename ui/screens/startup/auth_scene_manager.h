#pragma once

#include "foundation/scenes/scene_name.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr::schema {
struct TSocialNetwork;
}

namespace zr {

// Sees to it that the profile has been synchronised once, asks a new player's age and consents, and binds the account
// of the platform's shop.
class AuthSceneManager : public Component {
 public:
  SceneName nextScene = SceneName::Start;
  Ref<SceneObject> connectingMessage;  // hidden once there is a connection
  static Notification<> onShowNext;

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  Routine KeepConnecting();
  void CheckAge();
  void RequestConsents(bool bindSocial);
  void BindSocialNetwork();
  void Bind(const schema::TSocialNetwork& identity);
  void Finish();
  void LoadNextScene();
};

}  // namespace zr
