#pragma once

#include <cmath>

#include "platform/core/time.h"

namespace zr {

// For glides that get slower towards their goal: the share of the way that is left which this frame takes, so that the
// glide lasts equally long at every frame rate. `share` is what a sixtieth of a second takes.
inline float GlideShare(float share) { return 1 - std::pow(1 - share, Time::Delta() * 60); }

}  // namespace zr
