/*
 * Loads font files, shapes runs of text into glyphs and rasterises single glyphs into the shared
 * texture atlas. FreeType draws and HarfBuzz shapes, both from the same font data, and what they
 * return is scaled to shares of the font size or to pixels. A named font is a list of faces in
 * order of preference, read once from a JSON table. Loaded faces and the table stay for the whole
 * run, so pointers and references to them remain valid.
 */
#include "platform/canvas/text/font.h"

#include <cstdlib>
#include <filesystem>
#include <map>
#include <unordered_map>

#include "platform/canvas/text/font_libraries.h"
#include "platform/content/resources.h"
#include "platform/core/json.h"
#include "platform/core/log.h"

namespace zr {

namespace {

// Made on the first call and kept until the process ends, because faces and strokers depend on the
// library that made them.
FT_Library FreeType() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

// Font files of the device by name, found once.
const std::map<std::string, std::string>& SystemFonts() {
  static const std::map<std::string, std::string> fonts = [] {
    std::map<std::string, std::string> found;
    // With an error code instead of exceptions, a folder that doesn't exist merely ends its own
    // loop; opening the next folder resets the code. The map keeps the first path for a file name,
    // so earlier folders win.
    std::error_code error;
    std::vector<std::filesystem::path> folders = {"/usr/share/fonts", "/usr/local/share/fonts",
                                                  "/system/fonts"};
    if (const char* home = std::getenv("HOME"))
      folders.push_back(std::filesystem::path(home) / ".local/share/fonts");
    for (const auto& folder : folders)
      for (std::filesystem::recursive_directory_iterator it(folder, error), end; !error && it != end;
           it.increment(error))
        if (const auto ending = it->path().extension();
            ending == ".ttf" || ending == ".otf" || ending == ".ttc")
          found.emplace(it->path().filename().string(), it->path().string());
    return found;
  }();
  return fonts;
}

}  // namespace

// The destructor's body runs before the members go, so the bytes outlive the face that reads them.
struct FontFace::Handles {
  std::string bytes;  // of a font that came with the content
  FT_Face face = nullptr;
  hb_font_t* shaper = nullptr;
  // Mutable because the const Glyph fills it. A size of zero remembers that a glyph draws nothing.
  mutable std::unordered_map<uint64_t, std::pair<Vec2, Vec2>> metrics;  // offset and size by atlas key

  ~Handles() {
    if (shaper) hb_font_destroy(shaper);
    if (face) FT_Done_Face(face);
  }
};

// Defined here because the header only declares Handles, and the unique_ptr needs the whole type
// to delete it.
FontFace::~FontFace() = default;

// Caches by file name. The entry is made empty before the search, so a missing file is looked for
// once and gives null from then on.
std::shared_ptr<FontFace> FontFace::Load(const std::string& file) {
  static std::map<std::string, std::shared_ptr<FontFace>> loaded;
  auto [place, isNew] = loaded.emplace(file, nullptr);
  if (!isNew) return place->second;

  auto handles = std::make_unique<Handles>();
  hb_blob_t* blob = nullptr;
  if (std::string own = "ui/fonts/" + file; Resources::Exists(own)) {
    // FreeType and HarfBuzz both read these bytes in place without a copy. The string must not
    // change while the face lives; moving the unique_ptr later leaves it where it is.
    handles->bytes = *Resources::ReadFile(own);
    FT_New_Memory_Face(FreeType(), reinterpret_cast<const FT_Byte*>(handles->bytes.data()),
                       static_cast<FT_Long>(handles->bytes.size()), 0, &handles->face);
    blob = hb_blob_create(handles->bytes.data(), static_cast<unsigned>(handles->bytes.size()),
                          HB_MEMORY_MODE_READONLY, nullptr, nullptr);
  } else if (auto found = SystemFonts().find(file); found != SystemFonts().end()) {
    FT_New_Face(FreeType(), found->second.c_str(), 0, &handles->face);
    blob = hb_blob_create_from_file(found->second.c_str());
  }
  if (!handles->face) return nullptr;

  hb_face_t* face = hb_face_create(blob, 0);
  handles->shaper = hb_font_create(face);
  hb_ot_font_set_funcs(handles->shaper);
  // The font holds a reference to the face and the face one to the blob, so our own references can
  // go.
  hb_face_destroy(face);
  hb_blob_destroy(blob);

  std::shared_ptr<FontFace> font(new FontFace);
  const FT_Face& metrics = handles->face;
  // Font units become shares of the size: an ascender of 1900 in an em of 2000 gives 0.95. Fonts
  // without outlines may state no em, hence the fallback.
  float unit = metrics->units_per_EM > 0 ? 1.0f / metrics->units_per_EM : 0.001f;
  font->_ascent = metrics->ascender * unit;
  // FreeType counts the descender downwards as negative; here it is positive.
  font->_descent = -metrics->descender * unit;
  font->_lineHeight = std::max(metrics->height * unit, font->_ascent + font->_descent);
  // The new entry already counts, so the first file gets 1. The map never shrinks, which keeps ids
  // unique, and atlas keys rely on that.
  font->_id = static_cast<uint32_t>(loaded.size());
  font->_handles = std::move(handles);
  return place->second = font;
}

bool FontFace::Has(uint32_t codepoint) const { return FT_Get_Char_Index(_handles->face, codepoint) != 0; }

uint32_t FontFace::GlyphNamed(const std::string& name) const {
  return FT_Get_Name_Index(_handles->face, name.c_str());
}

// Fixed sizes are required too, since DrawColored selects a stored one. Without them the glyphs
// take the outline path in Draw.
bool FontFace::IsColored() const {
  return FT_HAS_COLOR(_handles->face) && FT_HAS_FIXED_SIZES(_handles->face);
}

// HarfBuzz gets the whole text with the range to shape, so letters at the edges can join by their
// neighbours, and clusters count bytes from the start of the whole text. The buffer is shared
// between calls, so two threads must not shape at once.
void FontFace::Shape(std::string_view text, size_t begin, size_t end, std::vector<Shaped>& glyphs) const {
  static hb_buffer_t* buffer = hb_buffer_create();
  hb_buffer_clear_contents(buffer);
  hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), static_cast<unsigned>(begin),
                     static_cast<int>(end - begin));
  hb_buffer_guess_segment_properties(buffer);
  hb_shape(_handles->shaper, buffer, nullptr, 0);
  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
  // A new HarfBuzz font measures in units of the em, so this turns its numbers into shares of the
  // size.
  float unit = 1.0f / std::max(1u, hb_face_get_upem(hb_font_get_face(_handles->shaper)));
  for (unsigned i = 0; i < count; ++i)
    glyphs.push_back({infos[i].codepoint,
                      infos[i].cluster,
                      {places[i].x_offset * unit, places[i].y_offset * unit},
                      places[i].x_advance * unit});
}

// The font holds its pictures in one size. Each new pixel is the average of those that it covers.
FontFace::Drawn FontFace::DrawColored(uint32_t glyph, int pixels) const {
  FT_Face face = _handles->face;
  if (FT_Select_Size(face, 0) || FT_Load_Glyph(face, glyph, FT_LOAD_COLOR)) return {};
  const FT_Bitmap& source = face->glyph->bitmap;
  if (source.pixel_mode != FT_PIXEL_MODE_BGRA) return {};
  // Asked for 32 pixels from pictures made for 128, the scale is 0.25, and a picture 136 wide
  // becomes 34 wide.
  const float scale = static_cast<float>(pixels) / face->size->metrics.y_ppem;
  const int width = static_cast<int>(source.width), height = static_cast<int>(source.rows);

  Drawn result;
  result.width = std::max(1, RoundToInt(width * scale));
  result.height = std::max(1, RoundToInt(height * scale));
  result.offset = Vec2{static_cast<float>(face->glyph->bitmap_left),
                       static_cast<float>(face->glyph->bitmap_top - height)} *
                  scale;
  // FreeType's rows run from the top here, so counting down stores the bottom row first.
  for (int y = result.height; y-- > 0;)
    for (int x = 0; x < result.width; ++x) {
      // sums; the colours come multiplied with alpha.
      uint32_t blue = 0, green = 0, red = 0, alpha = 0, count = 0;
      // Shrinking 5 rows to 2, the first new row covers 0 to 2 and the second 2 to 4; a row on the
      // border counts in both. The start rounds down, so enlarging still finds a row to sample.
      for (int row = y * height / result.height; row * result.height < (y + 1) * height; ++row)
        for (int column = x * width / result.width; column * result.width < (x + 1) * width;
             ++column, ++count) {
          const unsigned char* from = source.buffer + row * source.pitch + column * 4;
          blue += from[0], green += from[1], red += from[2], alpha += from[3];
        }
      // Dividing by the alpha sum undoes the multiplication: a colour sum of 100 with an alpha sum
      // of 200 gives 127.
      const auto plain = [alpha](uint32_t sum) { return alpha == 0 ? 0 : std::min(255u, sum * 255 / alpha); };
      result.pixels.push_back(plain(red) | plain(green) << 8 | plain(blue) << 16 | alpha / count << 24);
    }
  return result;
}

FontFace::Drawn FontFace::Draw(uint32_t glyph, int pixels, float outline) const {
  if (IsColored()) return outline > 0 ? Drawn() : DrawColored(glyph, pixels);
  Drawn result;
  FT_Face face = _handles->face;
  FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(pixels));
  FT_Glyph shape = nullptr;
  if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) ||
      FT_Get_Glyph(face->glyph, &shape))
    return {};
  // The stroker measures in 64ths of a pixel, so 1.5 becomes 96. The outer border replaces the
  // glyph and is filled when drawn, giving a grown shape to lay beneath the text.
  if (outline > 0) {
    FT_Stroker stroker = nullptr;
    FT_Stroker_New(FreeType(), &stroker);
    FT_Stroker_Set(stroker, ToInteger<FT_Fixed>(outline * 64), FT_STROKER_LINECAP_ROUND,
                   FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&shape, stroker, false, true);
    FT_Stroker_Done(stroker);
  }
  // On success the bitmap takes the place of the outline in shape, on failure the outline stays;
  // either way one FT_Done_Glyph frees it.
  if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
    auto drawn = reinterpret_cast<FT_BitmapGlyph>(shape);
    result.width = static_cast<int>(drawn->bitmap.width);
    result.height = static_cast<int>(drawn->bitmap.rows);
    result.offset = {static_cast<float>(drawn->left), static_cast<float>(drawn->top - result.height)};
    for (int y = result.height; y-- > 0;) {
      const unsigned char* row = drawn->bitmap.buffer + y * drawn->bitmap.pitch;
      for (int x = 0; x < result.width; ++x) result.pixels.push_back(0xFFFFFF | uint32_t{row[x]} << 24);
    }
  }
  FT_Done_Glyph(shape);
  return result;
}

// The key packs the face id from bit 48, the glyph from bit 24, the height from bit 10 and the
// outline in quarter pixels below. An outline of 1.3 rounds to 5 quarters and is drawn as 1.25, so
// close widths share one picture.
FontFace::Bitmap FontFace::Glyph(uint32_t glyph, int pixels, float outline) const {
  int quarters = RoundToInt(outline * 4) & 1023;
  uint64_t key = static_cast<uint64_t>(_id) << 48 | static_cast<uint64_t>(glyph) << 24 |
                 static_cast<uint64_t>(pixels & 0x3FFF) << 10 | static_cast<uint64_t>(quarters);
  auto known = _handles->metrics.find(key);
  if (known != _handles->metrics.end()) {
    if (known->second.second.x == 0) return {};
    // A glyph whose size is known but which the atlas doesn't have falls through and is drawn
    // again.
    if (const TextureRegion* region = TextureAtlas::Instance().FindGlyph(key))
      return {*region, known->second.first, known->second.second};
  }
  Drawn drawn = Draw(glyph, pixels, static_cast<float>(quarters) / 4);
  Bitmap result;
  if (drawn.width > 0 && drawn.height > 0) {
    result.region = TextureAtlas::Instance().AddGlyph(key, drawn.width, drawn.height, drawn.pixels);
    result.size = {static_cast<float>(drawn.width), static_cast<float>(drawn.height)};
    result.offset = drawn.offset;
  }
  // Blanks are stored as well, so a space isn't loaded again at each use.
  _handles->metrics[key] = {result.offset, result.size};
  return result;
}

const Font& Font::Find(std::string_view name) {
  struct Table {
    std::map<std::string, Font, std::less<>> fonts;
    std::string first;
  };
  static const Table table = [] {
    Table read;
    Json file;
    try {
      if (auto text = Resources::ReadFile("ui/fonts.json")) file = Json::Parse(*text);
    } catch (const JsonError& error) {
      LogError("ui/fonts.json: {0}", error.what());
    }
    // Without a readable table there is still one font to give, made of whatever the device has.
    if (file.Members().empty()) file.Set("Body", Json::Object{});
    for (const auto& [fontName, entry] : file.Members()) {
      if (!entry.IsObject()) continue;
      Font font;
      font.bold = entry["bold"].AsText();
      if (entry.Has("scale")) font.scale = static_cast<float>(entry["scale"].AsNumber());
      font.rise = static_cast<float>(entry["rise"].AsNumber());
      for (const Json& fileName : entry["files"].Items())
        if (auto face = FontFace::Load(fileName.AsText())) font.faces.push_back(face);
      for (const Json& fileName : file["standIns"].Items())
        if (auto face = FontFace::Load(fileName.AsText())) font.faces.push_back(face);
      if (font.faces.empty() && !SystemFonts().empty())
        if (auto face = FontFace::Load(SystemFonts().begin()->first)) font.faces.push_back(face);
      if (font.faces.empty()) throw std::runtime_error("No font is installed on this device");
      // The map sorts by name, so the first font of the file has to be remembered apart.
      if (read.first.empty()) read.first = fontName;
      read.fonts.emplace(fontName, std::move(font));
    }
    return read;
  }();
  auto found = table.fonts.find(name);
  return found != table.fonts.end() ? found->second : table.fonts.find(table.first)->second;
}

}  // namespace zr
