/*
 * Queues the requests that arrive over a local WebSocket until a test takes them. The web server's
 * callback fills the queue and Take empties it, both under one lock. Each request keeps its
 * connection, so a test can answer it late, out of order or not at all.
 */
#pragma once

#include <chrono>
#include <functional>
#include <thread>

#include "platform/core/format.h"
#include "platform/network/web_server.h"
#include "schema/enumerations/rpc.h"
#include "schema/records.h"
#include "server/rpc/client.h"

namespace zr {

// A game server that does what the test says: it hands every request over and answers only when told to.
class StubServer {
 public:
  struct Request {
    RequestFrame frame;
    WebServer::ConnectionPtr from;

    template <schema::RecordType R>
    void Answer(const R& record, uint8_t flags = ServerFrame::Success) const {
      // The answer repeats the sequence number and method of the request, which tie the two
      // together.
      std::string body = schema::Encode(record);
      from->Send(ServerFrame{flags, frame.sequence, uint16_t(frame.method), body}.Write());
    }
    void Refuse(schema::TRpcErrorCode code, const char* message = "no") const {
      Answer(schema::TRpcException{.errorCode = code, .errorMessage = message}, ServerFrame::Failure);
    }
  };

  // Port 0 lets the system choose a free one, which Port and Address then report. Both length
  // limits are 33,554,432 bytes and should change together.
  explicit StubServer(uint16_t port = 0)
      : _server({.port = port, .socketPath = "/api", .longestMessage = 32 << 20},
                {.onMessage = [this](const WebServer::ConnectionPtr& from, std::string message, bool) {
                  std::lock_guard lock(_mutex);
                  _requests.push_back({RequestFrame::Read(message, 32 << 20), from});
                }}) {}

  std::string Address() const { return Format("ws://127.0.0.1:{0}/api", _server.Port()); }
  uint16_t Port() const { return _server.Port(); }

  std::optional<Request> Take() {
    std::lock_guard lock(_mutex);
    if (_requests.empty()) return std::nullopt;
    Request request = std::move(_requests.front());
    _requests.pop_front();
    return request;
  }

 private:
  std::mutex _mutex;
  std::deque<Request> _requests;
  // Declared last, so it starts after the lock and the queue exist and stops before they go: its
  // callback uses both.
  WebServer _server;
};

// Lets frames pass until the condition holds; false after 30 seconds.
inline bool Until(const std::function<void()>& frame, const std::function<bool()>& condition) {
  auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
  // The condition is checked first, so no frame passes when it already holds.
  while (!condition()) {
    if (std::chrono::steady_clock::now() > end) return false;
    frame();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return true;
}

}  // namespace zr
