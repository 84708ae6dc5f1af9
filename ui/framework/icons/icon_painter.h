#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace zr {

class Sprite;

// Paints the icon that content/ui/icons.json describes for a path such as "Icons/Tier/Tier1". None where the file has
// no entry for it. A faulty entry is logged with its path. Resources::Load<Sprite> comes here for icons without a file.
std::shared_ptr<Sprite> PaintIcon(std::string_view path);

// One path for every entry of that file, with "1" in the place of a wildcard unless its folder gives an example.
std::vector<std::string> DescribedIcons();

}  // namespace zr
