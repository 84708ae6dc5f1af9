#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace zr {

// One client connection to a WebSocket server. The certificate of every "wss" address is checked.
//
// Events run on the network thread, one at a time and in order. None runs after the socket has been destroyed: the
// destructor waits for a running event and closes the connection in the background.
class WebSocket {
 public:
  struct Events {
    std::function<void()> onOpen;
    std::function<void(std::string message, bool binary)> onMessage;
    std::function<void(std::string_view error)> onError;  // before onClose
    std::function<void(int code, bool clean)> onClose;    // once, also when connecting failed
  };

  WebSocket(std::string_view address, Events events);  // "ws://host:port/path", "wss://..."
  ~WebSocket();

  void Connect();
  void Send(std::string message);  // binary; throws std::runtime_error unless it is open

  static constexpr size_t longestMessage = 32 << 20;  // bytes; a longer one closes the connection
  static constexpr int untrustedServer = 1015;        // onClose's code for a certificate that isn't trusted

  class Session;

 private:
  std::shared_ptr<Session> _session;
};

}  // namespace zr
