/*
 * Finds this machine's address and name directly, and resolves hosts and sends pings on detached
 * threads. Each Start returns a shared object whose thread stores the result first and sets
 * _isDone last. KeepWaiting watches that flag, so a result is ready to read only once it returns
 * false.
 */
#include "platform/multiplayer/internet.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netdb.h>
#include <netinet/ip_icmp.h>
#include <poll.h>
#include <unistd.h>

#include <chrono>
#include <climits>
#include <thread>

namespace zr {

namespace {

// The address must be an AF_INET one, as the cast assumes; both callers see to that.
std::string DottedNumber(const sockaddr* address) {
  char text[INET_ADDRSTRLEN] = "";
  inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(address)->sin_addr, text, sizeof text);
  return text;
}

std::string ResolveHost(const std::string& host, int flags) {
  const addrinfo hints{.ai_flags = flags, .ai_family = AF_INET, .ai_socktype = SOCK_DGRAM};
  addrinfo* found = nullptr;
  // Nothing has been allocated after a failure, so there is nothing to free.
  if (getaddrinfo(host.c_str(), nullptr, &hints, &found) != 0) return {};
  std::string address = DottedNumber(found->ai_addr);
  freeaddrinfo(found);
  return address;
}

int EchoMilliseconds(const std::string& address) {
  constexpr int timeout = 2000;  // milliseconds
  sockaddr_in target{.sin_family = AF_INET};
  if (inet_pton(AF_INET, address.c_str(), &target.sin_addr) != 1) return -1;
  // With this kind of socket the system fills in id and checksum, and passes on only the replies.
  pollfd echo{socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, IPPROTO_ICMP), POLLIN};
  if (echo.fd < 0) return -1;
  const icmphdr request{.type = ICMP_ECHO};
  const auto start = std::chrono::steady_clock::now();
  // Stops at the first step that fails. An error flag beside POLLIN, or in its place, doesn't
  // count as an answer.
  const bool isAnswered =
      sendto(echo.fd, &request, sizeof request, 0, reinterpret_cast<sockaddr*>(&target), sizeof target) > 0 &&
      poll(&echo, 1, timeout) == 1 && echo.revents == POLLIN;
  // Taken before the socket is closed, so closing doesn't count.
  const auto time = std::chrono::ceil<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start);
  close(echo.fd);
  return isAnswered ? static_cast<int>(time.count()) : -1;
}

}  // namespace

std::string LocalIPv4Address() {
  ifaddrs* interfaces = nullptr;
  if (getifaddrs(&interfaces) != 0) return {};
  std::string address;
  // Loopback, tunnels and mobile data can't broadcast.
  for (const ifaddrs* entry = interfaces; entry && address.empty(); entry = entry->ifa_next)
    if (entry->ifa_addr && entry->ifa_addr->sa_family == AF_INET && (entry->ifa_flags & IFF_BROADCAST))
      address = DottedNumber(entry->ifa_addr);
  freeifaddrs(interfaces);
  return address;
}

std::string LocalHostName() {
  // The array starts zeroed and its last byte is kept from gethostname, so even a name cut short
  // is terminated.
  char name[HOST_NAME_MAX + 1] = "";
  gethostname(name, HOST_NAME_MAX);
  return name;
}

std::shared_ptr<HostLookup> HostLookup::Start(const std::string& host) {
  auto lookup = std::make_shared<HostLookup>();
  // AI_NUMERICHOST only parses the text and asks no name server, so this is quick enough for the
  // calling thread.
  lookup->_address = ResolveHost(host, AI_NUMERICHOST);
  lookup->_isDone = !lookup->_address.empty();
  if (!lookup->_isDone)
    std::thread([lookup, host] {
      // The address must be stored before the flag: setting the atomic makes the string visible to
      // a thread that sees true. The captured pointer keeps the lookup alive even if the caller
      // drops it.
      lookup->_address = ResolveHost(host, 0);
      lookup->_isDone = true;
    }).detach();
  return lookup;
}

std::shared_ptr<Ping> Ping::Start(const std::string& address) {
  auto ping = std::make_shared<Ping>();
  std::thread([ping, address] {
    // Result before flag, as in HostLookup.
    ping->_milliseconds = EchoMilliseconds(address);
    ping->_isDone = true;
  }).detach();
  return ping;
}

}  // namespace zr
