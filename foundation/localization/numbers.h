#pragma once

#include <string>

namespace zr {

// A number with the language's decimal point and percent sign, which its table translates: "216,5" and "5 %" in German.
std::string LocalizeNumber(std::string number);

}  // namespace zr
