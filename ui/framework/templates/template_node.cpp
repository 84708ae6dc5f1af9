/*
 * Builds a tree of named nodes, each with a list of component names and their JSON fields, and
 * turns it into a template at the end. A node may stand for a copy of a loaded template: it then
 * holds only what is different, and searches for parts, component types and pairs of numbers fall
 * back on the loaded original. Placing, arranging and styling all end as fields set through
 * Component, which adds an entry on first use, so a later call overwrites an earlier one until
 * Write is called.
 */
#include "ui/framework/templates/template_node.h"

#include <algorithm>

#include "platform/canvas/layout.h"
#include "platform/content/field_io.h"
#include "platform/content/resources.h"
#include "ui/framework/templates/theme.h"

namespace zr {

Json ToJson(Vec2 pair) { return Json::Array{static_cast<double>(pair.x), static_cast<double>(pair.y)}; }

// There is no list of bases to look in: a sample object is created and the base is asked whether
// it finds itself in it. The type's constructor therefore runs on such a call. A type that can't
// be created, or isn't a Living, only derives from itself.
bool DerivesFrom(const TypeInfo& type, const TypeInfo& base) {
  if (&type == &base) return true;
  if (!type.create || !type.living || !base.from) return false;
  const std::unique_ptr<Living> sample(static_cast<Living*>(type.create()));
  return base.from(sample.get()) != nullptr;
}

TemplateNode& TemplateNode::Add(std::string_view childName) {
  // References find objects by name, so siblings need different ones.
  std::string unique(childName);
  // Names inside the copied original count as well, or a reference to the new child could find the
  // inherited one.
  const auto isTaken = [&] {
    return std::ranges::any_of(children, [&](auto& child) { return child->name == unique; }) ||
           (_original && _original->Find(unique));
  };
  // The number goes behind the name as it was given: a second "box" becomes "box2" and a third
  // "box3", not "box23".
  for (int i = 2; isTaken(); ++i) unique = std::string(childName) + std::to_string(i);
  TemplateNode& child = *children.emplace_back(std::make_unique<TemplateNode>(unique));
  child.parent = this;
  child.Component("AnchoredRect");
  return child;
}

// Without a template the node stays a plain one. Otherwise it starts as active or inactive as the
// original is.
bool TemplateNode::CopyOf(std::string_view templatePath) {
  _original = Resources::LoadTemplate(templatePath);
  if (!_original) return false;
  _template = templatePath;
  active = _original->IsActive();
  return true;
}

// Searching a copy also makes nodes for the original's direct children, so that they can be
// changed, and Write puts them out even when nothing was set on them. Direct children are tried
// before the search goes deeper, branch by branch.
TemplateNode* TemplateNode::FindPart(std::string_view partName) {
  if (_original)
    for (SceneObject* inherited : _original->Children()) {
      if (std::ranges::any_of(children, [&](auto& child) { return child->name == inherited->name; }))
        continue;
      TemplateNode& part = *children.emplace_back(std::make_unique<TemplateNode>(inherited->name));
      part.parent = this;
      part.active = inherited->IsActive();
      // The part points into the original but gets no template path, so Write gives it as a change
      // to an inherited object.
      part._original = *inherited;
    }
  for (auto& child : children)
    if (child->name == partName) return child.get();
  for (auto& child : children)
    if (TemplateNode* found = child->FindPart(partName)) return found;
  return nullptr;
}

// The root's own name never appears: its child "row" is "/row", and a "box" in that is "/row/box".
std::string TemplateNode::Path() const {
  if (!parent) return "/";
  return (parent->parent ? parent->Path() : "") + "/" + name;
}

Json& TemplateNode::Component(std::string_view type) {
  for (auto& [known, fields] : _components)
    if (known == type) return fields;
  return _components.emplace_back(type, Json::Object{}).second;
}

// A class that is the wanted one or derives from it is taken as it is. Failing that, an entry for
// a base is renamed and keeps its fields, but not in a copy, where the class is added beside it.
Json& TemplateNode::Component(const TypeInfo& type) {
  for (const TypeInfo* known : ComponentTypes())
    if (DerivesFrom(*known, type)) return Component(known->name);
  for (auto& [known, fields] : _components)
    if (const TypeInfo* base = FindType(known); base && !_original && DerivesFrom(type, *base)) {
      known = type.name;
      return fields;
    }
  return Component(type.name);
}

std::vector<const TypeInfo*> TemplateNode::ComponentTypes() const {
  std::vector<const TypeInfo*> types;
  if (_original)
    for (const zr::Component* component : _original->Components()) types.push_back(&component->Type());
  for (const auto& [known, fields] : _components)
    if (const TypeInfo* type = FindType(known); type && !std::ranges::count(types, type))
      types.push_back(type);
  return types;
}

bool TemplateNode::Has(const TypeInfo& type) const {
  return std::ranges::any_of(ComponentTypes(),
                             [&](const TypeInfo* known) { return DerivesFrom(*known, type); });
}

// Removes only the node's own entry, which ends references to its fields; a component of the
// original stays.
void TemplateNode::Drop(std::string_view type) {
  _components.remove_if([type](auto& entry) { return entry.first == type; });
}

// The half that isn't named must keep its value, so the whole pair is looked up first: in the
// node's fields, then in the original, then in a new object with its defaults. Setting the
// vertical half of [300, 96] to 80 writes [300, 80].
void TemplateNode::SetAlong(const TypeInfo& type, std::string_view field, Axis axis, float value) {
  Json& fields = Component(type);
  Json pair = fields[field];
  if (pair.IsNull() && _original)
    for (zr::Component* component : _original->Components())
      if (const void* inherited = type.from(component)) pair = WriteFields(type, inherited)[field];
  if (pair.IsNull()) {
    const std::unique_ptr<void, void (*)(void*)> sample(type.create(), type.destroy);
    pair = WriteFields(type, sample.get())[field];
  }
  Json::Array numbers = pair.Items();
  numbers[axis == Axis::Horizontal ? 0 : 1] = static_cast<double>(value);
  fields.Set(std::string(field), numbers);
}

void TemplateNode::Place(Vec2 anchorMin, Vec2 anchorMax, Vec2 pivot, Vec2 position, Vec2 size) {
  Json& rect = Component("AnchoredRect");
  rect.Set("anchorMin", ToJson(anchorMin));
  rect.Set("anchorMax", ToJson(anchorMax));
  rect.Set("pivot", ToJson(pivot));
  rect.Set("anchoredPosition", ToJson(position));
  rect.Set("sizeDelta", ToJson(size));
}

// With the anchors in the parent's corners the size is a difference from the parent's. Left 10 and
// right 30 give position -10 and width -40: in a parent 400 wide the node reaches from 10 to 370.
void TemplateNode::Stretch(float left, float bottom, float right, float top) {
  Place({0, 0}, {1, 1}, {0.5f, 0.5f}, {(left - right) / 2, (bottom - top) / 2},
        {-left - right, -bottom - top});
}

void TemplateNode::SetSize(Vec2 size) {
  PlaceAt({0.5f, 0.5f}, {}, size);
  Component("LayoutElement").Set("preferred", ToJson(size));
}

// Each direction is a component of its own, so a node that changes direction needs a Drop of the
// old layout first.
void TemplateNode::Arrange(Axis along, Anchor alignment, Vec2 padding, bool expandWidth) {
  Json& layout = Component(along == Axis::Horizontal ? "HorizontalLayout" : "VerticalLayout");
  layout.Set("spacing", static_cast<double>(Theme::Instance().spacing));
  layout.Set("childAlignment", ToText(alignment));
  layout.Set("expandWidth", expandWidth);
  const int sideways = ToInt(padding.x), upright = ToInt(padding.y);
  layout.Set("padding", WriteFields(Padding{sideways, sideways, upright, upright}));
}

void TemplateNode::Box(std::string_view style, bool catchesTouches) {
  Json& image = Component("Image");
  if (!catchesTouches) image.Set("raycastTarget", false);
  Component("Styled").Set("style", style);
}

void TemplateNode::Text(std::string_view style, std::string_view text, Anchor alignment) {
  Json& label = Component("Label");
  label.Set("text", text);
  label.Set("alignment", ToText(alignment));
  Component("Styled").Set("style", style);
}

Json TemplateNode::Write() const {
  Json json;
  if (!_template.empty()) json.Set("template", _template);
  json.Set("name", name);
  // A copy states this even when it is active, because its original may be inactive.
  if (!active || _original) json.Set("active", active);
  if (scale) json.Set("scale", Json::Array{double{*scale}, double{*scale}, 1.0});
  json.Set("components", Json::Object(_components.begin(), _components.end()));
  Json::Array list;
  for (const auto& child : children) list.push_back(child->Write());
  if (!list.empty()) json.Set("children", std::move(list));
  return json;
}

}  // namespace zr
