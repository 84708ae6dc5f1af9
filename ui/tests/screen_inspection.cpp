/*
 * Looks for faults that a player would see on a screen: raw, untranslated or cut off texts, blank
 * pictures, covered controls, and things that overlap or leave the display. The whole inspection
 * runs in the inspector's constructor. Texts and controls are first checked one by one, which also
 * collects their visible areas in pixels, and the areas are then compared in pairs. A second
 * function lists the texts, with running times made neutral, for comparing two moments of a page.
 */
#include "ui/tests/screen_inspection.h"

#include <algorithm>
#include <regex>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/text/text_layout.h"
#include "platform/controls/button.h"
#include "platform/core/format.h"
#include "platform/input/input.h"
#include "ui/framework/templates/field_hint.h"

namespace zr {
namespace {

constexpr float inspectionSlack = 2;  // pixels

// Areas that don't meet give a negative width or height: spans 0 to 10 and 15 to 20 have a common
// width of -5. Callers have to pass the result through HasExtent or compare its size.
Rect CommonPart(const Rect& a, const Rect& b) {
  const float left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
  return {left, bottom, std::min(a.x + a.width, b.x + b.width) - left, std::min(a.Top(), b.Top()) - bottom};
}
bool HasExtent(const Rect& area) { return area.width > inspectionSlack && area.height > inspectionSlack; }
// The inner area may stick out by two pixels in each direction: of 100 pixels, 98 in common are
// enough and 97 are not.
bool LiesInside(const Rect& inner, const Rect& outer) {
  const Rect common = CommonPart(inner, outer);
  return common.width >= inner.width - inspectionSlack && common.height >= inner.height - inspectionSlack;
}

class ScreenInspector {
 public:
  // The canvas is updated first, because the areas read afterwards depend on its layout. Texts
  // must come before controls, since Collide expects a text as the first of a mixed pair.
  explicit ScreenInspector(const SceneObject& root) {
    Canvas::ForceUpdate();
    for (const Ref<Label>& label : root.GetAllInChildren<Label>())
      if (label->IsEnabled() && label->color.a > 0 && !label->text.empty()) InspectText(*label);
    for (const Ref<Image>& image : root.GetAllInChildren<Image>()) InspectPicture(*image);
    for (const Ref<Selectable>& control : root.GetAllInChildren<Selectable>()) InspectControl(*control);
    for (size_t i = 0; i < _shown.size(); ++i) {
      if (!LiesInside(_shown[i].area, _display)) Report(*_shown[i].object, "leaves the display");
      // With j below i a pair is compared once, and the fault goes to the one collected later.
      for (size_t j = 0; j < i; ++j)
        if (Collide(_shown[j], _shown[i]))
          Report(*_shown[i].object, "overlaps " + GetFullPath(*_shown[j].object));
    }
  }

  std::vector<std::string> faults;

 private:
  struct Shown {
    SceneObject* object;
    Rect area;  // pixels
    bool isText;
  };

  void Report(SceneObject& object, const std::string& what) {
    faults.push_back(GetFullPath(object) + " " + what);
  }

  // What the masks and groups above leave of an area.
  static Rect VisiblePart(const SceneObject& object, Rect area) {
    // The walk begins at the object itself, so its own group or mask counts as well. One group
    // with no opacity hides everything below it.
    for (const SceneObject* above = &object; above; above = above->Parent().Get()) {
      if (const Ref<CanvasGroup> group = above->Get<CanvasGroup>(); group && group->alpha <= 0) return {};
      if (above->Get<RectMask>()) area = CommonPart(area, above->Get<AnchoredRect>()->ScreenRect());
    }
    return area;
  }

  // The box around the letters, without the room that a font leaves above and below them.
  static Rect InkOf(const Label& label, const TextLayout& layout) {
    const Vec2 room = label.Area().Size(), size = layout.Size();
    const Rect area = label.Area().ScreenRect();
    // The scale turns the label's units into pixels. The leading is taken off above and below: at
    // font size 50 it is 11, so a height of 60 leaves 38.
    const float scale = room.x > 0 ? area.width / room.x : 0, leading = 0.22f * layout.FontSize();
    // The alignment counts by rows of three from the top left: 0 gives the shares (0, 1), 4 the
    // middle (0.5, 0.5) and 8 the bottom right (1, 0). A share says how much of the spare room
    // lies to the left of or below the text.
    const int place = static_cast<int>(label.alignment);
    const Vec2 share{0.5f * static_cast<float>(place % 3), 1 - 0.5f * static_cast<float>(place / 3)};
    return {area.x + (room.x - size.x) * share.x * scale,
            area.y + ((room.y - size.y) * share.y + leading) * scale, size.x * scale,
            (size.y - 2 * leading) * scale};
  }

  static bool LosesLetters(const Label& label, const TextLayout& layout) {
    if (label.overflow == Label::Overflow::Ellipsis) return false;  // it says so itself
    const auto& glyphs = layout.Glyphs();
    const auto isLetter = [&](size_t i) {
      return std::isalnum(static_cast<uint8_t>(layout.PlainText()[glyphs[i].cluster]));
    };
    // Glyphs behind the end of the last line found no place at all.
    if (layout.Lines().back().end < glyphs.size()) return true;
    // A line's end is the index of the next line's first glyph. Letters or digits on both sides
    // mean a split word, as in "Champion" and "ship"; a break at a space or a hyphen passes.
    return std::ranges::any_of(layout.Lines(), [&](const TextLayout::Line& line) {
      return line.end > 0 && line.end < glyphs.size() && isLetter(line.end - 1) && isLetter(line.end);
    });
  }

  void InspectText(const Label& label) {
    SceneObject& object = label.Object();
    const TextLayout layout(label, label.Area().Size());
    const Rect ink = InkOf(label, layout), visible = VisiblePart(object, ink);
    // A text that is hidden or scrolled out of view is neither checked nor compared with others.
    if (!HasExtent(visible)) return;
    _shown.push_back({&object, visible, true});

    // A placeholder, a tag, a word with an underscore, a dotted key at the start, a word in camel case.
    static const std::regex raw(
        R"(\{\d[^}]*\}|</?(color|sprite|font|size)|[A-Za-z]_[A-Za-z\d]|^[a-z]+\.[A-Za-z]\S*$|\b[a-z]{2,}[A-Z][a-z])");
    const std::string text = label.PlainText(), quoted = Format(": \"{0}\"", text);
    // The second condition catches a label that still shows the text derived from its own name,
    // like "Price" in _priceLabel.
    if (std::regex_search(text, raw) || text == FieldHint("").FirstText(object.name))
      Report(object, "shows a raw text" + quoted);
    // A full stop alone may be the one behind a place, "1.", and not the decimal point that has a translation.
    if (label.text != "." && Localize(label.text) != label.text) Report(object, "is not translated" + quoted);
    // Glyph 0 is what a font gives for a character that it lacks. A sprite brings its own picture,
    // so the number means nothing there.
    const auto isMissing = [](const TextLayout::Glyph& glyph) { return glyph.glyph == 0 && !glyph.sprite; };
    if (std::ranges::any_of(layout.Glyphs(), isMissing))
      Report(object, "has a sign without a picture" + quoted);
    // The whole ink is measured here, not its visible part, so a text that a scrolling list cuts
    // at its edge isn't reported.
    if (!LiesInside(ink, label.Area().ScreenRect()) || LosesLetters(label, layout))
      Report(object, "is cut off" + quoted);
  }

  void InspectPicture(const Image& image) {
    // An image without a sprite is fine if it has a colour of its own, as a plain panel does.
    const bool isBlank = image.IsEnabled() && image.preserveAspect && !image.sprite && image.color == Color();
    if (isBlank && HasExtent(VisiblePart(image.Object(), image.Area().ScreenRect())))
      Report(image.Object(), "is a white box");
  }

  void InspectControl(Selectable& control) {
    SceneObject& object = control.Object();
    const Rect area = VisiblePart(object, object.Get<AnchoredRect>()->ScreenRect());
    // What fills the display lies behind the others.
    if (!control.IsInteractable() || !HasExtent(area) || LiesInside(Screen::SafeArea(), area)) return;
    // A card that only decorates a larger control lets touches through on purpose.
    for (Ref<SceneObject> above = object; above; above = above->Parent())
      if (const Ref<CanvasGroup> group = above->Get<CanvasGroup>(); group && !group->blocksRaycasts) return;
    _shown.push_back({&object, area, false});
    // Only the centre of the visible part is tried, and what a touch meets there has to belong to
    // the control. The area was noted before, so a covered control still takes part in the search
    // for overlaps.
    const Ref<Graphic> hit = Pointers::HitTest(area.Center());
    if (!hit || !hit->Object().IsChildOf(object)) Report(object, "is covered");
  }

  // Areas that share two pixels or less don't collide, nor does an object with one above it in the
  // tree. A text wholly inside a control is accepted, but one that sticks out of it, or two
  // controls that overlap, are faults.
  static bool Collide(const Shown& first, const Shown& second) {
    if (!HasExtent(CommonPart(first.area, second.area))) return false;
    if (first.object->IsChildOf(*second.object) || second.object->IsChildOf(*first.object)) return false;
    // A tooltip or an open list has a canvas of its own, and is meant to cover things.
    if (first.object->GetInParents<Canvas>() != second.object->GetInParents<Canvas>()) return false;
    // A card may be one large button beside its texts.
    return !(first.isText && !second.isText && LiesInside(first.area, second.area));
  }

  const Rect _display{0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
  std::vector<Shown> _shown;  // the texts first
};

}  // namespace

std::vector<std::string> InspectScreen(const SceneObject& root) { return ScreenInspector(root).faults; }

std::vector<std::string> ListTexts(const SceneObject& root) {
  // Times that run on would make two lists differ, so "2d 5h" and "1:02:03" both become "(time)".
  // A time of two parts such as "4:59" doesn't match and stays as it is.
  static const std::regex time(R"(\d+:\d\d:\d\d|\d+[dhms]\b( \d+[dhms]\b)*)");
  std::vector<std::string> texts;
  for (const Ref<Label>& label : root.GetAllInChildren<Label>())
    if (label->IsEnabled() && label->color.a > 0 && !label->text.empty())
      texts.push_back(Format("{0}: \"{1}\"", GetFullPath(label->Object()),
                             std::regex_replace(label->PlainText(), time, "(time)")));
  return texts;
}

}  // namespace zr
