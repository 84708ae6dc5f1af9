#pragma once

#include <list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/canvas/rectangle.h"
#include "platform/core/json.h"

namespace zr {

// An interface object on its way into a template. Layout files and derived templates both build a tree of these and
// write it out as the JSON that content_tree.h describes. Lengths are canvas units.
class TemplateNode {
 public:
  explicit TemplateNode(std::string name = {}) : name(std::move(name)) {}

  std::string name;
  bool active = true;
  std::optional<float> scale;
  TemplateNode* parent = nullptr;
  std::vector<std::unique_ptr<TemplateNode>> children;

  // --- the tree ---
  TemplateNode& Add(std::string_view childName);  // the name gets a number where a sibling has it already
  // Makes this node a copy of another template, which its own members then change. False if there is none.
  bool CopyOf(std::string_view templatePath);
  bool IsCopy() const { return static_cast<bool>(_original); }
  // The nearest object of that name below this one, also inside copied templates.
  TemplateNode* FindPart(std::string_view partName);
  std::string Path() const;  // as references spell it

  // --- components ---
  Json& Component(std::string_view type);  // its fields; added when it is missing
  // As above, but a class takes the place and the fields of a base class that the node already has.
  Json& Component(const TypeInfo& type);
  bool Has(const TypeInfo& type) const;  // or a class derived from it
  template <class T>
  bool Has() const {
    return Has(TypeOf<T>());
  }
  std::vector<const TypeInfo*> ComponentTypes() const;  // those of a copied template as well
  void Drop(std::string_view type);
  // Changes one half of a field that holds a pair of numbers.
  void SetAlong(const TypeInfo& type, std::string_view field, Axis axis, float value);

  // --- places ---
  void Place(Vec2 anchorMin, Vec2 anchorMax, Vec2 pivot, Vec2 position, Vec2 size);
  void PlaceAt(Vec2 anchor, Vec2 position, Vec2 size) { Place(anchor, anchor, anchor, position, size); }
  void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);
  void SetSize(Vec2 size);  // on its own, centred, and as what it asks of a row or column
  void Arrange(Axis along, Anchor alignment, Vec2 padding = {}, bool expandWidth = false);

  // --- looks, by the names of the theme's styles ---
  void Box(std::string_view style, bool catchesTouches = true);
  void Text(std::string_view style, std::string_view text, Anchor alignment = Anchor::MiddleCenter);

  Json Write() const;

 private:
  std::list<std::pair<std::string, Json>> _components;  // a list, because callers keep references into it
  std::string _template;
  Ref<SceneObject> _original;  // of a copy, or of a part of one
};

Json ToJson(Vec2 pair);
bool DerivesFrom(const TypeInfo& type, const TypeInfo& base);  // or is that class

}  // namespace zr
