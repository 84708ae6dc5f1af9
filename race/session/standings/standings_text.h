#pragma once

#include <string>

namespace zr {

// All racers of the current race by their place, a line for each, for tools and logs.
std::string StandingsText();

}  // namespace zr
