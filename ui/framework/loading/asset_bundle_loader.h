#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

// A file of assets from the data folder.
struct AssetBundle {
  std::string name, bytes;
};

// Loads bundles that are needed, one after the other, then warms up those that will be. One in the program.
class AssetBundleLoader : public Component {
 public:
  static void Describe(FieldTable&) {}
  static Ref<AssetBundleLoader> Instance() { return _instance; }

  // Waits until everything required is there, or something has failed.
  class LoadingOperation : public WaitObject {
   public:
    bool KeepWaiting() override { return Instance() && !Instance()->_isDone; }
  };

  void Prefetch(std::vector<std::string> names) { _prefetchQueue = std::move(names); }
  // Bundles that aren't named are dropped; what was taken from them stays.
  std::shared_ptr<LoadingOperation> Require(std::vector<std::string> names);

  const std::vector<AssetBundle>& Bundles() const { return _bundles; }
  float Progress() const { return _progress; }  // 0..1 of the current requirement
  bool IsDone() const { return _isDone; }
  const std::string& Error() const { return _error; }

  void OnCreated() override { Object().SurviveSceneLoads(); }
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine Work();
  static inline Ref<AssetBundleLoader> _instance;
  std::vector<AssetBundle> _bundles;
  std::vector<std::string> _prefetchQueue, _requireQueue;
  int _bundlesToLoad = 0;
  float _progress = 0;
  bool _isDone = false;
  std::string _error;
};

}  // namespace zr
