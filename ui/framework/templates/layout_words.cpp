/*
 * Carries out the words of a layout line by setting fields of a TemplateNode's components.
 * LayoutBuilder::Finish sets the arrangement first, then applies the other words in their order
 * and places the object last, so a `gap` finds the row it belongs to. Apply passes over words
 * about the place, because Place reads them from the line together, once for each axis.
 */
#include "ui/framework/templates/layout_words.h"

#include <algorithm>

#include "platform/canvas/layout.h"
#include "platform/canvas/text/label.h"
#include "platform/content/field_io.h"
#include "platform/core/format.h"
#include "ui/framework/templates/template_node.h"
#include "ui/framework/templates/theme.h"

namespace zr {
namespace {

using Word = LayoutLine::Word;

// The index in `names` becomes the Anchor, so both must keep the same order. PlaceAlong also
// counts on three rows of three from the top: `bottom` is 7, column 1 of row 2.
Anchor AnchorOf(const Word& word) {
  static constexpr std::string_view names[] = {"topLeft", "top",        "topRight", "left",       "center",
                                               "right",   "bottomLeft", "bottom",   "bottomRight"};
  const auto found = std::ranges::find(names, word.value.AsText());
  if (found == std::end(names))
    throw LayoutError(word.line, Format("there is no place {0}", word.value.Write()));
  return static_cast<Anchor>(found - std::begin(names));
}

// Left, bottom, right and top, from one number for all, two for sideways and upright, or four.
Vec4 SidesOf(const Word& word) {
  const std::vector<float> sides = word.Numbers({1, 2, 4});
  // The remainders repeat a short list: `10,20` gives 10, 20, 10, 20.
  return {sides[0], sides[1 % sides.size()], sides[2 % sides.size()], sides[3 % sides.size()]};
}

// Fetches a component that the object must have already; a missing one is an error and isn't
// added.
template <class T>
Json& Needed(const Word& word, TemplateNode& node, std::string_view what) {
  if (!node.Has<T>()) throw LayoutError(word.line, Format("'{0}' needs {1}", word.key, what));
  return node.Component(TypeOf<T>());
}

bool ApplyArrangement(const Word& word, TemplateNode& node) {
  constexpr std::string_view anyLayout = "a row, a column or a grid";
  if (word.key == "gap") {
    // A row or column takes a single number, so `gap=4,8` is an error there but fits a grid.
    Needed<LayoutGroup>(word, node, anyLayout)
        .Set("spacing", node.Has<LineLayout>() ? Json(double{word.Number()}) : ToJson(word.Pair()));
  } else if (word.key == "pad") {
    const Vec4 sides = SidesOf(word);
    // Padding takes left, right, top and bottom, so `pad=1,2,3,4` is passed as 1, 3, 4, 2.
    const Padding padding{ToInt(sides.x), ToInt(sides.z), ToInt(sides.w), ToInt(sides.y)};
    Needed<LayoutGroup>(word, node, anyLayout).Set("padding", WriteFields(padding));
  } else if (word.key == "align" && node.Has<Label>()) {
    node.Component(TypeOf<Label>()).Set("alignment", ToText(AnchorOf(word)));
  } else if (word.key == "align") {
    Needed<LayoutGroup>(word, node, anyLayout).Set("childAlignment", ToText(AnchorOf(word)));
  } else if (word.key == "cell") {
    Needed<GridLayout>(word, node, "a grid").Set("cellSize", ToJson(word.Pair()));
  } else if (word.key == "columns" || word.key == "rows") {
    Json& grid = Needed<GridLayout>(word, node, "a grid");
    grid.Set("constraint", word.key == "rows" ? "FixedRowCount" : "FixedColumnCount");
    grid.Set("startAxis", word.key == "rows" ? "Vertical" : "Horizontal");
    grid.Set("constraintCount", ToInt(word.Number()));
  } else {
    return false;
  }
  return true;
}

// Theme styles are looked up first, so one named like a word below would hide that word.
bool ApplyLook(const Word& word, TemplateNode& node) {
  const Theme& theme = Theme::Instance();
  const bool isText = node.Has<Label>();
  if (isText && theme.FindText(word.key)) {
    node.Component("Styled").Set("style", word.key);
  } else if (!isText && theme.FindBox(word.key)) {
    node.Box(word.key);
    // LayoutBuilder::Make sets preserveAspect for an `image`, but a box look has to fill the whole
    // object.
    node.Component("Image").Remove("preserveAspect");
  } else if (word.key == "bare") {
    node.Drop("Styled");
    Needed<Image>(word, node, "a box").Set("color", "#FFFFFF00");
  } else if (word.key == "font") {
    Needed<Label>(word, node, "a text").Set("smallestSize", word.Number() / 2.0);
    node.Component("Styled").Set("fontSize", double{word.Number()});
  } else if (word.key == "nowrap") {
    Needed<Label>(word, node, "a text").Set("wrap", false);
  } else if (word.key == "color") {
    if (!ReadColor(word.value)) throw LayoutError(word.line, Format("{0} is no colour", word.value.Write()));
    (isText ? node.Component("Styled") : node.Component(TypeOf<Image>())).Set("color", word.value);
  } else if (word.key == "icon") {
    node.Drop("Styled");
    Needed<Image>(word, node, "an image").Set("sprite", word.value);
  } else if (word.key == "filled") {
    node.Component(TypeOf<Image>()).Set("type", "Filled");
  } else if (word.key == "scale") {
    node.scale = word.Number();
  } else if (word.key == "mask") {
    node.Component("RectMask");
  } else if (word.key == "hidden" || word.key == "shown") {
    node.active = word.key == "shown";
  } else {
    return false;
  }
  return true;
}

// A word that PlaceAlong reads but this list lacks would be reported as unknown by Apply.
bool IsAboutThePlace(std::string_view key) {
  static constexpr std::string_view keys[] = {"size", "w",  "h",    "wide",    "tall",
                                              "grow", "at", "move", "stretch", "span"};
  return std::ranges::count(keys, key) > 0;
}

void PlaceAlong(Axis axis, const LayoutLine& line, TemplateNode& node, bool isPlaced, bool isArranged) {
  const bool isX = axis == Axis::Horizontal;
  const auto along = [isX](Vec2 pair) { return isX ? pair.x : pair.y; };
  const auto setRect = [&](std::string_view field, float value) {
    node.SetAlong(TypeOf<AnchoredRect>(), field, axis, value);
  };
  const auto ask = [&](std::string_view field, float value) {
    node.SetAlong(TypeOf<LayoutElement>(), field, axis, value);
  };

  std::optional<float> size;
  // `size=100,40 w=60` gives 60 by 40, since the single side is read last.
  if (const Word* both = line.Find("size")) size = along(both->Pair());
  if (const Word* one = line.Find(isX ? "w" : "h")) size = one->Number();
  const bool grows = line.Find("grow") || line.Find(isX ? "wide" : "tall");
  if (size) {
    setRect("sizeDelta", *size);
    ask("preferred", *size);
  }
  // A size alone sets flexible to 0, so the object takes no spare room; with `grow` the size is
  // only what it prefers.
  if (size || grows) ask("flexible", grows ? 1 : 0);
  if (isArranged) return;

  const Word *at = line.Find("at"), *stretch = line.Find("stretch"), *span = line.Find("span");
  // An object also fills its parent when its line says nothing about this axis and no control or
  // piece has brought a rect. The sizeDelta from above is replaced here.
  if (stretch || span || grows || (!isPlaced && !at && !size)) {
    const Vec4 margins = stretch && !stretch->value.IsNull() ? SidesOf(*stretch) : Vec4{};
    const std::vector<float> shares = span ? span->Numbers({4}) : std::vector<float>{0, 0, 1, 1};
    const float low = along({margins.x, margins.y}), high = along({margins.z, margins.w});
    setRect("anchorMin", along({shares[0], shares[1]}));
    setRect("anchorMax", along({shares[2], shares[3]}));
    setRect("pivot", 0.5f);
    // For `stretch=10,20,30,40`, sideways, low is 10 and high 30, so the position is -10 and the
    // size -40. In a parent 200 wide the object runs from 10 to 170.
    setRect("anchoredPosition", (low - high) / 2);
    setRect("sizeDelta", -low - high);
  } else if (at || (size && node.IsCopy() && line.kind != "part")) {
    // A copied piece with only a size is centred, because between anchors that lie apart sizeDelta
    // would be a difference and not the size. A `part` keeps its anchors.
    const int place = static_cast<int>(at ? AnchorOf(*at) : Anchor::MiddleCenter);
    // Upright shares count from the bottom, hence the reversed row: `left` is 3, which gives 0
    // sideways and 0.5 upright.
    const float share = 0.5f * static_cast<float>(isX ? place % 3 : 2 - place / 3);
    for (const char* field : {"anchorMin", "anchorMax", "pivot"}) setRect(field, share);
    setRect("anchoredPosition", 0);
    // Without a size the contents decide it, except for a built-in control, which keeps its own.
    if (!size && (!isPlaced || node.IsCopy()))
      node.Component("ContentSizeFitter").Set(isX ? "horizontal" : "vertical", "Preferred");
  }
  // A fitter would override the given size, so it lets go of this axis.
  if (size && node.Has<ContentSizeFitter>())
    node.Component("ContentSizeFitter").Set(isX ? "horizontal" : "vertical", "Unchanged");
  // Comes last because it replaces the position instead of adding to it: `at=top move=0,-10` ends
  // at 0, -10.
  if (const Word* move = line.Find("move")) setRect("anchoredPosition", along(move->Pair()));
}

}  // namespace

// Arrangement goes to the node that takes the children, looks to the object itself; in a `scroll`
// the two can differ.
void LayoutWords::Apply(const Word& word, TemplateNode& node, TemplateNode& inner) {
  if (!IsAboutThePlace(word.key) && !ApplyArrangement(word, inner) && !ApplyLook(word, node))
    throw LayoutError(word.line, Format("there is no word '{0}'", word.key));
}

void LayoutWords::SetArrangement(std::string_view rowColumnOrGrid, TemplateNode& node) {
  // Returning early keeps the gap, padding and alignment that the row has already.
  if (rowColumnOrGrid == "row" && node.Has<HorizontalLayout>()) return;
  if (rowColumnOrGrid == "column" && node.Has<VerticalLayout>()) return;
  node.Drop("HorizontalLayout");
  node.Drop("VerticalLayout");
  if (rowColumnOrGrid != "grid")
    return node.Arrange(rowColumnOrGrid == "row" ? Axis::Horizontal : Axis::Vertical, Anchor::MiddleCenter);
  const float spacing = Theme::Instance().spacing;
  node.Component("GridLayout").Set("spacing", ToJson({spacing, spacing}));
  node.Component("GridLayout").Set("childAlignment", "UpperCenter");
}

// A word that sets the object apart makes the parent's layout ignore it, so its rect is worked out
// here even inside a row. The parent needs its arrangement by now, or its children would be placed
// as if they stood free.
void LayoutWords::Place(const LayoutLine& line, TemplateNode& node, bool isPlaced) {
  const bool standsApart = line.Find("at") || line.Find("stretch") || line.Find("span") || line.Find("move");
  const bool parentArranges = node.parent && node.parent->Has<LayoutGroup>();
  if (standsApart) node.Component("LayoutElement").Set("ignoreLayout", true);
  for (Axis axis : {Axis::Horizontal, Axis::Vertical})
    PlaceAlong(axis, line, node, isPlaced, parentArranges && !standsApart);
}

}  // namespace zr
