#pragma once

#include <memory>
#include <string_view>

#include "platform/content/resources.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

// Loads by path for whoever needn't know how a picture is stored: a CompressedTexture comes out as its texture.
class ResourcesLoader {
 public:
  static std::shared_ptr<Asset> Load(std::string_view path, const TypeInfo& type);
  template <class T>
  static std::shared_ptr<T> Load(std::string_view path) {
    return std::dynamic_pointer_cast<T>(Load(path, TypeOf<T>()));
  }
  static void UnloadAsset(const std::shared_ptr<Asset>& asset);
};

}  // namespace zr
