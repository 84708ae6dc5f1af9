#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "platform/maths/maths.h"

namespace zr {

class Sprite;
class Texture;

// A part of a texture, in shares from its lower left.
struct TextureRegion {
  std::shared_ptr<Texture> texture;
  Rect uv;
};

// Shared textures that gather glyphs and small sprites as they are shown. When they run full, all of it starts anew:
// what is still on screen comes back with the next drawing.
class TextureAtlas {
 public:
  static TextureAtlas& Instance();

  // `width` is how many pixels the sprite will cover: large pictures are stored as small as they are shown.
  TextureRegion Find(const Sprite& sprite, float width);
  const TextureRegion* FindGlyph(uint64_t key) const;
  // Rows from the bottom up.
  TextureRegion AddGlyph(uint64_t key, int width, int height, std::span<const uint32_t> pixels);
  // A white spot, on the given texture where that is a shared one, so that the draw call can go on.
  TextureRegion White(const std::shared_ptr<Texture>& current);

  uint32_t Generation() const { return _generation; }  // drawings of an older one are out of date

 private:
  TextureAtlas();
  ~TextureAtlas();
  struct Page;
  struct Tables;
  TextureRegion Store(int width, int height, std::span<const uint32_t> pixels);

  std::unique_ptr<Tables> _tables;
  uint32_t _generation = 0;
};

}  // namespace zr
