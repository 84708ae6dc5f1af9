/*
 * Lets the player choose the shown name, link or unlink outside accounts and start erasing the
 * account. Two questions are kept apart: which networks are connected, which CheckBindings asks
 * the server, and where the name comes from, which SetupCustomName settles from the stored choices
 * and the current sign-ins. Both end in a repaint from the panel's fields, and Refresh runs both
 * when the tab opens and after a sign-in. SettingsPopup_Account adds the Apple and Facebook parts
 * through virtual hooks, and sets the connection flags before it calls the base's OnEnabled.
 */
#include "ui/screens/settings/account_tab.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "schema/types/cars.h"
#include "server/calls/account_calls.h"
#include "server/profile/profile.h"
#include "services/social/social_network_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/first_start/age_gate_screen.h"
#include "ui/screens/settings/facebook_button.h"
#include "ui/screens/settings/generated_name_constructor.h"
#include "ui/screens/settings/settings_warning_popup.h"
#include "ui/screens/settings/social_binding.h"

namespace zr {
namespace {

using NameSource = AccountPanel::Source;

// An account that has never chosen shows its generated name.
NameSource StoredSource(const schema::Field<NameSource>& field) {
  return field.IsSet() ? *field : NameSource::None;
}
// Where the name in use came from; written only once the server has accepted a name.
NameSource UsedSource() { return StoredSource(Profile::Client().playerChoices->userNameTakenFrom); }
// The source to prefer whenever the player is signed in to it. It changes only when SetServerName
// is called with makeFavourite.
NameSource FavouriteSource() {
  return StoredSource(Profile::Client().playerChoices->whenPossibleTakeUserNameFrom);
}

}  // namespace

void AccountPanel::Data::Describe(FieldTable& table) {
  table.Field("type", &Data::type);
  table.Field("name", &Data::name);
}

void AccountPanel::Describe(FieldTable& table) {
  table.Field("eraseBtn", &AccountPanel::eraseBtn);
  table.Field("changeSocnetForNameBtn", &AccountPanel::changeSocnetForNameBtn);
  table.Field("changeSocnetForNameBtnLabel", &AccountPanel::changeSocnetForNameBtnLabel);
  table.Field("nameFromSocnet", &AccountPanel::nameFromSocnet);
  table.Field("socnetNameApplyBtn", &AccountPanel::socnetNameApplyBtn);
  table.Field("generatedName", &AccountPanel::generatedName);
  table.Field("socnetNames", &AccountPanel::socnetNames);
  table.Field("socialBlock", &AccountPanel::socialBlock);
  table.Field("unlinkFacebookBlock", &AccountPanel::unlinkFacebookBlock);
  table.Field("unlinkFacebook", &AccountPanel::unlinkFacebook);
  table.Field("warningForUnlink", &AccountPanel::warningForUnlink);
  table.Field("gameCenterBtn", &AccountPanel::gameCenterBtn);
  table.Field("gameCenterConnectedState", &AccountPanel::gameCenterConnectedState);
  table.Field("gameCenterUnlinkPopup", &AccountPanel::gameCenterUnlinkPopup);
  table.Field("gameCenterUnlinkPopupText", &AccountPanel::gameCenterUnlinkPopupText);
  table.Field("gameCenterUnlinkText", &AccountPanel::gameCenterUnlinkText);
  table.Field("gameCenterCannotConnectText", &AccountPanel::gameCenterCannotConnectText);
  table.Field("googlePlayBtn", &AccountPanel::googlePlayBtn);
  table.Field("googlePlayConnectedState", &AccountPanel::googlePlayConnectedState);
  table.Field("googlePlayUnlinkPopup", &AccountPanel::googlePlayUnlinkPopup);
  table.Field("googlePlayUnlinkPopupText", &AccountPanel::googlePlayUnlinkPopupText);
  table.Field("googlePlayUnlinkText", &AccountPanel::googlePlayUnlinkText);
}

void AccountPanel::OnEnabled() {
  // Comes before Refresh, which may ask the generator whether its name has changed and apply it.
  generatedName->Init();
  UIHelper::SetAction(eraseBtn, this, [] { SettingsWarningPopup::Show(); });
  UIHelper::SetAction(changeSocnetForNameBtn, this, [this] { OnNextSocnet(); });
  UIHelper::SetAction(socnetNameApplyBtn, this, [this] { OnApplySocnetName(); });
  UIHelper::SetAction(unlinkFacebook, this, [this] { OnUnlinkFacebook(); });
  UIHelper::SetAction(gameCenterBtn, this, [this] { OnGameCenter(); });
  UIHelper::SetAction(googlePlayBtn, this, [this] { OnGooglePlay(); });
  // These three outlive a single showing of the tab, so OnDisabled has to remove each of them
  // again.
  GeneratedNameConstructor::onNameChange.Add(this, &AccountPanel::OnApplySocnetName);
  SocialNetworkManager::onLogin.Add(this, &AccountPanel::OnLogin);
  Application::onFocusChanged.Add(this, &AccountPanel::OnFocusChanged);

  // Draws what is known now; Refresh then asks the server, and its answer repaints.
  Repaint();
  Refresh();
  const bool hasFacebook = SocialNetworkManager::HasProvider(Source::Facebook);
  const bool hasGooglePlay = SocialNetworkManager::HasProvider(Source::GooglePlay);
  for (const Ref<SceneObject>& object : unlinkFacebookBlock) object->SetActive(hasFacebook);
  googlePlayBtn->Object().SetActive(hasGooglePlay);
  socialBlock->SetActive(hasFacebook || hasGooglePlay);
  // The Google Play popup is not among those that HideSignInPopups closes, so it is closed
  // separately. It therefore also stays open when the app regains focus.
  HideSignInPopups();
  googlePlayUnlinkPopup->SetActive(false);
}

void AccountPanel::OnDisabled() {
  GeneratedNameConstructor::onNameChange.Remove(this, &AccountPanel::OnApplySocnetName);
  SocialNetworkManager::onLogin.Remove(this, &AccountPanel::OnLogin);
  Application::onFocusChanged.Remove(this, &AccountPanel::OnFocusChanged);
}

// Sign-ins can change while the player is outside the app, so the bindings are asked for again on
// return. The name and the ring of sources are left as they are.
void AccountPanel::OnFocusChanged(bool hasFocus) {
  if (!hasFocus) return;
  HideSignInPopups();
  CheckBindings();
}

// A sign-in to any network can add a source for the name, so everything is refreshed, whichever
// network it was. The Game Center note goes too, since it may be saying that the sign-in failed.
void AccountPanel::OnLogin(const schema::TSocialNetwork&) {
  gameCenterUnlinkPopup->SetActive(false);
  Refresh();
}

void AccountPanel::Refresh() {
  CheckBindings();
  // The ring is built before the name is set up, because RepaintName decides from its size whether
  // to show the button for the next source.
  BuildNameRing();
  SetupCustomName();
}

void AccountPanel::CheckBindings() {
  server::GetBindings({}).OnResult(this, [this](const schema::TGetBindingsResponse& reply) {
    // A network counts as connected only if both sides agree: one that the server lists but that
    // is signed out on this device does not.
    const auto isConnected = [&](Source network) {
      const bool isBound = SocialBinding::IsListed(reply, network);
      const bool isSignedIn = SocialNetworkManager::IsLoggedIn(network);
      LogInfo("{0} binded: {1}", LogName(network), isBound);
      LogInfo("{0} login: {1}", LogName(network), isSignedIn);
      return isBound && isSignedIn;
    };
    facebookConnected = isConnected(Source::Facebook);
    googlePlayConnected = isConnected(Source::GooglePlay);
    Repaint();
  });
}

void AccountPanel::BuildNameRing() {
  // The generated name is always on offer and comes first, so the ring is never empty. Signed in
  // to Facebook alone, it is None, Facebook.
  availableNetworks = {Source::None};
  std::ranges::copy_if(SocialNetworkManager::AvailableNetworks(), std::back_inserter(availableNetworks),
                       &SocialNetworkManager::IsLoggedIn);
}

// The source is the first of these that the player is signed in to:
// 1. the favourite network,
// 2. the one that was used last,
// 3. otherwise the generated name.
// A network's name that has changed there is taken over.
void AccountPanel::SetupCustomName() {
  selectedSocnet = FavouriteSource();
  // The server's name stands in until the network has answered with its own.
  if (selectedSocnet != Source::None) selectedName = *Profile::Server().name;
  // The favourite can't be used while signed out. With Facebook as favourite but signed out, and
  // Google Play used last, Google Play is tried next.
  if (!SocialNetworkManager::IsLoggedIn(selectedSocnet)) selectedSocnet = UsedSource();

  if (SocialNetworkManager::IsLoggedIn(selectedSocnet)) {
    // The source and the old name are captured by value, because the player may step to another
    // source before the answer arrives.
    SocialNetworkManager::GetName(selectedSocnet)
        .Then(this,
              [this, source = selectedSocnet, before = *Profile::Server().name](const std::string& name) {
                selectedName = name;
                // Only a changed name is sent. It is not made the favourite, since the player did
                // not choose it here: a favourite that is signed out for now keeps its place.
                if (name != before) SetServerName(name, source, false);
                RepaintName();
              });
  } else {
    // Set before OnApplySocnetName, which looks at selectedSocnet and must take its branch for the
    // generated name.
    selectedSocnet = Source::None;
    if (!generatedName->NameNotChanged()) OnApplySocnetName();
  }
  RepaintName();
}

// Only previews the next source. Nothing is sent to the server until the player applies it.
void AccountPanel::OnNextSocnet() {
  const auto current = std::ranges::find(availableNetworks, selectedSocnet);
  // With None, Facebook, GooglePlay in the ring, None has 3 entries left to the end and steps to
  // Facebook, while GooglePlay has 1 and wraps to None. A source that is no longer in the ring
  // leaves 0 and also goes to the front.
  selectedSocnet = availableNetworks.end() - current > 1 ? current[1] : availableNetworks.front();
  if (selectedSocnet != Source::None)
    SocialNetworkManager::GetName(selectedSocnet).Then(this, [this](const std::string& name) {
      selectedName = name;
      RepaintName();
    });
  RepaintName();
}

// Serves both the apply button and a change of the generated name. Either way the source becomes
// the favourite.
void AccountPanel::OnApplySocnetName() {
  if (selectedSocnet != Source::None) return SetServerName(selectedName, selectedSocnet, true);
  generatedName->ApplyNewName();
  selectedName = generatedName->GetNewName();
  // The server gets no name here; selectedName only keeps the generated one for the panel.
  SetServerName({}, Source::None, true);
}

// Without a name the game server goes back to the generated one.
void AccountPanel::SetServerName(std::optional<std::string> name, Source source, bool makeFavourite) {
  schema::TSetPlayerNameRequest request;
  if (name) request.name = selectedName = *name;
  server::SetName(request)
      .OnResult([=](const schema::TSetPlayerNameResponse& reply) {
        // After a refusal the old source stays recorded, so the apply button remains visible and
        // the player can try again.
        if (!reply.ok) return;
        schema::TPlayerChoices& choices = Profile::Client().playerChoices.Edit();
        choices.userNameTakenFrom = source;
        if (makeFavourite) choices.whenPossibleTakeUserNameFrom = source;
      })
      .OnResult(this, [this] { RepaintName(); });
  RepaintName();
}

void AccountPanel::LoginSocnet(Source network) {
  // The sign-in may outlast the panel, so the callback holds a Ref and checks it before use.
  SocialBinding::LoginAndBind(network, [self = Ref(this)](bool ok) {
    if (self && ok) self->OnBound();
  });
}

// The note about a failed sign-in is up from the start, because that sign-in may never answer.
void AccountPanel::OnGameCenter() {
  gameCenterUnlinkPopupText->text =
      Localize(gameCenterConnected ? gameCenterUnlinkText : gameCenterCannotConnectText);
  gameCenterUnlinkPopup->SetActive(true);
  if (!gameCenterConnected) LoginSocnet(Source::GameCenter);
}

void AccountPanel::FacebookLogout() {
  // The sign-out comes first, because the ring and the choice of name are both worked out from who
  // is signed in. If the name came from Facebook, another source takes over.
  SocialBinding::FacebookLogout();
  BuildNameRing();
  SetupCustomName();
}

void AccountPanel::OnGooglePlay() {
  if (!googlePlayConnected) return LoginSocnet(Source::GooglePlay);
  googlePlayUnlinkPopupText->text = googlePlayUnlinkText;
  // A second press closes the popup again.
  googlePlayUnlinkPopup->SetActive(!googlePlayUnlinkPopup->IsActive());
}

void AccountPanel::OnUnlinkFacebook() {
  // The button can still be pressed after a sign-out elsewhere, when there is no user left to
  // unbind.
  if (!SocialNetworkManager::IsLoggedIn(Source::Facebook)) return;
  WarningPopup::AskPlayer(warningForUnlink.Localized()).Then(this, [this](bool confirmed) {
    // The user is read after the player has answered, as the sign-in may have ended meanwhile, and
    // before the logout, because the unbinding still needs the id.
    const auto user = SocialNetworkManager::CurrentUser(Source::Facebook);
    if (!confirmed || !user) return;
    FacebookLogout();
    server::UnbindSocialNetwork(Source::Facebook, user->id)
        .OnResult([](const schema::TSocNetUnBindResponse& reply) {
          // Reconnects only once the server has dropped the binding; if it refuses, the player is
          // signed out of Facebook but still bound.
          if (reply.ok) SocialBinding::Reconnect();
        });
  });
}

void AccountPanel::Repaint() {
  RepaintFacebook();
  gameCenterBtn->Object().SetActive(false);
  // Unlinking needs both the binding and the sign-in, which is what this flag stands for.
  unlinkFacebook->interactable = facebookConnected;
  googlePlayConnectedState->SetActive(googlePlayConnected);
  RepaintName();
}

void AccountPanel::RepaintName() {
  const auto caption = std::ranges::find(socnetNames, selectedSocnet, &Data::type);
  // A source without a caption leaves the previous text on the button.
  if (caption != socnetNames.end()) changeSocnetForNameBtnLabel->text = Localize(caption->name);
  changeSocnetForNameBtn->Object().SetActive(availableNetworks.size() > 1);
  // There is something to apply only while the previewed source differs from the one in use. With
  // Facebook in use, stepping to None shows the button and stepping back hides it.
  socnetNameApplyBtn->Object().SetActive(UsedSource() != selectedSocnet);
  generatedName->Object().SetActive(selectedSocnet == Source::None);
  nameFromSocnet->Object().SetActive(selectedSocnet != Source::None);
  // The name is the player's own text, so any markup in it is escaped to show as plain characters.
  nameFromSocnet->text = EscapeRichText(selectedName);
}

// --- the settings' tab ---

void SettingsPopup_Account::Describe(FieldTable& table) {
  // Describe is static, so the base's fields get into the table only through this call.
  AccountPanel::Describe(table);
  table.Field("changeAccountTypeBtn", &SettingsPopup_Account::changeAccountTypeBtn);
  table.Field("facebookButton", &SettingsPopup_Account::facebookButton);
  table.Field("appleSignInBtn", &SettingsPopup_Account::appleSignInBtn);
  table.Field("appleSignInLabel", &SettingsPopup_Account::appleSignInLabel);
  table.Field("appleSignInUnlinkPopup", &SettingsPopup_Account::appleSignInUnlinkPopup);
  table.Field("appleSignInUnlinkPopupText", &SettingsPopup_Account::appleSignInUnlinkPopupText);
  table.Field("appleSignInUnlinkText", &SettingsPopup_Account::appleSignInUnlinkText);
  table.Field("appleSignInText", &SettingsPopup_Account::appleSignInText);
  table.Field("appleSignedInText", &SettingsPopup_Account::appleSignedInText);
}
template struct Registered<SettingsPopup_Account>;

void SettingsPopup_Account::OnEnabled() {
  UIHelper::SetAction(changeAccountTypeBtn, this, &ChangeAccountType);
  UIHelper::SetAction(appleSignInBtn, this, [this] { OnAppleSignIn(); });
  // A first guess from the sign-ins alone. CheckBindings later corrects the Facebook and Google
  // Play flags by what the server has bound.
  facebookConnected = SocialNetworkManager::IsLoggedIn(Source::Facebook);
  appleSignInConnected = SocialNetworkManager::IsLoggedIn(Source::AppleSignIn);
  gameCenterConnected = SocialNetworkManager::IsLoggedIn(Source::GameCenter);
  googlePlayConnected = SocialNetworkManager::IsLoggedIn(Source::GooglePlay);
  appleSignInBtn->Object().SetActive(SocialNetworkManager::AppleSignIn::IsSupported());
  appleSignInLabel->text = Localize(appleSignInConnected ? appleSignedInText : appleSignInText);
  // Called last, because the base repaints at once and reads the flags set above.
  AccountPanel::OnEnabled();
}

void SettingsPopup_Account::OnAppleSignIn() {
  // A press either signs in or, when already signed in, only shows the text about unlinking.
  if (!appleSignInConnected) return LoginSocnet(Source::AppleSignIn);
  appleSignInUnlinkPopupText->text = Localize(appleSignInUnlinkText);
  appleSignInUnlinkPopup->SetActive(true);
}

// Also runs from the base's OnEnabled and whenever the app regains focus.
void SettingsPopup_Account::HideSignInPopups() {
  AccountPanel::HideSignInPopups();
  appleSignInUnlinkPopup->SetActive(false);
}

void SettingsPopup_Account::RepaintFacebook() {
  facebookButton->Object().SetActive(SocialNetworkManager::HasProvider(Source::Facebook));
  // The button keeps a flag of its own, so the panel's result is copied into it before it
  // repaints.
  facebookButton->facebookConnected = facebookConnected;
  facebookButton->Repaint();
}

void SettingsPopup_Account::ChangeAccountType() {
  LogInfo("SettingsPopup_Account Change ChangeAccountType");
  CoppaScreenV4::AskAgain();
}

}  // namespace zr
