/*
 * Paints sprites for paths below "Icons/" and "atlases/" by the rules in ui/icons.json. There,
 * symbols hold shapes, families give a folder its look, and tags do so for single atlas sprites.
 * The registered maker passes such paths to PaintIcon, which looks up the tag or family and leaves
 * the drawing to PaintFree or PaintFamily. Each layer is blended over the ones before, so the
 * order of the drawing calls decides what lies on top.
 */
#include "ui/framework/templates/icon_painter.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <string>
#include <vector>

#include "platform/canvas/font.h"
#include "platform/canvas/sprite.h"
#include "platform/canvas/text_layout.h"
#include "platform/content/resources.h"
#include "platform/core/json.h"
#include "platform/core/log.h"
#include "ui/framework/templates/pixel_canvas.h"

namespace zr {

namespace {

// Read on first use and then kept. A file that is absent or can't be parsed leaves an empty Json
// that isn't tried again; just the parse error is logged.
const Json& Icons() {
  static const Json icons = [] {
    try {
      if (auto text = Resources::ReadFile("ui/icons.json")) return Json::Parse(*text);
    } catch (const JsonError& error) {
      LogError("ui/icons.json: {0}", error.what());
    }
    return Json();
  }();
  return icons;
}

// Shapes of a square from 0 to 1, as in the file.
class Symbol {
 public:
  explicit Symbol(const Json& shapes) {
    for (const Json& shape : shapes.Items()) {
      Part part;
      for (const Json& value : shape.Items()) {
        // Any text among a shape's values turns it into a cut, whatever the text says.
        if (value.IsText()) part.cuts = true;
        if (value.IsNumber()) part.numbers.push_back(static_cast<float>(value.AsNumber()));
      }
      _parts.push_back(std::move(part));
    }
  }
  bool IsEmpty() const { return _parts.empty(); }

  // The last shape that contains the point decides, so their order in the file matters. A disc of
  // radius 0.4 followed by a cut of radius 0.2 is a ring, and a further shape could fill its
  // middle again.
  bool Contains(Vec2 point) const {
    bool inside = false;
    for (const Part& part : _parts)
      if (part.Contains(point)) inside = !part.cuts;
    return inside;
  }

 private:
  struct Part {
    bool cuts = false;
    std::vector<float> numbers;  // a circle, or the corners of a polygon

    bool Contains(Vec2 point) const {
      // Exactly three numbers are a centre and a radius; otherwise they are read as pairs of x and
      // y.
      if (numbers.size() == 3) return Distance(point, Vec2{numbers[0], numbers[1]}) <= numbers[2];
      bool inside = false;
      // Counts the edges to the right of the point; an odd number means inside. j trails i by one
      // corner and begins at the last, which closes the polygon. Without numbers j wraps around,
      // but the loop doesn't run.
      for (size_t i = 0, j = numbers.size() - 2; i + 1 < numbers.size(); j = i, i += 2) {
        float ax = numbers[i], ay = numbers[i + 1], bx = numbers[j], by = numbers[j + 1];
        // The first test holds just for edges that cross the point's height, so by - ay isn't zero
        // in the division.
        if ((ay > point.y) != (by > point.y) && point.x < (bx - ax) * (point.y - ay) / (by - ay) + ax)
          inside = !inside;
      }
      return inside;
    }
  };
  std::vector<Part> _parts;
};

void Draw(PixelCanvas& canvas, const Symbol& symbol, Vec2 center, float size, const Color& color) {
  // Sixteen samples in each pixel smooth the edges: 8 hits blend the colour at half strength.
  constexpr int samples = 4;
  const Vec2 corner = center - Vec2{size, size} / 2;
  for (int y = ToInt(corner.y); y <= ToInt(corner.y + size); ++y)
    for (int x = ToInt(corner.x); x <= ToInt(corner.x + size); ++x) {
      int hits = 0;
      for (int i = 0; i < samples * samples; ++i) {
        // Samples lie in the middle of their cells, at 0.125, 0.375, 0.625 and 0.875 of the pixel.
        Vec2 point{static_cast<float>(x) + (static_cast<float>(i % samples) + 0.5f) / samples,
                   static_cast<float>(y) + (static_cast<float>(i / samples) + 0.5f) / samples};
        hits += symbol.Contains((point - corner) / size) ? 1 : 0;
      }
      canvas.Blend(x, y, color, static_cast<float>(hits) / (samples * samples));
    }
}

// One line around a centre, shrunk to a width.
void Write(PixelCanvas& canvas, const std::string& text, Vec2 center, float size, float width,
           const Color& color) {
  const FontFace& face = *Font::Find("Oswald Bold SDF").faces.front();
  std::vector<FontFace::Shaped> glyphs;
  face.Shape(text, 0, text.size(), glyphs);
  float length = 0;
  for (auto& glyph : glyphs) length += glyph.advance;
  // Nothing to write, and the next line divides by the length.
  if (length <= 0) return;
  // The advances are in units of the font size. A length of 4 in a width of 110 allows 27.5, so a
  // wanted size of 35 shrinks to that.
  size = std::min(size, width / length);
  Vec2 pen{center.x - length * size / 2, center.y - size * 0.36f};
  // The outlines of all glyphs come first, so that none of them darkens the letter beside it.
  for (float outline : {size * 0.07f, 0.0f})
    for (Vec2 at = pen; auto& glyph : glyphs) {
      FontFace::Drawn drawn = face.Draw(glyph.glyph, std::max(1, RoundToInt(size)), outline);
      for (int y = 0; y < drawn.height; ++y)
        for (int x = 0; x < drawn.width; ++x)
          canvas.Blend(RoundToInt(at.x + drawn.offset.x) + x, RoundToInt(at.y + drawn.offset.y) + y,
                       outline > 0 ? Color{0.03f, 0.07f, 0.2f, 0.7f} : color,
                       static_cast<float>(drawn.cover[static_cast<size_t>(y) * drawn.width + x]) / 255);
      at.x += glyph.advance * size;
    }
}

// "GillRider_2" as "Gill Rider 2".
std::string Spaced(std::string_view name) {
  std::string words;
  for (size_t i = 0; i < name.size(); ++i) {
    auto c = static_cast<unsigned char>(name[i]);
    // A word starts at a capital after a small letter or at a digit after a letter. An underscore
    // becomes the space itself, so the "2" in "Rider_2" doesn't add another.
    bool starts = i > 0 && ((std::isupper(c) && std::islower(static_cast<unsigned char>(name[i - 1]))) ||
                            (std::isdigit(c) && std::isalpha(static_cast<unsigned char>(name[i - 1]))));
    if (starts && words.back() != ' ') words += ' ';
    words += c == '_' ? ' ' : static_cast<char>(words.empty() ? std::toupper(c) : c);
  }
  return words;
}

// Its number, or the first letters of its words.
std::string Short(std::string_view name) {
  // "Helmet7" gives "7", "GillRider" gives "GR", and the single word "Epic" gives "Ep". A name of
  // digits alone has no other character to find and is treated like letters.
  size_t digits = name.find_last_not_of("0123456789");
  if (digits != std::string_view::npos && digits + 1 < name.size())
    return std::string(name.substr(digits + 1));
  std::string letters, words = Spaced(name);
  for (size_t i = 0; i < words.size() && letters.size() < 3; ++i)
    if (i == 0 || words[i - 1] == ' ') letters += words[i];
  return letters.size() == 1 ? words.substr(0, 2) : letters;
}

// Up to 1 the light darkens, above it the colour moves towards white: 0.5 halves it, 1.55 goes 55
// percent of the way. The opacity stays.
Color Shade(const Color& color, float light) {
  return light >= 1 ? Lerp(color, {1, 1, 1, color.a}, light - 1)
                    : Color{color.r * light, color.g * light, color.b * light, color.a};
}

std::shared_ptr<Sprite> PaintFree(const Symbol& symbol, const Color& color, int size) {
  PixelCanvas canvas(size, size);
  auto full = static_cast<float>(size);
  // The dark copy goes first, a little lower and larger, and shows as a shadow around the coloured
  // one.
  Draw(canvas, symbol, {full / 2, full * 0.47f}, full * 0.94f, {0.03f, 0.07f, 0.2f, 0.65f});
  Draw(canvas, symbol, {full / 2, full * 0.53f}, full * 0.92f, color);
  return std::make_shared<Sprite>(canvas.ToTexture());
}

std::shared_ptr<Sprite> PaintFamily(const Json& family, std::string_view name) {
  const Color color = ParseColor(family["color"].AsText()).value_or(Color{0.5f, 0.5f, 0.5f, 1});
  const Symbol symbol(Icons()["symbols"][family["symbol"].AsText()]);
  const std::string& shape = family["shape"].AsText();
  // Returns before the size and the text are read, so a free family is a square of 128 without
  // words.
  if (shape == "free") return PaintFree(symbol, color, 128);

  int width = family.Has("size") ? static_cast<int>(family["size"][size_t{0}].AsInteger()) : 128;
  int height = family.Has("size") ? static_cast<int>(family["size"][size_t{1}].AsInteger()) : 128;
  const Vec2 size{static_cast<float>(width), static_cast<float>(height)}, center = size / 2;
  PixelCanvas canvas(width, height);
  // Whatever isn't "plain" or "free" becomes a tile with round corners and a rim.
  const bool isTile = shape != "plain";
  const float radius = isTile ? std::min(size.x, size.y) * 0.16f : 0;
  auto box = [&](float inset) {
    // A larger inset shrinks the box. The centre also serves as the half size, because the box
    // fills the canvas.
    return [=](Vec2 point) { return CoverAt(RoundBoxDistance(point - center, center, radius) + inset); };
  };
  // The lighter box is covered by a smaller one except for its rim: at 128 pixels the radius is
  // 20.48 and the rim about 4 wide.
  if (isTile) canvas.Fill(box(0), Shade(color, 1.55f));
  // Lighter at the top, with a band of light across.
  canvas.Fill(box(isTile ? radius * 0.2f : 0), [&](Vec2 point) {
    float band = std::fabs((point.x + point.y * 0.5f) / size.x - 0.62f) < 0.12f ? 0.14f : 0;
    return Shade(color, 0.5f + 0.55f * point.y / size.y + band);
  });
  const std::string& style = family["text"].AsText();
  // Any style besides "none" and "name" gets the short form.
  std::string text = style == "none" ? "" : style == "name" ? Spaced(name) : Short(name);
  // Space at the bottom is set aside only when symbol and text are both there. A tile of 128 gives
  // 38.4 to the text, which leaves a symbol of 89.6 * 0.8 = 71.68.
  const float room = symbol.IsEmpty() || text.empty() ? 0 : size.y * 0.3f;
  const float symbolSize = std::min(size.x, size.y - room) * (isTile ? 0.8f : 0.5f);
  const Vec2 symbolCenter{center.x, room + (size.y - room) / 2 - (room > 0 ? size.y * 0.03f : 0)};
  Draw(canvas, symbol, symbolCenter - Vec2{0, symbolSize * 0.04f}, symbolSize, {0.03f, 0.07f, 0.2f, 0.45f});
  Draw(canvas, symbol, symbolCenter, symbolSize, {1, 1, 1, 1});
  if (!text.empty())
    Write(canvas, text, {center.x, symbol.IsEmpty() ? center.y : size.y * 0.2f},
          size.y * (symbol.IsEmpty() ? 0.5f : 0.27f), size.x * 0.86f, {1, 1, 1, 1});
  return std::make_shared<Sprite>(canvas.ToTexture());
}

// Icons and text sprites without a file. What no family has is simply missing.
std::optional<std::shared_ptr<Asset>> MakeIcon(std::string_view path) {
  // An empty optional marks a path outside these folders. Inside them even a null sprite is
  // returned as a value.
  if (!path.starts_with("Icons/") && !path.starts_with("atlases/")) return std::nullopt;
  return PaintIcon(path);
}

// The initializer is there for its side effect, the registration; the flag itself isn't read.
[[maybe_unused]] const bool paintsIcons = Resources::AddMaker<Sprite>(&MakeIcon);

}  // namespace

std::shared_ptr<Sprite> PaintIcon(std::string_view path) {
  // Without a slash rfind gives npos, which plus 1 wraps to 0, so the whole path is the name.
  std::string_view name = path.substr(path.rfind('/') + 1);
  if (path.starts_with("atlases/")) {
    const Json& tag = Icons()["tags"][name];
    if (tag.IsNull()) return nullptr;
    // A tag holds its colour first and the name of its symbol second.
    return PaintFree(Symbol(Icons()["symbols"][tag[size_t{1}].AsText()]),
                     ParseColor(tag[size_t{0}].AsText()).value_or(Color()), 64);
  }
  // The family of the longest folder: pictures may lie deeper.
  for (size_t end = path.rfind('/'); end != std::string_view::npos && end > 0;
       end = path.rfind('/', end - 1)) {
    // "Icons/CarIcons/Gillrider" tries "Icons/CarIcons" and then "Icons".
    const Json& family = Icons()["families"][path.substr(0, end)];
    if (family.IsNull()) continue;
    const auto& names = family["names"].Items();
    // A family without a list of names accepts any name. With a list, an unlisted name ends the
    // search with null, and no shorter folder is tried.
    bool exists = names.empty() || std::any_of(names.begin(), names.end(),
                                               [&](auto& known) { return known.AsText() == name; });
    return exists && !name.empty() ? PaintFamily(family, name) : nullptr;
  }
  return nullptr;
}

}  // namespace zr
