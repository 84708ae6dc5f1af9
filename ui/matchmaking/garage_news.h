#pragma once

#include <functional>

#include "platform/scene/routine.h"

namespace zr {

// Tells what has become of a league race once the garage shows a screen that may be covered, no lesson points at it, and the
// player knows if the race server was lost. The next race makes the news pointless.
Routine TellInGarage(std::function<void()> tell);

}  // namespace zr
