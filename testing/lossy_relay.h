#pragma once

#include <cstdint>
#include <map>
#include <random>
#include <vector>

namespace zr {

// A bad network between one UDP client and its server on this machine. The client connects to Port. The relay has no
// clock and no thread: whoever runs the two ends calls Pump with their time.
class LossyRelay {
 public:
  struct Link {
    double delay = 0, jitter = 0;     // seconds; the jitter, to either side, reorders datagrams
    double loss = 0, duplicates = 0;  // shares of the datagrams
    bool losesToClient = true, losesToServer = true;
  };

  Link link;
  int serverPort = 0;

  LossyRelay(const Link& link, uint32_t seed);
  LossyRelay(const LossyRelay&) = delete;
  ~LossyRelay();

  int Port() const;
  void Pump(double now);  // takes what has arrived, and passes on what is due

 private:
  struct Datagram {
    int port;  // of its receiver
    std::vector<uint8_t> bytes;
  };

  int _socket;
  int _clientPort = 0;
  std::mt19937 _random;
  std::multimap<double, Datagram> _underWay;  // by the time of their arrival
};

}  // namespace zr
