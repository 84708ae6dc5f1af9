#pragma once

#include "foundation/scenes/race_role.h"

namespace zr {

// The clock and the role of this program as the race sees them. Ticks are physics steps.
class UNetwork {
 public:
  static constexpr int serverTickOffsetAI = 25;  // ticks by which the inputs of AI drivers are planned ahead

  static bool IsConnected() { return RaceRole::isConnected; }
  static bool IsServer() { return RaceRole::isServer; }
  static bool IsClient() { return RaceRole::isClient; }
  static bool IsPureClient() { return RaceRole::isClient && !RaceRole::isServer; }
  // While a client runs past ticks again: steps go on, but effects, sounds, scores and notifications stay silent.
  static bool IsSimulation() { return simulationTick >= 0; }

  static void TickPhysic() { ++fixedTicks; }
  static int ClientTick() { return IsSimulation() ? simulationTick : fixedTicks; }
  static int ServerTick();  // 0.22 seconds behind

  static inline int fixedTicks = 0;
  static inline int startGameTick = 0;    // in which the race starts, as the server says
  static inline int simulationTick = -1;  // -1 outside a re-simulation
};

}  // namespace zr
