#pragma once

// The coroutine header of asio uses std::exchange without including it.
#include <utility>

#include <array>
#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <functional>
#include <memory>
#include <optional>

// When a closing WebSocket hears nothing more for 30 seconds, the library takes the read that waits behind the closing for a
// mistake of the program and aborts it. Without its assertions that read just fails.
#define BOOST_DISABLE_ASSERTS
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#undef BOOST_DISABLE_ASSERTS

namespace zr {

namespace asio = boost::asio;
namespace beast = boost::beast;

// With it a WebSocket's client tells that its name for the server has no IPv4 address, which the server can't see.
constexpr const char* onlyIPv6Header = "Only-IPv6";

// One TCP connection, plain until it is encrypted. One type for both, since the library is slow to compile for each.
class WebStream {
 public:
  using next_layer_type = beast::tcp_stream;
  using executor_type = next_layer_type::executor_type;
  using Encryption = asio::ssl::stream<beast::tcp_stream&>;

  explicit WebStream(asio::io_context& io) : _tcp(io) {}
  explicit WebStream(asio::ip::tcp::socket socket) : _tcp(std::move(socket)) {}

  executor_type get_executor() { return _tcp.get_executor(); }
  next_layer_type& next_layer() { return _tcp; }
  const next_layer_type& next_layer() const { return _tcp; }

  // All that is sent from now on is encrypted, the handshake first, which is the caller's.
  Encryption& Encrypt(asio::ssl::context& settings) { return _tls.emplace(_tcp, settings); }

  template <class Buffers, class Token>
  auto async_read_some(const Buffers& buffers, Token&& token) {
    return asio::async_initiate<Token, void(beast::error_code, size_t)>(
        [this](auto handler, const auto& buffers) {
          Handler shared = Share(std::move(handler));
          _tls ? _tls->async_read_some(buffers, std::move(shared))
               : _tcp.async_read_some(buffers, std::move(shared));
        },
        token, FirstOf<asio::mutable_buffer>(buffers));
  }
  template <class Buffers, class Token>
  auto async_write_some(const Buffers& buffers, Token&& token) {
    return asio::async_initiate<Token, void(beast::error_code, size_t)>(
        [this](auto handler, const auto& buffers) {
          Handler shared = Share(std::move(handler));
          _tls ? _tls->async_write_some(buffers, std::move(shared))
               : _tcp.async_write_some(buffers, std::move(shared));
        },
        token, FirstOf<asio::const_buffer>(buffers));
  }

  // The end of a WebSocket, which says all that the end of the encryption would.
  friend void teardown(beast::role_type role, WebStream& stream, beast::error_code& error) {
    beast::websocket::teardown(role, stream._tcp.socket(), error);
  }
  template <class Handler>
  friend void async_teardown(beast::role_type role, WebStream& stream, Handler&& handler) {
    beast::websocket::async_teardown(role, stream._tcp.socket(), std::forward<Handler>(handler));
  }

 private:
  // The library compiles all that lies below anew for each type of buffers and of handlers, which nearly doubles the memory
  // that the compiler needs. So it gets one type of each. A call may leave buffers for the next one.
  using Handler = std::function<void(beast::error_code, size_t)>;
  template <class T>
  static Handler Share(T handler) {
    return [shared = std::make_shared<T>(std::move(handler))](beast::error_code error, size_t size) {
      (*shared)(error, size);
    };
  }
  template <class Buffer, class Buffers>
  static std::array<Buffer, 16> FirstOf(const Buffers& buffers) {
    std::array<Buffer, 16> first;
    size_t count = 0;
    for (Buffer buffer : beast::buffers_range_ref(buffers))
      if (buffer.size() > 0 && count < first.size()) first[count++] = buffer;
    return first;
  }

  beast::tcp_stream _tcp;
  std::optional<Encryption> _tls;
};

}  // namespace zr
