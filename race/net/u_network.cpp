/*
 * Puts the server tick 0.22 seconds, rounded up to whole steps, behind the fixed ticks.
 */
#include "race/net/u_network.h"

#include <cmath>

#include "platform/core/time.h"
#include "platform/maths/maths.h"

namespace zr {

int UNetwork::ServerTick() {
  constexpr float delay = 0.22f;  // seconds
  return Ticks().fixedTicks - ToInt(std::ceil(delay / Time::defaultStep));
}

}  // namespace zr
