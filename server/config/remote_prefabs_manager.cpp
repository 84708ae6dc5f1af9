/*
 * Loads the configuration, replaces it and answers questions about it. At the start it is decoded
 * from the cached file if that can be read, else from the shipped copy; later SetClientConfig puts
 * the server's in its place and rewrites the file. Both ways invoke onPrefabsUpdated, through
 * which the localization rows are passed on. The preferences beside the file hold its timestamp,
 * revision and version, so they have to change together with it. The static getters read whatever
 * is current through Prefabs().
 */
#include "server/config/remote_prefabs_manager.h"

#include "foundation/localization/localization.h"
#include "foundation/settings/network_settings.h"
#include "foundation/text/text.h"
#include "platform/content/storage.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "schema/records.h"
#include "schema/types/cars.h"
#include "schema/types/common.h"
#include "schema/types/prefabs.h"

namespace zr {

template struct Registered<RemotePrefabsManager>;

namespace {

constexpr std::string_view cacheFile = "Prefabs_v2.bin";

// The preferences that name the configuration in the cache file. Another version of the game asks for the whole
// configuration again.
std::string CacheKey(std::string_view name) { return std::string(name) + std::string(Application::version); }
std::string TimestampKey() { return CacheKey("ConfigLastPersisted"); }
std::string RevisionKey() { return CacheKey("ConfigRevision"); }
std::string VersionKey() { return CacheKey("ConfigVersion"); }

// The first row with the key decides, and a row without a value counts as missing. The pointer
// reaches into the current configuration, so it mustn't be kept past a replacement.
const std::string* FindCustomSetting(std::string_view key) {
  for (const auto& setting : RemotePrefabsManager::Prefabs().customSettings)
    if (setting->key == key) return setting->value.IsSet() ? &*setting->value : nullptr;
  return nullptr;
}

}  // namespace

const schema::Prefabs& RemotePrefabsManager::Prefabs() {
  static const schema::Prefabs none;
  return _instance && _instance->_clientConfig.prefabs ? *_instance->_clientConfig.prefabs : none;
}

void RemotePrefabsManager::LateInit() {
  // Added before anything is loaded, because LoadPrefabs already invokes the notification and the
  // texts of the first configuration would be missed.
  onPrefabsUpdated.Add(this, [] { LocaleContainer::SetServerRows(Prefabs().localization); });
  SingletonDontdestroy::LateInit();
  if (LoadFromCachedPrefabs()) return;
  std::optional<std::string> shipped = Resources::ReadFile("prefabs/prefabs.bin");
  LogInfo("Loading saved build local prefabs: {0} bt...", shipped ? shipped->size() : 0);
  if (!shipped || !LoadPrefabs(*shipped, 0)) LogError("The game has no configuration");
}

bool RemotePrefabsManager::LoadFromCachedPrefabs() {
  if (!NetworkSettings::Instance().loadPrefabsFromServer) return false;
  std::optional<std::string> bytes = DataFiles::Read(cacheFile);
  if (!bytes) return false;
  int64_t timestamp = ParseInteger(Preferences::GetText(TimestampKey())).value_or(0);
  LogInfo("Loading cached local prefabs: {0} bt, last persisted: {1}...", bytes->size(), timestamp);
  if (!LoadPrefabs(*bytes, timestamp)) return false;
  const std::string version = Preferences::GetText(VersionKey());
  // Restored only after the bytes were decoded: otherwise the shipped copy, which is tried next,
  // would carry the revision and version of a file that couldn't be read.
  _clientConfig.version = Preferences::GetText(RevisionKey());
  _clientConfig.id = schema::Bytes(version.begin(), version.end());
  return true;
}

// Damaged bytes leave nothing behind.
bool RemotePrefabsManager::LoadPrefabs(std::string_view bytes, int64_t timestamp) {
  if (bytes.empty()) return false;
  // Decoded into a new object, so that an exception halfway leaves the current configuration as it
  // was and holders of old records see no change in them.
  auto prefabs = std::make_shared<schema::Prefabs>();
  try {
    schema::Decode(bytes, *prefabs);
  } catch (const std::exception& error) {
    LogError("The configuration can't be read: {0}", error.what());
    return false;
  }
  _clientConfig.prefabs = prefabs;
  _clientConfig.lastPersisted = timestamp;
  LogInfo("Set local prefabs: {0} bt, last persisted: {1}.", bytes.size(), timestamp);
  onPrefabsUpdated.SafetyInvoke();
  return true;
}

// The config must carry prefabs, because UpdateCachedPrefabs encodes them at once. If the file
// can't be written, the new configuration still takes effect for this run.
void RemotePrefabsManager::SetClientConfig(schema::TClientConfig config) {
  _clientConfig = std::move(config);
  UpdateCachedPrefabs();
  onPrefabsUpdated.SafetyInvoke();
}

void RemotePrefabsManager::UpdateCachedPrefabs() {
  std::string bytes = schema::Encode(*_clientConfig.prefabs);
  // Without a timestamp the server sends everything: right for whatever file an interrupted write leaves.
  Preferences::Remove(TimestampKey());
  if (!DataFiles::Write(cacheFile, bytes)) return LogError("The configuration can't be kept");
  // Set only after the file is written, so that all three describe what it holds.
  Preferences::Set(TimestampKey(), std::to_string(_clientConfig.lastPersisted));
  Preferences::Set(RevisionKey(), ConfigRevision());
  Preferences::Set(VersionKey(), ConfigVersion());
  Preferences::Save();
  LogInfo("Save cached local prefabs: {0} bt, last persisted: {1} ", bytes.size(),
          *_clientConfig.lastPersisted);
}

std::shared_ptr<schema::UpgradeParameterSettings> RemotePrefabsManager::GetUpgradeParameters(
    schema::UpgradeParameter parameter) {
  for (const auto& settings : Prefabs().upgradeParametersBase)
    if (settings->parameter == parameter) return settings;
  return nullptr;
}

std::string RemotePrefabsManager::GetCustomSetting(std::string_view key, std::string_view otherwise) {
  const std::string* value = FindCustomSetting(key);
  return value ? *value : std::string(otherwise);
}

int RemotePrefabsManager::GetCustomSettingInt(std::string_view key) {
  return ParseInt(GetCustomSetting(key)).value_or(0);
}

float RemotePrefabsManager::GetCustomSettingFloat(std::string_view key) {
  return float(ParseNumber(GetCustomSetting(key)).value_or(0));
}

DateTime RemotePrefabsManager::GetCustomSettingDate(std::string_view key) {
  std::vector<std::string_view> fields;
  const std::string* value = FindCustomSetting(key);
  if (value) fields = Split(*value, ".");
  std::vector<int> numbers;
  for (std::string_view field : fields) numbers.push_back(ParseInt(field).value_or(0));
  // The order is day, month, year. A field that isn't a number became 0, which date.ok() refuses
  // as a day or month, just as it refuses day 31 in month 4. A missing key gives the present
  // without an error in the log.
  if (numbers.size() == 3) {
    std::chrono::year_month_day date{std::chrono::year(numbers[2]), std::chrono::month(unsigned(numbers[1])),
                                     std::chrono::day(unsigned(numbers[0]))};
    if (date.ok()) return std::chrono::sys_days(date);
  }
  if (value) LogError("{0} is no date: {1}", key, *value);
  return UnbiasedTime::Now();
}

}  // namespace zr
