#include "rendering/resources/resources_loader.h"

#include <algorithm>

namespace zr {

namespace {

std::vector<PackedTexture*>& LivePackedTextures() {
  static std::vector<PackedTexture*> live;
  return live;
}

}  // namespace

PackedTexture::PackedTexture() { LivePackedTextures().push_back(this); }
PackedTexture::~PackedTexture() { std::erase(LivePackedTextures(), this); }

bool PackedTexture::Unload(const Texture& texture) {
  for (PackedTexture* packed : LivePackedTextures())
    if (packed->_texture.get() == &texture) {
      packed->_texture = nullptr;
      return true;
    }
  return false;
}

std::shared_ptr<Asset> ResourcesLoader::Load(std::string_view path, const TypeInfo& type) {
  // Packed pictures are settings files beside which no plain picture stands.
  const std::string file(path);
  bool isPacked = &type == &TypeOf<Texture>() && !Resources::Exists(file + ".png") &&
                  !Resources::Exists(file + ".jpg") && Resources::Exists(file + ".json");
  std::shared_ptr<Asset> asset = Resources::Load(path, isPacked ? TypeOf<PackedTexture>() : type);
  if (auto packed = std::dynamic_pointer_cast<PackedTexture>(asset)) return packed->GetTexture();
  return asset;
}

void ResourcesLoader::UnloadAsset(const std::shared_ptr<Asset>& asset) {
  // Everything else goes with its last holder.
  if (auto texture = std::dynamic_pointer_cast<Texture>(asset)) PackedTexture::Unload(*texture);
}

}  // namespace zr
