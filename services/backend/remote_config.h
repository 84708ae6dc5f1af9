#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "foundation/time/unbiased_time.h"
#include "services/backend/backend_suite.h"

namespace zr {

// Fetches the remote settings and keeps a snapshot of them. Nobody waits for a fetch: a request hands out what earlier
// fetches have brought.
class RemoteConfig : public SingletonWhileEnabled<RemoteConfig> {
 public:
  struct Config {
    TextValues parameters;
    std::optional<std::string> Get(const std::string& key) const;
    // The keys that begin with the prefix, in any letter case, and have a value.
    std::vector<std::string> GetList(std::string_view prefix) const;
  };

  static inline Notification<> onUpdateConfig;  // with every request

  // Starts a fetch, then raises onUpdateConfig and calls back, both inside this call.
  static void UpdateRemoteConfig(const std::function<void(const Config&)>& callback = {});
  void UpdateRemoteConfigOnDevice();  // only starts a fetch
  static Config Snapshot();           // empty before the first fetch and without the component

  DateTime LastTimeUpdate() const { return _lastTimeUpdate; }
  bool UsedCache() const { return _usedCache; }  // the last activation changed nothing

  void OnStarted() override;

 private:
  void FetchComplete(const BackendSuite::Fetch& fetch);
  void DataActivated(bool changed);

  Config _config;
  DateTime _lastTimeUpdate;
  bool _usedCache = false;
};

}  // namespace zr
