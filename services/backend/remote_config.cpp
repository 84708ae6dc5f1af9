/*
 * Runs a chain of two steps, fetch and then activate, and replaces _config as a whole at the end
 * of it. OnStarted queues the first request until the back-end is initialised; later ones come
 * through UpdateRemoteConfig. A fetch whose status is not Success ends the chain with a log line
 * and leaves the earlier settings in place.
 */
#include "services/backend/remote_config.h"

#include "foundation/text/text.h"
#include "platform/core/log.h"
#include "services/backend/backend_initializer.h"

namespace zr {

std::optional<std::string> RemoteConfig::Config::Get(const std::string& key) const {
  const std::string* value = parameters.Find(key);
  return value ? std::optional(*value) : std::nullopt;
}

std::vector<std::string> RemoteConfig::Config::GetList(std::string_view prefix) const {
  std::vector<std::string> keys;
  // The keys come back in their own letter case, so they can be passed to Get. Get also finds keys
  // with an empty value, which are skipped here.
  for (const auto& [key, value] : parameters)
    if (!value.empty() && ToLower(key).starts_with(ToLower(prefix))) keys.push_back(key);
  return keys;
}

RemoteConfig::Config RemoteConfig::Snapshot() { return Instance() ? Instance()->_config : Config(); }

void RemoteConfig::OnStarted() {
  BackendInitializer::RunAfterInit(this, [] { UpdateRemoteConfig(); });
}

void RemoteConfig::UpdateRemoteConfig(const std::function<void(const Config&)>& callback) {
  if (const Ref<RemoteConfig> self = Instance())
    self->UpdateRemoteConfigOnDevice();
  else
    LogError("RemoteConfig was not found!");
  // Runs without the component too, so a caller gets its callback in either case.
  onUpdateConfig.SafetyInvoke();
  if (callback) callback(Snapshot());
}

void RemoteConfig::UpdateRemoteConfigOnDevice() {
  Outside<BackendSuite>::Get().FetchSettings().Then(this,
                                                    [this](const auto& fetch) { FetchComplete(fetch); });
}

void RemoteConfig::FetchComplete(const BackendSuite::Fetch& fetch) {
  // This switch just logs. Whether the chain goes on depends on the status below, not on the
  // outcome.
  switch (fetch.outcome) {
    case BackendSuite::Outcome::Cancelled: LogInfo("RemoteConfig: Fetch is cancelled"); break;
    case BackendSuite::Outcome::Faulted: LogInfo("RemoteConfig: Fetch encountered an error"); break;
    case BackendSuite::Outcome::Completed: LogInfo("RemoteConfig: Fetch completed succesfully"); break;
  }
  using enum BackendSuite::Fetch::Status;
  switch (fetch.status) {
    case Throttled: return LogError("RemoteConfig: Fetch throttled until {0}", fetch.throttledUntil);
    case Failed: return LogError("RemoteConfig: Fetch failed for unknown reason");
    case Pending: return LogError("RemoteConfig: Latest Fetch call still pending.");
    case Success:
      Outside<BackendSuite>::Get().ActivateSettings().Then(this,
                                                           [this](bool changed) { DataActivated(changed); });
  }
}

void RemoteConfig::DataActivated(bool changed) {
  _usedCache = !changed;
  LogInfo("RemoteConfig: {0}", changed ? "update data" : "use cache");
  _lastTimeUpdate = UnbiasedTime::Now();
  // Read even when nothing changed: _config is empty in a new component, so its first activation
  // has to fill it either way.
  _config = {Outside<BackendSuite>::Get().AllSettings()};
  LogInfo("RemoteConfig: loaded RemoteConfig!");
}

template struct Registered<RemoteConfig>;

}  // namespace zr
