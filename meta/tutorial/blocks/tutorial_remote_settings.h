#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "meta/tutorial/tutorial_block_type.h"

namespace zr::schema {
struct TTutorialSettings;
}

namespace zr {

// What the configuration says about one block.
struct RemoteSettings {
  int priority = 1;  // the lower number starts first
  bool isEnabled = true;
  std::vector<DynamicTutorialBlockType> requiredCompleteBlocks;

  static const RemoteSettings& Default();
};

class IDynamicTutorialRemoteSettingsService {
 public:
  virtual ~IDynamicTutorialRemoteSettingsService() = default;
  virtual const RemoteSettings& GetRemoteSettings(DynamicTutorialBlockType block) const = 0;
};

// Answers with a block's first row whose range of versions holds the running program's, or with the defaults.
class DynamicTutorialRemoteSettingsService : public IDynamicTutorialRemoteSettingsService {
 public:
  explicit DynamicTutorialRemoteSettingsService(
      const std::vector<std::shared_ptr<schema::TTutorialSettings>>& rows);
  const RemoteSettings& GetRemoteSettings(DynamicTutorialBlockType block) const override;

 private:
  using Version = std::optional<std::vector<int>>;  // two to four numbers; none for an unreadable text

  struct RemoteSettingsWithVersion {
    Version minVersion, maxVersion;  // both inclusive
    RemoteSettings settings;

    bool IsValid() const { return minVersion && maxVersion && minVersion <= maxVersion; }
    bool IsActualVersion() const;
  };

  struct BlockSettings {
    DynamicTutorialBlockType block;
    std::vector<RemoteSettingsWithVersion> settings;
    mutable bool hasWarned = false;  // the question comes in every frame

    void AddSettingsFromPrefab(const schema::TTutorialSettings& row);
  };

  std::vector<BlockSettings> _settings;
};

}  // namespace zr
