/*
 * Derives a screen's or view's template from the fields of its component class. FieldFiller goes
 * through the fields that hold references, makes an object for each as its type and hint ask, and
 * stores the object's path as the field's value. Build does this inside a Skeleton, while
 * BuildView does it in a single node; classes that are no known control become nested views with a
 * filler of their own. MakeTemplate is registered with Resources and answers requests for paths
 * below "ui/".
 */
#include "ui/framework/templates/template_builder.h"

#include <algorithm>

#include "foundation/text/text.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/text/label.h"
#include "platform/content/resources.h"
#include "platform/controls/dropdown.h"
#include "platform/controls/scroll_view.h"
#include "platform/controls/slider.h"
#include "platform/controls/text_input.h"
#include "platform/controls/toggle.h"
#include "platform/core/log.h"
#include "ui/framework/templates/field_hint.h"
#include "ui/framework/templates/layout_builder.h"
#include "ui/framework/templates/skeleton.h"
#include "ui/framework/templates/standard_controls.h"
#include "ui/framework/templates/template_node.h"
#include "ui/framework/templates/theme.h"

namespace zr {
namespace {

bool HoldsReferences(const ValueType& type) {
  // The search stops at a reference and doesn't look into the class behind it, so classes that
  // refer to each other can't send it round in circles.
  if (type.kind == ValueKind::Reference) return true;
  if (type.kind == ValueKind::List) return HoldsReferences(*type.element);
  return type.kind == ValueKind::Record &&
         std::ranges::any_of(type.record().fields, [](auto& field) { return HoldsReferences(*field.type); });
}

// Makes the objects that the fields of one component refer to.
class FieldFiller {
 public:
  // What the new objects are put into. It decides whether buttons go to a footer, whether a title
  // gets a plate and how big pictures are.
  enum class Holder { Screen, Popup, Card, Row };

  FieldFiller(TemplateNode& owner, Skeleton::Regions regions, Holder holder)
      : _owner(owner), _regions(std::move(regions)), _holder(holder) {}

  // Fields that `fields` has already are left alone.
  void Fill(const TypeInfo& type, Json& fields) {
    for (const FieldInfo& field : type.fields) {
      const FieldHint hint(field.hint);
      // Only fields with a reference somewhere inside need an object. Plain numbers and texts are
      // left out, and values given in the manifest win over derived ones.
      if (fields.Has(field.name) || hint.MayStayUnset() || !HoldsReferences(*field.type)) continue;
      _field = Format("{0}.{1}", type.name, field.name);
      for (std::string_view word : hint.UnknownWords()) Error("there is no hint", word);
      fields.Set(std::string(field.name), Value(*field.type, std::string(field.name), hint));
    }
  }

  static void MakeView(TemplateNode& node, const TypeInfo& type, Holder holder) {
    node.PlaceAt({0.5f, 0.5f}, {}, {400, 300});
    node.Arrange(holder == Holder::Row ? Axis::Horizontal : Axis::Vertical, Anchor::MiddleCenter, {28, 24});
    // A view has one region, its own node. Anything meant for a header or footer therefore ends up
    // in the body.
    FieldFiller(node, {{"body", &node}}, holder).Fill(type, node.Component(type.name));
  }

 private:
  void Error(std::string_view what, std::string_view word) const {
    LogError("The hint of {0}: {1} '{2}'", _field, what, word);
  }

  TemplateNode* ObjectAfter(const FieldHint& hint, std::string_view start) const {
    const std::string_view field = hint.After(start);
    // Finds only objects made before by this same filler, so a field has to be declared after the
    // one its hint names. Null means either that the hint has no such word or that the name is
    // unknown; only the latter is logged.
    if (const auto found = _made.find(field); found != _made.end()) return found->second;
    if (!field.empty()) Error("no earlier field is called", field);
    return nullptr;
  }

  // Follows the shape of the type: a record becomes an object with its own fields filled, a list
  // an array, and a reference the path of a new object.
  Json Value(const ValueType& type, const std::string& name, const FieldHint& hint) {
    if (type.kind == ValueKind::Record) {
      Json record = Json::Object{};
      Fill(type.record(), record);
      return record;
    }
    if (type.kind == ValueKind::List) {
      Json::Array list;
      // A list "slot" with a count of 3 makes slot1, slot2 and slot3, all with the same hint.
      for (int i = 1; i <= hint.Count(); ++i)
        list.push_back(Value(*type.element, name + std::to_string(i), hint));
      return list;
    }
    const std::string_view className = hint.After("as ");
    const TypeInfo* concrete = FindType(className);
    // An unknown class is only logged, and the field's declared type is used in its place.
    if (!concrete && !className.empty()) Error("there is no class", className);
    TemplateNode& node = Object(concrete ? *concrete : type.record(), name, hint);
    _made[name] = &node;
    // Prototypes are there to be copied, so they start inactive, as do objects with the word
    // "hidden".
    if (hint.Has("hidden") || name.ends_with("Proto") || name.ends_with("Prototype") ||
        name.ends_with("Prefab"))
      node.active = false;
    return node.Path();
  }

  template <class... Bases>
  static bool IsA(const TypeInfo& type) {
    return (DerivesFrom(type, TypeOf<Bases>()) || ...);
  }
  static bool IsComponent(const TypeInfo& type) { return type.create && type.hooks & Component::Any; }

  // Tries the cases in order: a part of an earlier object, the owner itself, then a new node in a
  // region or in an earlier object. The last case picks the place first and the look after it.
  TemplateNode& Object(const TypeInfo& type, const std::string& name, const FieldHint& hint) {
    if (TemplateNode* whole = ObjectAfter(hint, "of ")) return PartOf(*whole, type, name, hint);
    if (hint.Has("here") || IsA<Animator, ClipPlayer, CanvasGroup, Canvas>(type)) {
      // An owner that has the component keeps it as it is. Otherwise a new filler adds it and
      // fills its fields, using the same regions but as a card, so its buttons go to the body and
      // its titles get no plate.
      if (IsComponent(type) && !_owner.Has(type))
        FieldFiller(_owner, _regions, Holder::Card).Fill(type, _owner.Component(type.name));
      return _owner;
    }

    TemplateNode* inside = ObjectAfter(hint, "in ");
    const bool isOnScreen = _holder == Holder::Screen || _holder == Holder::Popup;
    std::string_view region = hint.Region();
    // Applies if the hint names no region or one that this skeleton lacks. A label "titleText"
    // then wants the header, a button on a screen or popup the footer, and the rest the body.
    if (!_regions.contains(region)) {
      const bool isTitle = IsA<Label>(type) && ToLower(name).find("title") != std::string::npos;
      region = isTitle ? "header" : IsA<Button>(type) && isOnScreen ? "footer" : "body";
    }
    // The wanted region may be missing too, as in a card, which has only "body". Every set of
    // regions must therefore contain "body", or this would read past the map's end.
    TemplateNode& place =
        inside ? *inside : *_regions.find(_regions.contains(region) ? region : "body")->second;

    // Asks for the wanted region, not for the place that was found: a title in a card stands in
    // its body and is still made by AddTitle.
    if (IsA<Label>(type) && region == "header" && !inside) {
      TemplateNode& title =
          StandardControls::AddTitle(place, name, hint.FirstText(name), _holder == Holder::Popup);
      if (const std::string_view style = hint.TextStyle(""); !style.empty())
        title.Component("Styled").Set("style", style);
      return title;
    }
    TemplateNode& node = place.Add(name);
    // A piece named in the hint comes before everything the type would suggest.
    if (!hint.Piece().empty()) {
      node.CopyOf(hint.Piece());
    } else if (MakeControl(node, type, hint)) {
      // MakeControl adds the standard component. This asks for the field's own class, which may be
      // one derived from it.
      if (IsComponent(type)) node.Component(type);
    } else if (!IsComponent(type) || IsA<AnchoredRect>(type) || type.name == "Component") {
      // Types that only stand for a place get a simple container, as there are no fields to fill.
      MakeHolder(node, hint);
    } else {
      if (!hint.Has("bare")) node.Box(hint.BoxStyle("card"));
      // Here the filling goes down a level: the class gets a filler of its own, whose hints can't
      // name fields of this one.
      MakeView(node, type, hint.Has("row") ? Holder::Row : Holder::Card);
    }
    return node;
  }

  // Lets a field refer to something that an earlier field has made, for example a label field to
  // the caption of a button. A type other than a label is added to the whole as a further
  // component.
  static TemplateNode& PartOf(TemplateNode& whole, const TypeInfo& type, const std::string& name,
                              const FieldHint& hint) {
    if (!IsA<Label>(type)) {
      if (IsComponent(type)) whole.Component(type);
      return whole;
    }
    // Takes the first child that has a label, and adds a new one only if there is none.
    for (const auto& child : whole.children)
      if (child->Has<Label>()) {
        child->Drop("LabelLocalizator");  // the screen writes it
        return *child;
      }
    TemplateNode& label = whole.Add(name);
    MakeLabel(label, hint);
    return label;
  }

  // False where the type is no kind of control.
  bool MakeControl(TemplateNode& node, const TypeInfo& type, const FieldHint& hint) const {
    // The words "backdrop" and "close" come before the type. After them the first matching type
    // wins, so a broad one such as Graphic has to stay behind the narrower ones.
    const std::string text = hint.FirstText(node.name);
    if (hint.Has("backdrop")) {
      StandardControls::MakeBackdrop(node);
      // MakeBackdrop always adds a button. A field of another type wants only the dimming, so the
      // button goes.
      if (!IsA<Button>(type)) node.Drop("Button");
    } else if (hint.Has("close")) {
      StandardControls::MakeCloseButton(node);
    } else if (IsA<Button>(type)) {
      StandardControls::MakeButton(node, text);
      // Sets the box again, as the hint may ask for another style than the one MakeButton used.
      node.Box(hint.BoxStyle("button"));
    } else if (IsA<Label>(type)) {
      MakeLabel(node, hint);
    } else if (IsA<Toggle>(type)) {
      StandardControls::MakeToggle(node, text);
      node.FindPart("mark")->Box(hint.BoxStyle("mark"));
    } else if (IsA<Slider>(type)) {
      StandardControls::MakeSlider(node);
    } else if (IsA<Scrollbar>(type)) {
      StandardControls::MakeScrollbar(node);
    } else if (IsA<ScrollView>(type)) {
      // MakeScrollView sets no size, unlike most of the other controls, so it is set here.
      node.SetSize({1200, 560});
      StandardControls::MakeScrollView(node);
    } else if (IsA<Dropdown>(type)) {
      StandardControls::MakeDropdown(node, text);
    } else if (IsA<TextInput>(type)) {
      StandardControls::MakeInput(node, text);
    } else if (IsA<Graphic>(type)) {
      node.SetSize(Theme::Instance().icon * (_holder == Holder::Row ? 0.6f : 1.0f));
      node.Box(hint.BoxStyle("picture"), false);
      node.Component("Image").Set("preserveAspect", true);
    } else {
      return false;
    }
    return true;
  }

  static void MakeLabel(TemplateNode& node, const FieldHint& hint) {
    const bool isWide = hint.Has("wide");
    node.PlaceAt({0.5f, 0.5f}, {}, {400, 60});
    node.Text(hint.TextStyle("text"), hint.FirstText(node.name),
              isWide ? Anchor::MiddleLeft : Anchor::MiddleCenter);
    // Takes the width that its neighbors in a row leave over.
    if (isWide) node.Component("LayoutElement").Set("flexible", ToJson({1, -1}));
  }

  static void MakeHolder(TemplateNode& node, const FieldHint& hint) {
    const std::string_view box = hint.BoxStyle("");
    if (!box.empty()) node.Box(box, false);
    // Returns before the size and the arrangement are set, because a spinner has its own size and
    // no children to arrange.
    if (hint.Has("spinner")) return StandardControls::MakeSpinner(node);
    node.PlaceAt({0.5f, 0.5f}, {}, Theme::Instance().icon);
    // Padding is only needed with a box, to keep the children off its edge.
    node.Arrange(hint.Has("column") ? Axis::Vertical : Axis::Horizontal, Anchor::MiddleCenter,
                 box.empty() ? Vec2{} : Vec2{56, 12});
  }

  TemplateNode& _owner;
  const Skeleton::Regions _regions;
  const Holder _holder;
  Skeleton::Regions _made;  // by the field's name
  std::string _field;       // the one being filled, for errors
};

// A layout file comes first. Without one, every row of the manifest whose component exists has a derived template.
std::optional<Json> MakeTemplate(std::string_view path) {
  if (!path.starts_with("ui/")) return std::nullopt;
  if (const std::string file = std::string(path) + ".layout"; Resources::Exists(file))
    return BuildLayout(path, Resources::ReadFile(file).value_or(""));
  for (std::string_view folder : {"ui/screens/", "ui/derived/"}) {
    if (!path.starts_with(folder)) continue;
    // The rest of the path is the row's name: "ui/screens/Shop" looks for "Shop".
    const ScreenManifest::Row* row = ScreenManifest::Instance().FindByName(path.substr(folder.size()));
    // Build dereferences the result of FindType, so a row may only get there once Screen has found
    // its class.
    if (row && row->Screen()) return TemplateBuilder::Build(*row);
  }
  return std::nullopt;
}
// Registers the maker while static objects are initialized. The variable exists only for that call
// and isn't read.
[[maybe_unused]] const bool makesTemplates = Resources::AddTemplateMaker(&MakeTemplate);

}  // namespace

Json TemplateBuilder::Build(const ScreenManifest::Row& row) {
  TemplateNode root(row.name);
  Skeleton skeleton(root, row.skeleton, row);
  // Starts with the manifest's values, which Fill leaves alone. A row without an object there
  // starts with an empty one, as Fill sets its results by name.
  Json fields = row.fields.IsObject() ? row.fields : Json(Json::Object{});
  FieldFiller(root, skeleton.regions,
              skeleton.isPopup ? FieldFiller::Holder::Popup : FieldFiller::Holder::Screen)
      .Fill(*FindType(row.type), fields);
  root.Component(row.type) = std::move(fields);
  // Has to wait until the fields are filled, since before that every bar is empty and would be
  // hidden.
  skeleton.HideEmptyBars();
  Json json = root.Write();
  if (!row.tag.empty()) json.Set("tag", row.tag);
  return json;
}

// Makes a view without canvas or regions, named after its class.
Json TemplateBuilder::BuildView(const TypeInfo& type) {
  TemplateNode root{std::string(type.name)};
  FieldFiller::MakeView(root, type, FieldFiller::Holder::Card);
  return root.Write();
}

}  // namespace zr
