#pragma once

#include <memory>

#include "ui/framework/templates/theme.h"

namespace zr {

inline constexpr float boxPixelsPerUnit = 1.5f;  // sharp enough for displays with 1600 lines

// The box as a sliced picture, no larger than its corners.
std::shared_ptr<Sprite> PaintBox(const Theme::Box& box);

}  // namespace zr
