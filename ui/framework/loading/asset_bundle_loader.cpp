/*
 * Reads at most one file a frame from two queues, prefetching only while no required name is left.
 * Require fills its queue and resets the progress, Work drains it and sets the done flag, and each
 * LoadingOperation just polls that flag on the one instance, so an older operation also waits for
 * a newer requirement. An instance enabled while another is registered doesn't start Work.
 */
#include "ui/framework/loading/asset_bundle_loader.h"

#include <algorithm>
#include <optional>

#include "platform/content/storage.h"
#include "platform/core/log.h"

namespace zr {

template struct Registered<AssetBundleLoader>;

namespace {

std::string TakeFirst(std::vector<std::string>& queue) {
  std::string name = std::move(queue.front());
  queue.erase(queue.begin());
  return name;
}

std::optional<std::string> ReadBundle(const std::string& name) try {
  return DataFiles::Read("AssetBundles/" + name);
} catch (const std::invalid_argument&) {
  return std::nullopt;
}

constexpr const char* missing = "there is no such file";

}  // namespace

std::shared_ptr<AssetBundleLoader::LoadingOperation> AssetBundleLoader::Require(
    std::vector<std::string> names) {
  _requireQueue = std::move(names);
  // The erase in the test does two jobs: with A and B loaded and B and C required, A is dropped, B
  // is kept and leaves the queue, and only C is read.
  std::erase_if(_bundles,
                [this](const AssetBundle& bundle) { return std::erase(_requireQueue, bundle.name) == 0; });
  for (const std::string& name : _requireQueue) std::erase(_prefetchQueue, name);
  _error.clear();
  _bundlesToLoad = static_cast<int>(_requireQueue.size());
  _isDone = _requireQueue.empty();
  _progress = _isDone ? 1 : 0;
  return std::make_shared<LoadingOperation>();
}

void AssetBundleLoader::OnEnabled() {
  if (_instance) {
    LogError("Only 1 instance of AssetBundleLoader is allowed");
    return;
  }
  _instance = this;
  StartRoutine(Work());
}

void AssetBundleLoader::OnDisabled() {
  if (_instance.Get() == this) _instance = {};
}

Routine AssetBundleLoader::Work() {
  for (;; co_await NextFrame()) {
    if (!_requireQueue.empty()) {
      std::string name = TakeFirst(_requireQueue);
      auto bytes = ReadBundle(name);
      if (bytes) {
        _bundles.push_back({name, std::move(*bytes)});
        LogInfo("Asset bundle '{0}' loaded successfully", name);
        // With 4 to load and 3 left this is 1 - 3/4 = 0.25.
        _progress = 1 - static_cast<float>(_requireQueue.size()) / static_cast<float>(_bundlesToLoad);
      } else {
        // One failure ends the whole requirement: the other names are dropped and it still counts
        // as done with progress 1, so callers must look at Error().
        _error = missing;
        _requireQueue.clear();
        LogError("Asset bundle '{0}' load error: {1}", name, _error);
      }
      if (_requireQueue.empty()) _progress = 1, _isDone = true;
    } else if (!_prefetchQueue.empty()) {
      std::string name = TakeFirst(_prefetchQueue);
      if (ReadBundle(name))
        LogInfo("Asset bundle '{0}' prefetched successfully", name);
      else
        LogWarning("Asset bundle '{0}' prefetch error: {1}", name, missing);
    }
  }
}

}  // namespace zr
