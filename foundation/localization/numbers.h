#pragma once

#include <string>

namespace zr {

// A number with the language's decimal point, which its table translates: "216,5" in German.
std::string LocalizeNumber(std::string number);

}  // namespace zr
