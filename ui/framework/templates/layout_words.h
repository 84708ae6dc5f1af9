#pragma once

#include "ui/framework/templates/layout_file.h"

namespace zr {

class TemplateNode;

// Carries out the words of one line of a layout file that say where an object stands, how it arranges its children and
// how it looks. All functions throw LayoutError.
struct LayoutWords {
  // `inner` is the object that takes the children: the node itself, a scroll view's content or a screen's body.
  static void Apply(const LayoutLine::Word& word, TemplateNode& node, TemplateNode& inner);
  static void SetArrangement(std::string_view rowColumnOrGrid, TemplateNode& node);
  // Reads all words about the place together. `isPlaced`: the node has a size and a place of its own already.
  static void Place(const LayoutLine& line, TemplateNode& node, bool isPlaced);
};

}  // namespace zr
