/*
 * Turns empty nodes into controls by giving them a size, a themed box, a component and child nodes
 * for their parts. Components refer to their parts by path, so a part is added to the tree before
 * its Path is written into the component. Most texts go through AddCaption, which also decides
 * whether a text gets localized. MakeScrollView and AddTitle return the inner node that callers go
 * on working with.
 */
#include "ui/framework/templates/standard_controls.h"

#include "ui/framework/templates/template_node.h"
#include "ui/framework/templates/theme.h"

namespace zr {
namespace {

// A text that fills a control, and shrinks to fit.
TemplateNode& AddCaption(TemplateNode& control, std::string_view name, std::string_view style,
                         std::string_view text, float margin = 20, float lip = 0) {
  TemplateNode& label = control.Add(name);
  // `lip` lifts the text's lower edge, for boxes whose face ends above their bottom.
  label.Stretch(margin, lip, margin, 0);
  label.Text(style, text);
  // Without a text there is nothing to translate, so labels that are filled in later get no
  // localizator.
  if (!text.empty()) label.Component("LabelLocalizator");
  label.Component("Label").Set("smallestSize", 20);
  label.Component("Label").Set("wrap", false);
  return label;
}

}  // namespace

void StandardControls::MakeButton(TemplateNode& node, std::string_view text) {
  node.SetSize(Theme::Instance().button);
  node.Box("button");
  node.Component("Button");
  // A button without a text has no "label" child at all, so code that looks for one must cope with
  // that.
  if (!text.empty()) AddCaption(node, "label", "button", text, 34, 10);
}

void StandardControls::MakeCloseButton(TemplateNode& node) {
  node.Place({1, 1}, {1, 1}, {0.5f, 0.5f}, {-16, -16}, {84, 88});
  // Keeps the button at the corner even where the parent arranges its children, as a popup's panel
  // does.
  node.Component("LayoutElement").Set("ignoreLayout", true);
  node.Box("close");
  node.Component("Button");
  // AddCaption gives any text that isn't empty a localizator. The sign is no word to translate, so
  // it is dropped again.
  AddCaption(node, "label", "title", "×", 0, 6).Drop("LabelLocalizator");
}

void StandardControls::MakeBackdrop(TemplateNode& node) {
  node.Stretch();
  node.Box("dim");
  // The whole area reacts to a press like a button, but neither changes its look nor shrinks.
  node.Component("Button").Set("transition", "None");
  node.Component("Button").Set("pressedScale", 1);
}

void StandardControls::MakeToggle(TemplateNode& node, std::string_view text) {
  node.SetSize({280, 84});
  node.Box("tab");
  TemplateNode& mark = node.Add("mark");
  // The mark lies 6 inside the toggle's edges, and ignoreLayout keeps it there if the toggle
  // arranges its children.
  mark.Stretch(6, 6, 6, 6);
  mark.Box("mark", false);
  mark.Component("LayoutElement").Set("ignoreLayout", true);
  node.Component("Toggle").Set("mark", mark.Path());
  if (!text.empty()) AddCaption(node, "label", "tab", text);
}

void StandardControls::MakeSlider(TemplateNode& node) {
  node.SetSize({480, 48});
  node.Box("track");
  TemplateNode& fill = node.Add("fill");
  // Anchored over the full height and 10 smaller than it, which leaves 5 of the track visible
  // above and below.
  fill.Place({0, 0}, {0, 1}, {0, 0.5f}, {5, 0}, {-10, -10});
  fill.Box("fill", false);
  TemplateNode& handle = node.Add("handle");
  handle.Place({0, 0.5f}, {0, 0.5f}, {0.5f, 0.5f}, {}, {60, 60});
  handle.Box("knob", false);
  Json& slider = node.Component("Slider");
  slider.Set("fill", fill.Path());
  slider.Set("handle", handle.Path());
  slider.Set("value", 0.5);
}

void StandardControls::MakeScrollbar(TemplateNode& node) {
  node.SetSize({20, 400});
  node.Box("track");
  TemplateNode& handle = node.Add("handle");
  handle.Stretch();
  handle.Box("fill", false);
  node.Component("Scrollbar").Set("handle", handle.Path());
}

void StandardControls::MakeDropdown(TemplateNode& node, std::string_view text) {
  node.SetSize({360, 84});
  node.Box("tab");
  TemplateNode& caption = AddCaption(node, "label", "tab", text);
  TemplateNode& arrow = node.Add("arrow");
  arrow.PlaceAt({1, 0.5f}, {-22, 0}, {40, 40});
  arrow.Text("badge", "▼");
  TemplateNode& list = node.Add("list");
  // Hangs 8 below the control: its upper edge is tied to the control's lower one, and the fitter
  // makes it grow downwards with its items.
  list.Place({0, 0}, {1, 0}, {0.5f, 1}, {0, -8}, {0, 0});
  list.Box("panel");
  list.Arrange(Axis::Vertical, Anchor::UpperCenter, {14, 14}, true);
  list.Component("ContentSizeFitter").Set("vertical", "Preferred");
  TemplateNode& item = list.Add("item");
  // With an empty text MakeToggle adds no label, so the next line adds one. It has no localizator
  // either, as its text comes later.
  MakeToggle(item, "");
  AddCaption(item, "label", "tab", "");
  Json& dropdown = node.Component("Dropdown");
  dropdown.Set("caption", caption.Path());
  dropdown.Set("list", list.Path());
  dropdown.Set("item", item.Path());
}

void StandardControls::MakeInput(TemplateNode& node, std::string_view placeholder) {
  node.SetSize({560, 84});
  node.Box("track");
  Json& input = node.Component("TextInput");
  // The placeholder is localized if it has a text. The label for what the player types starts
  // empty and so never is.
  input.Set("placeholder", AddCaption(node, "placeholder", "small", placeholder).Path());
  input.Set("label", AddCaption(node, "label", "text", "").Path());
}

void StandardControls::MakeSpinner(TemplateNode& node) {
  node.SetSize({160, 160});
  node.Component("Spinner");
}

TemplateNode& StandardControls::MakeScrollView(TemplateNode& node, bool sideways) {
  node.Box("well");
  node.Component("RectMask");
  // Lets the view take the room that its neighbors leave over, in both directions.
  node.Component("LayoutElement").Set("flexible", ToJson({1, 1}));
  TemplateNode& content = node.Add("content");
  if (sideways) {
    // The pivot at the left edge makes the row grow to the right. In the other branch the pivot is
    // at the top, so the column grows downwards.
    content.Place({0, 0}, {0, 1}, {0, 0.5f}, {}, {0, 0});
    content.Arrange(Axis::Horizontal, Anchor::MiddleLeft, {20, 20});
  } else {
    content.Place({0, 0.5f}, {1, 0.5f}, {0.5f, 1}, {}, {0, 0});
    content.Arrange(Axis::Vertical, Anchor::UpperCenter, {20, 20}, true);
  }
  // Only the direction that scrolls follows the content's size; across it, the anchors stretch the
  // content to the view.
  content.Component("ContentSizeFitter").Set(sideways ? "horizontal" : "vertical", "Preferred");
  Json& view = node.Component("ScrollView");
  view.Set("content", content.Path());
  view.Set("horizontal", sideways);
  view.Set("vertical", !sideways);
  return content;
}

TemplateNode& StandardControls::AddTitle(TemplateNode& header, std::string_view name, std::string_view text,
                                         bool onPlate) {
  // For the name "title" the plate is called "titlePlate". The text keeps the plain name, so it
  // can be found the same way with and without a plate.
  TemplateNode& holder = onPlate ? header.Add(std::string(name) + "Plate") : header;
  if (onPlate) {
    holder.Box("heading", false);
    holder.Arrange(Axis::Horizontal, Anchor::MiddleCenter, {56, 12});
  }
  TemplateNode& title = holder.Add(name);
  title.Text(onPlate ? "title" : "screenTitle", text);
  return title;
}

}  // namespace zr
