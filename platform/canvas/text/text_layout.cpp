/*
 * Turns a label's text into styled, positioned glyphs grouped in lines. Parsing runs once and
 * splits the text into pieces that refer to styles by index. Laying out shapes the pieces into
 * glyphs, breaks them into lines and places them, and can be repeated at other sizes until the
 * text fits. Shortening comes last, because it changes the finished lines. The first line starts
 * at y 0 and later ones lie below it at negative heights.
 */
#include "platform/canvas/text/text_layout.h"

#include <utf8/checked.h>

#include <algorithm>
#include <utility>

#include "platform/canvas/sprites/sprite.h"
#include "platform/core/format.h"

namespace zr {

namespace {

// The next character; a byte that begins no valid UTF-8 sequence reads as a question mark.
uint32_t NextCharacter(std::string_view text, size_t& at) {
  auto next = text.begin() + at;
  try {
    const uint32_t character = utf8::next(next, text.end());
    at = next - text.begin();
    return character;
  } catch (const utf8::exception&) {
    // One byte forward, so broken text still comes to an end.
    at++;
    return '?';
  }
}

// Kana, Chinese characters and Hangul, among others: a line may break before them without a space.
bool IsIdeograph(uint32_t c) {
  return (c >= 0x3000 && c < 0xD800) || (c >= 0xF900 && c < 0xFB00) || c >= 0x20000;
}

std::string_view Unquoted(std::string_view value) {
  if (value.size() >= 2 && (value.front() == '"' || value.front() == '\'') && value.back() == value.front())
    return value.substr(1, value.size() - 2);
  return value;
}

// The name must stand at the start or after a space and be followed by an equals sign, so it isn't
// found inside a longer word. A quoted value may hold spaces; without its closing quote it runs to
// the end of the tag. An unquoted one ends at a space.
std::string_view Attribute(std::string_view tag, std::string_view name) {
  for (size_t at = tag.find(name); at != std::string_view::npos; at = tag.find(name, at + 1)) {
    size_t value = at + name.size();
    if ((at > 0 && tag[at - 1] != ' ') || value >= tag.size() || tag[value] != '=') continue;
    std::string_view rest = tag.substr(value + 1);
    if (!rest.empty() && rest.front() == '"')
      return rest.substr(1, std::max<size_t>(rest.find('"', 1), 1) - 1);
    return rest.substr(0, rest.find(' '));
  }
  return {};
}

}  // namespace

std::optional<Color> ParseColor(std::string_view text) {
  text = Unquoted(text);
  static constexpr std::pair<std::string_view, uint32_t> names[] = {
      {"white", 0xFFFFFFFF}, {"black", 0x000000FF},  {"red", 0xFF0000FF},    {"green", 0x008000FF},
      {"blue", 0x0000FFFF},  {"yellow", 0xFFFF00FF}, {"orange", 0xFFA500FF}, {"purple", 0x800080FF},
      {"grey", 0x808080FF},  {"gray", 0x808080FF},   {"cyan", 0x00FFFFFF},   {"lime", 0x00FF00FF}};
  uint32_t value = 0;
  if (!text.empty() && text.front() == '#') {
    text.remove_prefix(1);
    if (text.size() != 3 && text.size() != 6 && text.size() != 8) return std::nullopt;
    for (char c : text) {
      // Setting bit 32 makes capital letters small, so both cases share one range.
      int digit = c >= '0' && c <= '9'                 ? c - '0'
                  : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10
                                                       : -1;
      if (digit < 0) return std::nullopt;
      value = value << 4 | static_cast<uint32_t>(digit);
      // Short colours double each digit: #F80 becomes FF8800, and then FF8800FF with the full
      // alpha added below.
      if (text.size() == 3) value = value << 4 | static_cast<uint32_t>(digit);
    }
    if (text.size() != 8) value = value << 8 | 0xFF;
  } else {
    auto found =
        std::find_if(std::begin(names), std::end(names), [&](auto& entry) { return entry.first == text; });
    if (found == std::end(names)) return std::nullopt;
    value = found->second;
  }
  auto part = [value](int shift) { return static_cast<float>(value >> shift & 255) / 255; };
  return Color{part(24), part(16), part(8), part(0)};
}

std::string EscapeRichText(std::string_view text) {
  // A blank of no width after "<" keeps it from opening a tag.
  std::string escaped;
  // ReadTag then meets a name that begins with the blank and refuses it, so the "<" shows as text.
  for (char c : text) {
    escaped += c;
    if (c == '<') escaped += "\xE2\x80\x8B";
  }
  return escaped;
}

TextLayout::TextLayout(const Label& label, Vec2 area) {
  Parse(label);
  float size = label.fontSize;
  Lay(label, size, area);
  // Half a unit of slack absorbs rounding.
  auto fits = [&] { return _size.x <= area.x + 0.5f && (area.y < 0 || _size.y <= area.y + 0.5f); };
  // Halves the range between the smallest size, taken as fitting, and the full size: from 16 and
  // 32 it tries 24, then 20 or 28, until they are at most 0.5 apart. The last size tried may have
  // been too large, so the text is laid out once more with the low end. If nothing fits, that is
  // the smallest size.
  if (label.smallestSize > 0 && label.smallestSize < size && area.x >= 0 && !fits()) {
    float low = label.smallestSize;
    while (size - low > 0.5f) {
      float middle = (low + size) / 2;
      Lay(label, middle, area);
      (fits() ? low : size) = middle;
    }
    Lay(label, low, area);
  }
  if (label.overflow != Label::Overflow::Overflow) Shorten(label, area);
}

void TextLayout::Parse(const Label& label) {
  Style base;
  base.font = &Font::Find(label.font);
  base.size = 1;
  std::vector<Style> open = {base};
  // Styles are only ever added, so indices in the pieces stay valid, and the last one is the
  // current style.
  _styles = {base};
  std::string_view text = label.text;
  auto append = [&](std::string_view part) {
    if (part.empty()) return;
    // Text goes on in the last piece while the style stays the same, so a refused tag doesn't
    // split a run for shaping.
    if (_pieces.empty() || _pieces.back().style != static_cast<int>(_styles.size()) - 1 ||
        _pieces.back().sprite)
      _pieces.push_back({_text.size(), _text.size(), static_cast<int>(_styles.size()) - 1, nullptr});
    _text += part;
    _pieces.back().end = _text.size();
  };
  for (size_t at = 0; at < text.size();) {
    size_t tag = label.richText ? text.find('<', at) : std::string_view::npos;
    size_t close = tag == std::string_view::npos ? tag : text.find('>', tag);
    if (close == std::string_view::npos) {
      append(text.substr(at));
      break;
    }
    append(text.substr(at, tag - at));
    if (ReadTag(label, text.substr(tag + 1, close - tag - 1), open)) {
      at = close + 1;
    } else {
      // Only the "<" becomes text and reading goes on right behind it. In "a < b <b>x</b>" the
      // first bracket pairs with the wrong ">", is refused, and the real tag is still found.
      append(text.substr(tag, 1));
      at = tag + 1;
    }
  }
}

// Every opening tag keeps the style to come back to; a closing tag returns to it.
bool TextLayout::ReadTag(const Label& label, std::string_view tag, std::vector<Style>& open) {
  auto use = [&](const Style& style) { _styles.push_back(style); };
  if (!tag.empty() && tag.front() == '/') {
    static constexpr std::string_view known[] = {"color", "size", "b",     "i",    "u",
                                                 "s",     "font", "alpha", "nobr", "link"};
    if (std::find(std::begin(known), std::end(known), tag.substr(1)) == std::end(known)) return false;
    // Closes the innermost tag whatever its name, and the base style always remains, so surplus
    // closing tags do no harm.
    if (open.size() > 1) open.pop_back();
    use(open.back());
    return true;
  }
  std::string_view name = tag.substr(0, tag.find_first_of("= "));
  std::string_view value = Attribute(tag, name);
  Style style = open.back();
  if (name == "br") {
    _pieces.push_back({_text.size(), _text.size() + 1, static_cast<int>(_styles.size()) - 1, nullptr});
    _text += '\n';
    return true;
  }
  if (name == "sprite") {
    std::string_view spriteName = Attribute(tag, "name");
    if (spriteName.empty()) return false;
    Style tinted = style;
    std::string_view tint = Attribute(tag, "color");
    // Sprites start out white rather than in the colour of the text, which keeps their own
    // colours; an unreadable tint counts as white too.
    tinted.color = tint.empty() ? Color{1, 1, 1, 1} : ParseColor(tint).value_or(Color{1, 1, 1, 1});
    use(tinted);
    auto sprite = FindTextSprite(value, spriteName);
    // The length 3 is that of the placeholder's bytes in UTF-8.
    _pieces.push_back({_text.size(), _text.size() + 3, static_cast<int>(_styles.size()) - 1, sprite});
    _text += "\xEF\xBF\xBC";  // stands for an object inside a text
    // Puts the former style back on top, so the tint doesn't reach the text that follows.
    use(style);
    return true;
  }
  if (name == "color" || (!tag.empty() && tag.front() == '#')) {
    auto color = ParseColor(name == "color" ? value : tag);
    if (!color) return false;
    style.color = color;
  } else if (name == "alpha") {
    // Skips a leading "#" and borrows the colour parser: both "#80" and "80" become "#00000080",
    // an alpha of about 0.5.
    auto color = ParseColor("#000000" + std::string(value.substr(!value.empty() && value.front() == '#')));
    if (!color) return false;
    style.alpha = color->a;
  } else if (name == "size") {
    bool share = !value.empty() && value.back() == '%';
    auto number = ParseNumber(share ? value.substr(0, value.size() - 1) : value);
    // The label's size is a divisor below, so zero is refused.
    if (!number || *number <= 0 || label.fontSize <= 0) return false;
    // Kept as a share of the label's size: 48 in a label of 32 gives 1.5, and 50% gives 0.5.
    // Tagged text therefore shrinks along with the rest. Shares don't multiply with an enclosing
    // size tag.
    style.size = static_cast<float>(share ? *number / 100 : *number / label.fontSize);
  } else if (name == "font") {
    style.font = &Font::Find(value);
  } else if (tag == "b") {
    style.bold = true;
    // Bold letters come from another font; without one the style is only marked.
    if (!style.font->bold.empty()) style.font = &Font::Find(style.font->bold);
  } else if (tag == "i") {
    style.italic = true;
  } else if (tag == "u") {
    style.underline = true;
  } else if (tag == "s") {
    style.strike = true;
  } else if (tag == "nobr") {
    style.noBreak = true;
  } else if (name == "link") {
    style.link = static_cast<int>(_links.size());
    _links.emplace_back(value);
  } else {
    return false;
  }
  open.push_back(style);
  use(style);
  return true;
}

void TextLayout::Lay(const Label& label, float size, Vec2 area) {
  _fontSize = size;
  Shape(size);
  // Marks without an advance get no spacing, so they stay with their letter. Shape makes the
  // glyphs anew, so the spacing doesn't add up over repeated calls.
  for (Glyph& glyph : _glyphs) glyph.advance += glyph.advance > 0 ? label.letterSpacing : 0;
  Break(label, label.wrap ? area.x : -1);
}

void TextLayout::Shape(float scale) {
  _glyphs.clear();
  std::vector<FontFace::Shaped> shaped;
  for (const Piece& piece : _pieces) {
    const Style& style = _styles[piece.style];
    float size = style.size * scale * style.font->scale;
    // A sprite that wasn't found is known by its placeholder, which must not reach a font.
    if (piece.sprite || _text.compare(piece.begin, piece.end - piece.begin, "\xEF\xBF\xBC") == 0) {
      Glyph glyph;
      glyph.sprite = piece.sprite;
      glyph.cluster = static_cast<uint32_t>(piece.begin);
      glyph.style = piece.style;
      if (piece.sprite && piece.sprite->Height() > 0)
        glyph.advance = size * 1.15f * static_cast<float>(piece.sprite->Width()) /
                        static_cast<float>(piece.sprite->Height());
      _glyphs.push_back(glyph);
      continue;
    }
    // Runs of characters that one face has.
    for (size_t at = piece.begin; at < piece.end;) {
      // The first face that has the character wins. Control characters go to the first face, and
      // so do those that no face has.
      auto faceOf = [&](uint32_t character) {
        for (const auto& face : style.font->faces)
          if (character < ' ' || face->Has(character)) return face.get();
        return style.font->faces.front().get();
      };
      size_t begin = at, next = at;
      uint32_t character = NextCharacter(_text, next);
      const FontFace* face = faceOf(character);
      bool lineEnd = character == '\n';
      // The end trails one character behind the reading position, so the character that ends a run
      // starts the next.
      for (at = next; !lineEnd && at < piece.end; at = next) {
        character = NextCharacter(_text, next);
        // A space stays in the run whatever its face, so text in a fallback font isn't cut at each
        // word.
        if (character == '\n' || (character != ' ' && faceOf(character) != face)) break;
      }
      if (lineEnd) {
        // Having neither face nor sprite is how Break recognises the end of a line.
        _glyphs.push_back({nullptr, nullptr, '\n', static_cast<uint32_t>(begin), piece.style, {}, 0});
        continue;
      }
      shaped.clear();
      face->Shape(_text, begin, at, shaped);
      for (const FontFace::Shaped& glyph : shaped)
        _glyphs.push_back({face, nullptr, glyph.glyph, glyph.cluster, piece.style, glyph.offset * size,
                           glyph.advance * size});
    }
  }
}

// Fills lines greedily up to the width; below 0 only line ends in the text break. With glyphs 20
// wide and a width of 100, "aaaa bbbb" notes a chance after the space with 80 used. The first b
// would reach 120, so the line ends at that chance with width 80, and its trailing space doesn't
// shift the alignment.
void TextLayout::Break(const Label& label, float width) {
  _lines.clear();
  _size = {};
  size_t begin = 0, chance = 0;  // chance: where the line may end, 0 for nowhere yet
  float used = 0, usedAtChance = 0;
  auto end = [&](size_t last, size_t next, float lineWidth) {
    _lines.push_back({begin, last, lineWidth, 0, 0, 0});
    begin = next, chance = 0, used = 0;
  };
  for (size_t i = 0; i < _glyphs.size(); ++i) {
    const Glyph& glyph = _glyphs[i];
    if (!glyph.face && !glyph.sprite && glyph.glyph == '\n') {
      end(i, i + 1, used);
      continue;
    }
    size_t at = glyph.cluster;
    uint32_t character = NextCharacter(_text, at);
    bool mayBreak = !_styles[glyph.style].noBreak;
    if (mayBreak && IsIdeograph(character) && i > begin) chance = i, usedAtChance = used;
    // Spaces may stick out past the edge. A line takes at least one glyph, or a width narrower
    // than a glyph would never get on.
    if (width >= 0 && used + glyph.advance > width + 0.01f && character != ' ' && i > begin) {
      // Without a chance in this line, the break falls inside the word.
      size_t next = chance > begin ? chance : i;
      float lineWidth = chance > begin ? usedAtChance : used;
      end(next, next, lineWidth);
      // Spaces at the break don't start the new line. The step back makes up for the loop's own,
      // so the glyph at the new start is measured again.
      for (i = next; i < _glyphs.size() && _text[_glyphs[i].cluster] == ' '; ++i) begin = i + 1;
      --i;
      continue;
    }
    used += glyph.advance;
    if (mayBreak && (character == ' ' || character == '-')) {
      // A hyphen stays visible at the end of a line and counts in its width; a space doesn't.
      chance = i + 1;
      usedAtChance = character == ' ' ? used - glyph.advance : used;
    }
  }
  // Runs for an empty text as well, so there is at least one line, which Shorten relies on.
  end(_glyphs.size(), _glyphs.size(), used);

  // Heights follow the tallest glyph of each line.
  float top = 0;
  for (Line& line : _lines) {
    float ascent = 0, descent = 0, height = 0;
    auto include = [&](const Style& style) {
      // Heights come from the font's first face, so a character from a fallback doesn't push lines
      // apart.
      const FontFace& face = *style.font->faces.front();
      float size = style.size * _fontSize * style.font->scale;
      ascent = std::max(ascent, face.Ascent() * size);
      descent = std::max(descent, face.Descent() * size);
      height = std::max(height, face.LineHeight() * size);
    };
    // An empty line takes its height from the glyph that ended it, or from the nearest or base
    // style at the end of the text.
    if (line.begin == line.end)
      include(_styles[_glyphs.empty() ? 0 : _glyphs[std::min(line.begin, _glyphs.size() - 1)].style]);
    float x = 0;
    for (size_t i = line.begin; i < line.end; ++i) {
      include(_styles[_glyphs[i].style]);
      // Added rather than set, because the place already holds the offset from shaping.
      _glyphs[i].place.x += x;
      x += _glyphs[i].advance;
    }
    bool last = &line == &_lines.back();
    line.top = top;
    line.base = top - ascent;
    line.bottom = line.base - descent;
    for (size_t i = line.begin; i < line.end; ++i) _glyphs[i].place.y += line.base;
    // With ascent 30, descent 8, height 40 and spacing 1, the first base is at -30 and the second
    // line starts at -40. The last line ends at its bottom, so two lines are 78 high.
    top = last ? line.bottom : top - height * label.lineSpacing;
    _size.x = std::max(_size.x, line.width);
  }
  _size.y = -top;
}

void TextLayout::Shorten(const Label& label, Vec2 area) {
  // Lines that stick out below are dropped from the end, but the first stays. If some were
  // dropped, an ellipsis goes on the last one left even where it fits the width.
  const size_t all = _lines.size();
  while (area.y >= 0 && _lines.size() > 1 && -_lines.back().bottom > area.y + 0.5f) _lines.pop_back();
  const bool goesOn = label.overflow == Label::Overflow::Ellipsis && _lines.size() < all;
  _size = {0, -_lines.back().bottom};
  for (Line& line : _lines) {
    const bool endsEarly = line.width > area.x + 0.5f || (goesOn && &line == &_lines.back());
    if (endsEarly && area.x >= 0 && line.begin < line.end) ShortenLine(line, label.overflow, area.x);
    _size.x = std::max(_size.x, line.width);
  }
}

void TextLayout::ShortenLine(Line& line, Label::Overflow overflow, float width) {
  // A copy, because adding glyphs below may move the vector's memory.
  const Glyph last = _glyphs[line.end - 1];
  const Style& style = _styles[last.style];
  const float size = style.size * _fontSize * style.font->scale;
  std::vector<FontFace::Shaped> dots;
  if (overflow == Label::Overflow::Ellipsis) style.font->faces.front()->Shape("...", 0, 3, dots);
  // Room for the dots is set aside first: of 100 with three dots of 5, 85 is left for letters,
  // which takes four glyphs of 20.
  for (const FontFace::Shaped& shaped : dots) width -= shaped.advance * size;

  // The line moves behind all others, where there is room for its dots.
  const size_t begin = std::exchange(line.begin, _glyphs.size());
  line.width = 0;
  // The copies keep their places, since they begin with the line's first glyph. The old glyphs
  // stay behind without a line, so glyphs must be read through the ranges of the lines.
  for (size_t i = begin; i < line.end && line.width + _glyphs[i].advance <= width; ++i) {
    line.width += _glyphs[i].advance;
    _glyphs.push_back(_glyphs[i]);
  }
  for (const FontFace::Shaped& shaped : dots) {
    _glyphs.push_back({style.font->faces.front().get(),
                       nullptr,
                       shaped.glyph,
                       last.cluster,
                       last.style,
                       {line.width, line.base},
                       shaped.advance * size});
    line.width += shaped.advance * size;
  }
  line.end = _glyphs.size();
}

// The remainder by 3 gives 0 for left, 1 for centred and 2 for right: a line of 120 in a width of
// 200 starts at 0, 40 or 80.
float TextLayout::AlignedX(const Line& line, Anchor alignment, float width) {
  return (width - line.width) * 0.5f * static_cast<float>(static_cast<int>(alignment) % 3);
}

}  // namespace zr
