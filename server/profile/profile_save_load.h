#pragma once

#include <atomic>
#include <functional>
#include <optional>

#include "schema/types/profile.h"

namespace zr {

// The profile on this device, in one file, and its way to the server. A write that is interrupted at any moment leaves
// the old or the new state, in the file or its backup.
class ProfileSaveLoad {
 public:
  static std::optional<schema::Profile> LoadProfile();  // none: no file, or a damaged one, which is logged
  static bool SaveProfileToFile(const schema::Profile& profile);
  static void DeleteProfileFile();

  static schema::Profile CreateProfile();
  static void CreateVersionAndIdIfNeeded(schema::Profile& profile);

  // Uploads the client half; `onComplete` runs whatever comes of it. False when nothing was sent: the connection isn't
  // synchronised, and is asked for.
  static bool SaveProfileToServer(schema::Profile& profile, std::function<void()> onComplete = {});

  static inline bool wasSync = false;  // once in this process
  // From each synchronisation to the next lost connection; cleared on the network's thread.
  static inline std::atomic<bool> savingToServerAllowed = false;

  static constexpr std::string_view saveFile = "SaveDataV31.bin";
  static constexpr std::string_view backupFile = "SaveDataV31.bin.backup";
};

}  // namespace zr
