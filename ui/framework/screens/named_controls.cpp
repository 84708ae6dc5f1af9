/*
 * Finds controls by walking the field tables of live components, and judges whether a finger could
 * use them. Each lookup builds a fresh map from names to objects, so nothing is cached between
 * calls and numbers can shift when objects are shown or hidden. Finding, listing and random
 * drawing share that map and its numbering, so a name from one can be passed to another while the
 * scene stays the same.
 */
#include "ui/framework/screens/named_controls.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "foundation/objects/object_extensions.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "platform/controls/button.h"
#include "platform/core/format.h"
#include "platform/input/input.h"
#include "platform/maths/random.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

using ControlsByName = std::map<std::string, std::vector<Ref<SceneObject>>, std::less<>>;

// Declared ahead because records and lists nest: this and CollectFields call each other.
void CollectControls(const ValueType& type, const void* place, const std::string& name,
                     ControlsByName& controls);

// A list counts by its element type, so a list of numbers is skipped as a whole. A record passes
// without a look inside.
bool MayPointAtControls(const ValueType& type) {
  if (type.kind == ValueKind::List) return MayPointAtControls(*type.element);
  return type.kind == ValueKind::Record || type.kind == ValueKind::Reference;
}

// The name grows by one part per nested record. References are recorded but not followed, so the
// recursion ends with the data stored in the component itself.
void CollectFields(const TypeInfo& type, const void* object, const std::string& name,
                   ControlsByName& controls) {
  for (const FieldInfo& field : type.fields)
    if (MayPointAtControls(*field.type))  // which saves making up a name for each number and text
      CollectControls(*field.type, static_cast<const char*>(object) + field.offset,
                      name + "." + std::string(field.name), controls);
}

void CollectControls(const ValueType& type, const void* place, const std::string& name,
                     ControlsByName& controls) {
  if (type.kind == ValueKind::Record) {
    CollectFields(type.record(), place, name, controls);
  } else if (type.kind == ValueKind::List) {
    const auto* items = static_cast<const char*>(type.list->data(const_cast<void*>(place)));
    // Items share the name of their list and are told apart only by position: if one component
    // lists three shown buttons, the first of the next such component gets number 3.
    for (size_t i = 0; i < type.list->count(place); i++)
      CollectControls(*type.element, items + i * type.element->size, name, controls);
  } else if (Ref<SceneObject> object = NamedControls::ObjectOf(type, place)) {
    controls[name].push_back(object);
  }
}

ControlsByName AllControls() {
  ControlsByName controls;
  for (const Ref<Component>& component : World::Current().FindAll<Component>())
    CollectFields(component->Type(), component.Get(), std::string(component->Type().name), controls);
  // Shown objects move to the front, so a name without a number means a shown one if there is any.
  // The partition is stable, which keeps the found order within both halves.
  for (auto& [name, objects] : controls)
    std::ranges::stable_partition(objects, [](const auto& object) { return object->IsActiveInHierarchy(); });
  return controls;
}

// Why a finger can't use the control; empty when it can.
std::string TapObstacle(const SceneObject& control) {
  if (!control.IsActiveInHierarchy()) return "is not shown";
  const Ref<AnchoredRect> area = control.Get<AnchoredRect>();
  if (!area) return "is no part of the interface";
  if (Ref<Selectable> selectable = control.Get<Selectable>(); selectable && !selectable->IsInteractable())
    return "is disabled";
  const Vec2 point = area->ScreenRect().Center();
  if (!Rect{0, 0, float(Screen::Width()), float(Screen::Height())}.Contains(point))
    return "is off the screen";
  const Ref<Graphic> hit = Pointers::HitTest(point);
  if (!hit) return "takes no touches";
  // A hit on a descendant counts as well, since a button's label or image may be what catches the
  // touch.
  return hit->Object().IsChildOf(control) ? "" : "is covered by " + GetFullPath(hit->Object());
}

bool Reacts(const SceneObject& control) {
  return control.Get<PointerClickHandler>() || control.Get<PointerDownHandler>();
}

std::string NumberedName(const std::string& name, size_t number) {
  return number ? Format("{0}[{1}]", name, number) : name;
}

}  // namespace

// Every Ref to a component has the same layout, because Component is the first base of each.
Ref<SceneObject> NamedControls::ObjectOf(const ValueType& type, const void* place) {
  if (type.kind != ValueKind::Reference) return {};
  // A field that refers to an object directly is read as it is; other references go through the
  // component to the object that carries it.
  if (type.record().from == TypeOf<SceneObject>().from) return *static_cast<const Ref<SceneObject>*>(place);
  const auto& reference = *static_cast<const Ref<Component>*>(place);
  return reference ? Ref<SceneObject>(reference->Object()) : Ref<SceneObject>();
}

Ref<SceneObject> NamedControls::Find(std::string_view name) {
  const size_t bracket = name.find('[');
  std::optional<int64_t> index = 0;
  // For "RewardCell.button[2]" the bracket is at 17 of 20 characters, so one character from 18 on
  // is parsed: "2". The last character is dropped without a check that it is a bracket.
  if (bracket != name.npos) index = ParseInteger(name.substr(bracket + 1, name.size() - bracket - 2));
  const ControlsByName controls = AllControls();
  const auto found = controls.find(name.substr(0, bracket));
  // Text that is no number, a negative number and one past the end all give an empty reference,
  // just like an unknown name.
  if (found == controls.end() || !index || *index < 0 || *index >= std::ssize(found->second)) return {};
  return found->second[*index];
}

Vec2 NamedControls::TapPoint(std::string_view name) {
  const Ref<SceneObject> control = Find(name);
  const std::string obstacle = control ? TapObstacle(*control) : "is not shown";
  if (!obstacle.empty()) throw std::runtime_error(Format("{0} {1}", name, obstacle));
  // An empty obstacle implies that the rectangle exists, so it is used here without another check.
  return control->Get<AnchoredRect>()->ScreenRect().Center();
}

std::vector<std::string> NamedControls::Tappable() {
  std::vector<std::string> names;
  for (const auto& [name, controls] : AllControls())
    for (size_t i = 0; i < controls.size(); i++)
      if (Reacts(*controls[i]) && TapObstacle(*controls[i]).empty()) names.push_back(NumberedName(name, i));
  return names;
}

// The filter sees names without numbers, so it accepts or rejects all objects of one name
// together.
std::optional<NamedControls::Target> NamedControls::AnyTappable(
    Random& random, const std::function<bool(const std::string&)>& isWanted) {
  struct Candidate {
    std::string name;
    Ref<SceneObject> control;
  };
  std::map<std::string, std::vector<Candidate>> candidates;  // by the component's name
  for (const auto& [name, controls] : AllControls())
    if (isWanted(name))
      for (size_t i = 0; i < controls.size(); i++)
        if (controls[i]->IsActiveInHierarchy() && Reacts(*controls[i]))
          candidates[name.substr(0, name.find('.'))].push_back({NumberedName(name, i), controls[i]});
  // Each round removes one candidate, so the loop ends even when all are obstructed. The costly
  // hit test runs only for those drawn.
  while (!candidates.empty()) {
    const auto group = std::next(candidates.begin(), random.Range(0, int(candidates.size())));
    std::vector<Candidate>& equals = group->second;
    // Swapping the drawn one to the end lets it be removed without shifting the others, whose
    // order doesn't matter here.
    std::swap(equals[size_t(random.Range(0, int(equals.size())))], equals.back());
    const Candidate drawn = std::move(equals.back());
    equals.pop_back();
    // An emptied group must go, or a later round would draw from an empty list. This also ends the
    // life of what `equals` refers to, so the candidate was moved out before.
    if (equals.empty()) candidates.erase(group);
    if (TapObstacle(*drawn.control).empty())
      return Target{drawn.name, drawn.control->Get<AnchoredRect>()->ScreenRect().Center()};
  }
  return std::nullopt;
}

}  // namespace zr
