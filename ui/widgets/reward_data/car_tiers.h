#pragma once

#include <optional>
#include <string>

#include "platform/maths/maths.h"
#include "schema/enumerations/common.h"

namespace zr {

// How a car's tier is shown.

inline int TierNumber(schema::CarTier tier) { return int(tier) + 1; }
inline std::string TierText(schema::CarTier tier) { return "T" + std::to_string(TierNumber(tier)); }
std::optional<Color> TierColor(schema::CarTier tier);  // null when the settings have none for it

}  // namespace zr
