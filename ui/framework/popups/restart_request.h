#pragma once

#include "platform/scene/object.h"
#include "platform/scene/routine.h"

namespace zr {

class BaseScreen;

// To be run by a screen of a race that asks the server to start that race again: takes no input on `screen` until the
// answer, because every request costs tickets. The restart ends the routine with its screen. Whoever is still there was
// refused, say because the day is over, and is told so.
Routine AwaitRestart(Ref<BaseScreen> screen);

}  // namespace zr
