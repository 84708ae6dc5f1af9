#include "ui/screens/settings/account_tab.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "schema/types/cars.h"
#include "server/calls/account_calls.h"
#include "server/profile/profile.h"
#include "services/social/social_network_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/settings/facebook_button.h"
#include "ui/screens/settings/generated_name_constructor.h"
#include "ui/screens/settings/settings_warning_popup.h"
#include "ui/screens/settings/social_binding.h"

namespace zr {
namespace {

using NameSource = SettingsPopup_Account::Source;

// An account that has never chosen shows its generated name.
NameSource StoredSource(const schema::Field<NameSource>& field) {
  return field.IsSet() ? *field : NameSource::None;
}
NameSource UsedSource() { return StoredSource(Profile::Client().playerChoices->userNameTakenFrom); }
NameSource FavouriteSource() {
  return StoredSource(Profile::Client().playerChoices->whenPossibleTakeUserNameFrom);
}

}  // namespace

void SettingsPopup_Account::Data::Describe(FieldTable& table) {
  table.Field("type", &Data::type);
  table.Field("name", &Data::name);
}

void SettingsPopup_Account::Describe(FieldTable& table) {
  table.Field("eraseBtn", &SettingsPopup_Account::eraseBtn);
  table.Field("changeAccountTypeBtn", &SettingsPopup_Account::changeAccountTypeBtn);
  table.Field("changeSocnetForNameBtn", &SettingsPopup_Account::changeSocnetForNameBtn);
  table.Field("changeSocnetForNameBtnLabel", &SettingsPopup_Account::changeSocnetForNameBtnLabel);
  table.Field("nameFromSocnet", &SettingsPopup_Account::nameFromSocnet);
  table.Field("socnetNameApplyBtn", &SettingsPopup_Account::socnetNameApplyBtn);
  table.Field("generatedName", &SettingsPopup_Account::generatedName);
  table.Field("socnetNames", &SettingsPopup_Account::socnetNames);
  table.Field("facebookButton", &SettingsPopup_Account::facebookButton);
  table.Field("unlinkFacebookBlock", &SettingsPopup_Account::unlinkFacebookBlock);
  table.Field("unlinkFacebook", &SettingsPopup_Account::unlinkFacebook);
  table.Field("warningForUnlink", &SettingsPopup_Account::warningForUnlink);
  table.Field("googlePlayBtn", &SettingsPopup_Account::googlePlayBtn);
  table.Field("googlePlayConnectedState", &SettingsPopup_Account::googlePlayConnectedState);
  table.Field("googlePlayUnlinkPopup", &SettingsPopup_Account::googlePlayUnlinkPopup);
  table.Field("googlePlayUnlinkPopupText", &SettingsPopup_Account::googlePlayUnlinkPopupText);
  table.Field("googlePlayUnlinkText", &SettingsPopup_Account::googlePlayUnlinkText);
}
template struct Registered<SettingsPopup_Account>;

void SettingsPopup_Account::OnEnabled() {
  generatedName->Init();
  UIHelper::SetAction(eraseBtn, this, [] { SettingsWarningPopup::Show(); });
  UIHelper::SetAction(changeAccountTypeBtn, this, &ChangeAccountType);
  UIHelper::SetAction(changeSocnetForNameBtn, this, [this] { OnNextSocnet(); });
  UIHelper::SetAction(socnetNameApplyBtn, this, [this] { OnApplySocnetName(); });
  UIHelper::SetAction(unlinkFacebook, this, [this] { OnUnlinkFacebook(); });
  UIHelper::SetAction(googlePlayBtn, this, [this] { OnGooglePlay(); });
  GeneratedNameConstructor::onNameChange.Add(this, &SettingsPopup_Account::OnApplySocnetName);
  SocialNetworkManager::onLogin.Add(this, &SettingsPopup_Account::OnLogin);
  Application::onFocusChanged.Add(this, &SettingsPopup_Account::OnFocusChanged);

  facebookConnected = SocialNetworkManager::IsLoggedIn(Source::Facebook);
  googlePlayConnected = SocialNetworkManager::IsLoggedIn(Source::GooglePlay);
  Repaint();
  Refresh();
  for (const Ref<SceneObject>& object : unlinkFacebookBlock) object->SetActive(true);
  googlePlayUnlinkPopup->SetActive(false);
}

void SettingsPopup_Account::OnDisabled() {
  GeneratedNameConstructor::onNameChange.Remove(this, &SettingsPopup_Account::OnApplySocnetName);
  SocialNetworkManager::onLogin.Remove(this, &SettingsPopup_Account::OnLogin);
  Application::onFocusChanged.Remove(this, &SettingsPopup_Account::OnFocusChanged);
}

void SettingsPopup_Account::OnFocusChanged(bool hasFocus) {
  if (hasFocus) CheckBindings();
}

void SettingsPopup_Account::Refresh() {
  CheckBindings();
  BuildNameRing();
  SetupCustomName();
}

void SettingsPopup_Account::CheckBindings() {
  server::GetBindings({}).OnResult(this, [this](const schema::TGetBindingsResponse& reply) {
    const auto isConnected = [&](Source network) {
      const bool isBound = SocialBinding::IsListed(reply, network);
      const bool isSignedIn = SocialNetworkManager::IsLoggedIn(network);
      LogInfo("{0} binded: {1}", network, isBound);
      LogInfo("{0} login: {1}", network, isSignedIn);
      return isBound && isSignedIn;
    };
    facebookConnected = isConnected(Source::Facebook);
    googlePlayConnected = isConnected(Source::GooglePlay);
    Repaint();
  });
}

void SettingsPopup_Account::BuildNameRing() {
  availableNetworks = {Source::None};
  std::ranges::copy_if(SocialNetworkManager::AvailableNetworks(), std::back_inserter(availableNetworks),
                       &SocialNetworkManager::IsLoggedIn);
}

// The source is the first of these that the player is signed in to:
// 1. the favourite network,
// 2. the one that was used last,
// 3. otherwise the generated name.
// A network's name that has changed there is taken over.
void SettingsPopup_Account::SetupCustomName() {
  selectedSocnet = FavouriteSource();
  if (selectedSocnet != Source::None) selectedName = *Profile::Server().name;
  if (!SocialNetworkManager::IsLoggedIn(selectedSocnet)) selectedSocnet = UsedSource();

  if (SocialNetworkManager::IsLoggedIn(selectedSocnet)) {
    SocialNetworkManager::GetName(selectedSocnet)
        .Then(this,
              [this, source = selectedSocnet, before = *Profile::Server().name](const std::string& name) {
                selectedName = name;
                if (name != before) SetServerName(name, source, false);
                RepaintName();
              });
  } else {
    selectedSocnet = Source::None;
    if (!generatedName->NameNotChanged()) OnApplySocnetName();
  }
  RepaintName();
}

void SettingsPopup_Account::OnNextSocnet() {
  const auto current = std::ranges::find(availableNetworks, selectedSocnet);
  selectedSocnet = availableNetworks.end() - current > 1 ? current[1] : availableNetworks.front();
  if (selectedSocnet != Source::None)
    SocialNetworkManager::GetName(selectedSocnet).Then(this, [this](const std::string& name) {
      selectedName = name;
      RepaintName();
    });
  RepaintName();
}

void SettingsPopup_Account::OnApplySocnetName() {
  if (selectedSocnet != Source::None) return SetServerName(selectedName, selectedSocnet, true);
  generatedName->ApplyNewName();
  selectedName = generatedName->GetNewName();
  SetServerName({}, Source::None, true);
}

// Without a name the game server goes back to the generated one.
void SettingsPopup_Account::SetServerName(std::optional<std::string> name, Source source,
                                          bool makeFavourite) {
  schema::TSetPlayerNameRequest request;
  if (name) request.name = selectedName = *name;
  server::SetName(request)
      .OnResult([=](const schema::TSetPlayerNameResponse& reply) {
        if (!reply.ok) return;
        schema::TPlayerChoices& choices = Profile::Client().playerChoices.Edit();
        choices.userNameTakenFrom = source;
        if (makeFavourite) choices.whenPossibleTakeUserNameFrom = source;
      })
      .OnResult(this, [this] { RepaintName(); });
  RepaintName();
}

void SettingsPopup_Account::OnGooglePlay() {
  if (!googlePlayConnected)
    return SocialBinding::LoginAndBind(Source::GooglePlay, [self = Ref(this)](bool) {
      if (self) self->CheckBindings();  // the check that the sign-in caused came before the binding
    });
  googlePlayUnlinkPopupText->text = googlePlayUnlinkText;
  googlePlayUnlinkPopup->SetActive(!googlePlayUnlinkPopup->IsActive());
}

void SettingsPopup_Account::OnUnlinkFacebook() {
  if (!SocialNetworkManager::IsLoggedIn(Source::Facebook)) return;
  WarningPopup::AskPlayer(warningForUnlink.Localized()).Then(this, [this](bool confirmed) {
    const auto user = SocialNetworkManager::CurrentUser(Source::Facebook);
    if (!confirmed || !user) return;
    SocialBinding::FacebookLogout();
    BuildNameRing();
    SetupCustomName();
    server::UnbindSocialNetwork(Source::Facebook, user->id)
        .OnResult([](const schema::TSocNetUnBindResponse& reply) {
          if (reply.ok) SocialBinding::Reconnect();
        });
  });
}

void SettingsPopup_Account::ChangeAccountType() {
  LogInfo("SettingsPopup_Account Change ChangeAccountType");
  Profile::Instance()->profile.playerAge = 0;
  Profile::Client().acceptedAccount = false;
  Profile::Instance()->SaveProfile();
  ScreenController::Instance().UnloadAllScreens();
  LoadingSceneManager::StartLoading(SceneName::Auth);
}

void SettingsPopup_Account::Repaint() {
  facebookButton->facebookConnected = facebookConnected;
  facebookButton->Repaint();
  unlinkFacebook->interactable = facebookConnected;
  googlePlayConnectedState->SetActive(googlePlayConnected);
  RepaintName();
}

void SettingsPopup_Account::RepaintName() {
  const auto caption = std::ranges::find(socnetNames, selectedSocnet, &Data::type);
  if (caption != socnetNames.end()) changeSocnetForNameBtnLabel->text = Localize(caption->name);
  socnetNameApplyBtn->Object().SetActive(UsedSource() != selectedSocnet);
  generatedName->Object().SetActive(selectedSocnet == Source::None);
  nameFromSocnet->Object().SetActive(selectedSocnet != Source::None);
  nameFromSocnet->text = selectedName;
}

}  // namespace zr
