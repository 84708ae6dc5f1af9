#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/canvas/text/font.h"
#include "platform/canvas/text/label.h"
#include "platform/maths/maths.h"

namespace zr {

// "#RGB", "#RRGGBB", "#RRGGBBAA" or the name of a common colour.
std::optional<Color> ParseColor(std::string_view text);

// A label's text cut into lines and glyphs. Canvas units, x from the left, y from the first line's top, downwards
// negative.
class TextLayout {
 public:
  struct Style {
    const Font* font = nullptr;
    float size = 0;
    std::optional<Color> color;
    float alpha = 1;
    bool bold = false, italic = false, underline = false, strike = false, noBreak = false;
    int link = -1;
  };
  struct Glyph {
    const FontFace* face = nullptr;  // null: a sprite, or a blank
    std::shared_ptr<Sprite> sprite;
    uint32_t glyph = 0;
    uint32_t cluster = 0;  // byte in the plain text
    int style = 0;
    Vec2 place;  // pen on the base line
    float advance = 0;
  };
  struct Line {
    size_t begin = 0, end = 0;  // glyphs
    float width = 0, top = 0, base = 0, bottom = 0;
  };

  // `area`: a width below 0 breaks no lines, a height below 0 cuts nothing.
  TextLayout(const Label& label, Vec2 area);

  const std::string& PlainText() const { return _text; }
  const std::vector<Style>& Styles() const { return _styles; }
  const std::vector<Glyph>& Glyphs() const { return _glyphs; }
  const std::vector<Line>& Lines() const { return _lines; }
  const std::vector<std::string>& Links() const { return _links; }
  Vec2 Size() const { return _size; }
  float FontSize() const { return _fontSize; }
  // x of the line's start when it is aligned in an area.
  static float AlignedX(const Line& line, Anchor alignment, float width);

 private:
  struct Piece {  // of the plain text, in one style
    size_t begin, end;
    int style;
    std::shared_ptr<Sprite> sprite;
  };
  void Parse(const Label& label);
  bool ReadTag(const Label& label, std::string_view tag, std::vector<Style>& open);
  void Lay(const Label& label, float size, Vec2 area);
  void Shape(float scale);
  void Break(const Label& label, float width);
  void Shorten(const Label& label, Vec2 area);
  void ShortenLine(Line& line, Label::Overflow overflow, float width);

  std::string _text;
  std::vector<Piece> _pieces;
  std::vector<Style> _styles;
  std::vector<std::string> _links;
  std::vector<Glyph> _glyphs;
  std::vector<Line> _lines;
  Vec2 _size;
  float _fontSize = 0;
};

}  // namespace zr
