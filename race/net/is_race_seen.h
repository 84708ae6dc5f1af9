#pragma once

#include "platform/scene/world.h"
#include "race/net/u_network.h"

namespace zr {

// False on a race server that draws nothing. What only serves the eye is left out there; a race without a picture on a
// player's machine, as in tests, keeps it.
inline bool IsRaceSeen() { return !UNetwork::IsServer() || World::Current().GetSettings().drawing; }

}  // namespace zr
