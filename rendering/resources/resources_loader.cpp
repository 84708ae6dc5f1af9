#include "rendering/resources/resources_loader.h"

#include "rendering/resources/compressed_texture.h"

namespace zr {

std::shared_ptr<Asset> ResourcesLoader::Load(std::string_view path, const TypeInfo& type) {
  std::shared_ptr<Asset> asset = Resources::Load(path, type);
  const auto compressed = std::dynamic_pointer_cast<CompressedTexture>(asset);
  return compressed && &type == &TypeOf<Texture>() ? CompressedTexture::TextureOf(compressed) : asset;
}

void ResourcesLoader::UnloadAsset(const std::shared_ptr<Asset>& asset) {
  // Everything else goes with its last holder.
  CompressedTexture::Unload(dynamic_cast<const Texture*>(asset.get()));
}

}  // namespace zr
