#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"

namespace zr {

class TextLayout;

// A text. With `richText` it understands <color=#RRGGBB[AA]>, <size=20> and <size=80%>, <b>, <i>, <u>, <s>,
// <font="name">, <alpha=#80>, <br>, <nobr>, <link="id"> and <sprite="atlas" name="icon" color="#RRGGBB">;
// unknown tags show as they are.
class Label : public Graphic {
 public:
  enum class Overflow { Overflow, Cut, Ellipsis };

  static void Describe(FieldTable& table);
  Label();
  ~Label() override;

  std::string text;           // UTF-8
  std::string font = "Body";  // a name of content/ui/fonts.json, such as "Heading" or "Oswald Bold SDF"
  float fontSize = 32;        // canvas units
  float smallestSize = 0;     // above 0: shrinks down to this to fit its rectangle
  Anchor alignment = Anchor::MiddleCenter;
  bool wrap = true;
  Overflow overflow = Overflow::Overflow;
  bool richText = true;
  float lineSpacing = 1;    // share of the font's line height
  float letterSpacing = 0;  // canvas units
  Color outlineColor{0, 0, 0, 1};
  float outline = 0;  // canvas units; 0: none
  Vec2 shadow;        // canvas units; (0, 0): none
  Color shadowColor{0, 0, 0, 0.5f};
  int visibleCharacters = -1;  // below 0: all

  // Of the whole text; below 0: in lines as long as they get.
  Vec2 PreferredSize(float width = -1) const override;
  int LineCount() const;                  // as it stands in its rectangle now
  std::string PlainText() const;          // without tags
  std::string LinkAt(Vec2 screen) const;  // id of the link under a pixel, empty when there is none

  void Paint(CanvasPainter& painter) override;
  void Sign(Fingerprint& fingerprint) const override;

 private:
  struct Kept {
    std::unique_ptr<TextLayout> layout;
    uint64_t sign = 0;
  };
  const TextLayout& Laid(Vec2 area) const;
  float TopOf(const TextLayout& layout, const Rect& area) const;
  mutable Kept _kept[2];
};

// A text in which nothing can be read as a tag: for names that players chose.
std::string EscapeRichText(std::string_view text);

}  // namespace zr
