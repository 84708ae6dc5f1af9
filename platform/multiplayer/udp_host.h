#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/content/fields.h"

namespace zr {

// What both ends of a connection agree on.
struct ConnectionConfig {
  // Unreliable data may be lost and never overtakes newer data. A channel has one kind, because late reliable data
  // would hold the rest back.
  enum class Delivery { Reliable, Unreliable };

  std::vector<Delivery> channels{Delivery::Reliable};
  std::string listenAddress = "0.0.0.0";  // of a server's network interface; this one stands for all
  int maxConnections = 16;
  int maxSentMessageQueueSize = 2048;  // a peer for which more messages wait is dropped
  float disconnectTimeout = 6;         // seconds without an answer
  float loadingTimeout = 40;           // the same for a client that may stall while it loads a scene

  // The UDP library decides these by itself, from the measured round trip and the size of a datagram.
  int maxCombinedReliableMessageCount = 10, maxCombinedReliableMessageSize = 1500;
  int acknowledgementBits = 64;
  int resendTimeout = 500, allCostTimeout = 0;                // milliseconds
  int networkDropThreshold = 80, overflowDropThreshold = 80;  // percent

  static void Describe(FieldTable& table);
};

enum class NetworkError { Ok, WrongHost, NoResources, Timeout, BadMessage, DNSFailure };

// One UDP socket with its connections, which are numbered from 1 by the lowest free number. IPv4, not encrypted. It
// never blocks, and its time is the world's real time, so that tests can run it faster than the wall clock. Peers that aren't
// trusted yet have few places for each address; another one gets in as soon as there is one.
class UdpHost {
 public:
  struct Event {
    enum class Kind { Connected, Disconnected, Data };
    Kind kind;
    int connectionId;
    NetworkError error = NetworkError::Ok;  // why it is disconnected
    std::vector<uint8_t> data;
  };
  struct Figures {
    int roundTripTime = 0;        // milliseconds; of a peer that has fallen silent, since when
    int incomingLossCount = 0;    // unreliable messages, since the connection was made
    int outgoingLossPercent = 0;  // over the last seconds; 0 where hardly any get lost
  };
  struct Traffic {
    int64_t sent = 0, received = 0;  // bytes of UDP payload
  };

  // Null when the port is taken or there is no socket. Port 0 is any free one. Ids below `firstId` stay unused.
  static std::unique_ptr<UdpHost> Listen(int port, const ConnectionConfig& config, int firstId = 1);
  // `address` is a dotted number. The outcome is the first event.
  static std::unique_ptr<UdpHost> Connect(const std::string& address, int port,
                                          const ConnectionConfig& config);
  ~UdpHost();  // sends what waits, and says goodbye to every peer

  int Port() const;
  std::string Address(int connectionId) const;
  Figures FiguresOf(int connectionId) const;
  Traffic TotalTraffic() const;

  void Send(int connectionId, int channel,
            std::span<const uint8_t> data);  // leaves with the next Flush or Poll
  void Disconnect(int connectionId);         // its event follows
  void Trust(int connectionId);              // the peer has shown that it belongs here
  void SetTimeout(int connectionId, float seconds);
  void Flush();
  std::optional<Event> Poll();

 private:
  struct State;
  explicit UdpHost(std::unique_ptr<State> state);

  std::unique_ptr<State> _state;
};

}  // namespace zr
