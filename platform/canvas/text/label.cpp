/*
 * Draws a text inside its rectangle and answers questions about its size, lines and links. The
 * layout does the parsing and breaking; Laid keeps its results and remakes one when a signature of
 * the relevant fields changes. Painting, measuring and finding links go through Laid. Layout
 * positions start at the top left of the text with y upwards, and the alignment is added only when
 * drawing or hit testing.
 */
#include "platform/canvas/text/label.h"

#include <algorithm>

#include "platform/canvas/painter.h"
#include "platform/canvas/text/text_layout.h"
#include "platform/scene/fingerprint.h"

namespace zr {

template struct Registered<Label>;

namespace {

constexpr float slantOfItalics = 0.2f;

}  // namespace

void Label::Describe(FieldTable& table) {
  Graphic::Describe(table);
  table.Field("text", &Label::text);
  table.Field("font", &Label::font);
  table.Field("fontSize", &Label::fontSize);
  table.Field("smallestSize", &Label::smallestSize);
  table.Field("alignment", &Label::alignment);
  table.Field("wrap", &Label::wrap);
  table.Field("overflow", &Label::overflow);
  table.Field("richText", &Label::richText);
  table.Field("lineSpacing", &Label::lineSpacing);
  table.Field("letterSpacing", &Label::letterSpacing);
  table.Field("outlineColor", &Label::outlineColor);
  table.Field("outline", &Label::outline);
  table.Field("shadow", &Label::shadow);
  table.Field("shadowColor", &Label::shadowColor);
  table.Field("visibleCharacters", &Label::visibleCharacters);
}

Label::Label() { raycastTarget = false; }
// Here rather than in the header, where TextLayout is incomplete and the kept layouts couldn't be
// deleted.
Label::~Label() = default;

void Label::Sign(Fingerprint& fingerprint) const {
  fingerprint.Add(text)
      .Add(font)
      .Add(fontSize)
      .Add(smallestSize)
      .Add(alignment)
      .Add(wrap)
      .Add(overflow)
      .Add(richText);
  fingerprint.Add(lineSpacing).Add(letterSpacing).Add(outlineColor).Add(outline).Add(shadow).Add(shadowColor);
  fingerprint.Add(visibleCharacters);
}

// The signature covers what the layout reads and leaves out colours, alignment, outline and
// visibleCharacters, so changing those reuses the layout. A field that TextLayout starts to read
// must be added here, or old layouts stay in use. The reference holds until the same slot is laid
// out anew.
const TextLayout& Label::Laid(Vec2 area) const {
  Fingerprint sign;
  sign.Add(area).Add(text).Add(font).Add(fontSize).Add(smallestSize).Add(wrap).Add(overflow).Add(richText);
  sign.Add(lineSpacing).Add(letterSpacing);
  // Measuring asks without an area, drawing with one: both answers are kept.
  Kept& kept = _kept[area.x < 0 ? 0 : 1];
  if (!kept.layout || kept.sign != sign.Value()) {
    kept.layout = std::make_unique<TextLayout>(*this, area);
    kept.sign = sign.Value();
  }
  return *kept.layout;
}

Vec2 Label::PreferredSize(float width) const { return Laid({width, -1}).Size(); }

int Label::LineCount() const { return static_cast<int>(Laid(Area().Size()).Lines().size()); }

std::string Label::PlainText() const {
  std::string plain = Laid({-1, -1}).PlainText();
  // Removes the three bytes of the character that stands for a sprite.
  for (size_t at; (at = plain.find("\xEF\xBF\xBC")) != std::string::npos;) plain.erase(at, 3);
  return plain;
}

std::string Label::LinkAt(Vec2 screen) const {
  Vec2 point = Area().FromScreen(screen);
  const Rect area = Area().LocalRect();
  const TextLayout& layout = Laid({area.width, area.height});
  float top = TopOf(layout, area);
  for (const TextLayout::Line& line : layout.Lines()) {
    // Line positions are offsets from the top of the text and get more negative further down.
    if (point.y > top + line.top || point.y < top + line.bottom) continue;
    float left = area.x + TextLayout::AlignedX(line, alignment, area.width);
    for (size_t i = line.begin; i < line.end; ++i) {
      const TextLayout::Glyph& glyph = layout.Glyphs()[i];
      int link = layout.Styles()[glyph.style].link;
      if (link >= 0 && point.x >= left + glyph.place.x && point.x < left + glyph.place.x + glyph.advance)
        return layout.Links()[link];
    }
  }
  return {};
}

// The alignment divided by 3 gives 0, 1 or 2: none, half or all of the free height goes above the
// text. An area 100 high with 60 of text and a quotient of 1 starts it 20 down. Text that is too
// high gives a negative share and spills over.
float Label::TopOf(const TextLayout& layout, const Rect& area) const {
  float free = area.height - layout.Size().y;
  return area.Top() - free * 0.5f * static_cast<float>(static_cast<int>(alignment) / 3);
}

void Label::Paint(CanvasPainter& painter) {
  const Rect& area = painter.Area();
  const TextLayout& layout = Laid({area.width, area.height});
  const float top = TopOf(layout, area);
  const float scale = painter.PixelsPerUnit();

  // One pass over the whole text. A given colour marks a shadow or outline pass, which leaves out
  // sprites and coloured glyphs.
  auto paint = [&](Vec2 shift, float grown, const Color* only) {
    // Counts glyphs across lines, spaces included, and starts anew in each pass, so shadow and
    // outline appear together with their letters.
    int count = 0;
    for (const TextLayout::Line& line : layout.Lines()) {
      Vec2 start =
          painter.Snap({area.x + TextLayout::AlignedX(line, alignment, area.width), top + line.base});
      // The baseline is snapped with its own height included; since each glyph's place already
      // holds that height, it is taken off again.
      start += shift - Vec2{0, line.base};
      for (size_t i = line.begin; i < line.end; ++i, ++count) {
        if (visibleCharacters >= 0 && count >= visibleCharacters) return;
        const TextLayout::Glyph& glyph = layout.Glyphs()[i];
        const TextLayout::Style& style = layout.Styles()[glyph.style];
        Color shade = only ? *only : style.color.value_or(color);
        // The label's own colour already carries its alpha. Colours from tags, shadow or outline
        // don't, so they are multiplied by it and fade with the label.
        shade.a *= only ? color.a * style.alpha : style.color ? color.a * style.alpha : style.alpha;
        float size = style.size * layout.FontSize() * style.font->scale;
        Vec2 pen = start + glyph.place + Vec2{0, style.font->rise * size};
        if (glyph.sprite) {
          if (only) continue;
          // The factor 1.15 must match the one in TextLayout::Shape, which derives the advance
          // from it, or sprites lose their proportions.
          float height = size * 1.15f;
          painter.Draw(*glyph.sprite, {pen.x, pen.y - height * 0.22f, glyph.advance, height}, {0, 0, 1, 1},
                       shade);
        } else if (glyph.face) {
          if (glyph.face->IsColored()) {
            if (only) continue;
            shade = {1, 1, 1, shade.a};
          }
          // Glyphs are rasterised at their size on the screen, up to 400 pixels. At 600 the bitmap
          // is made with 400, and the unit below stretches it back.
          auto pixels = static_cast<int>(std::clamp(Round(size * scale), 1.0f, 400.0f));
          FontFace::Bitmap bitmap = glyph.face->Glyph(glyph.glyph, pixels, grown * scale);
          if (bitmap.size.x > 0) {
            float unit = size / static_cast<float>(pixels);
            Vec2 place = pen + bitmap.offset * unit;
            painter.Draw(bitmap.region, {place.x, place.y, bitmap.size.x * unit, bitmap.size.y * unit}, shade,
                         style.italic ? slantOfItalics : 0);
          }
        }
        // Drawn under each glyph as wide as its advance, so the pieces join into one line, at
        // least a screen pixel thick.
        auto rule = [&](float height) {
          painter.Fill({pen.x, pen.y + height * size, glyph.advance, std::max(1 / scale, size * 0.06f)},
                       shade);
        };
        if (style.underline) rule(-0.13f);
        if (style.strike) rule(0.27f);
      }
    }
  };
  // Back to front. The shadow is grown by the outline too, so that it matches the outlined
  // letters.
  if (shadow != Vec2{}) paint(shadow, outline, &shadowColor);
  if (outline > 0) paint({}, outline, &outlineColor);
  paint({}, 0, nullptr);
}

}  // namespace zr
