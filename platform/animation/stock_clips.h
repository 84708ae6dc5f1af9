#pragma once

#include <string_view>

namespace zr {

// Whether the stock state of this name stays until another one is entered; others lead back to "Idle".
bool IsLastingStockState(std::string_view name);

}  // namespace zr
