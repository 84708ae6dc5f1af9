/*
 * Runs WebSocket connections and web requests as coroutines on one network thread, whose io
 * context and trusted certificates they share. Both kinds parse their address with WebAddress and
 * connect through Open, which encrypts for https and wss. Calls on a socket are posted to the
 * network thread, where Run reads, Write empties the queue and End reports how it finished. An
 * HTTP exchange races its answer against a timer, and the first outcome goes to the HttpCall.
 */
#include <algorithm>
#include <boost/asio/redirect_error.hpp>
#include <chrono>
#include <deque>
#include <future>
#include <mutex>
#include <thread>

#include "platform/network/http.h"
#include "platform/network/web_socket.h"
#include "platform/network/web_stream.h"

namespace zr {
namespace {

// All connections share one thread. It ends with the process, once what was sent last has left.
class ClientThread {
 public:
  static ClientThread& Instance() {
    static ClientThread instance;
    return instance;
  }

  // Never destroyed: that would wait for the look-up of a host's name, which can take ten seconds.
  asio::io_context& io = *new asio::io_context(1);
  asio::ssl::context trust{asio::ssl::context::tls_client};

 private:
  ClientThread() {
    trust.set_default_verify_paths();
    trust.set_verify_mode(asio::ssl::verify_peer);
    _thread = std::thread([this] {
      io.run();
      _isDone.set_value();
    });
  }
  ~ClientThread() {
    // While the guard is held, run() doesn't return for lack of work. Without it, run() returns
    // once the last pending operation has ended.
    _work.reset();
    _isDone.get_future().wait_for(std::chrono::seconds(1));  // not for ever: a server may not answer
    io.stop();
    _thread.join();
  }

  asio::executor_work_guard<asio::io_context::executor_type> _work = asio::make_work_guard(io);
  // Stands in for a timed join, which std::thread lacks: the destructor waits for it before it
  // stops what is left.
  std::promise<void> _isDone;
  std::thread _thread;
};

struct WebAddress {
  bool secure = false;
  std::string host;
  std::string port;
  std::string target;  // path with query

  // Throws std::invalid_argument for what isn't a web or WebSocket address.
  explicit WebAddress(std::string_view url) {
    size_t schemeEnd = url.find("://");
    std::string_view scheme = url.substr(0, schemeEnd);
    secure = scheme == "https" || scheme == "wss";
    if (schemeEnd == url.npos || (!secure && scheme != "http" && scheme != "ws"))
      throw std::invalid_argument("not a web address: " + std::string(url));
    url.remove_prefix(schemeEnd + 3);
    size_t pathStart = std::min(url.find_first_of("/?#"), url.size());
    std::string_view authority = url.substr(0, pathStart);
    target = url.substr(pathStart, url.find('#') - pathStart);
    if (!target.starts_with('/')) target.insert(0, "/");
    size_t colon = authority.rfind(':');
    // A colon with a bracket behind it is part of an IPv6 address: [::1] has no port, while
    // [::1]:81 has port 81.
    if (colon != authority.npos && authority.find(']', colon) != authority.npos) colon = authority.npos;
    host = authority.substr(0, colon);
    port = colon == authority.npos ? (secure ? "443" : "80") : std::string(authority.substr(colon + 1));
    if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);
    bool unsafe = target.find_first_of(" \r\n") != target.npos || host.find_first_of(" \r\n@") != host.npos;
    if (host.empty() || unsafe) throw std::invalid_argument("not a web address: " + std::string(url));
  }

  // Leaves out the port that the scheme implies: name with port 443 gives name when secure, but
  // name:443 when not.
  std::string HostHeader() const {
    std::string name = host.find(':') == host.npos ? host : "[" + host + "]";
    return port == (secure ? "443" : "80") ? name : name + ":" + port;
  }
};

// Its certificate is none of an authority that is trusted here, belongs to another address or has run out.
class UntrustedServer : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Gives whether the host has IPv6 addresses only.
asio::awaitable<bool> Open(WebStream& stream, const WebAddress& address) {
  asio::ip::tcp::resolver resolver(stream.get_executor());
  auto found = co_await resolver.async_resolve(address.host, address.port, asio::use_awaitable);
  co_await stream.next_layer().async_connect(found, asio::use_awaitable);
  stream.next_layer().socket().set_option(asio::ip::tcp::no_delay(true));
  const bool isOnlyIPv6 =
      std::ranges::all_of(found, [](const auto& entry) { return entry.endpoint().address().is_v6(); });
  if (!address.secure) co_return isOnlyIPv6;
  WebStream::Encryption& encryption = stream.Encrypt(ClientThread::Instance().trust);
  SSL* const tls = encryption.native_handle();
  SSL_set_tlsext_host_name(tls, address.host.c_str());
  if (!SSL_set1_host(tls, address.host.c_str()))  // that the certificate has to name
    throw std::runtime_error("no host name: " + address.host);
  // Kept as a value instead of thrown, so that the verification result can be read first and a
  // rejected certificate told from a broken connection.
  beast::error_code failure;
  co_await encryption.async_handshake(asio::ssl::stream_base::client,
                                      asio::redirect_error(asio::use_awaitable, failure));
  if (const long distrust = SSL_get_verify_result(tls); failure && distrust != X509_V_OK)
    throw UntrustedServer(std::string("certificate verify failed: ") +
                          X509_verify_cert_error_string(distrust));
  if (failure) throw beast::system_error(failure);
  co_return isOnlyIPv6;
}

// What a connection ended with.
struct Failure {
  // The handlers go from special to general: the last one would also catch the first two types,
  // and isDistrust would stay false. A null error leaves the message empty.
  explicit Failure(std::exception_ptr error) {
    try {
      if (error) std::rethrow_exception(error);
    } catch (const UntrustedServer& exception) {
      message = exception.what();
      isDistrust = true;
    } catch (const beast::system_error& exception) {
      message = exception.code().message();  // without its place in the source
    } catch (const std::exception& exception) {
      message = exception.what();
    }
  }

  std::string message;
  bool isDistrust = false;
};

}  // namespace

// Stays alive until its last operation has ended, also when the socket that made it is gone.
class WebSocket::Session {
 public:
  explicit Session(Events events) : _events(std::move(events)) {}
  virtual ~Session() = default;

  virtual void Connect() = 0;
  virtual void Send(std::string message) = 0;
  virtual void Close() = 0;

  // Takes the lock that Raise holds during a listener, so from another thread it waits until a
  // running event has returned. None starts afterwards.
  void Detach() {
    std::lock_guard lock(_eventsMutex);
    _events = {};
  }

 protected:
  template <class Event, class... Arguments>
  void Raise(Event Events::*event, Arguments&&... arguments) {
    std::lock_guard lock(_eventsMutex);
    // Calls a copy, because a listener that destroys its socket makes Detach clear the stored
    // function while it is still running.
    if (Event listener = _events.*event) listener(std::forward<Arguments>(arguments)...);
  }

 private:
  std::recursive_mutex _eventsMutex;  // an event may destroy its socket
  Events _events;
};

namespace {

class SocketSession final : public WebSocket::Session, public std::enable_shared_from_this<SocketSession> {
 public:
  SocketSession(std::string_view url, WebSocket::Events events) : Session(std::move(events)), _url(url) {}

  void Connect() override {
    // Both lambdas own the session, which therefore lives until End has run. End follows whether
    // Run returns or throws.
    asio::co_spawn(
        _stream.get_executor(), [self = shared_from_this()] { return self->Run(); },
        [self = shared_from_this()](std::exception_ptr error) { self->End(error); });
  }

  void Send(std::string message) override {
    if (!_open) throw std::runtime_error("The WebSocket is not open");
    asio::post(_stream.get_executor(), [self = shared_from_this(), message = std::move(message)]() mutable {
      self->_outgoing.push_back(std::move(message));
      // A size of 1 means that no write was under way. Otherwise the handler in Write goes on with
      // the queue, as a stream takes one write at a time.
      if (self->_outgoing.size() == 1) self->Write();
    });
  }

  void Close() override {
    asio::post(_stream.get_executor(), [self = shared_from_this()] {
      self->_closing = true;
      // Before the handshake is done no farewell is possible, so closing the TCP socket makes the
      // pending step of Run fail. With messages still queued, Write says farewell after the last
      // one.
      if (!self->_open)
        beast::get_lowest_layer(self->_stream).close();
      else if (self->_outgoing.empty())
        self->SayFarewell();
    });
  }

 private:
  asio::awaitable<void> Run() {
    WebAddress address(_url);
    const bool isOnlyIPv6 = co_await Open(_stream.next_layer(), address);
    // The WebSocket stream gets time limits of its own next. They bound the handshake but let an
    // open connection stay silent.
    beast::get_lowest_layer(_stream).expires_never();
    _stream.set_option(beast::websocket::stream_base::timeout::suggested(beast::role_type::client));
    _stream.set_option(beast::websocket::stream_base::decorator([=](beast::websocket::request_type& request) {
      // The server can't see what the look-up found. This header makes it report its own IPv6
      // address as the host instead of the name.
      if (isOnlyIPv6) request.set(onlyIPv6Header, "1");
    }));
    _stream.read_message_max(WebSocket::longestMessage);
    co_await _stream.async_handshake(address.HostHeader(), address.target, asio::use_awaitable);
    // A Close during the look-up finds no open socket, so the connection may still come about. It
    // ends here, without onOpen.
    if (_closing) co_return;
    _stream.binary(true);
    _open = true;
    Raise(&WebSocket::Events::onOpen);
    // Left only by an exception, such as the one async_read throws when the other side closes or a
    // message is too long.
    for (;;) {
      std::string message;
      auto buffer = asio::dynamic_buffer(message);
      co_await _stream.async_read(buffer, asio::use_awaitable);
      Raise(&WebSocket::Events::onMessage, std::move(message), _stream.got_binary());
    }
  }

  // A close code from the other side is passed on as a clean end. Otherwise onError comes first,
  // then onClose with false and either untrustedServer or 1006, the code for an abnormal end.
  void End(std::exception_ptr error) {
    _open = false;
    beast::get_lowest_layer(_stream).close();
    const int code = _stream.reason().code;  // 0: the other side gave none
    if (code != 0) return Raise(&WebSocket::Events::onClose, code, true);
    const Failure failure(error);
    Raise(&WebSocket::Events::onError, std::string_view(failure.message));
    Raise(&WebSocket::Events::onClose,
          failure.isDistrust ? WebSocket::untrustedServer : int(beast::websocket::close_code::abnormal),
          false);
  }

  // The message stays in the queue until it is written, because the buffer only points to it;
  // adding to the back of a deque doesn't move it. An error closes the socket, which makes the
  // read in Run fail and so leads to End.
  void Write() {
    _stream.async_write(asio::buffer(_outgoing.front()),
                        [self = shared_from_this()](beast::error_code error, size_t) {
                          self->_outgoing.pop_front();
                          if (error)
                            beast::get_lowest_layer(self->_stream).close();
                          else if (!self->_outgoing.empty())
                            self->Write();
                          else if (self->_closing)
                            self->SayFarewell();
                        });
  }

  // Whatever is written after it gets lost.
  void SayFarewell() {
    _stream.async_close(beast::websocket::close_code::normal,
                        [self = shared_from_this()](beast::error_code) {});
  }

  std::string _url;
  beast::websocket::stream<WebStream> _stream{ClientThread::Instance().io};
  std::atomic<bool> _open = false;
  // network thread only
  bool _closing = false;
  std::deque<std::string> _outgoing;  // the first one is being written
};

class HttpExchange : public std::enable_shared_from_this<HttpExchange> {
 public:
  HttpExchange(WebAddress address, HttpRequest request, std::shared_ptr<HttpCall> call)
      : _address(std::move(address)), _request(std::move(request)), _call(std::move(call)) {}

  void Start() {
    auto self = shared_from_this();
    asio::co_spawn(
        _stream.get_executor(), [self] { return self->Run(); },
        [self](std::exception_ptr error) { self->Finish({.status = 0, .error = Failure(error).message}); });
  }

 private:
  // One time limit spans look-up, connecting, sending and reading: a timeout of 2.5 gives 2500 ms
  // for them together.
  asio::awaitable<void> Run() {
    // Also ends a look-up of the host's name, which can't be interrupted: the call doesn't wait for it.
    _timer.expires_after(std::chrono::milliseconds(int64_t(_request.timeout * 1000)));
    _timer.async_wait([self = shared_from_this()](beast::error_code error) {
      if (!error) self->Finish({.status = 0, .error = "timed out"});
    });
    co_await Open(_stream, _address);
    beast::http::request<beast::http::string_body> request;
    request.method_string(_request.method);
    request.target(_address.target);
    request.set(beast::http::field::host, _address.HostHeader());
    // Each set replaces, so a Host among the caller's headers wins over the one above, and of two
    // equal names the last remains.
    for (const auto& [name, value] : _request.headers) request.set(name, value);
    request.body() = std::move(_request.body);
    // Derives Content-Length from the body, which must be in place by now.
    request.prepare_payload();
    co_await beast::http::async_write(_stream, request, asio::use_awaitable);

    beast::flat_buffer buffer;
    beast::http::response_parser<beast::http::string_body> parser;
    parser.body_limit(longestBody);
    co_await beast::http::async_read(_stream, buffer, parser, asio::use_awaitable);
    auto message = parser.release();
    HttpResponse response{.status = int(message.result_int())};
    for (const auto& header : message) response.headers.emplace_back(header.name_string(), header.value());
    response.body = std::move(message.body());
    Finish(std::move(response));
  }

  // May run twice: closing the stream after a time-out makes Run fail, which leads here again, but
  // the call keeps its first response. Without the cancel, the timer's handler would hold the
  // exchange until the time is up.
  void Finish(HttpResponse response) {
    _call->Finish(std::move(response));
    _timer.cancel();
    beast::get_lowest_layer(_stream).close();
  }

  static constexpr size_t longestBody = 256 << 20;  // bytes

  WebAddress _address;
  HttpRequest _request;
  std::shared_ptr<HttpCall> _call;
  WebStream _stream{ClientThread::Instance().io};
  asio::steady_timer _timer{_stream.get_executor()};
};

}  // namespace

WebSocket::WebSocket(std::string_view url, Events events)
    : _session(std::make_shared<SocketSession>(url, std::move(events))) {}

// Detach comes first, so that closing raises no events for an owner that is going away. The
// session lives on until its handlers are done.
WebSocket::~WebSocket() {
  _session->Detach();
  _session->Close();
}

void WebSocket::Connect() { _session->Connect(); }
void WebSocket::Send(std::string message) { _session->Send(std::move(message)); }

// The exchange lets one caller through, even when two arrive at once. _done is set last, when the
// response is in place.
void HttpCall::Finish(HttpResponse response) {
  if (_finishing.exchange(true)) return;
  _response = std::move(response);
  _done = true;
}

// A bad address doesn't throw: the call comes back already finished, with status 0 and the reason
// as its error. Otherwise the exchange keeps itself alive through its handlers.
std::shared_ptr<HttpCall> SendHttp(HttpRequest request) {
  auto call = std::make_shared<HttpCall>();
  try {
    WebAddress address(request.url);
    std::make_shared<HttpExchange>(std::move(address), std::move(request), call)->Start();
  } catch (const std::exception& error) {
    call->Finish({.status = 0, .error = error.what()});
  }
  return call;
}

}  // namespace zr
