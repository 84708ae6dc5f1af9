#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "schema/enumerations/settings.h"

namespace zr::schema {
struct TSplitTest;
}

namespace zr {

// Reads the player's audiences and split group from the remote settings. The server's configuration tells which
// features each split group has. Until the first update of the settings there is no group, and no feature is active.
class RemoteABTesting : public SingletonWhileEnabled<RemoteABTesting> {
 public:
  std::string prefixForAudiences = "Group";       // of the settings' keys that are audiences
  std::string splitGroupName = "SplitTestGroup";  // the key of the split group
  std::string defaultGroupName = "Default";

  // Starts a refresh of the settings and calls back at once, with the audiences that are known so far.
  static void UpdateAndGetAudiences(const std::function<void(const std::vector<std::string>&)>& callback);
  static bool IsSplitFeatureActive(schema::FeatureTest feature);

  const std::vector<std::string>& Audiences() const { return _audiences; }
  const std::optional<std::string>& SplitGroup() const { return _splitGroup; }
  std::string SplitTestForGroup() const;  // "None" when the group has no test
  static std::vector<std::string> GetAllSplitGroups();
  // The group's record, or else that of the default group; null when there is neither.
  std::shared_ptr<schema::TSplitTest> GetSplitPrefab(const std::string& group) const;
  void UpdateSplitTest();
  const std::optional<std::string>& TokenID() const { return _tokenID; }  // of this installation

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  void OnUpdateConfig();
  void GetTokenAsync();

  std::vector<std::string> _audiences;
  std::optional<std::string> _splitGroup, _tokenID;
  std::shared_ptr<schema::TSplitTest> _groupPrefab;
};

}  // namespace zr
