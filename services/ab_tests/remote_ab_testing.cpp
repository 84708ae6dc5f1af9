/*
 * Turns the remote settings into a list of audiences and a split group, then looks up that group's
 * record in the server's configuration to gate features. OnUpdateConfig does this on each update
 * and caches the record. A change of the server's configuration therefore reaches the feature
 * checks only when UpdateSplitTest runs again.
 */
#include "services/ab_tests/remote_ab_testing.h"

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "server/config/remote_prefabs_manager.h"
#include "services/backend/backend_initializer.h"
#include "services/backend/remote_config.h"

namespace zr {

void RemoteABTesting::OnStarted() {
  BackendInitializer::RunAfterInit(this, [this] { GetTokenAsync(); });
  RemoteConfig::onUpdateConfig.Add(this, &RemoteABTesting::OnUpdateConfig);
}

// The token is a secret, so the log only tells that it has come.
void RemoteABTesting::GetTokenAsync() {
  Outside<BackendSuite>::Get().GetInstallationToken().Then(this, [this](const std::string& token) {
    _tokenID = token;
    LogInfo("RemoteABTesting: Instance ID Token received");
  });
}

void RemoteABTesting::OnUpdateConfig() {
  const RemoteConfig::Config config = RemoteConfig::Snapshot();
  _audiences = config.GetList(prefixForAudiences);
  const std::string rawGroup = config.Get(splitGroupName).value_or("");
  // A missing and an empty value both become the default group. The raw value is kept for the log,
  // which shows the two side by side.
  _splitGroup = rawGroup.empty() ? defaultGroupName : rawGroup;
  UpdateSplitTest();
  LogInfo("RemoteABTesting: user is in audiences = {0}, split group: {1} = {2}", Join(_audiences, ", "),
          rawGroup, *_splitGroup);
}

void RemoteABTesting::UpdateAndGetAudiences(
    const std::function<void(const std::vector<std::string>&)>& callback) {
  if (!Instance()) return callback({});
  // The lambda holds the callback by reference, so it has to run before UpdateRemoteConfig
  // returns.
  RemoteConfig::UpdateRemoteConfig([&](const RemoteConfig::Config&) { callback(Instance()->_audiences); });
}

void RemoteABTesting::UpdateSplitTest() { _groupPrefab = GetSplitPrefab(_splitGroup.value_or("")); }

std::shared_ptr<schema::TSplitTest> RemoteABTesting::GetSplitPrefab(const std::string& group) const {
  // The names form the outer loop so that an exact match wins wherever it stands. With the records
  // Default and Vip, the group Vip passes over Default and finds its own; an unknown group finds
  // Default in the second round.
  for (const std::string& wanted : {group, defaultGroupName})
    for (const auto& test : RemotePrefabsManager::Prefabs().splitTests)
      if (test->group == wanted) return test;
  return nullptr;
}

bool RemoteABTesting::IsSplitFeatureActive(schema::FeatureTest feature) {
  if (!Instance() || !Instance()->_groupPrefab) return false;
  const std::vector<schema::FeatureTest>& features = Instance()->_groupPrefab->features;
  // A record that lists All switches every feature on.
  return Contains(features, feature) || Contains(features, schema::FeatureTest::All);
}

std::string RemoteABTesting::SplitTestForGroup() const { return _groupPrefab ? *_groupPrefab->id : "None"; }

std::vector<std::string> RemoteABTesting::GetAllSplitGroups() {
  std::vector<std::string> groups;
  for (const auto& test : RemotePrefabsManager::Prefabs().splitTests) groups.push_back(test->group);
  return groups;
}

void RemoteABTesting::Describe(FieldTable& table) {
  table.Field("prefixForAudiences", &RemoteABTesting::prefixForAudiences)
      .Field("splitGroupName", &RemoteABTesting::splitGroupName)
      .Field("defaultGroupName", &RemoteABTesting::defaultGroupName);
}
template struct Registered<RemoteABTesting>;

}  // namespace zr
