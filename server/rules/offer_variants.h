#pragma once

#include <string_view>

namespace zr {

// After an offer's id, this names its second variant: the one that also brings the daily rewards.
inline constexpr std::string_view optionalOfferSuffix = "_optional";

}  // namespace zr
