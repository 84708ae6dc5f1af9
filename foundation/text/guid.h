#pragma once

#include <string>

namespace zr {

// A random identifier in the usual form of 36 characters. It is no secret: it comes from the game's random source.
std::string NewGuid();

}  // namespace zr
