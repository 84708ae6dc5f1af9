#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/canvas/sprites/texture_atlas.h"
#include "platform/maths/maths.h"

namespace zr {

// One font file. Lengths are shares of the font size.
class FontFace {
 public:
  // Looked for in content/ui/fonts/, then in the system's font folders; none when it is missing everywhere.
  static std::shared_ptr<FontFace> Load(const std::string& file);
  ~FontFace();

  float Ascent() const { return _ascent; }
  float Descent() const { return _descent; }  // positive
  float LineHeight() const { return _lineHeight; }
  bool Has(uint32_t codepoint) const;
  uint32_t GlyphNamed(const std::string& name) const;  // 0 when the font has none of that name
  bool IsColored() const;                              // its glyphs are pictures in their own colours

  struct Shaped {
    uint32_t glyph;
    uint32_t cluster;  // byte in the text
    Vec2 offset;
    float advance;
  };
  // Appends the glyphs of text[begin, end) in visual order.
  void Shape(std::string_view text, size_t begin, size_t end, std::vector<Shaped>& glyphs) const;

  // A glyph as a picture, rows from the bottom up. Coloured glyphs have no outline.
  struct Drawn {
    int width = 0, height = 0;
    Vec2 offset;                   // pixels from the pen to the lower left corner
    std::vector<uint32_t> pixels;  // 0xAABBGGRR; white unless the font is coloured
  };
  Drawn Draw(uint32_t glyph, int pixels, float outline = 0) const;

  struct Bitmap {
    TextureRegion region;
    Vec2 offset;  // pixels from the pen to the lower left corner
    Vec2 size;    // pixels; zero for blanks
  };
  // Returns the glyph's bitmap at a height in pixels, grown by an outline. It is rasterised into the atlas on first
  // use.
  Bitmap Glyph(uint32_t glyph, int pixels, float outline = 0) const;

 private:
  FontFace() = default;
  Drawn DrawColored(uint32_t glyph, int pixels) const;
  struct Handles;
  std::unique_ptr<Handles> _handles;
  uint32_t _id = 0;
  float _ascent = 0.9f, _descent = 0.25f, _lineHeight = 1.2f;
};

// A font as the game names it: its file, the fallbacks for missing characters, and its bold variant.
struct Font {
  std::vector<std::shared_ptr<FontFace>> faces;  // never empty
  std::string bold;
  float scale = 1;  // evens out how large fonts look at the same size
  float rise = 0;   // moves the glyphs up, as a share of the size

  // By its name in content/ui/fonts.json; an unknown name gives the first font there.
  static const Font& Find(std::string_view name);
};

}  // namespace zr
