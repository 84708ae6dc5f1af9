#include "platform/multiplayer/udp_host.h"

#include <enet/enet.h>
#include <enet/time.h>

#include <algorithm>
#include <deque>
#include <utility>

#include "platform/core/time.h"
#include "platform/maths/maths.h"

namespace zr {

namespace {

constexpr size_t largestUdpMessage = 66 << 10, mostWaitingUdpBytes = 1 << 20;
// Seconds. While this program stalls it hears no answers, and that must not count against its peers.
constexpr double longestUdpClockStep = 0.5;
// Travels with a goodbye; a time-out reports 0.
constexpr enet_uint32 orderlyGoodbye = 1;
constexpr int mostStrangersPerAddress = 4;
// A side learns from its pings how much of what it sends gets lost: unlike messages, they are never sent twice at once.
constexpr double pingInterval = 0.05;   // seconds
constexpr int recentPings = 100;        // over which the loss is averaged
constexpr double toleratedLoss = 0.04;  // of pings or their answers: nobody notices it

// Drops what a new peer sends while its address has too many strangers. It asks again by itself. The library's `data` of a
// peer tells whether it is trusted.
int DropCrowd(ENetHost* host, ENetEvent*) {
  int strangers = 0;
  for (const ENetPeer& peer : std::span(host->peers, host->peerCount)) {
    if (peer.state == ENET_PEER_STATE_DISCONNECTED || peer.address.host != host->receivedAddress.host)
      continue;
    if (peer.address.port == host->receivedAddress.port) return 0;
    strangers += !peer.data;
  }
  return strangers >= mostStrangersPerAddress;
}

}  // namespace

void ConnectionConfig::Describe(FieldTable& table) {
  using Own = ConnectionConfig;
  table.Field("channels", &Own::channels).Field("maxConnections", &Own::maxConnections);
  table.Field("disconnectTimeout", &Own::disconnectTimeout).Field("loadingTimeout", &Own::loadingTimeout);
}

struct UdpHost::State {
  struct Link {
    bool isOpen = false;
    // The library skips the numbers of unreliable messages that don't arrive.
    std::vector<uint16_t> lastSequence;  // by channel
    int announced = 0, arrived = 0;
    double lastPing = 0;   // seconds
    double lostPings = 0;  // share of the recent ones

    bool LosesMessages() const { return lostPings > toleratedLoss; }
  };

  State(const ENetAddress* address, int peers, const ConnectionConfig& config, int firstId)
      : config(config), firstId(firstId), links(peers) {
    host = enet_host_create(address, peers, config.channels.size(), 0, 0);
    if (!host) return;
    host->maximumPacketSize = largestUdpMessage;
    host->maximumWaitingData = mostWaitingUdpBytes;
  }
  ~State() { enet_host_destroy(host); }

  int IdOf(const ENetPeer& peer) const { return static_cast<int>(&peer - host->peers) + firstId; }
  Link& LinkOf(const ENetPeer& peer) { return links[IdOf(peer) - firstId]; }
  ENetPeer* Peer(int id) const {
    const int index = id - firstId;
    return index >= 0 && index < std::ssize(links) && links[index].isOpen ? &host->peers[index] : nullptr;
  }

  void SetClock() {
    seconds += std::clamp(Time::RealNow() - lastRealNow, 0.0, longestUdpClockStep);
    lastRealNow = Time::RealNow();
    enet_time_set(static_cast<enet_uint32>(seconds * 1000));
  }

  static void SetTimeout(ENetPeer& peer, float seconds) {
    const auto milliseconds = static_cast<enet_uint32>(ToInt(seconds * 1000));
    enet_peer_timeout(&peer, 0, milliseconds, milliseconds);
  }

  void Open(ENetPeer& peer) {
    LinkOf(peer) = {true, std::vector<uint16_t>(peer.channelCount)};
    SetTimeout(peer, config.disconnectTimeout);
    // By default the library throws unreliable messages away whenever the round trip wavers.
    enet_peer_throttle_configure(&peer, ENET_PEER_PACKET_THROTTLE_INTERVAL, ENET_PEER_PACKET_THROTTLE_SCALE,
                                 0);
  }

  void EndLink(ENetPeer& peer) {
    LinkOf(peer) = {};
    peer.data = nullptr;
  }

  void CountArrival(const ENetPeer& peer, size_t channel) {
    Link& link = LinkOf(peer);
    if (channel >= std::min(peer.channelCount, link.lastSequence.size()) ||
        config.channels[channel] == ConnectionConfig::Delivery::Reliable)
      return;
    const uint16_t sequence = peer.channels[channel].incomingUnreliableSequenceNumber;
    link.announced += static_cast<uint16_t>(sequence - std::exchange(link.lastSequence[channel], sequence));
    ++link.arrived;
  }

  // The library forgets what waits when it disconnects, so that is sent first.
  void Close(ENetPeer& peer, NetworkError error) {
    SetClock();
    enet_host_flush(host);
    EndLink(peer);
    closed.push_back({Event::Kind::Disconnected, IdOf(peer), error});
    enet_peer_disconnect_now(&peer, orderlyGoodbye);
  }

  // An answer waits until this program looks for it, which the library takes for a part of its way. The wait is averaged
  // as the library averages the round trip.
  void NoteLook() { usualWait += (seconds - std::exchange(lastLook, seconds) - usualWait) / 8; }

  // The library looks at the time only when it resends, and so notices late.
  void CloseSilentPeers() {
    for (ENetPeer& peer : std::span(host->peers, host->peerCount)) {
      const bool hasAnswered = LinkOf(peer).isOpen && peer.lastReceiveTime != 0;
      if (hasAnswered && ENET_TIME_DIFFERENCE(host->serviceTime, peer.lastReceiveTime) > peer.timeoutMaximum)
        Close(peer, NetworkError::Timeout);
    }
  }

  // It travels with the message that is about to be sent.
  void PingAlong(ENetPeer& peer) {
    Link& link = LinkOf(peer);
    if (seconds - link.lastPing < pingInterval) return;
    link.lastPing = seconds;
    link.lostPings -= link.lostPings / recentPings;
    enet_peer_ping(&peer);
  }

  // The library has sent them again, as their answer is overdue. That may have got lost too, which nobody can tell. A peer
  // that answers nothing at all stands still. The newest ping stays, or the library would at once send the next.
  void CountLostPings(ENetPeer& peer) {
    constexpr enet_uint32 longestPause = 200;  // milliseconds
    const bool isAnswering = ENET_TIME_DIFFERENCE(host->serviceTime, peer.lastReceiveTime) < longestPause;
    double& lost = LinkOf(peer).lostPings;
    ENetList* sent = &peer.sentReliableCommands;
    for (auto* node = enet_list_begin(sent); node != enet_list_end(sent);) {
      ENetOutgoingCommand& command = *reinterpret_cast<ENetOutgoingCommand*>(node);
      node = enet_list_next(node);
      if (!IsPing(command) || command.sendAttempts < 2 || node == enet_list_end(sent)) continue;
      if (isAnswering) lost = std::min(lost + 1.0 / recentPings, 1.0);
      enet_list_remove(&command.outgoingCommandList);
      enet_free(&command);
    }
  }

  static bool IsPing(const ENetOutgoingCommand& command) {
    return (command.command.header.command & ENET_PROTOCOL_COMMAND_MASK) == ENET_PROTOCOL_COMMAND_PING;
  }

  // The library doubles its wait with each resend, so that four lost pings in a row would end a living connection. It first
  // waits for a whole round trip, and a lost message holds back all that follow it. So a link that loses messages gets each
  // twice, a little apart, as losses come in bursts.
  void LimitResendWaits() {
    constexpr enet_uint32 attemptsBeforeTimeout = 10, secondCopyAfter = 30;  // milliseconds
    constexpr enet_uint32 longestStall = 250;  // of a peer or its link: its answers are late, not lost
    for (ENetPeer& peer : std::span(host->peers, host->peerCount)) {
      // Whoever never answers the greeting would keep his place for half a minute. Others ask again after 0.5, 1.5 and 3.5 s.
      const bool isBeingGreeted = peer.state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT;
      if (isBeingGreeted) SetTimeout(peer, config.disconnectTimeout / 3);
      if (!LinkOf(peer).isOpen && !isBeingGreeted) continue;
      CountLostPings(peer);
      const enet_uint32 usual = peer.roundTripTime + 4 * peer.roundTripTimeVariance;
      const enet_uint32 longest = std::max(peer.timeoutMaximum / attemptsBeforeTimeout, usual);
      const bool isSentTwice = LinkOf(peer).LosesMessages() && peer.roundTripTime > 2 * secondCopyAfter;
      ENetList* sent = &peer.sentReliableCommands;
      for (auto* node = enet_list_begin(sent); node != enet_list_end(sent); node = enet_list_next(node)) {
        ENetOutgoingCommand& command = *reinterpret_cast<ENetOutgoingCommand*>(node);
        if (IsPing(command) && command.sendAttempts == 1)
          command.roundTripTimeout = usual + longestStall;
        else if (isSentTwice && command.sendAttempts == 1)
          command.roundTripTimeout = secondCopyAfter;
        else if (command.sendAttempts == 2 && command.roundTripTimeout == 2 * secondCopyAfter)
          command.roundTripTimeout = std::max(usual, 2 * secondCopyAfter + 1);
        command.roundTripTimeout = std::min(command.roundTripTimeout, longest);
        // It has already noted when to look again, from the longer wait.
        const enet_uint32 due = command.sentTime + command.roundTripTimeout;
        if (ENET_TIME_LESS(due, peer.nextTimeout)) peer.nextTimeout = due;
      }
    }
  }

  const ConnectionConfig config;
  const int firstId;
  ENetHost* host = nullptr;
  std::vector<Link> links;
  std::deque<Event> closed;
  double seconds = 1, lastRealNow = Time::RealNow();
  double lastLook = 1, usualWait = 0;  // seconds
};

UdpHost::UdpHost(std::unique_ptr<State> state) : _state(std::move(state)) {}

UdpHost::~UdpHost() {
  for (size_t i = 0; i < _state->links.size(); ++i) Disconnect(static_cast<int>(i) + _state->firstId);
}

std::unique_ptr<UdpHost> UdpHost::Listen(int port, const ConnectionConfig& config, int firstId) {
  ENetAddress address{0, static_cast<enet_uint16>(port)};
  if (enet_address_set_host_ip(&address, config.listenAddress.c_str()) != 0) return nullptr;
  auto state = std::make_unique<State>(&address, config.maxConnections, config, firstId);
  if (!state->host) return nullptr;
  state->host->intercept = DropCrowd;
  return std::unique_ptr<UdpHost>(new UdpHost(std::move(state)));
}

std::unique_ptr<UdpHost> UdpHost::Connect(const std::string& address, int port,
                                          const ConnectionConfig& config) {
  ENetAddress server{0, static_cast<enet_uint16>(port)};
  auto state = std::make_unique<State>(nullptr, 1, config, 1);
  if (!state->host || enet_address_set_host_ip(&server, address.c_str()) != 0) return nullptr;
  state->SetClock();
  ENetPeer* peer = enet_host_connect(state->host, &server, config.channels.size(), 0);
  if (!peer) return nullptr;
  State::SetTimeout(*peer, config.disconnectTimeout);
  return std::unique_ptr<UdpHost>(new UdpHost(std::move(state)));
}

int UdpHost::Port() const { return _state->host->address.port; }

std::string UdpHost::Address(int connectionId) const {
  char text[sizeof "255.255.255.255"] = "";
  if (const ENetPeer* peer = _state->Peer(connectionId))
    enet_address_get_host_ip(&peer->address, text, sizeof text);
  return text;
}

UdpHost::Figures UdpHost::FiguresOf(int connectionId) const {
  const ENetPeer* peer = _state->Peer(connectionId);
  if (!peer) return {};
  const State::Link& link = _state->LinkOf(*peer);
  const int wait = RoundToInt(_state->usualWait * 1000);
  // Without answers the library's figure stands still. Shorter silences come from slow frames and pauses.
  constexpr int longestUsualSilence = 1000;  // milliseconds
  const int silence =
      static_cast<int>(ENET_TIME_DIFFERENCE(_state->host->serviceTime, peer->lastReceiveTime));
  const bool isSilent = peer->lastReceiveTime != 0 && silence > longestUsualSilence;
  return {std::max(isSilent ? silence : static_cast<int>(peer->roundTripTime) - wait, 1),
          std::max(link.announced - link.arrived, 0), link.LosesMessages() ? ToInt(link.lostPings * 100) : 0};
}

UdpHost::Traffic UdpHost::TotalTraffic() const {
  return {_state->host->totalSentData, _state->host->totalReceivedData};
}

void UdpHost::Send(int connectionId, int channel, std::span<const uint8_t> data) {
  ENetPeer* peer = _state->Peer(connectionId);
  if (!peer) return;
  const bool isReliable = _state->config.channels.at(channel) == ConnectionConfig::Delivery::Reliable;
  const size_t waiting =
      enet_list_size(&peer->outgoingCommands) + enet_list_size(&peer->sentReliableCommands);
  if (waiting >= static_cast<size_t>(_state->config.maxSentMessageQueueSize))
    return _state->Close(*peer, NetworkError::NoResources);
  _state->PingAlong(*peer);
  // Without its flag an unreliable message that needs several datagrams would be sent reliably.
  ENetPacket* packet =
      enet_packet_create(data.data(), data.size(),
                         isReliable ? ENET_PACKET_FLAG_RELIABLE : ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT);
  if (enet_peer_send(peer, static_cast<enet_uint8>(channel), packet) != 0) enet_packet_destroy(packet);
}

void UdpHost::Disconnect(int connectionId) {
  if (ENetPeer* peer = _state->Peer(connectionId)) _state->Close(*peer, NetworkError::Ok);
}

void UdpHost::Trust(int connectionId) {
  if (ENetPeer* peer = _state->Peer(connectionId)) peer->data = this;
}

void UdpHost::SetTimeout(int connectionId, float seconds) {
  ENetPeer* peer = _state->Peer(connectionId);
  if (!peer) return;
  State::SetTimeout(*peer, seconds);
  // A silence that the last limit allowed must not break a shorter one at once.
  peer->earliestTimeout = 0;
  if (peer->lastReceiveTime != 0) peer->lastReceiveTime = _state->host->serviceTime;
}

void UdpHost::Flush() {
  _state->SetClock();
  enet_host_flush(_state->host);
}

std::optional<UdpHost::Event> UdpHost::Poll() {
  State& state = *_state;
  if (!state.closed.empty()) {
    Event event = std::move(state.closed.front());
    state.closed.pop_front();
    return event;
  }
  state.SetClock();
  ENetEvent event;
  if (enet_host_service(state.host, &event, 0) <= 0) {
    state.NoteLook();
    state.CloseSilentPeers();
    state.LimitResendWaits();
    return {};
  }
  const int id = state.IdOf(*event.peer);
  if (event.type == ENET_EVENT_TYPE_CONNECT) {
    state.Open(*event.peer);
    return Event{Event::Kind::Connected, id};
  }
  if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
    state.EndLink(*event.peer);
    return Event{Event::Kind::Disconnected, id,
                 event.data == orderlyGoodbye ? NetworkError::Ok : NetworkError::Timeout};
  }
  state.CountArrival(*event.peer, event.channelID);
  Event data{Event::Kind::Data, id};
  data.data.assign(event.packet->data, event.packet->data + event.packet->dataLength);
  enet_packet_destroy(event.packet);
  return data;
}

}  // namespace zr
