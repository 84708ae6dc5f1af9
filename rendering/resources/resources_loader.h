#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "platform/content/resources.h"
#include "platform/drawing/texture.h"

namespace zr {

// An asset that holds a picture in a packed form and unpacks it when it is first asked for.
class PackedTexture : public Asset {
 public:
  PackedTexture();
  ~PackedTexture() override;

  const std::shared_ptr<Texture>& GetTexture() {
    if (!_texture) _texture = Unpack();
    return _texture;
  }
  // Lets go of the unpacked picture that some packed texture made; false when none did.
  static bool Unload(const Texture& texture);

 protected:
  virtual std::shared_ptr<Texture> Unpack() = 0;

 private:
  std::shared_ptr<Texture> _texture;
};

// Loads by path for whoever needn't know how a picture is stored: a packed one comes out unpacked.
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
