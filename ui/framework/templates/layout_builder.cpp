#include "ui/framework/templates/layout_builder.h"

#include <algorithm>

#include "foundation/text/text.h"
#include "platform/canvas/layout.h"
#include "platform/canvas/text/label.h"
#include "platform/content/field_io.h"
#include "platform/content/resources.h"
#include "platform/core/log.h"
#include "sound/components/sound_event_mono.h"
#include "ui/framework/templates/field_hint.h"
#include "ui/framework/templates/layout_words.h"
#include "ui/framework/templates/skeleton.h"
#include "ui/framework/templates/standard_controls.h"
#include "ui/framework/templates/template_node.h"

namespace zr {
namespace {

bool IsArrangement(std::string_view word) { return word == "row" || word == "column" || word == "grid"; }
bool IsRepetition(const LayoutLine::Word& word) {
  return word.key.starts_with('x') && ParseInt(word.key.substr(1));
}

// Puts a reference into `value` at the end of a way through fields and list indices. A list at the end grows by one.
// Returns the class that the reference needs, or null where the way leads to no reference.
const TypeInfo* StoreReference(const ValueType& type, Json& value, std::span<const std::string> way,
                               const std::string& path) {
  if (type.kind == ValueKind::Reference && way.empty()) {
    value = path;
    return &type.record();
  }
  if (type.kind == ValueKind::List) {
    Json::Array items = value.Items();
    const std::optional<int> index = way.empty() ? static_cast<int>(items.size()) : ParseInt(way[0]);
    if (!index || *index < 0) return nullptr;
    items.resize(std::max<size_t>(items.size(), *index + 1));
    const TypeInfo* needed =
        StoreReference(*type.element, items[*index], way.subspan(way.empty() ? 0 : 1), path);
    if (needed) value = std::move(items);
    return needed;
  }
  const FieldInfo* field =
      type.kind == ValueKind::Record && !way.empty() ? type.record().Find(way[0]) : nullptr;
  if (!field) return nullptr;
  Json member = value[way[0]];
  const TypeInfo* needed = StoreReference(*field->type, member, way.subspan(1), path);
  if (needed) value.Set(way[0], std::move(member));
  return needed;
}

// Builds the objects from the top down. For each line:
// 1. its kind makes the object, or finds one that is there already;
// 2. its components are added and their fields checked;
// 3. its bindings enter the object into fields of components on it or above it;
// 4. its words set looks, arrangement and place, and its children follow.
// In the end, references of the added components that no line has bound are reported.
class LayoutBuilder {
 public:
  explicit LayoutBuilder(std::string_view path)
      : _file(Format("content/{0}.layout", path)), _root(std::string(path.substr(path.rfind('/') + 1))) {
    if (path.starts_with("ui/screens/")) _row = ScreenManifest::Instance().FindByName(_root.name);
  }

  Json Build(std::string_view text) {
    _root.Component("AnchoredRect");
    Reporting([&] { BuildTop(LayoutLine::Parse(text)); });
    for (const Added& added : _added) ReportUnbound(added);
    if (_skeleton) _skeleton->HideEmptyBars();
    Json json = _root.Write();
    if (_row && !_row->tag.empty()) json.Set("tag", _row->tag);
    return json;
  }

 private:
  struct Made {
    TemplateNode* node;
    TemplateNode* inner;  // takes the children
    bool isPlaced;
  };
  struct Added {
    TemplateNode* node;
    const TypeInfo* type;
    int line;
    // What the object had already; their fields are not the line's to bind.
    std::vector<const TypeInfo*> before;
  };

  template <class Step>
  void Reporting(Step step) {
    try {
      step();
    } catch (const LayoutError& error) {
      LogError("{0}:{1}: {2}", _file, error.line, error.what());
    }
  }

  void BuildTop(const LayoutLine& line) {
    const Made made = Skeleton::IsKind(line.kind) ? MakeSkeleton(line) : MakeOrExtend(line, _root);
    if (_row && _row->Screen()) {
      Json& fields = AddComponent(_root, *_row->Screen(), line.line);
      for (const auto& [name, value] : _row->fields.Members()) fields.Set(name, value);
    }
    Finish(line, made);
  }

  Made MakeSkeleton(const LayoutLine& line) {
    _skeleton.emplace(_root, line.kind, _row ? *_row : ScreenManifest::Row());
    Skeleton::Regions& regions = _skeleton->regions;
    if (line.kind == "plain") regions["body"] = regions["close"];  // the whole safe area
    regions["body"]->Drop("FlowLayout");
    return {_skeleton->isPopup ? regions["close"] : &_root, regions["body"], true};
  }

  void BuildChild(const LayoutLine& line, const Made& parent) {
    const bool isOnSkeleton = _skeleton && parent.inner == _skeleton->regions["body"];
    if (line.kind == "part") {
      TemplateNode* part = line.words.empty() ? nullptr : parent.node->FindPart(line.words[0].key);
      if (!part) throw LayoutError(line.line, "'part' needs the name of an object inside its parent");
      LayoutLine rest = line;
      rest.words.erase(rest.words.begin());
      Finish(rest, {part, part, true});
    } else if (isOnSkeleton && line.kind == "title") {
      TemplateNode& title =
          StandardControls::AddTitle(*_skeleton->regions["header"], NameOf(line), "", _skeleton->isPopup);
      Finish(line, {&title, &title, true});
    } else if (isOnSkeleton && (line.kind == "close" || line.kind == "dim")) {
      Finish(line,
             Make(line, _skeleton->regions[line.kind == "dim" ? "backdrop" : "close"]->Add(NameOf(line))));
    } else if (isOnSkeleton && _skeleton->regions.contains(line.kind)) {
      TemplateNode* region = _skeleton->regions[line.kind];
      Finish(line, {region, region, true});
      if (line.kind == "backdrop" && line.Find("screen")) {
        region->Add("scenery").CopyOf("ui/controls/scenery");
        // A plain screen that covers the one before is a full screen like any other.
        if (!_root.Has<SoundEventMono>()) Skeleton::SetShowSound(_root, Skeleton::transitionSound);
      }
    } else {
      const auto repetition = std::ranges::find_if(line.words, &IsRepetition);
      const int count = repetition == line.words.end() ? 1 : *ParseInt(repetition->key.substr(1));
      for (int i = 0; i < count; ++i) Finish(line, MakeOrExtend(line, parent.inner->Add(NameOf(line))));
    }
  }

  static std::string NameOf(const LayoutLine& line) {
    if (const LayoutLine::Word* name = line.Find("name")) return name->value.AsText();
    return line.bindings.empty() ? line.kind.substr(line.kind.rfind('/') + 1) : line.bindings[0];
  }

  // An extended piece is built from its own lines instead of being copied, so that its components can be replaced.
  Made MakeOrExtend(const LayoutLine& line, TemplateNode& node) {
    if (!line.Find("extend")) return Make(line, node);
    const std::optional<std::string> text = Resources::ReadFile(line.kind + ".layout");
    if (!text) throw LayoutError(line.line, Format("there is no layout file '{0}' to extend", line.kind));
    const LayoutLine piece = LayoutLine::Parse(*text);
    const Made made = MakeOrExtend(piece, node);
    Finish(piece, made);
    return {made.node, made.inner, true};
  }

  static Made Make(const LayoutLine& line, TemplateNode& node) {
    const std::string& kind = line.kind;
    const std::string text = line.text.value_or("");
    Made made{&node, &node, false};
    if (IsArrangement(kind)) {
      LayoutWords::SetArrangement(kind, node);
    } else if (kind == "text") {
      node.Text("text", "");
      node.Component("Label").Set("smallestSize", 20);
    } else if (kind == "image") {
      node.Component("Image").Set("preserveAspect", true);
      node.Component("Image").Set("raycastTarget", false);
    } else if (kind == "space") {
      node.Component("LayoutElement").Set("flexible", ToJson({1, 1}));
    } else if (kind == "scroll") {
      made.inner = &StandardControls::MakeScrollView(node, line.Find("row") || line.Find("rows"));
    } else if (kind != "box") {
      MakeControl(line, text, node);
      made.isPlaced = true;
    }
    return made;
  }

  static void MakeControl(const LayoutLine& line, const std::string& text, TemplateNode& node) {
    const std::string& kind = line.kind;
    if (kind == "button") return StandardControls::MakeButton(node, text);
    if (kind == "toggle") return StandardControls::MakeToggle(node, text);
    if (kind == "dropdown") return StandardControls::MakeDropdown(node, text);
    if (kind == "input") return StandardControls::MakeInput(node, text);
    if (kind == "slider") return StandardControls::MakeSlider(node);
    if (kind == "scrollbar") return StandardControls::MakeScrollbar(node);
    if (kind == "spinner") return StandardControls::MakeSpinner(node);
    if (kind == "close") return StandardControls::MakeCloseButton(node);
    if (kind == "dim") return StandardControls::MakeBackdrop(node);
    if (kind.find('/') == std::string::npos || !node.CopyOf(kind))
      throw LayoutError(line.line, Format("there is no kind of object or piece '{0}'", kind));
  }

  void Finish(const LayoutLine& line, const Made& made) {
    // A popup's words are about its panel, but its components stand at the top like those of any screen.
    TemplateNode& node = *made.node;
    TemplateNode& owner = line.kind == "popup" ? _root : node;
    for (const LayoutLine::Word& word : line.words)
      if (IsArrangement(word.key)) LayoutWords::SetArrangement(word.key, *made.inner);
    for (const LayoutLine::ComponentWords& component : line.components)
      Reporting([&] { AddComponent(owner, component); });
    for (const std::string& binding : line.bindings) Reporting([&] { Bind(binding, owner, line.line); });
    if (node.Has<Label>()) SetText(line, node);
    for (const LayoutLine::Word& word : line.words)
      if (word.key != "name" && word.key != "extend" && !IsArrangement(word.key) && !IsRepetition(word))
        Reporting([&] { LayoutWords::Apply(word, node, *made.inner); });
    Reporting([&] { LayoutWords::Place(line, node, made.isPlaced); });
    for (const LayoutLine& child : line.children) Reporting([&] { BuildChild(child, made); });
  }

  // A text that a field refers to is written by code, unless its line asks for the translation; any other is translated.
  static void SetText(const LayoutLine& line, TemplateNode& node) {
    if (line.text) node.Component(TypeOf<Label>()).Set("text", *line.text);
    const auto isTranslation = [](const LayoutLine::ComponentWords& component) {
      return component.type.key == "LabelLocalizator";
    };
    if (!line.bindings.empty() && std::ranges::none_of(line.components, isTranslation))
      node.Drop("LabelLocalizator");
    else if (line.text)
      node.Component("LabelLocalizator");
  }

  Json& AddComponent(TemplateNode& node, const TypeInfo& type, int line) {
    if (!node.Has(type)) _added.push_back({&node, &type, line, node.ComponentTypes()});
    return node.Component(type);
  }

  void AddComponent(TemplateNode& node, const LayoutLine::ComponentWords& words) {
    const TypeInfo* type = FindType(words.type.key);
    if (!type || !type->create || !(type->hooks & Component::Any))
      throw LayoutError(words.type.line, Format("there is no component '{0}'", words.type.key));
    Json& fields = AddComponent(node, *type, words.type.line);
    for (const LayoutLine::Word& word : words.fields)
      Reporting([&] {
        if (std::optional<Json> value = FieldValue(*type, word)) fields.Set(word.key, std::move(*value));
      });
  }

  // None where the value doesn't fit, which has been logged then.
  std::optional<Json> FieldValue(const TypeInfo& type, const LayoutLine::Word& word) const {
    const Json value = word.value.IsNull() ? Json(true) : word.value;
    const FieldInfo* field = type.Find(word.key);
    if (!field && word.key == "enabled") return value;
    if (!field) throw LayoutError(word.line, Format("{0} has no field '{1}'", type.name, word.key));

    const bool isList = field->type->kind == ValueKind::List;
    const ValueKind kind = (isList ? field->type->element : field->type)->kind;
    if (kind == ValueKind::Reference && !isList) {
      if (value.AsText() == "none") return Json();
      if (value.AsText().starts_with("ui/")) return Json(Json::Object{{"template", value}});
    }
    const Json whole = isList && !value.IsArray() ? Json(Json::Array{value}) : value;
    // What may name other objects or files is checked when the template is read.
    if (kind == ValueKind::Reference || kind == ValueKind::Record || kind == ValueKind::Asset) return whole;
    const std::unique_ptr<void, void (*)(void*)> sample(type.create(), type.destroy);
    FieldReader reader(Format("{0}:{1}: {2}", _file, word.line, type.name));
    reader.Read(type, Json::Object{{word.key, whole}}, sample.get());
    return reader.Errors() == 0 ? std::optional(whole) : std::nullopt;
  }

  // "field", "Class.field" or "field.0.member". The nearest component above the object that has the field takes it;
  // the object's own components are asked last, unless their class is named.
  void Bind(const std::string& binding, TemplateNode& node, int line) {
    std::vector<std::string> way;
    for (std::string_view step : Split(binding, ".")) way.emplace_back(step);
    const TypeInfo* only = way.size() > 1 ? FindType(way[0]) : nullptr;
    if (only) way.erase(way.begin());

    std::vector<TemplateNode*> owners;
    for (TemplateNode* above = node.parent; above; above = above->parent) owners.push_back(above);
    owners.insert(only ? owners.begin() : owners.end(), &node);
    for (TemplateNode* owner : owners)
      for (const TypeInfo* type : owner->ComponentTypes()) {
        const FieldInfo* field = way.empty() || (only && only != type) ? nullptr : type->Find(way[0]);
        if (!field) continue;
        Json value = owner->Component(type->name)[way[0]];
        // A control's own parts are bound already, and must not hide a field of the same name further up.
        if (value.IsText() && !only) continue;
        const TypeInfo* needed = StoreReference(*field->type, value, std::span(way).subspan(1), node.Path());
        if (!needed) continue;
        owner->Component(type->name).Set(way[0], std::move(value));
        if (needed == &TypeOf<SceneObject>() || node.Has(*needed)) return;
        if (!needed->create)
          throw LayoutError(line, Format("'@{0}' needs some kind of {1}", binding, needed->name));
        AddComponent(node, *needed, line);
        return;
      }
    throw LayoutError(line, Format("no component here or above has a free reference '{0}'", binding));
  }

  void ReportUnbound(const Added& added) const {
    const Json& fields = added.node->Component(*added.type);
    for (const FieldInfo& field : added.type->fields) {
      const auto isInherited = [&](const TypeInfo* base) {
        return base->Find(field.name) && DerivesFrom(*added.type, *base);
      };
      if (field.type->kind == ValueKind::Reference && !fields.Has(field.name) &&
          !FieldHint(field.hint).MayStayUnset() && std::ranges::none_of(added.before, isInherited))
        LogError("{0}:{1}: {2} needs an object marked '@{3}', or '{3}=none'", _file, added.line,
                 added.type->name, field.name);
    }
  }

  const std::string _file;
  TemplateNode _root;
  const ScreenManifest::Row* _row = nullptr;  // of a screen's file
  std::optional<Skeleton> _skeleton;
  std::vector<Added> _added;
};

}  // namespace

Json BuildLayout(std::string_view path, std::string_view text) { return LayoutBuilder(path).Build(text); }

}  // namespace zr
