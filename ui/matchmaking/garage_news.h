#pragma once

#include <functional>

#include "platform/scene/routine.h"

namespace zr {

// Tells what has become of a league race once the garage shows a screen that may be covered, and no lesson points at it. The
// next race makes the news pointless.
Routine TellInGarage(std::function<void()> tell);

}  // namespace zr
