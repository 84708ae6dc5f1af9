#pragma once

#include <memory>
#include <string_view>

namespace zr {

class Sprite;

// Draws the icon that content/ui/icons.json describes for a path: a tile in its family's colour, with a symbol and what
// tells it from the others. None where no family has the path, or the family no such name.
std::shared_ptr<Sprite> PaintIcon(std::string_view path);

}  // namespace zr
