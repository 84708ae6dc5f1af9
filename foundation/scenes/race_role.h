#pragma once

#include "platform/core/world_state.h"

namespace zr {

// This program's role in a network race. The race network sets the flags; all of them are false offline.
struct RaceRole {
  static RaceRole& Current() { return WorldState<RaceRole>(); }

  bool isServer = false;           // runs a race server; a host is server and client
  bool isClient = false;           // runs a client of a race server
  bool isConnected = false;        // a client with a connection, or a server
  bool isSimulatingTrack = false;  // a track is simulated in the background, where nothing may be random
};

}  // namespace zr
