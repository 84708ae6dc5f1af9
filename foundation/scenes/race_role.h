#pragma once

namespace zr {

// This program's role in a network race. The race network sets the flags; all of them are false offline.
struct RaceRole {
  static inline bool isServer = false;     // runs a race server; a host is server and client
  static inline bool isClient = false;     // runs a client of a race server
  static inline bool isConnected = false;  // a client with a connection, or a server
  static inline bool isSimulatingTrack =
      false;  // true while a track is simulated in the background, where nothing may be random
};

}  // namespace zr
