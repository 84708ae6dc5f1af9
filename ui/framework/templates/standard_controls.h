#pragma once

#include <string_view>

namespace zr {

class TemplateNode;

// The controls in the theme's look. Each function turns a new node into one, with its usual size and the parts named
// here. Callers may then put a derived class in the place of the control's component.
struct StandardControls {
  static void MakeButton(TemplateNode& node, std::string_view text);    // "label"
  static void MakeCloseButton(TemplateNode& node);                      // at its parent's upper right corner
  static void MakeBackdrop(TemplateNode& node);                         // dims everything behind it
  static void MakeToggle(TemplateNode& node, std::string_view text);    // "mark", "label"
  static void MakeSlider(TemplateNode& node);                           // "fill", "handle"
  static void MakeScrollbar(TemplateNode& node);                        // "handle"
  static void MakeDropdown(TemplateNode& node, std::string_view text);  // "label", "list", "item"
  static void MakeInput(TemplateNode& node, std::string_view placeholder);  // "placeholder", "label"
  static void MakeSpinner(TemplateNode& node);
  // Returns "content", a column that grows downwards or a row that grows to the right.
  static TemplateNode& MakeScrollView(TemplateNode& node, bool sideways = false);
  // Adds a screen's title to its header and returns the text. In a popup it stands on a plate.
  static TemplateNode& AddTitle(TemplateNode& header, std::string_view name, std::string_view text,
                                bool onPlate);
};

}  // namespace zr
