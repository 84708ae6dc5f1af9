/*
 * Drives two screens around the account and its profile. On the login screen, Login() stores the
 * token and connects, and the network notifications carry on from there: authentication sets
 * whether the profile may be saved, and the later sync loads the next scene. On the collision
 * screen, Overwrite() and Keep() each settle on one profile and then meet in GoOn(). Both screens
 * work on the shared Profile singleton.
 */
#include "ui/screens/developer/account_screens.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "platform/controls/text_input.h"
#include "schema/types/account.h"
#include "schema/types/sync.h"
#include "server/calls/account_calls.h"
#include "server/profile/profile.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

namespace {

// A null refusal is a valid argument and gives "Unknown error". Server text is escaped because it
// ends up in a label, where tags inside it would otherwise count as markup.
std::string ReasonOf(const schema::TRpcException* refusal) {
  return refusal ? EscapeRichText(refusal->errorMessage) : "Unknown error";
}

}  // namespace

void LoginScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("loginButton", &LoginScreen::_loginButton);
  table.Field("generateTokenButton", &LoginScreen::_generateTokenButton);
  table.Field("tokenField", &LoginScreen::_tokenField);
  table.Field("errorField", &LoginScreen::_errorField);
  table.Field("nextSceneAfterSuccess", &LoginScreen::_nextSceneAfterSuccess);
}
template struct Registered<LoginScreen>;

void LoginScreen::OnCreated() {
  UIHelper::SetAction(_loginButton, this, [this] { Login(); });
  UIHelper::SetAction(_generateTokenButton, this, [this] { GenerateToken(); });
}

void LoginScreen::Login() {
  NetworkServiceManager& network = *NetworkServiceManager::Instance();
  // The running connection is dropped first, and the token and handlers are in place before
  // Connect(), so the new connection cannot report a result that nobody hears.
  network.Disconnect(false);
  network.Account().changeAccount = true;
  network.Account().authenticationToken = _tokenField->Text();
  // Each handler removes itself only when it fires. After a refused login the success and sync
  // handlers are still attached, so a second click without the Remove() would add them twice.
  const auto listenOnce = [this](auto& notification, auto handler) {
    notification.Remove(this, handler);  // from an earlier try
    notification.Add(this, handler);
  };
  listenOnce(network.onAuthenticatedSuccess, &LoginScreen::OnAuthenticatedSuccess);
  listenOnce(network.onAuthenticatedFail, &LoginScreen::OnAuthenticatedFail);
  listenOnce(network.onSyncSuccess, &LoginScreen::OnSyncSuccess);
  network.Connect();
}

void LoginScreen::OnAuthenticatedSuccess() {
  NetworkServiceManager::Instance()->onAuthenticatedSuccess.Remove(this,
                                                                   &LoginScreen::OnAuthenticatedSuccess);
  _errorField->text = "WOW! SUCH SUCCESS!";
  // Pairs with OnAuthenticatedFail(), which turns saving off. A refused try followed by a good one
  // therefore ends with saving allowed.
  Profile::Instance()->SetSavingAllowed(true);
}

void LoginScreen::OnAuthenticatedFail(const schema::TRpcException* refusal) {
  NetworkServiceManager::Instance()->onAuthenticatedFail.Remove(this, &LoginScreen::OnAuthenticatedFail);
  _errorField->text = ReasonOf(refusal);
  Profile::Instance()->SetSavingAllowed(false);
}

// The scene changes here and not at authentication, so the next scene starts with the synced data.
void LoginScreen::OnSyncSuccess() {
  NetworkServiceManager::Instance()->onSyncSuccess.Remove(this, &LoginScreen::OnSyncSuccess);
  LoadingSceneManager::StartLoading(_nextSceneAfterSuccess);
  Hide();
}

void LoginScreen::GenerateToken() {
  // The button stays off while the request is out, so a second click cannot ask for another token.
  // OnComplete turns it on again.
  _generateTokenButton->interactable = false;
  server::GenAuthToken({})
      .OnResult(this,
                [this](const schema::TGenerateAuthenticationTokenResponse& reply) {
                  _tokenField->SetText(reply.token);
                })
      .OnError(this, [this](const std::exception& error) { _errorField->text = ReasonOf(RefusalOf(error)); })
      .OnComplete(this, [this] { _generateTokenButton->interactable = true; });
}

void SaveDataCollisionScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("overwriteButton", &SaveDataCollisionScreen::_overwriteButton);
  table.Field("keepButton", &SaveDataCollisionScreen::_keepButton);
  table.Field("nextSceneAfterSuccess", &SaveDataCollisionScreen::_nextSceneAfterSuccess);
}
template struct Registered<SaveDataCollisionScreen>;

Ref<SaveDataCollisionScreen> SaveDataCollisionScreen::ShowWithProfile(
    std::shared_ptr<schema::Profile> serverProfile) {
  const Ref<SaveDataCollisionScreen> screen = Open();
  // The profile is set after Open() returns, so OnCreated() must not rely on it. Keep() reads it
  // only on a click.
  screen->_serverProfile = std::move(serverProfile);
  return screen;
}

void SaveDataCollisionScreen::OnCreated() {
  UIHelper::SetAction(_overwriteButton, this, [this] { Overwrite(); });
  UIHelper::SetAction(_keepButton, this, [this] { Keep(); });
}

void SaveDataCollisionScreen::Overwrite() {
  Profile::Instance()->ForceSaveProfileLocally();  // the game server keeps the newest half
  const schema::Profile& local = Profile::Instance()->profile;
  server::Save({.clientProfile = local.clientPart, .version = local.version})
      .OnResult(this, [this](const schema::TSaveResponse& reply) {
        // The local copy takes over the server's save time from the reply and is then written to
        // the device again. GoOn() waits for this reply, so the scene does not change before the
        // server has answered.
        Profile::Instance()->profile.version.Edit().lastPersisted = *reply.profileLastPersisted;
        Profile::Instance()->SaveProfileOnlyLocal();
        GoOn();
      });
}

// What is kept is the server's profile: it replaces the one on this device, and nothing is sent.
void SaveDataCollisionScreen::Keep() {
  Profile::Instance()->SetProfileFromServer(_serverProfile);
  GoOn();
}

void SaveDataCollisionScreen::GoOn() {
  LoadingSceneManager::StartLoading(_nextSceneAfterSuccess);
  Object().SetActive(false);
}

}  // namespace zr
