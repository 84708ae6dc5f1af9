#pragma once

namespace zr {

// Which part this program has in a race over the network. The race network keeps it true; offline until then.
struct RaceRole {
  static inline bool isServer = false;     // runs a race server; a host is server and client
  static inline bool isClient = false;     // runs a client of a race server
  static inline bool isConnected = false;  // a client with a connection, or a server
  static inline bool isSimulatingTrack =
      false;  // runs a track in the background: nothing may be left to chance
};

}  // namespace zr
