/*
 * Copies glyphs and sprite pictures into a few large pages, so that a drawing can take many of
 * them from one texture. A lookup goes by key; on a miss Find shrinks the sprite and colours its
 * clear pixels before Store packs it, while AddGlyph passes its pixels on as they come. Store
 * tries the open pages in turn, then opens another, and empties the atlas first if there are three
 * already. That raises the generation, which tells holders of older regions to ask again.
 */
#include "platform/canvas/sprites/texture_atlas.h"

#include <stb/stb_rect_pack.h>

#include <algorithm>
#include <cstring>
#include <unordered_map>
#include <vector>

#include "platform/canvas/sprites/sprite.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

namespace {

constexpr int pageSize = 2048, largestShared = 512;
constexpr size_t mostPages = 3;

// Half the size, each pixel the mean of four, where the more opaque ones count more.
std::vector<uint32_t> Halve(const std::vector<uint32_t>& from, int width, int height) {
  int w = width / 2, h = height / 2;
  std::vector<uint32_t> to(static_cast<size_t>(w) * h);
  for (int y = 0; y < h; ++y)
    for (int x = 0; x < w; ++x) {
      const uint32_t* corner = &from[static_cast<size_t>(y) * 2 * width + x * 2];
      uint32_t alpha = 0, sums[3] = {};
      for (uint32_t pixel : {corner[0], corner[1], corner[width], corner[width + 1]}) {
        alpha += pixel >> 24;
        for (int i = 0; i < 3; ++i) sums[i] += (pixel >> (8 * i) & 255) * (pixel >> 24);
      }
      uint32_t mean = ((alpha + 2) / 4) << 24;
      // Weighted by alpha, one opaque red pixel among three clear ones gives full red at alpha 64,
      // not a dark red. A block without any alpha stays 0, which also avoids a division by zero.
      for (int i = 0; i < 3 && alpha > 0; ++i) mean |= ((sums[i] + alpha / 2) / alpha) << (8 * i);
      to[static_cast<size_t>(y) * w + x] = mean;
    }
  return to;
}

// Gives invisible pixels the colour of a visible neighbour: filtering mixes them into the edge.
void BleedColors(std::vector<uint32_t>& pixels, int width, int height) {
  const std::vector<uint32_t> from = pixels;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      uint32_t& pixel = pixels[static_cast<size_t>(y) * width + x];
      if (pixel >> 24) continue;
      // Ends at the first visible neighbour whose colour isn't black. Alpha stays 0, so the pixel
      // remains invisible.
      for (int i = 0; i < 9 && !(pixel & 0xFFFFFF); ++i) {
        int nx = x + i % 3 - 1, ny = y + i / 3 - 1;
        if (nx < 0 || ny < 0 || nx >= width || ny >= height) continue;
        uint32_t neighbour = from[static_cast<size_t>(ny) * width + nx];
        if (neighbour >> 24) pixel = neighbour & 0xFFFFFF;
      }
    }
}

}  // namespace

// Must stay where it is once the packer is set up, because stb keeps pointers into the context and
// the nodes. Held by unique_ptr, pages don't move when their vector grows.
struct TextureAtlas::Page {
  std::shared_ptr<Texture> texture = std::make_shared<Texture>(pageSize, pageSize);
  stbrp_context packer;
  std::vector<stbrp_node> nodes = std::vector<stbrp_node>(pageSize);
  TextureRegion white;
};

struct TextureAtlas::Tables {
  std::vector<std::unique_ptr<Page>> pages;
  std::unordered_map<uint64_t, TextureRegion> glyphs;
  std::unordered_map<uint64_t, TextureRegion> sprites;  // by life and size
};

TextureAtlas::TextureAtlas() : _tables(std::make_unique<Tables>()) {}
TextureAtlas::~TextureAtlas() = default;

TextureAtlas& TextureAtlas::Instance() {
  static TextureAtlas atlas;
  return atlas;
}

// Regions handed out earlier keep their texture alive, but pointers from FindGlyph are dead after
// this.
void TextureAtlas::Clear() {
  *_tables = {};
  ++_generation;
}

// Needs at least one pixel each way. It may call Clear, which drops what was stored before, even
// for the same drawing.
TextureRegion TextureAtlas::Store(int width, int height, std::span<const uint32_t> pixels) {
  // A border that repeats the edge keeps neighbours out of filtered pixels.
  stbrp_rect place{0, width + 2, height + 2, 0, 0, 0};
  Page* page = nullptr;
  for (auto& candidate : _tables->pages)
    if (stbrp_pack_rects(&candidate->packer, &place, 1)) {
      page = candidate.get();
      break;
    }
  if (!page) {
    if (_tables->pages.size() == mostPages) Clear();
    page = _tables->pages.emplace_back(std::make_unique<Page>()).get();
    page->texture->filter = Texture::Filter::Linear;
    page->texture->wrap = Texture::Wrap::Clamp;
    stbrp_init_target(&page->packer, pageSize, pageSize, page->nodes.data(), pageSize);
    stbrp_rect spot{0, 4, 4, 0, 0, 0};
    stbrp_pack_rects(&page->packer, &spot, 1);
    for (int y = 0; y < 4; ++y)
      std::fill_n(&page->texture->pixels[static_cast<size_t>(spot.y + y) * pageSize + spot.x], 4, 0xFFFFFFFF);
    page->texture->Changed(spot.x, spot.y, 4, 4);
    // A single point in the middle of the 4 x 4 spot, so that linear filtering finds white on each
    // side of it.
    page->white = {page->texture, {(spot.x + 2.0f) / pageSize, (spot.y + 2.0f) / pageSize, 0, 0}};
    stbrp_pack_rects(&page->packer, &place, 1);
  }
  Texture& texture = *page->texture;
  // Rows -1 and `height` are the border: for a height of 3 the source rows are 0, 0, 1, 2, 2.
  for (int y = -1; y <= height; ++y) {
    const uint32_t* from = &pixels[static_cast<size_t>(std::clamp(y, 0, height - 1)) * width];
    uint32_t* to = &texture.pixels[static_cast<size_t>(place.y + 1 + y) * pageSize + place.x];
    to[0] = from[0];
    std::memcpy(to + 1, from, static_cast<size_t>(width) * 4);
    to[width + 1] = from[width - 1];
  }
  texture.Changed(place.x, place.y, place.w, place.h);
  return {page->texture,
          {(place.x + 1.0f) / pageSize, (place.y + 1.0f) / pageSize, static_cast<float>(width) / pageSize,
           static_cast<float>(height) / pageSize}};
}

// Halves the picture while it stays at least as wide as it is shown and 4 pixels high: 256 x 256
// shown 60 wide is stored as 64 x 64. What is still above 512 on a side, or has no pixels to copy,
// is drawn from its own texture.
TextureRegion TextureAtlas::Find(const Sprite& sprite, float width) {
  int w = sprite.Width(), h = sprite.Height(), level = 0;
  if (w == 0 || h == 0 || sprite.texture->pixels.empty()) return {sprite.texture, {0, 0, 1, 1}};
  while (level < 6 && (w >> (level + 1)) >= width && (h >> (level + 1)) >= 4) ++level;
  if ((w >> level) > largestShared || (h >> level) > largestShared) return {sprite.texture, {0, 0, 1, 1}};

  const LifeId life = sprite.texture->Life();
  // The level is at most 6 and fits the three lowest bits, so one sprite can be stored in several
  // sizes.
  uint64_t key = static_cast<uint64_t>(life.slot) << 32 | life.generation << 3 | static_cast<uint32_t>(level);
  if (auto found = _tables->sprites.find(key); found != _tables->sprites.end()) return found->second;
  std::vector<uint32_t> pixels = sprite.texture->pixels;
  for (; level > 0; --level, w /= 2, h /= 2) pixels = Halve(pixels, w, h);
  BleedColors(pixels, w, h);
  TextureRegion region = Store(w, h, pixels);
  return _tables->sprites[key] = region;
}

const TextureRegion* TextureAtlas::FindGlyph(uint64_t key) const {
  auto found = _tables->glyphs.find(key);
  return found == _tables->glyphs.end() ? nullptr : &found->second;
}

TextureRegion TextureAtlas::AddGlyph(uint64_t key, int width, int height, std::span<const uint32_t> pixels) {
  TextureRegion region = Store(width, height, pixels);
  return _tables->glyphs[key] = region;
}

TextureRegion TextureAtlas::White(const std::shared_ptr<Texture>& current) {
  if (_tables->pages.empty()) {
    const uint32_t spot = 0xFFFFFFFF;
    // Stored only to open a page, which brings its white spot along.
    Store(1, 1, {&spot, 1});
  }
  for (auto& page : _tables->pages)
    if (page->texture == current) return page->white;
  return _tables->pages.front()->white;
}

}  // namespace zr
