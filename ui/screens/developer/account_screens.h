#pragma once

#include <memory>

#include "foundation/scenes/scene_name.h"
#include "ui/framework/screens/base_screen.h"

namespace zr::schema {
struct Profile;
struct TRpcException;
}  // namespace zr::schema

// Two screens for developers who move accounts between devices. Nothing in the game opens them.
namespace zr {

class Button;
class Label;
class TextInput;

// Signs this device in to the account of a token, or asks for a token of the current account.
class LoginScreen : public SimpleScreen<LoginScreen> {
 public:
  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void Login();
  void GenerateToken();
  void OnAuthenticatedSuccess();
  void OnAuthenticatedFail(const schema::TRpcException* refusal);
  void OnSyncSuccess();

  Ref<Button> _loginButton, _generateTokenButton;
  Ref<TextInput> _tokenField;
  Ref<Label> _errorField;
  SceneName _nextSceneAfterSuccess = SceneName::Garage_new;
};

// Asks which profile counts when the one on this device differs from the game server's.
class SaveDataCollisionScreen : public SimpleScreen<SaveDataCollisionScreen> {
 public:
  static Ref<SaveDataCollisionScreen> ShowWithProfile(std::shared_ptr<schema::Profile> serverProfile);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void Overwrite();
  void Keep();
  void GoOn();

  Ref<Button> _overwriteButton, _keepButton;
  SceneName _nextSceneAfterSuccess = SceneName::Garage_new;

  std::shared_ptr<schema::Profile> _serverProfile;
};

}  // namespace zr
