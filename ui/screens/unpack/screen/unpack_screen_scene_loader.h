#pragma once

#include <functional>
#include <string>

#include "ui/screens/unpack/gift/gift_manager.h"

namespace zr {

// Makes a fresh unboxing scene for each box or car. When the scene is missing, the completion is called at once.
class UnpackScreenSceneLoader {
 public:
  void SetupOpenCarBox(schema::CarBaseId car, const std::string& resource, GiftManager::Callbacks callbacks);
  void SetupMaterialBox(const std::string& resource,
                        std::function<void()> onComplete);  // when the box breaks open
  void CleanUp();
  bool HasScene() const { return _unpackingInstance != nullptr; }

 private:
  bool StartScene(const std::string& resource, std::function<void(GiftManager&)> setUp);

  Ref<SceneObject> _unpackingInstance;
};

}  // namespace zr
