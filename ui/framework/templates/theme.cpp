/*
 * Loads the theme once, finds its styles by name and puts them on labels and images. A Styled
 * holds the name of a style, and Apply copies that style's values into the label or image beside
 * it. Boxes become sprites that are painted on first use and then shared by their name. A style
 * that isn't found gives a warning and leaves the object as it was.
 */
#include "ui/framework/templates/theme.h"

#include <algorithm>
#include <utility>

#include "platform/canvas/graphic.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/canvas/text/label.h"
#include "platform/core/log.h"
#include "platform/drawing/textures/texture.h"
#include "ui/framework/templates/box_painter.h"

namespace zr {

template struct Registered<Theme>;
template struct Registered<Styled>;

void Theme::Box::Describe(FieldTable& table) {
  table.Field("name", &Box::name);
  table.Field("radius", &Box::radius);
  table.Field("fill", &Box::fill);
  table.Field("edge", &Box::edge);
  table.Field("edgeWidth", &Box::edgeWidth);
  table.Field("lip", &Box::lip);
  table.Field("lipColor", &Box::lipColor);
  table.Field("gloss", &Box::gloss);
  table.Field("lower", &Box::lower);
  table.Field("slant", &Box::slant);
}

void Theme::Text::Describe(FieldTable& table) {
  table.Field("name", &Text::name);
  table.Field("font", &Text::font);
  table.Field("size", &Text::size);
  table.Field("color", &Text::color);
  table.Field("outline", &Text::outline);
  table.Field("outlineColor", &Text::outlineColor);
  table.Field("shadow", &Text::shadow);
}

void Theme::Describe(FieldTable& table) {
  table.Field("boxes", &Theme::boxes);
  table.Field("texts", &Theme::texts);
  table.Field("spacing", &Theme::spacing);
  table.Field("button", &Theme::button);
  table.Field("icon", &Theme::icon);
  table.Field("header", &Theme::header);
  table.Field("footer", &Theme::footer);
}

// Loaded at the first call and kept from then on. Without the file a default theme stands in: it
// has sizes, such as a spacing of 24, but no styles, so every search in it gives null.
const Theme& Theme::Instance() {
  static const std::shared_ptr<Theme> theme = [] {
    auto loaded = Resources::Load<Theme>("ui/theme");
    return loaded ? loaded : std::make_shared<Theme>();
  }();
  return *theme;
}

// The first box of a name wins. The pointer leads into `boxes` and holds only as long as that list
// isn't changed.
const Theme::Box* Theme::FindBox(std::string_view name) const {
  auto found = std::find_if(boxes.begin(), boxes.end(), [name](auto& box) { return box.name == name; });
  return found == boxes.end() ? nullptr : &*found;
}

const Theme::Text* Theme::FindText(std::string_view name) const {
  auto found = std::find_if(texts.begin(), texts.end(), [name](auto& text) { return text.name == name; });
  return found == texts.end() ? nullptr : &*found;
}

// Only the name is the key: a box with other values under a known name gets the picture painted
// first.
std::shared_ptr<Sprite> Theme::SpriteOf(const Box& box) const {
  std::shared_ptr<Sprite>& sprite = _sprites[box.name];
  if (!sprite) sprite = PaintBox(box);
  return sprite;
}

void Styled::Describe(FieldTable& table) {
  table.Field("style", &Styled::style);
  table.Field("fontSize", &Styled::fontSize);
  table.Field("color", &Styled::color);
  table.Field("applied", &Styled::_applied, "runtime");
}

void Styled::ApplyAll(SceneObject& root) {
  for (const Ref<Styled>& styled : root.GetAllInChildren<Styled>(true)) styled->Apply();
}

void Styled::Apply() {
  // Set before anything else, so the style is applied once at most, even if it wasn't found. A
  // second call would undo changes made to the looks since.
  if (std::exchange(_applied, true)) return;
  const Theme& theme = Theme::Instance();
  // An object with both a label and an image has only its label styled.
  if (Ref<Label> label = Get<Label>()) {
    const Theme::Text* text = theme.FindText(style);
    if (!text) return LogWarning("The theme has no text '{0}'", style);
    label->font = text->font;
    label->fontSize = fontSize > 0 ? fontSize : text->size;
    // Zero alpha means "not set", so this field can't make a text fully clear.
    label->color = color.a > 0 ? color : text->color;
    label->outline = text->outline;
    label->outlineColor = text->outlineColor;
    // Upwards is positive, so a shadow of 3 becomes {0, -3}.
    label->shadow = {0, -text->shadow};
    label->shadowColor = text->outlineColor;
  } else if (Ref<Image> image = Get<Image>()) {
    const Theme::Box* box = theme.FindBox(style);
    if (!box) return LogWarning("The theme has no box '{0}'", style);
    image->sprite = theme.SpriteOf(*box);
    // A filled image keeps its type so that it can still show only a part of itself; others are
    // sliced, which keeps round corners in shape at any size.
    if (image->type != Image::Type::Filled) image->type = Image::Type::Sliced;
    image->pixelsPerUnit = boxPixelsPerUnit;
    image->lower = box->lower;
    image->slant = box->slant;
  }
}

}  // namespace zr
