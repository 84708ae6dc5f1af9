#pragma once

#include <string>
#include <vector>

#include "platform/content/resources.h"

namespace zr {

// The optional objects of a track scene: props, gates, pick-ups. Each race definition names those that it keeps.
struct SceneStuffing {
  // Shows the scene's objects that the race names and destroys the others.
  static void SetupStuffing(const std::vector<std::string>& raceStuffing,
                            const std::vector<Ref<SceneObject>>& sceneStuffing);
};

// The names that each scene offers, for those who write race definitions.
class SceneStuffingStorageAsset : public Asset {
 public:
  struct StorageData {
    std::string sceneName;
    std::vector<std::string> stuffingOptions;
    static void Describe(FieldTable& table);
  };
  std::vector<StorageData> data;
  static void Describe(FieldTable& table);
};

}  // namespace zr
