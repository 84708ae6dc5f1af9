/*
 * Paints framed words into the pixels of a texture when it is restored. For each sign it fills the
 * box and frame, turns the text into glyphs of one font face, and blends these over the
 * background. Places of letters are reckoned in letter sizes from the middle of the sign, and
 * become pixels only when they are stamped.
 */
#include "graphics/scenery/sign_sheet.h"

#include <algorithm>

#include "platform/canvas/text/font.h"
#include "platform/drawing/meshes/mesh.h"

namespace zr {

template struct Registered<SignSheet>;

namespace {

struct Letter {
  const FontFace* face;
  FontFace::Shaped shaped;
};

// All of the text comes from the first face that has every letter of it.
std::vector<Letter> LettersOf(const std::string& text) {
  std::vector<Letter> letters;
  for (const std::shared_ptr<FontFace>& face : Font::Find("Strong").faces) {
    std::vector<FontFace::Shaped> glyphs;
    face->Shape(text, 0, text.size(), glyphs);
    // Glyph 0 stands for a letter that the font lacks, and one is enough to reject the face. If no
    // face is left, the list stays empty and the sign shows only its frame.
    if (std::ranges::count(glyphs, 0u, &FontFace::Shaped::glyph) > 0) continue;
    for (const FontFace::Shaped& glyph : glyphs) letters.push_back({face.get(), glyph});
    break;
  }
  return letters;
}

void Stamp(Texture& sheet, const FontFace::Drawn& glyph, Vec2 pen, const Color& color) {
  for (int y = 0; y < glyph.height; ++y) {
    for (int x = 0; x < glyph.width; ++x) {
      const int column = RoundToInt(pen.x + glyph.offset.x) + x, row = RoundToInt(pen.y + glyph.offset.y) + y;
      if (column < 0 || column >= sheet.Width() || row < 0 || row >= sheet.Height()) continue;
      uint32_t& pixel = sheet.pixels[static_cast<size_t>(row * sheet.Width() + column)];
      // Only the opacity of the glyph counts; the colour comes from the sign. Soft edges thus mix
      // with the background painted before.
      const float cover = UnpackColor(glyph.pixels[static_cast<size_t>(y * glyph.width + x)]).a;
      pixel = PackColor(Lerp(UnpackColor(pixel), color, cover));
    }
  }
}

}  // namespace

void SignSheet::Fill(const Rect& box, const Color& color) {
  // The upper borders are left out, so boxes that touch share no pixels. Clamping keeps a region
  // that reaches over the sheet from writing outside it.
  for (int y = std::max(RoundToInt(box.y), 0); y < std::min(RoundToInt(box.Top()), Height()); ++y)
    for (int x = std::max(RoundToInt(box.x), 0); x < std::min(RoundToInt(box.Right()), Width()); ++x)
      pixels[static_cast<size_t>(y * Width() + x)] = PackColor(color);
}

void SignSheet::Paint(const Sign& sign) {
  constexpr float filled = 0.8f;            // share of the sign that the text may take
  constexpr float middleHeight = 0.36f;     // of a letter above its base line, as a share of its size
  constexpr float frame = 3, boldness = 1;  // pixels
  const Vec2 sheet{static_cast<float>(Width()), static_cast<float>(Height())};
  const Rect box{sign.region.x * sheet.x, sign.region.y * sheet.y, sign.region.width * sheet.x,
                 sign.region.height * sheet.y};
  // Each fill covers the inner part of the last, which leaves a ring 3 pixels wide, 3 pixels from
  // the edge.
  for (float inset : {0.0f, frame, 2 * frame})
    Fill({box.x + inset, box.y + inset, box.width - 2 * inset, box.height - 2 * inset},
         inset == frame ? sign.color : sign.background);

  const bool runsDown = box.height > box.width;
  const std::vector<Letter> letters = LettersOf(sign.text);
  float length = 0;  // in letter sizes
  for (const Letter& letter : letters) length += runsDown ? 1 : letter.shaped.advance;
  // The text has to fit both ways: on 200 by 50 pixels a length of 5 gives 0.8 * min(50, 40) = 32.
  // For an empty text the division gives infinity, and the shorter side decides.
  const float size =
      filled * std::min(std::min(box.width, box.height), std::max(box.width, box.height) / length);
  float along = -length / 2;
  for (const auto& [face, shaped] : letters) {
    // Downwards, three letters start with along = -1.5, so their base lines lie at 0.64, -0.36 and
    // -1.36 letter sizes from the middle.
    const Vec2 pen =
        runsDown ? Vec2{-shaped.advance / 2, -along - 0.5f - middleHeight} : Vec2{along, -middleHeight};
    Stamp(*this, face->Draw(shaped.glyph, RoundToInt(size), boldness), box.Center() + pen * size, sign.color);
    along += runsDown ? 1 : shaped.advance;
  }
}

void SignSheet::OnRestored() {
  // Fill and Stamp index the pixels by the sheet's size, so this comes before the first sign.
  // Where signs overlap, the later one covers the earlier.
  Resize(Width(), Height());
  for (const Sign& sign : _signs) Paint(sign);
  Changed();
}

void SignSheet::Sign::Describe(FieldTable& table) {
  table.Field("text", &Sign::text).Field("region", &Sign::region);
  table.Field("color", &Sign::color).Field("background", &Sign::background);
}

void SignSheet::Describe(FieldTable& table) {
  Texture::Describe(table);
  table.Field("signs", &SignSheet::_signs);
}

}  // namespace zr
