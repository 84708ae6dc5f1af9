/*
 * Loads go through Resources, and a CompressedTexture is swapped for its rebuilt texture when the
 * caller asked for exactly Texture.
 */
#include "rendering/resources/resources_loader.h"

#include "platform/scene/world.h"
#include "rendering/resources/compressed_texture.h"

namespace zr {

std::shared_ptr<Asset> ResourcesLoader::Load(std::string_view path, const TypeInfo& type) {
  std::shared_ptr<Asset> asset = Resources::Load(path, type);
  const auto compressed = std::dynamic_pointer_cast<CompressedTexture>(asset);
  // Types are compared by address, so a request for CompressedTexture itself gets the stored
  // asset.
  return compressed && &type == &TypeOf<Texture>() ? CompressedTexture::TextureOf(compressed) : asset;
}

std::shared_ptr<ResourceRequest> ResourcesLoader::LoadAsync(std::string path, const TypeInfo& type) {
  auto request = std::make_shared<ResourceRequest>();
  World::Post([request, path = std::move(path), &type] {
    // The asset is set before the flag, and a failed load ends as done with null.
    request->_asset = Load(path, type);
    request->_isDone = true;
  });
  return request;
}

void ResourcesLoader::UnloadAsset(const std::shared_ptr<Asset>& asset) {
  // Everything else goes with its last holder.
  CompressedTexture::Unload(dynamic_cast<const Texture*>(asset.get()));
}

}  // namespace zr
