#include "server/profile/profile_save_load.h"

#include <algorithm>
#include <random>
#include <utility>

#include "platform/content/storage.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/records.h"
#include "schema/types/sync.h"
#include "server/calls/account_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/client_profile_initializer.h"
#include "server/profile/profile.h"
#include "server/upward/start_marks.h"

namespace zr {
namespace {

struct SaveFailure {
  bool isTold = false;
};

std::optional<schema::Profile> ReadProfile(std::string_view file) {
  std::optional<std::string> bytes = DataFiles::Read(file);
  if (!bytes) return std::nullopt;
  try {
    return schema::Decode<schema::Profile>(*bytes, schema::Protocol::Binary);
  } catch (const std::exception& error) {
    LogError("{0}: {1}", file, error.what());
    return std::nullopt;
  }
}

// A later stamp keeps what has changed here since the upload began. It is written at once, because after a lost connection
// the server's copy follows in the same frame.
void EndUpload(Profile& owner) {
  owner.SaveProfileOnlyLocal();
  owner.SetSavingAllowed(true);
}

}  // namespace

std::optional<schema::Profile> ProfileSaveLoad::LoadProfile() {
  std::optional<schema::Profile> profile;
  if (DataFiles::Exists(backupFile)) {
    LogError("Found backup file! Replace save to backup");
    // Only a readable backup takes the file's place.
    profile = ReadProfile(backupFile);
    if (profile)
      DataFiles::Rename(backupFile, saveFile);
    else
      DataFiles::Remove(backupFile);
  }
  if (!profile) {
    if (!DataFiles::Exists(saveFile)) return std::nullopt;
    profile = ReadProfile(saveFile);
  }
  if (profile) {
    CreateVersionAndIdIfNeeded(*profile);
  } else {
    LogError("Error during load profile!");
    LogStartEvent("ProfileSaveLoad_LoadProfile_ERROR", true);
  }
  return profile;
}

// A profile that can't be saved is tried again in every frame, and told of once.
bool ProfileSaveLoad::SaveProfileToFile(const schema::Profile& profile) {
  bool isSaved = false;
  std::string reason;
  try {
    isSaved = DataFiles::Write(saveFile, schema::Encode(profile, schema::Protocol::Binary));
  } catch (const std::exception& error) {
    reason = error.what();
  }
  const bool wasTold = std::exchange(WorldState<SaveFailure>().isTold, !isSaved);
  if (isSaved || wasTold) return isSaved;
  LogError("Error during save profile! {0}", reason);
  LogStartEvent("ProfileSaveLoad_SaveProfile_ERROR", true);
  return false;
}

void ProfileSaveLoad::DeleteProfileFile() {
  DataFiles::Remove(saveFile);
  DataFiles::Remove(backupFile);
}

schema::Profile ProfileSaveLoad::CreateProfile() {
  LogInfo("==== SAVE_PROFILE. ProfileSaveLoad.CreateProfile");
  schema::Profile profile{.serverPart = schema::ServerProfile{}};
  ClientProfileInitializer::Initialize(profile);
  CreateVersionAndIdIfNeeded(profile);
  return profile;
}

void ProfileSaveLoad::CreateVersionAndIdIfNeeded(schema::Profile& profile) {
  if (!profile.version) profile.version = schema::ProfileVersion{};
  if (!profile.id.empty()) return;
  schema::Bytes id(16);
  std::random_device random;
  std::ranges::generate(id, std::ref(random));
  profile.id = id;
}

bool ProfileSaveLoad::SaveProfileToServer(schema::Profile& profile, std::function<void()> onComplete) {
  Ref<NetworkServiceManager> network = NetworkServiceManager::Instance();
  if (!network || !savingToServerAllowed) {
    // Asking while the account is in use elsewhere would take it from there again.
    if (network && !network->DisableReconnect()) network->Connect();
    if (onComplete) onComplete();
    return false;
  }
  if (Ref<Profile> owner = Profile::Instance()) owner->SetSavingAllowed(false);
  LogInfo("==== SAVE_PROFILE. ProfileSaveLoad.SaveProfileToServer. Timestamp = {0}",
          *profile.clientPart->lastSaveTimestamp);
  // The profile changes on. After a lost connection, though, the server has to get the very same call again, or it takes it
  // and those before it for new ones: what the player has just bought would be paid for twice.
  const schema::TSaveRequest shared{.clientProfile = profile.clientPart, .version = profile.version};
  server::Save(*schema::Copy(shared))
      .OnResult([](const schema::TSaveResponse& reply) {
        LogInfo("==== SAVE_PROFILE. ProfileSaveLoad.SaveProfileToServer: profile saved to server!");
        Ref<Profile> owner = Profile::Instance();
        if (!owner) return;
        owner->profile.version.Edit().lastPersisted = reply.profileLastPersisted;
        EndUpload(*owner);
      })
      .OnError([] {
        Ref<Profile> owner = Profile::Instance();
        if (owner) EndUpload(*owner);
      })
      .OnComplete([onComplete] {
        if (onComplete) onComplete();
      });
  return true;
}

}  // namespace zr
