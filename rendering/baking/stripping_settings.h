#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/content/resources.h"
#include "platform/core/notification.h"

namespace zr {

// Which optional content has been cut out of the scenes, so that weak devices can do without it:
// content/SceneStrippingSettings.json. Each item is a template in a file of its own, content/Bundles/<ID>.bundle. A race
// loads the bundles of its scene, and the SceneStripper that stands in for an item then replaces itself by it.
class StrippingSettings : public Asset {
 public:
  struct Item {
    std::string id;
    std::string scene;
    std::string BundlePath() const { return id + ".bundle"; }
    static void Describe(FieldTable& table);
  };

  // Set from the device's memory at the start, and then by the quality profile.
  static bool ShouldLoadObstacles();
  static void SetShouldLoadObstacles(bool load);
  // Also for one that turned out damaged.
  static inline Notification<const std::string& /*id*/> onBundleLoaded;

  static StrippingSettings* GetInstance();                   // null, with an error, when the file is missing
  static Ref<SceneObject> GetObject(const std::string& id);  // the template of a loaded item
  static Routine LoadSceneBundlesAsync(std::string scene);   // a frame for each that isn't loaded yet
  static void UnloadAll();

  void OnRestored() override;
  static void Describe(FieldTable& table) { table.Field("_items", &StrippingSettings::_items); }

 private:
  std::vector<Item> _items;
  std::map<std::string, std::vector<Item>> _sceneBundles;
  std::map<std::string, Ref<SceneObject>> _loadedItems;  // by id; null if its file is missing
};

}  // namespace zr
