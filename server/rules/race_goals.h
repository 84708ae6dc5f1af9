#pragma once

#include "schema/enumerations/events.h"

namespace zr {

// Whether the value that a race measured for a goal meets the goal's need. Places and times must be positive and at
// most the need; other measures must reach it. The goals of online races are never reached by a reported value.
bool IsRaceGoalReached(schema::TRaceGoalType type, double need, double value);

}  // namespace zr
