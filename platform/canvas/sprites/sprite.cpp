/*
 * Makes sprites from encoded pictures, registers the loader for .png and .jpg, and finds the
 * sprites that texts name in their tags.
 */
#include "platform/canvas/sprites/sprite.h"

#include <map>
#include <stdexcept>

#include "platform/content/pictures.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

template struct Registered<Sprite>;

namespace {

std::shared_ptr<Asset> LoadSprite(std::string_view bytes) {
  std::shared_ptr<Texture> texture = Texture::Decode(bytes);
  // Throwing keeps a sprite without a texture from being made of bytes that can't be decoded.
  if (!texture) throw std::runtime_error("not a picture");
  texture->filter = Texture::Filter::Linear;
  // Clamping keeps the linear filter from mixing in the opposite edge at the border.
  texture->wrap = Texture::Wrap::Clamp;
  return std::make_shared<Sprite>(texture);
}

[[maybe_unused]] const bool loadsSprites = Pictures::AddType(TypeOf<Sprite>()) &&
                                           Resources::AddLoader<Sprite>(".png", &LoadSprite) &&
                                           Resources::AddLoader<Sprite>(".jpg", &LoadSprite);

}  // namespace

void Sprite::Describe(FieldTable& table) {
  table.Field("texture", &Sprite::texture);
  table.Field("border", &Sprite::border);
}

Sprite::Sprite(std::shared_ptr<Texture> texture, Vec4 border) : texture(std::move(texture)), border(border) {}

int Sprite::Width() const { return texture ? texture->Width() : 0; }
int Sprite::Height() const { return texture ? texture->Height() : 0; }

std::shared_ptr<Sprite> FindTextSprite(std::string_view atlas, std::string_view name) {
  // Texts ask again with every layout; a sprite lives as long as a text shows it.
  static std::map<std::string, std::weak_ptr<Sprite>> known;
  // An empty atlas name falls back to the default folder: "star" becomes
  // "atlases/Atlas_for_tags/star".
  std::string path =
      "atlases/" + std::string(atlas.empty() ? "Atlas_for_tags" : atlas) + "/" + std::string(name);
  std::weak_ptr<Sprite>& place = known[path];
  std::shared_ptr<Sprite> sprite = place.lock();
  // `sprite` owns the result until it is returned, as the map holds only a weak reference. If
  // nothing was loaded, the entry stays empty and the next call tries again.
  if (!sprite) place = sprite = Resources::Load<Sprite>(path);
  return sprite;
}

}  // namespace zr
