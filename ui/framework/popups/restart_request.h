#pragma once

#include "platform/scene/object.h"
#include "platform/scene/routine.h"

namespace zr {

class BaseScreen;

// To be run by a screen of a race that asks the server to start that race again: takes no input on `screen` until the
// answer. The restart ends the routine with its screen. Whoever is still there is told that the server has refused, say
// because the day is over, or that it can't be reached; then the wish is given up.
Routine AwaitRestart(Ref<BaseScreen> screen);

}  // namespace zr
