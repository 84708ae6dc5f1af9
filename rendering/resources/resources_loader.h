#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/content/resources.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

// A load on its way. It ends in the next frame.
class ResourceRequest : public WaitObject {
 public:
  bool KeepWaiting() override { return !_isDone; }
  bool IsDone() const { return _isDone; }
  float Progress() const { return _isDone ? 1.0f : 0.0f; }
  template <class T>
  std::shared_ptr<T> Asset() const {
    return std::dynamic_pointer_cast<T>(_asset);
  }

 private:
  friend class ResourcesLoader;
  std::shared_ptr<zr::Asset> _asset;
  bool _isDone = false;
};

// Loads by path for whoever needn't know how a picture is stored: a CompressedTexture comes out as its texture.
class ResourcesLoader {
 public:
  static std::shared_ptr<Asset> Load(std::string_view path, const TypeInfo& type);
  template <class T>
  static std::shared_ptr<T> Load(std::string_view path) {
    return std::dynamic_pointer_cast<T>(Load(path, TypeOf<T>()));
  }
  static std::shared_ptr<ResourceRequest> LoadAsync(std::string path, const TypeInfo& type);
  template <class T>
  static std::shared_ptr<ResourceRequest> LoadAsync(std::string_view path) {
    return LoadAsync(std::string(path), TypeOf<T>());
  }
  static void UnloadAsset(const std::shared_ptr<Asset>& asset);
};

}  // namespace zr
