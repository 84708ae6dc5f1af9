#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/content/resources.h"

namespace zr {

// A load on its way. It ends in the next frame.
class ResourceRequest : public WaitObject {
 public:
  static std::shared_ptr<ResourceRequest> Start(std::string path, const TypeInfo& type);
  bool KeepWaiting() override { return !_isDone; }
  bool IsDone() const { return _isDone; }
  float Progress() const { return _isDone ? 1.0f : 0.0f; }
  template <class T>
  std::shared_ptr<T> Asset() const {
    return std::dynamic_pointer_cast<T>(_asset);
  }

 private:
  std::shared_ptr<zr::Asset> _asset;
  bool _isDone = false;
};

// Typed loads for the interface and for cars, by path. What isn't there reads as none.
class ResourcesManager {
 public:
  template <class T>
  static std::shared_ptr<T> LoadUI(std::string_view path) {
    return Resources::Load<T>(path);
  }
  template <class T>
  static std::shared_ptr<T> LoadCar(std::string_view path) {
    return Resources::Load<T>(path);
  }
  template <class T>
  static std::shared_ptr<ResourceRequest> LoadAsyncUI(std::string_view path) {
    return ResourceRequest::Start(std::string(path), TypeOf<T>());
  }
  template <class T>
  static std::shared_ptr<ResourceRequest> LoadCarAsync(std::string_view path) {
    return LoadAsyncUI<T>(path);
  }
  static void UnloadAllCars() {}

  // content/ui/screens/<name>, in the theme's colours.
  static Ref<SceneObject> LoadTemplate(std::string_view name);
};

}  // namespace zr
