#pragma once

#include <memory>
#include <string_view>

#include "rendering/resources/resources_loader.h"

namespace zr {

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
    return ResourcesLoader::LoadAsync<T>(path);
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
