#include "ui/framework/templates/template_builder.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <memory>

#include "foundation/text/text.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/label.h"
#include "platform/canvas/layout.h"
#include "platform/content/resources.h"
#include "platform/controls/dropdown.h"
#include "platform/controls/scroll_view.h"
#include "platform/controls/slider.h"
#include "platform/controls/text_input.h"
#include "platform/controls/toggle.h"
#include "platform/core/log.h"
#include "ui/framework/templates/theme.h"

namespace zr {

namespace {

// An object on its way into a template.
struct Node {
  std::string name;
  Node* parent = nullptr;
  bool active = true;
  bool platesTitles = false;  // a title here gets a box of its own
  bool isRow = false;         // low: pictures are small
  std::vector<std::pair<std::string, Json>> components;
  std::vector<std::unique_ptr<Node>> children;

  Node& Add(std::string childName) {
    // References find objects by name, so siblings need different ones.
    std::string unique = childName;
    auto taken = [&](auto& child) { return child->name == unique; };
    for (int i = 2; std::any_of(children.begin(), children.end(), taken); ++i)
      unique = childName + std::to_string(i);
    children.push_back(std::make_unique<Node>());
    children.back()->name = unique;
    children.back()->parent = this;
    children.back()->Component("AnchoredRect");
    return *children.back();
  }

  Json& Component(std::string_view type) {
    for (auto& [known, fields] : components)
      if (known == type) return fields;
    return components.emplace_back(type, Json::Object{}).second;
  }
  bool Has(std::string_view type) const {
    return std::any_of(components.begin(), components.end(),
                       [type](auto& entry) { return entry.first == type; });
  }

  void Drop(std::string_view type) {
    std::erase_if(components, [type](auto& entry) { return entry.first == type; });
  }

  std::string Path() const {
    if (!parent) return "/";
    std::string above = parent->Path();
    return above == "/" ? above + name : above + "/" + name;
  }

  Json Write() const {
    Json json;
    json.Set("name", name);
    if (!active) json.Set("active", false);
    Json::Object all;
    for (auto& [type, fields] : components) all.emplace_back(type, fields);
    json.Set("components", all);
    if (!children.empty()) {
      Json::Array list;
      for (auto& child : children) list.push_back(child->Write());
      json.Set("children", std::move(list));
    }
    return json;
  }
};

Json Pair(float x, float y) { return Json::Array{static_cast<double>(x), static_cast<double>(y)}; }

// --- places ---

void Place(Node& node, Vec2 anchorMin, Vec2 anchorMax, Vec2 pivot, Vec2 position, Vec2 size) {
  Json& rect = node.Component("AnchoredRect");
  rect.Set("anchorMin", Pair(anchorMin.x, anchorMin.y));
  rect.Set("anchorMax", Pair(anchorMax.x, anchorMax.y));
  rect.Set("pivot", Pair(pivot.x, pivot.y));
  rect.Set("anchoredPosition", Pair(position.x, position.y));
  rect.Set("sizeDelta", Pair(size.x, size.y));
}

void PlaceAt(Node& node, Vec2 anchor, Vec2 position, Vec2 size) {
  Place(node, anchor, anchor, anchor, position, size);
}

void Stretch(Node& node, float left = 0, float bottom = 0, float right = 0, float top = 0) {
  Place(node, {0, 0}, {1, 1}, {0.5f, 0.5f}, {(left - right) / 2, (bottom - top) / 2},
        {-left - right, -bottom - top});
}

void Prefer(Node& node, Vec2 size, float flexibleWidth = -1) {
  Json& element = node.Component("LayoutElement");
  element.Set("preferred", Pair(size.x, size.y));
  if (flexibleWidth >= 0) element.Set("flexible", Pair(flexibleWidth, -1));
}

void Line(Node& node, const char* type, const char* alignment, Vec2 padding = {}, bool expandWidth = false) {
  Json& layout = node.Component(type);
  layout.Set("spacing", static_cast<double>(Theme::Instance().spacing));
  layout.Set("childAlignment", alignment);
  layout.Set("expandWidth", expandWidth);
  Json sides;
  for (const char* side : {"left", "right"}) sides.Set(side, static_cast<int>(padding.x));
  for (const char* side : {"top", "bottom"}) sides.Set(side, static_cast<int>(padding.y));
  layout.Set("padding", sides);
}

// --- controls ---

void Box(Node& node, std::string_view style, bool catches = true) {
  Json& image = node.Component("Image");
  if (!catches) image.Set("raycastTarget", false);
  node.Component("Styled").Set("style", style);
}

void Text(Node& node, std::string_view style, std::string_view text, const char* alignment = "MiddleCenter") {
  Json& label = node.Component("Label");
  label.Set("text", text);
  label.Set("alignment", alignment);
  node.Component("Styled").Set("style", style);
}

// The words of a field's name, without those that tell the control's kind: "_okBtnLabel" is "Ok".
std::string Words(std::string_view field) {
  std::vector<std::string> words;
  bool begins = true;
  for (char c : field) {
    if (c == '_') {
      begins = true;
      continue;
    }
    if (begins || (std::isupper(static_cast<unsigned char>(c)) &&
                   !std::isupper(static_cast<unsigned char>(words.back().back()))))
      words.emplace_back();
    begins = false;
    words.back() += words.back().empty() && words.size() > 1 ? static_cast<char>(std::tolower(c)) : c;
  }
  const std::vector<std::string> all = words;
  std::erase_if(words, [](const std::string& word) {
    static constexpr std::string_view kinds[] = {"btn",  "button", "label",  "text",   "txt",      "image",
                                                 "icon", "root",   "holder", "toggle", "proto",    "prefab",
                                                 "obj",  "panel",  "single", "input",  "dropdown", "slider"};
    return std::find(std::begin(kinds), std::end(kinds), ToLower(word)) != std::end(kinds);
  });
  std::string text;
  for (const std::string& word : words.empty() ? all : words) text += (text.empty() ? "" : " ") + word;
  if (!text.empty()) text[0] = static_cast<char>(std::toupper(text[0]));
  return text;
}

class Hint {
 public:
  explicit Hint(std::string_view text) {
    for (std::string_view word : Split(text, ","))
      if (word = Trim(word); !word.empty()) _words.push_back(word);
  }
  bool Has(std::string_view word) const {
    return std::find(_words.begin(), _words.end(), word) != _words.end();
  }
  std::string_view After(std::string_view start) const {
    for (std::string_view word : _words)
      if (word.starts_with(start) && word.size() > start.size()) return Trim(word.substr(start.size()));
    return {};
  }
  int Count() const {
    for (std::string_view word : _words)
      if (word.size() > 1 && word[0] == 'x' && std::isdigit(static_cast<unsigned char>(word[1])))
        return ParseInt(word.substr(1)).value_or(3);
    return 3;
  }
  template <class Find>
  std::string_view First(Find find, std::string_view otherwise) const {
    for (std::string_view word : _words)
      if (find(word)) return word;
    return otherwise;
  }

 private:
  std::vector<std::string_view> _words;
};

using Regions = std::map<std::string, Node*, std::less<>>;

class Builder {
 public:
  explicit Builder(const Theme& theme) : _theme(theme) {}

  // Writes the references of a component's fields, and makes what they refer to.
  void Fill(Node& owner, const TypeInfo& type, Json& fields, const Regions& regions, bool isScreen) {
    std::map<std::string, Node*, std::less<>> made;
    for (const FieldInfo& field : type.fields) {
      if (fields.Has(field.name)) continue;
      Hint hint(field.hint);
      if (hint.Has("none") || hint.Has("runtime")) continue;
      Json value = Value(owner, *field.type, field.name, hint, regions, made, isScreen);
      if (!value.IsNull()) fields.Set(std::string(field.name), std::move(value));
    }
  }

 private:
  Json Value(Node& owner, const ValueType& type, std::string_view name, const Hint& hint,
             const Regions& regions, std::map<std::string, Node*, std::less<>>& made, bool isScreen) {
    if (type.kind == ValueKind::Reference)
      return Reference(owner, type.record(), name, hint, regions, made, isScreen);
    if (type.kind == ValueKind::List && HoldsReferences(*type.element)) {
      Json::Array list;
      for (int i = 0; i < hint.Count(); ++i)
        list.push_back(Value(owner, *type.element, std::string(name) + std::to_string(i + 1), hint, regions,
                             made, isScreen));
      return list;
    }
    if (type.kind == ValueKind::Record && HoldsReferences(type)) {
      Json record = Json::Object{};
      for (const FieldInfo& field : type.record().fields) {
        Json value = Value(owner, *field.type, field.name, Hint(field.hint), regions, made, isScreen);
        if (!value.IsNull()) record.Set(std::string(field.name), std::move(value));
      }
      return record;
    }
    return {};
  }

  static bool HoldsReferences(const ValueType& type) {
    if (type.kind == ValueKind::Reference) return true;
    if (type.kind == ValueKind::List) return HoldsReferences(*type.element);
    return type.kind == ValueKind::Record &&
           std::any_of(type.record().fields.begin(), type.record().fields.end(),
                       [](const FieldInfo& field) { return HoldsReferences(*field.type); });
  }

  Json Reference(Node& owner, const TypeInfo& declared, std::string_view name, const Hint& hint,
                 const Regions& regions, std::map<std::string, Node*, std::less<>>& made, bool isScreen) {
    const TypeInfo* type = &declared;
    if (std::string_view as = hint.After("as "); !as.empty())
      if (const TypeInfo* concrete = FindType(as)) type = concrete;
    std::unique_ptr<Living, void (*)(Living*)> sample(
        type->create ? static_cast<Living*>(type->create()) : nullptr, [](Living* living) { delete living; });
    auto is = [&]<class T>(T*) { return dynamic_cast<T*>(sample.get()) != nullptr; };

    auto known = [&](std::string_view field) {
      auto found = made.find(field);
      return found == made.end() ? nullptr : found->second;
    };
    auto remember = [&](Node& node) {
      made.insert_or_assign(std::string(name), &node);
      if (hint.Has("hidden") || name.ends_with("Proto") || name.ends_with("Prototype") ||
          name.ends_with("Prefab"))
        node.active = false;
      return Json(node.Path());
    };

    if (Node* whole = known(hint.After("of "))) {
      if (is(static_cast<Label*>(nullptr)))
        for (auto& child : whole->children)
          if (child->Has("Label")) {
            child->Drop("LabelLocalizator");  // the screen writes it
            return remember(*child);
          }
      if (is(static_cast<Label*>(nullptr))) return remember(AddLabel(*whole, name, hint, "text"));
      if (!whole->Has(type->name) && type->name != "SceneObject") whole->Component(type->name);
      return remember(*whole);
    }
    if (hint.Has("here") || is(static_cast<Animator*>(nullptr)) || is(static_cast<ClipPlayer*>(nullptr)) ||
        is(static_cast<CanvasGroup*>(nullptr)) || is(static_cast<Canvas*>(nullptr))) {
      if (!owner.Has(type->name)) Fill(owner, *type, owner.Component(type->name), regions, false);
      return remember(owner);
    }

    Node* inside = known(hint.After("in "));
    std::string usual =
        type->name == "Button" || is(static_cast<Button*>(nullptr)) ? (isScreen ? "footer" : "body") : "body";
    if (is(static_cast<Label*>(nullptr)) && Contains(name, "title")) usual = "header";
    std::string_view region =
        hint.First([&](std::string_view word) { return regions.contains(word); }, usual);
    Node& place = inside                     ? *inside
                  : regions.contains(region) ? *regions.find(region)->second
                                             : *regions.find("body")->second;

    if (hint.Has("backdrop")) return remember(Backdrop(place, name, *type));
    if (hint.Has("close")) return remember(Close(place, name, *type));
    if (is(static_cast<Button*>(nullptr))) return remember(AddButton(place, name, hint, *type));
    if (is(static_cast<Label*>(nullptr))) {
      // A popup's title stands on a plate of its own.
      bool isTitle = region == "header" && !inside;
      Node& parent = isTitle && place.platesTitles
                         ? AddHolder(place, std::string(name) + "Plate", Hint("heading"))
                         : place;
      return remember(AddLabel(parent, name, hint,
                               !isTitle             ? "text"
                               : place.platesTitles ? "title"
                                                    : "screenTitle"));
    }
    if (is(static_cast<Toggle*>(nullptr))) return remember(AddToggle(place, name, hint, *type));
    if (is(static_cast<Slider*>(nullptr))) return remember(AddSlider(place, name, *type));
    if (is(static_cast<Scrollbar*>(nullptr))) return remember(AddScrollbar(place, name, *type));
    if (is(static_cast<ScrollView*>(nullptr))) return remember(AddScroll(place, name, hint, *type));
    if (is(static_cast<Dropdown*>(nullptr))) return remember(AddDropdown(place, name, *type));
    if (is(static_cast<TextInput*>(nullptr))) return remember(AddInput(place, name, *type));
    if (is(static_cast<Graphic*>(nullptr)) || declared.name == "Graphic") {
      Node& node = place.Add(std::string(name));
      const Vec2 size = _theme.icon * (place.isRow ? 0.6f : 1.0f);
      PlaceAt(node, {0.5f, 0.5f}, {}, size);
      Prefer(node, size);
      Box(node, BoxStyle(hint, "picture"), false);
      node.Component("Image").Set("preserveAspect", true);
      if (sample && type->name != "Image") node.Component(type->name);
      return remember(node);
    }
    if (type->name == "SceneObject" || type->name == "AnchoredRect" || type->name == "Component" || !sample)
      return remember(AddHolder(place, name, hint));
    return remember(AddView(place, name, hint, *type));
  }

  static bool Contains(std::string_view name, std::string_view part) {
    return ToLower(name).find(part) != std::string::npos;
  }
  std::string_view BoxStyle(const Hint& hint, std::string_view otherwise) const {
    return hint.First([&](std::string_view word) { return _theme.FindBox(word) != nullptr; }, otherwise);
  }
  std::string_view TextStyle(const Hint& hint, std::string_view otherwise) const {
    return hint.First([&](std::string_view word) { return _theme.FindText(word) != nullptr; }, otherwise);
  }
  static std::string FirstText(const Hint& hint, std::string_view name) {
    std::string_view given = hint.After("=");
    return given.empty() ? Words(name) : std::string(given);
  }

  Node& AddLabel(Node& place, std::string_view name, const Hint& hint, std::string_view style) {
    Node& node = place.Add(std::string(name));
    PlaceAt(node, {0.5f, 0.5f}, {}, {400, 60});
    Text(node, TextStyle(hint, style), FirstText(hint, name),
         hint.Has("wide") ? "MiddleLeft" : "MiddleCenter");
    if (hint.Has("wide")) node.Component("LayoutElement").Set("flexible", Pair(1, -1));
    return node;
  }

  // A text that fills a control, and shrinks to fit.
  void Caption(Node& control, std::string_view name, std::string_view style, const std::string& text,
               float margin = 20, float lip = 0) {
    Node& label = control.Add(std::string(name));
    Stretch(label, margin, lip, margin, 0);
    Text(label, style, text);
    if (!text.empty()) label.Component("LabelLocalizator");
    label.Component("Label").Set("smallestSize", 20);
    label.Component("Label").Set("wrap", false);
  }

  Node& AddButton(Node& place, std::string_view name, const Hint& hint, const TypeInfo& type) {
    Node& node = place.Add(std::string(name));
    PlaceAt(node, {0.5f, 0.5f}, {}, _theme.button);
    Prefer(node, _theme.button);
    Box(node, BoxStyle(hint, "button"));
    node.Component(type.name);
    Caption(node, "label", "button", FirstText(hint, name), 34, 10);
    return node;
  }

  Node& Backdrop(Node& place, std::string_view name, const TypeInfo& type) {
    Node& node = place.Add(std::string(name));
    Stretch(node);
    Box(node, "dim");
    if (type.name != "SceneObject" && !node.Has(type.name)) node.Component(type.name);
    if (node.Has("Button")) node.Component("Button").Set("transition", "None");
    if (node.Has("Button")) node.Component("Button").Set("pressedScale", 1);
    return node;
  }

  Node& Close(Node& place, std::string_view name, const TypeInfo& type) {
    Node& node = place.Add(std::string(name));
    Place(node, {1, 1}, {1, 1}, {0.5f, 0.5f}, {-16, -16}, {84, 88});
    node.Component("LayoutElement").Set("ignoreLayout", true);
    Box(node, "close");
    node.Component(type.name);
    Caption(node, "label", "title", "\xC3\x97", 0, 6);
    return node;
  }

  Node& AddToggle(Node& place, std::string_view name, const Hint& hint, const TypeInfo& type) {
    Node& node = place.Add(std::string(name));
    PlaceAt(node, {0.5f, 0.5f}, {}, {280, 84});
    Prefer(node, {280, 84});
    Box(node, "tab");
    Node& mark = node.Add("mark");
    Stretch(mark, 6, 6, 6, 6);
    Box(mark, BoxStyle(hint, "mark"), false);
    node.Component(type.name).Set("mark", mark.Path());
    Caption(node, "label", "tab", FirstText(hint, name));
    return node;
  }

  Node& AddSlider(Node& place, std::string_view name, const TypeInfo& type) {
    Node& node = place.Add(std::string(name));
    PlaceAt(node, {0.5f, 0.5f}, {}, {480, 48});
    Prefer(node, {480, 48});
    Box(node, "track");
    Node& fill = node.Add("fill");
    Place(fill, {0, 0}, {0, 1}, {0, 0.5f}, {5, 0}, {-10, -10});
    Box(fill, "fill", false);
    Node& handle = node.Add("handle");
    Place(handle, {0, 0.5f}, {0, 0.5f}, {0.5f, 0.5f}, {}, {60, 60});
    Box(handle, "knob", false);
    Json& slider = node.Component(type.name);
    slider.Set("fill", fill.Path());
    slider.Set("handle", handle.Path());
    slider.Set("value", 0.5);
    return node;
  }

  Node& AddScrollbar(Node& place, std::string_view name, const TypeInfo& type) {
    Node& node = place.Add(std::string(name));
    PlaceAt(node, {1, 0.5f}, {}, {20, 400});
    Prefer(node, {20, 400});
    Box(node, "track");
    Node& handle = node.Add("handle");
    Stretch(handle);
    Box(handle, "fill", false);
    node.Component(type.name).Set("handle", handle.Path());
    return node;
  }

  Node& AddScroll(Node& place, std::string_view name, const Hint& hint, const TypeInfo& type) {
    Node& node = place.Add(std::string(name));
    PlaceAt(node, {0.5f, 0.5f}, {}, {1200, 560});
    node.Component("LayoutElement").Set("preferred", Pair(1200, 560));
    node.Component("LayoutElement").Set("flexible", Pair(1, 1));
    Box(node, "well");
    node.Component("RectMask");
    Node& content = node.Add("content");
    Place(content, {0, 0.5f}, {1, 0.5f}, {0.5f, 1}, {}, {0, 0});
    Line(content, "VerticalLayout", "UpperCenter", {20, 20}, true);
    content.Component("ContentSizeFitter").Set("vertical", "Preferred");
    node.Component(type.name).Set("content", content.Path());
    if (const TypeInfo* item = FindType(hint.After("list of "))) {
      // The item waits beside the content, where it takes no room.
      Node& view = AddView(node, "item", Hint("row"), *item);
      view.active = false;
      Place(view, {0, 1}, {1, 1}, {0.5f, 1}, {}, {0, 112});
      Prefer(view, {-1, 112});
      Json& controller = node.Component("UIScrollController");
      controller.Set("itemPrefab", view.Path());
      controller.Set("minHoldersCount", 8);
      controller.Set("useLayoutElement", true);
      controller.Set("autoScrollAnchor", -0.5);  // the list begins at its upper end
    }
    return node;
  }

  Node& AddDropdown(Node& place, std::string_view name, const TypeInfo& type) {
    Node& node = place.Add(std::string(name));
    PlaceAt(node, {0.5f, 0.5f}, {}, {360, 84});
    Prefer(node, {360, 84});
    Box(node, "tab");
    Caption(node, "label", "tab", Words(name));
    Node& arrow = node.Add("arrow");
    PlaceAt(arrow, {1, 0.5f}, {-22, 0}, {40, 40});
    Text(arrow, "badge", "\xE2\x96\xBC");
    Node& list = node.Add("list");
    Place(list, {0, 0}, {1, 0}, {0.5f, 1}, {0, -8}, {0, 0});
    Box(list, "panel");
    Line(list, "VerticalLayout", "UpperCenter", {14, 14}, true);
    list.Component("ContentSizeFitter").Set("vertical", "Preferred");
    Node& item = AddToggle(list, "item", Hint(""), TypeOf<Toggle>());
    Json& dropdown = node.Component(type.name);
    dropdown.Set("caption", node.Path() + "/label");
    dropdown.Set("list", list.Path());
    dropdown.Set("item", item.Path());
    return node;
  }

  Node& AddInput(Node& place, std::string_view name, const TypeInfo& type) {
    Node& node = place.Add(std::string(name));
    PlaceAt(node, {0.5f, 0.5f}, {}, {560, 84});
    Prefer(node, {560, 84});
    Box(node, "track");
    Json& input = node.Component(type.name);
    for (const char* part : {"placeholder", "label"}) {
      bool isLabel = part == std::string_view("label");
      Caption(node, part, isLabel ? "text" : "small", isLabel ? "" : Words(name));
      input.Set(part, node.Path() + "/" + part);
    }
    return node;
  }

  Node& AddHolder(Node& place, std::string_view name, const Hint& hint) {
    Node& node = place.Add(std::string(name));
    PlaceAt(node, {0.5f, 0.5f}, {}, _theme.icon);
    std::string_view box = BoxStyle(hint, "");
    if (!box.empty()) Box(node, box, false);
    if (hint.Has("spinner")) {
      Place(node, {0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {}, {160, 160});
      node.Component("Spinner");
    } else {
      Line(node, hint.Has("column") ? "VerticalLayout" : "HorizontalLayout", "MiddleCenter",
           box.empty() ? Vec2{} : Vec2{56, 12});
    }
    return node;
  }

  Node& AddView(Node& place, std::string_view name, const Hint& hint, const TypeInfo& type) {
    Node& node = place.Add(std::string(name));
    PlaceAt(node, {0.5f, 0.5f}, {}, {400, 300});
    std::string_view box = BoxStyle(hint, "card");
    if (!hint.Has("bare")) Box(node, box);
    node.isRow = hint.Has("row");
    Line(node, node.isRow ? "HorizontalLayout" : "VerticalLayout", "MiddleCenter", {28, 24});
    Json& fields = node.Component(type.name);
    Json filled = std::move(fields);
    Fill(node, type, filled, {{"body", &node}}, false);
    node.Component(type.name) = std::move(filled);
    return node;
  }

  const Theme& _theme;
};

// --- skeletons ---

Node& Region(Node& parent, const char* name, const char* layout, const char* alignment) {
  Node& node = parent.Add(name);
  Line(node, layout, alignment);
  return node;
}

Regions Popup(Node& root) {
  Node& backdrop = root.Add("backdrop");
  Stretch(backdrop);
  Node& panel = root.Add("panel");
  PlaceAt(panel, {0.5f, 0.5f}, {}, {1040, 400});
  Box(panel, "panel");
  Line(panel, "VerticalLayout", "UpperCenter", {70, 64}, true);
  panel.Component("ContentSizeFitter").Set("vertical", "Preferred");
  // Pops up, also while the game is paused.
  panel.Component("CanvasGroup");
  panel.Component("ClipPlayer").Set("playOnEnable", true);
  panel.Component("ClipPlayer").Set("realTime", true);
  Node& heading = panel.Add("header");
  Place(heading, {0.5f, 1}, {0.5f, 1}, {0.5f, 0.5f}, {0, 0}, {0, 100});
  heading.Component("LayoutElement").Set("ignoreLayout", true);
  Line(heading, "HorizontalLayout", "MiddleCenter");
  heading.platesTitles = true;
  heading.Component("ContentSizeFitter").Set("horizontal", "Preferred");
  Node& body = Region(panel, "body", "VerticalLayout", "MiddleCenter");
  Place(body, {0, 0}, {1, 1}, {0.5f, 0.5f}, {}, {});
  body.Component("LayoutElement").Set("minimum", Pair(-1, 150));
  Node& footer = Region(panel, "footer", "HorizontalLayout", "MiddleCenter");
  return {
      {"backdrop", &backdrop}, {"header", &heading}, {"body", &body}, {"footer", &footer}, {"close", &panel}};
}

Regions FullScreen(Node& root, const Theme& theme, const ScreenManifest::Row& row) {
  Node& backdrop = root.Add("backdrop");
  Stretch(backdrop);
  if (row.fields["background"].IsNull()) {
    Box(backdrop, "screen");
    for (int i = 0; i < 3; ++i) {
      Node& stripe = backdrop.Add("stripe");
      Place(stripe, {0.15f + 0.3f * static_cast<float>(i), 0}, {0.22f + 0.36f * static_cast<float>(i), 1},
            {0.5f, 0.5f}, {}, {});
      Box(stripe, "stripe", false);
      stripe.Component("Image").Set("slant", 0.5);
    }
  }
  Node& safe = root.Add("safeArea");
  Stretch(safe);
  safe.Component("SafeAreaFitter");
  Node& header = safe.Add("header");
  Place(header, {0, 1}, {1, 1}, {0.5f, 1}, {}, {0, theme.header});
  const bool isResult = row.skeleton == "result", hasTabs = row.skeleton == "tabs";
  Line(header, "HorizontalLayout", isResult ? "MiddleCenter" : "MiddleLeft", {60, 0});
  if (!row.title.empty()) {
    Node& title = header.Add("screenTitle");
    Text(title, "screenTitle", row.title, "MiddleLeft");
    title.Component("LabelLocalizator");
  }
  // Its bar goes on below notches and round corners, what stands on it doesn't.
  constexpr float beyond = 300;
  Node& footer = safe.Add("footer");
  Place(footer, {0, 0}, {1, 0}, {0.5f, 0}, {}, {2 * beyond, theme.footer});
  Box(footer, "bar", false);
  Line(footer, "HorizontalLayout", isResult ? "MiddleCenter" : "MiddleRight", {60 + beyond, 0});
  constexpr float tabsWidth = 340;
  Node& tabs = safe.Add("tabs");
  Place(tabs, {0, 0}, {0, 1}, {0, 0.5f}, {40, (theme.footer - theme.header) / 2},
        {tabsWidth, -theme.footer - theme.header});
  Line(tabs, "VerticalLayout", "UpperLeft", {0, 20}, true);
  Node& body = safe.Add("body");
  Stretch(body, hasTabs ? tabsWidth + 80 : 60, theme.footer + 10, 60, theme.header);
  body.Component("FlowLayout").Set("spacing", Pair(theme.spacing, theme.spacing));
  body.Component("FlowLayout").Set("childAlignment", "MiddleCenter");
  return {{"backdrop", &backdrop}, {"header", &header}, {"body", &body},
          {"footer", &footer},     {"tabs", &tabs},     {"close", &safe}};
}

Regions Plain(Node& root) {
  Node& backdrop = root.Add("backdrop");
  Stretch(backdrop);
  Node& safe = root.Add("safeArea");
  Stretch(safe);
  safe.Component("SafeAreaFitter");
  Regions regions{{"backdrop", &backdrop}, {"close", &safe}};
  // Nine places from which things grow inwards.
  const std::pair<const char*, Vec2> places[] = {
      {"topLeft", {0, 1}},    {"top", {0.5f, 1}},     {"topRight", {1, 1}},
      {"left", {0, 0.5f}},    {"body", {0.5f, 0.5f}}, {"right", {1, 0.5f}},
      {"bottomLeft", {0, 0}}, {"footer", {0.5f, 0}},  {"bottomRight", {1, 0}}};
  for (auto& [name, anchor] : places) {
    Node& node = safe.Add(name);
    PlaceAt(node, anchor, Vec2{(0.5f - anchor.x) * 80, (0.5f - anchor.y) * 60}, {0, 0});
    Line(node, "VerticalLayout", "MiddleCenter");
    node.Component("ContentSizeFitter").Set("horizontal", "Preferred");
    node.Component("ContentSizeFitter").Set("vertical", "Preferred");
    regions[name] = &node;
  }
  regions["header"] = regions["top"];
  return regions;
}

Node MakeRoot(const std::string& name) {
  Node root;
  root.name = name;
  Stretch(root);
  root.Component("Canvas");
  root.Component("CanvasScaler");
  root.Component("Raycaster");
  return root;
}

// For every row of the manifest whose component exists by now.
std::optional<Json> MakeTemplate(std::string_view path) {
  for (std::string_view folder : {"ui/screens/", "ui/derived/"}) {
    if (!path.starts_with(folder)) continue;
    const ScreenManifest::Row* row = ScreenManifest::Instance().FindByName(path.substr(folder.size()));
    if (row && row->Screen()) return TemplateBuilder::Build(*row);
  }
  return std::nullopt;
}

[[maybe_unused]] const bool makesTemplates = Resources::AddTemplateMaker(&MakeTemplate);

}  // namespace

Json TemplateBuilder::Build(const ScreenManifest::Row& row) {
  const TypeInfo* type = FindType(row.type);
  const Theme& theme = Theme::Instance();
  Node root = MakeRoot(row.name);
  Regions regions = row.skeleton == "popup"   ? Popup(root)
                    : row.skeleton == "plain" ? Plain(root)
                                              : FullScreen(root, theme, row);
  Json fields = row.fields.IsObject() ? row.fields : Json(Json::Object{});
  Builder(theme).Fill(root, *type, fields, regions, true);
  root.Component(row.type) = std::move(fields);
  // Bars without anything on them would only stand there.
  for (const char* region : {"footer", "tabs"})
    if (auto found = regions.find(region); found != regions.end() && found->second->children.empty())
      found->second->active = false;
  Json json = root.Write();
  if (!row.tag.empty()) json.Set("tag", row.tag);
  return json;
}

Json TemplateBuilder::BuildView(const TypeInfo& type) {
  Node root;
  root.name = type.name;
  PlaceAt(root, {0.5f, 0.5f}, {}, {400, 300});
  Line(root, "VerticalLayout", "MiddleCenter", {28, 24});
  Json fields = Json::Object{};
  Builder(Theme::Instance()).Fill(root, type, fields, {{"body", &root}}, false);
  root.Component(type.name) = std::move(fields);
  return root.Write();
}

}  // namespace zr
