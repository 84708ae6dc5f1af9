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

// Shared textures that collect glyphs and small sprites as they are shown. When they are full they are cleared, and
// whatever is still on screen is added again by the next rebuild.
class TextureAtlas {
 public:
  static TextureAtlas& Instance();

  // `width` is how many pixels the sprite will cover: large pictures are stored as small as they are shown.
  TextureRegion Find(const Sprite& sprite, float width);
  const TextureRegion* FindGlyph(uint64_t key) const;
  // Rows from the bottom up.
  TextureRegion AddGlyph(uint64_t key, int width, int height, std::span<const uint32_t> pixels);
  // Returns a white region, on the given texture if that is one of the atlas, so that the current draw call can
  // continue.
  TextureRegion White(const std::shared_ptr<Texture>& current);

  // For when most of what it holds will not be shown again, as after a change of scenes.
  void Clear();

  // Incremented when the atlas is cleared; older drawings are out of date.
  uint32_t Generation() const { return _generation; }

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
