#pragma once

#include <string>

#include "platform/scene/object.h"

namespace zr {

class CarController;

// Names a car template, which is loaded when it is first needed.
class CarControllerRef {
 public:
  explicit CarControllerRef(std::string resourcesPath) : _resourcesPath(std::move(resourcesPath)) {}

  Ref<CarController> Prefab() const;  // none for an empty path, and with an error for one that loads nothing
  std::string Name() const;
  void Unload() const;
  static void UnloadAll();

 private:
  std::string _resourcesPath;
};

}  // namespace zr
