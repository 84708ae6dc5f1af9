#pragma once

#include "foundation/scenes/race_role.h"
#include "platform/core/world_state.h"

namespace zr {

// The clock and the role of this program as the race sees them. Ticks are physics steps.
class UNetwork {
 public:
  struct TickCounts {
    int fixedTicks = 0;
    int startGameTick = 0;    // in which the race starts, as the server says
    int simulationTick = -1;  // -1 outside a re-simulation
  };

  static constexpr int serverTickOffsetAI = 25;  // ticks by which the inputs of AI drivers are planned ahead

  static bool IsConnected() { return RaceRole::Current().isConnected; }
  static bool IsServer() { return RaceRole::Current().isServer; }
  static bool IsClient() { return RaceRole::Current().isClient; }
  static bool IsPureClient() { return RaceRole::Current().isClient && !RaceRole::Current().isServer; }
  // While a client runs past ticks again: steps go on, but effects, sounds, scores and notifications stay silent.
  static bool IsSimulation() { return Ticks().simulationTick >= 0; }

  static TickCounts& Ticks() { return WorldState<TickCounts>(); }
  static void TickPhysic() { ++Ticks().fixedTicks; }
  static int ClientTick() { return IsSimulation() ? Ticks().simulationTick : Ticks().fixedTicks; }
  static int ServerTick();  // 0.22 seconds behind
};

}  // namespace zr
