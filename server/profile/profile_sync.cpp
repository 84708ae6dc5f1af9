#include <algorithm>

#include "foundation/settings/network_settings.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "platform/core/system_info.h"
#include "platform/core/time.h"
#include "schema/records.h"
#include "schema/types/cars.h"
#include "schema/types/common.h"
#include "schema/types/economy.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/client_profile_initializer.h"
#include "server/profile/profile.h"
#include "server/profile/profile_save_load.h"
#include "server/profile/server_half.h"

// How the profile's two halves travel: what the server sends, and when the client half is written and uploaded.

namespace zr {

// The game server doesn't know where a player is. The age limit and the question for consent depend on it.
static bool TakeCountryOfDevice(schema::ClientProfile& client) {
  constexpr std::string_view unknownCountry = "ZZ";  // in ISO's list
  const std::string region = SystemInfo::Region();
  if (client.country->isoCode != unknownCountry || region.empty()) return false;
  client.country.Edit().isoCode = region;
  return true;
}

void SetServerHalf(std::shared_ptr<schema::ServerProfile> serverProfile) {
  if (Ref<Profile> profile = Profile::Instance())
    profile->SetServerProfileFromServer(std::move(serverProfile));
}

std::shared_ptr<schema::ServerProfile> WithPartialHalf(const schema::ServerProfile& partial) {
  std::shared_ptr<schema::ServerProfile> whole = schema::Copy(Profile::Server());
  schema::Merge(partial, *whole);
  return whole;
}

void Profile::SetServerProfileFromServer(std::shared_ptr<schema::ServerProfile> serverProfile) {
  if (!serverProfile) return LogError("Try setup serverProfile == null!");
  std::shared_ptr<schema::ServerProfile> old = profile.serverPart;
  profile.serverPart = std::move(serverProfile);
  RebuildData(old);
}

void Profile::SetProfileFromServer(std::shared_ptr<schema::Profile> fromServer) {
  if (!fromServer) return LogInfo("SetProfileFromServer: profileFromServer == null!");
  bool isNewOnServer = profile.clientPart->country->isoCode.empty();
  profile.serverPart = fromServer->serverPart;
  if (fromServer->clientPart && NeedToUseClientProfileFromServer(*fromServer)) {
    LogInfo("ACH: Profile.SetClientProfileFromServerIfNeeded: using server version of client profile!");
    profile.clientPart = fromServer->clientPart;
    Client().profileId = fromServer->id;
    Client().profileWasImported = false;
    _saveLocalRequest = true;
  } else {
    LogInfo(
        "ACH: Profile.SetClientProfileFromServerIfNeeded: server profile is older (keep current profile).");
    _saveRemoteRequest = true;
  }
  ClientProfileInitializer::Initialize(profile);
  if (TakeCountryOfDevice(Client())) _saveLocalRequest = _saveRemoteRequest = true;
  ProfileSaveLoad::CreateVersionAndIdIfNeeded(profile);
  profile.playerTag = fromServer->playerTag;
  profile.id = fromServer->id;
  if (isNewOnServer) StoreClientVersion();
  RebuildData(nullptr);
}

bool Profile::NeedToUseClientProfileFromServer(const schema::Profile& fromServer) const {
  const schema::ClientProfile& own = *profile.clientPart;
  if (own.profileId.empty() || *own.profileId != *fromServer.id || own.country->isoCode.empty()) return true;
  if (own.eraseWasRequested || own.lastSaveTimestamp == 0) return true;
  const schema::ClientProfile& other = *fromServer.clientPart;
  return other.profileWasImported || other.lastSaveTimestamp >= own.lastSaveTimestamp;
}

void Profile::StoreClientVersion() {
  if (!Client().creationClientVersion.empty())
    return LogError("Profile.StoreClientVersion: version in profile is NOT null or empty!");
  Client().creationClientVersion = std::string(Application::version);
  Client().featuresUpdateClientVersion = std::string(Application::version);
  _saveLocalRequest = _saveRemoteRequest = true;
}

// What is done without a connection waits in the file for the next login.
void Profile::SaveProfile() {
  if (!ProfileSaveLoad::wasSync) return;
  _saveLocalRequest = true;
  if (ProfileSaveLoad::savingToServerAllowed) _saveRemoteRequest = true;
}

void Profile::UpdateProfileBeforeSaving() {
  if (Server().fund) {
    int cups = GetCashByType(schema::TCashType::LeagueTrophies);
    schema::Stats& stats = Client().stats.Edit();
    stats.leagueCupsCountRecord = std::max(cups, int(stats.leagueCupsCountRecord));
  }
  // The later stamp wins a synchronisation, so it must not follow a clock that is corrected backwards. Until one has ended,
  // this half only stays newer than what it has uploaded itself: another device may have played since.
  const Ref<NetworkServiceManager> network = NetworkServiceManager::Instance();
  const bool isSynchronised = ProfileSaveLoad::savingToServerAllowed && network && !network->SyncInProgress();
  Client().lastSaveTimestamp =
      std::max(isSynchronised ? UnbiasedTime::ToUnixMiliSeconds() : 0, *Client().lastSaveTimestamp + 1);
}

void Profile::ForceSaveProfileLocally() {
  UpdateProfileBeforeSaving();
  _saveLocalRequest = !ProfileSaveLoad::SaveProfileToFile(profile);
}

void Profile::SetSavingAllowed(bool allowed) {
  if (_saveLocalRequest) ForceSaveProfileLocally();
  _savingAllowed = allowed;
}

void Profile::OnFrame() {
  // An upload that has lost its connection may wait for hours, and the game can be closed meanwhile.
  if (_saveLocalRequest && (_savingAllowed || !ProfileSaveLoad::savingToServerAllowed))
    ForceSaveProfileLocally();
  if (_saveRemoteRequest && _savingAllowed && Time::RealNow() >= _nextUploadClientProfileTime)
    UploadProfile();
}

void Profile::UploadProfile() {
  if (!ProfileSaveLoad::SaveProfileToServer(profile)) return;
  _saveRemoteRequest = false;
  _nextUploadClientProfileTime = Time::RealNow() + NetworkSettings::Instance().UploadSaveTimeDeltaSeconds();
}

void Profile::ForceSaveProfile() {
  ForceSaveProfileLocally();
  StartRoutine(UploadWhenAllowed());
}

Routine Profile::UploadWhenAllowed() {
  while (!ProfileSaveLoad::savingToServerAllowed) co_await NextFrame();
  UploadProfile();
}

void Profile::OnFocusChanged(bool hasFocus) {
  if (hasFocus || !_saveRemoteRequest) return;
  LogInfo("==== SAVE_PROFILE. Pofile.OnApplication lost focus: call force save profile!");
  ForceSaveProfile();
}

}  // namespace zr
