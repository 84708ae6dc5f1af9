#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>

#include "platform/network/http.h"

namespace zr {

class PortTaken : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Answers web requests and WebSocket connections on one port. All events run on the server's one thread, so
// what they share needs no locks. A connection is not read while much of what was sent to it is still waiting.
class WebServer {
 public:
  // One WebSocket connection. Its functions may be called from any thread, also when the other side has gone.
  class Connection {
   public:
    virtual ~Connection() = default;
    virtual void Send(std::string message) = 0;  // binary
    virtual void Close() = 0;
    // Under which the other side has reached this server, without a port. In place of a name that has no IPv4 address, it is the
    // IPv6 address, in brackets.
    virtual const std::string& Host() const = 0;
    virtual void Admit() = 0;  // see Admission; only on the server's thread
    // Where the other side is: its address, or of an IPv6 one the half that its owner can't choose.
    virtual std::string Origin() const = 0;
  };
  using ConnectionPtr = std::shared_ptr<Connection>;

  // Limits for connections that the program has not admitted yet, so that strangers can hold neither sockets nor
  // memory. With these, web pages can't open WebSockets either.
  struct Admission {
    std::chrono::milliseconds time;  // after which such a connection is dropped
    size_t longestMessage;           // bytes
    size_t mostWaiting = 512;        // one more drops the oldest
  };

  struct Settings {
    std::string address = "127.0.0.1";  // interface to listen on
    uint16_t port = 0;                  // 0: any free one
    std::string socketPath = "/";       // where WebSockets are accepted
    size_t longestMessage = 4 << 20;    // bytes; a longer one closes the connection
    std::optional<Admission> admission;
    std::chrono::milliseconds tickInterval{1000};
    // PEM files. With them, the same port also takes encrypted connections.
    std::string certificateFile, keyFile;
  };
  struct Events {
    std::function<HttpResponse(const HttpRequest& request)> onRequest;  // `url` holds the path with its query
    std::function<void(const ConnectionPtr&)> onOpen;
    std::function<void(const ConnectionPtr&, std::string message, bool binary)> onMessage;
    std::function<void(const ConnectionPtr&)> onClose;
    std::function<void()> onTick;
  };

  // Takes the port. Whoever connects waits for Start. Throws PortTaken, and std::runtime_error for an address that isn't
  // this machine's or a certificate that can't be used.
  explicit WebServer(Settings settings);
  WebServer(Settings settings, Events events) : WebServer(std::move(settings)) { Start(std::move(events)); }
  ~WebServer();  // drops every connection, which ends it

  void Start(Events events);  // once

  uint16_t Port() const { return _port; }
  void Post(std::function<void()> action);  // runs it on the server's thread

  class Session;
  struct Core;

 private:
  std::shared_ptr<Core> _core;
  uint16_t _port = 0;
};

}  // namespace zr
