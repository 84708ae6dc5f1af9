#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/startup/singletons.h"
#include "foundation/time/unbiased_time.h"
#include "schema/enumerations/cars.h"
#include "schema/types/sync.h"

namespace zr::schema {
struct UpgradeParameterSettings;
}

namespace zr {

// Holds the game's configuration: cars, shop, leagues, events, texts and much more. It comes from the game server and is
// kept in a file; until there is one, a copy that ships with the game serves. Records of an old configuration stay valid
// for who holds them.
class RemotePrefabsManager : public SingletonDontdestroy<RemotePrefabsManager> {
 public:
  static inline Notification<> onPrefabsUpdated;  // loaded, replaced or confirmed

  static const schema::Prefabs& Prefabs();  // an empty one before there is any
  const schema::TClientConfig& ClientConfig() const { return _clientConfig; }
  void SetClientConfig(schema::TClientConfig config);  // from the server: replaces everything, also the file
  void Sync() { onPrefabsUpdated.SafetyInvoke(); }     // the server had nothing newer
  std::string ConfigRevision() const { return _clientConfig.version; }
  std::string ConfigVersion() const { return {_clientConfig.id->begin(), _clientConfig.id->end()}; }

  static std::shared_ptr<schema::UpgradeParameterSettings> GetUpgradeParameters(
      schema::UpgradeParameter parameter);

  // Free settings by key. Numbers are 0 when missing or damaged, dates (dd.MM.yyyy) the present.
  static std::string GetCustomSetting(std::string_view key, std::string_view otherwise = {});
  static int GetCustomSettingInt(std::string_view key);
  static float GetCustomSettingFloat(std::string_view key);
  static DateTime GetCustomSettingDate(std::string_view key);

  void LateInit() override;

 private:
  bool LoadFromCachedPrefabs();
  bool LoadPrefabs(std::string_view bytes, int64_t timestamp);
  void UpdateCachedPrefabs();

  schema::TClientConfig _clientConfig;
};

}  // namespace zr
