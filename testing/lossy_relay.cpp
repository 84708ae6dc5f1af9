/*
 * Receives UDP datagrams on a loopback port and passes them on late, twice or not at all. Pump
 * first empties the socket and draws the fate of each datagram, then sends what is due by the
 * caller's time, so one without delay passes within a single call. The sender's port tells the
 * direction, so serverPort has to be set before the first Pump.
 */
#include "testing/lossy_relay.h"

#include <arpa/inet.h>
#include <unistd.h>

#include <array>
#include <system_error>

namespace zr {

namespace {

struct LoopbackAddress {
  explicit LoopbackAddress(int port = 0)
      : address{.sin_family = AF_INET,
                .sin_port = htons(static_cast<uint16_t>(port)),
                .sin_addr = {htonl(INADDR_LOOPBACK)}} {}
  sockaddr* Generic() { return reinterpret_cast<sockaddr*>(&address); }
  int Port() const { return ntohs(address.sin_port); }

  sockaddr_in address;
  socklen_t size = sizeof address;
};

}  // namespace

LossyRelay::LossyRelay(const Link& link, uint32_t seed)
    : link(link), _socket(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)), _random(seed) {
  // Port 0 lets the system choose a free port, which Port reads back from the socket.
  if (LoopbackAddress any; bind(_socket, any.Generic(), any.size) != 0)
    throw std::system_error(errno, std::generic_category(), "no port for the relay");
}

LossyRelay::~LossyRelay() { close(_socket); }

int LossyRelay::Port() const {
  LoopbackAddress own;
  getsockname(_socket, own.Generic(), &own.size);
  return own.Port();
}

void LossyRelay::Pump(double now) {
  const auto chance = [this] { return std::uniform_real_distribution<>()(_random); };
  std::array<uint8_t, 2048> buffer;
  LoopbackAddress sender;
  for (ssize_t size;
       (size = recvfrom(_socket, buffer.data(), buffer.size(), 0, sender.Generic(), &sender.size)) >= 0;) {
    const bool isFromServer = sender.Port() == serverPort;
    if (!isFromServer) _clientPort = sender.Port();
    if (chance() < link.loss && (isFromServer ? link.losesToClient : link.losesToServer)) continue;
    // Each copy draws its own jitter: with a delay of 0.1 and a jitter of 0.02 it is due 0.08 to
    // 0.12 seconds from now, so the second may overtake the first.
    for (int copies = chance() < link.duplicates ? 2 : 1; copies > 0; --copies)
      _underWay.emplace(
          now + link.delay + link.jitter * (2 * chance() - 1),
          Datagram{isFromServer ? _clientPort : serverPort, {buffer.begin(), buffer.begin() + size}});
  }
  while (!_underWay.empty() && _underWay.begin()->first <= now) {
    const Datagram due = std::move(_underWay.extract(_underWay.begin()).mapped());
    LoopbackAddress receiver(due.port);
    sendto(_socket, due.bytes.data(), due.bytes.size(), 0, receiver.Generic(), receiver.size);
  }
}

}  // namespace zr
