/*
 * Loads the bundles of a scene one by one and keeps their templates by id until the scene's
 * resources are cleared. The settings and the switch for obstacles belong to the world's state,
 * whereas the notification is shared. LoadSceneBundlesAsync fills the map that GetObject reads and
 * then announces the id, so a listener finds the template already there.
 */
#include "rendering/baking/stripping_settings.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/json.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"

namespace zr {

template struct Registered<StrippingSettings>;

namespace {

constexpr std::string_view bundleFolder = "Bundles/";
constexpr std::string_view bundleError = "Something is wrong with bundle '{0}'";

struct Stripping {
  bool shouldLoadObstacles = false;
  std::shared_ptr<StrippingSettings> settings;
};

std::optional<Json> ReadBundle(std::string_view path) {
  if (!path.starts_with(bundleFolder)) return {};
  return Json::Parse(Resources::ReadFile(path).value_or(""));
}
// Initialising this constant is what registers the reader before any bundle is asked for.
[[maybe_unused]] const bool readsBundles = Resources::AddTemplateMaker(&ReadBundle);

// Turns a parsing error into null, so one damaged bundle doesn't end the loading of those after
// it.
Ref<SceneObject> LoadBundle(const std::string& path) {
  try {
    return Resources::LoadTemplate(path);
  } catch (const JsonError& error) {
    LogWarning("content/{0}: {1}", path, error.what());
    return {};
  }
}

const auto bundlesEndWithTheScene =
    LoadingSceneManager::onClearStaticResources.AddForever(&StrippingSettings::UnloadAll);

}  // namespace

bool StrippingSettings::ShouldLoadObstacles() { return WorldState<Stripping>().shouldLoadObstacles; }
void StrippingSettings::SetShouldLoadObstacles(bool load) {
  WorldState<Stripping>().shouldLoadObstacles = load;
}

StrippingSettings* StrippingSettings::GetInstance() {
  std::shared_ptr<StrippingSettings>& settings = WorldState<Stripping>().settings;
  // Kept after the first success; a failed load is tried again, and reported again, at the next
  // call.
  if (!settings) settings = Resources::Load<StrippingSettings>("SceneStrippingSettings");
  if (!settings) LogError("there's no instance of Scene Stripping Settings");
  return settings.get();
}

void StrippingSettings::OnRestored() {
  for (const Item& item : _items) _sceneBundles[item.scene].push_back(item);
}

Ref<SceneObject> StrippingSettings::GetObject(const std::string& id) {
  const StrippingSettings* settings = GetInstance();
  // Null stands both for an item that isn't loaded and for one whose file is missing.
  return settings && settings->_loadedItems.contains(id) ? settings->_loadedItems.at(id) : nullptr;
}

// Takes the name by value, because the routine outlives the call that started it.
Routine StrippingSettings::LoadSceneBundlesAsync(std::string scene) {
  StrippingSettings* settings = ShouldLoadObstacles() ? GetInstance() : nullptr;
  if (!settings) co_return;
  auto& loaded = settings->_loadedItems;
  for (const Item& item : settings->_sceneBundles[scene]) {
    if (loaded.contains(item.id)) continue;
    const std::string path = std::string(bundleFolder) + item.BundlePath();
    if (!Resources::Exists(path)) {
      // The null entry counts as loaded, so a missing file is reported once and nobody is
      // notified. A damaged one gets no entry and is tried again next time.
      loaded[item.id] = nullptr;
      LogError(bundleError, item.id);
      continue;
    }
    co_await NextFrame();
    // The item counts as loaded only now, so that a routine which is stopped while it waits leaves it to the next one.
    if (const Ref<SceneObject> content = LoadBundle(path))
      loaded[item.id] = content;
    else
      LogError(bundleError, item.id);
    onBundleLoaded.SafetyInvoke(item.id);
  }
}

void StrippingSettings::UnloadAll() {
  // Reads the state directly, as GetInstance would load the settings just to find nothing to
  // unload.
  StrippingSettings* settings = WorldState<Stripping>().settings.get();
  if (!settings) return;
  // The map is emptied first, so GetObject no longer hands out a template while they are being
  // destroyed.
  for (const auto& [id, content] : std::exchange(settings->_loadedItems, {})) DestroyNow(content);
}

void StrippingSettings::Item::Describe(FieldTable& table) {
  table.Field("ID", &Item::id).Field("Scene", &Item::scene);
}

}  // namespace zr
