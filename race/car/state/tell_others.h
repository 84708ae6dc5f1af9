#pragma once

#include "race/net/u_network.h"

namespace zr {

// The one outlet of a car's step. All that a step lets others see, hear, count or react to goes through here, in the
// moment in which it happens. A client runs past ticks again to correct its cars, and nobody may hear of those twice: the
// step itself never asks in which kind of tick it is.
template <class Call>
void TellOthers(Call&& tell) {
  if (!UNetwork::IsSimulation()) tell();
}

}  // namespace zr
