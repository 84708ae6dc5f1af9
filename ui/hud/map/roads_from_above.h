#pragma once

#include <memory>

namespace zr {

class Mesh;

// The race's roads as flat strips, so that no map has to draw the city.
std::shared_ptr<Mesh> RoadsFromAbove(float width,
                                     float step);  // metres; the step lies between two cross-sections

}  // namespace zr
