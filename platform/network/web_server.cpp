/*
 * Serves web requests and WebSockets on a single thread that runs the io context in Core. Accept
 * turns a new connection into a Session, whose Run answers requests until an upgrade hands over to
 * RunSocket. Sending and closing are posted to that thread, so a session's queue and flags need no
 * locks. However Run finishes, End follows and takes the session out of Core. On shutdown the
 * destructor closes the acceptor and drops the sessions, and whichever part ends last stops the
 * thread.
 */
#include "platform/network/web_server.h"

#include <boost/asio/redirect_error.hpp>
#include <chrono>
#include <deque>
#include <set>
#include <thread>

#include "platform/core/format.h"
#include "platform/core/log.h"
#include "platform/network/web_stream.h"

namespace zr {

// Bytes that may wait to be written to one connection. Above the first number it is not read; above the second,
// which only unrequested messages can reach, it is dropped.
constexpr size_t backlogThatPauses = 256 << 10, backlogThatDrops = 32 << 20;

// Encrypts the connection when its first byte begins a handshake: one port serves both kinds.
static asio::awaitable<void> EncryptIfAsked(WebStream& stream, asio::ssl::context& tls) {
  constexpr char tlsHandshake = 0x16;
  asio::ip::tcp::socket& socket = stream.next_layer().socket();
  char first = 0;
  // Waits without reading, and the peek below leaves the byte in the socket, so the handshake or
  // the request parser still gets it.
  co_await socket.async_wait(asio::socket_base::wait_read, asio::use_awaitable);
  socket.receive(asio::buffer(&first, 1), asio::socket_base::message_peek);
  if (first == tlsHandshake)
    co_await stream.Encrypt(tls).async_handshake(asio::ssl::stream_base::server, asio::use_awaitable);
}

// What the server's thread works with. Connections keep it, since others may hold them longer than the server.
struct WebServer::Core {
  explicit Core(Settings settings) : settings(std::move(settings)) {}

  void Post(std::function<void()> action) {
    // Once the server shuts down, actions are discarded, as the thread may no longer run them.
    // Before Start they wait in the queue.
    if (running) asio::post(io, std::move(action));
  }

  const Settings settings;
  Events events;  // stay as they are once the thread runs
  std::atomic<bool> running = true;
  std::thread thread;
  asio::io_context io{1};
  asio::ip::tcp::acceptor acceptor{io};
  std::optional<asio::ssl::context> tls;
  // Plain pointers, since sessions own Core and owning them back would form a cycle. A session
  // enters itself in its constructor and leaves in End, until which its coroutine keeps it alive.
  std::set<Session*> sessions;   // those at work
  std::deque<Session*> waiting;  // for their admission, the oldest first
  bool accepting = true;

  // Idle timers of connections that others still hold would keep the thread alive.
  void StopWhenDone() {
    // Called by both Accept and End, because either can be the last to finish. The stop is posted,
    // so that handlers already queued run before it.
    if (!running && !accepting && sessions.empty()) asio::post(io, [this] { io.stop(); });
  }
};

// One connection: web requests until one of them asks for a WebSocket.
class WebServer::Session final : public Connection, public std::enable_shared_from_this<Session> {
 public:
  Session(asio::ip::tcp::socket socket, std::shared_ptr<Core> core)
      : _core(std::move(core)), _origin(OriginOf(socket)), _stream(std::move(socket)) {
    _core->sessions.insert(this);
  }

  asio::awaitable<void> Run() {
    WebStream& stream = _stream.next_layer();
    beast::tcp_stream& tcp = stream.next_layer();
    tcp.socket().set_option(asio::ip::tcp::no_delay(true));
    // Here and not in the constructor, where shared_from_this doesn't work yet.
    AwaitAdmission();
    tcp.expires_after(std::chrono::seconds(30));
    if (_core->tls) co_await EncryptIfAsked(stream, *_core->tls);
    // Outlives the loop's rounds, because one read may already take in the start of the next
    // request.
    beast::flat_buffer buffer;
    for (;;) {
      // Covers reading one request and writing its answer, and also the wait for the request, so a
      // connection kept alive but idle ends after this time too.
      tcp.expires_after(std::chrono::seconds(30));
      beast::http::request_parser<beast::http::string_body> parser;
      parser.body_limit(LongestMessage());
      co_await beast::http::async_read(stream, buffer, parser, asio::use_awaitable);
      beast::http::request<beast::http::string_body> message = parser.release();
      std::string_view target(message.target().data(), message.target().size());
      if (beast::websocket::is_upgrade(message) &&
          target.substr(0, target.find('?')) == _core->settings.socketPath) {
        // Browsers send an Origin header when a page opens a WebSocket. Returning closes the
        // connection without an answer.
        if (_core->settings.admission && message.count(beast::http::field::origin)) co_return;
        // Otherwise the 30 seconds for a request would go on and cut the open WebSocket.
        tcp.expires_never();
        co_await RunSocket(message);
        co_return;
      }
      HttpRequest request{.url = std::string(target), .method = std::string(message.method_string())};
      for (const auto& header : message) request.headers.emplace_back(header.name_string(), header.value());
      request.body = std::move(message.body());
      HttpResponse answer =
          _core->events.onRequest ? _core->events.onRequest(request) : HttpResponse{.status = 404};
      beast::http::response<beast::http::string_body> response;
      response.result(unsigned(answer.status));
      response.version(message.version());
      response.keep_alive(message.keep_alive());
      for (const auto& [name, value] : answer.headers) response.set(name, value);
      response.body() = std::move(answer.body);
      response.prepare_payload();
      co_await beast::http::async_write(stream, response, asio::use_awaitable);
      // Asks the response, not the request, because a Connection header set by onRequest may have
      // changed the outcome.
      if (!response.keep_alive()) co_return;
    }
  }

  void Send(std::string message) override {
    _core->Post([self = shared_from_this(), message = std::move(message)]() mutable {
      if (!self->_open || self->_closing) return;
      self->_backlog += message.size();
      // Counts the new message too: with 20 MiB waiting, another 20 MiB make 40, which is above
      // 32, and the connection is dropped.
      if (self->_backlog > backlogThatDrops) return self->Drop();
      self->_outgoing.push_back(std::move(message));
      if (self->_outgoing.size() == 1) self->Write();
    });
  }

  void Close() override {
    _core->Post([self = shared_from_this()] {
      // The exchange makes a second call do nothing. If messages are still queued, OnAllWritten
      // says farewell after the last.
      if (!self->_open || std::exchange(self->_closing, true)) return;
      if (self->_outgoing.empty()) self->SayFarewell();
    });
  }

  const std::string& Host() const override { return _host; }

  // From the next read on, LongestMessage gives the full limit. The session also leaves the queue
  // in which the oldest is dropped for a newcomer.
  void Admit() override {
    _admitted = true;
    StopWaiting();
  }

  std::string Origin() const override { return _origin; }

  // Doesn't end the session itself: closing the socket makes the pending read or write fail, Run
  // throws and End follows. Cancelling the timer wakes a RunSocket that waits for the backlog.
  // Calling it again does no harm.
  void Drop() {
    StopWaiting();
    _backlogWritten.cancel();
    beast::get_lowest_layer(_stream).close();
  }

  // onClose is raised only for a connection that had become a WebSocket, so web requests end
  // without an event.
  void End() {
    bool wasOpen = std::exchange(_open, false);
    Drop();
    _core->sessions.erase(this);
    _core->StopWhenDone();
    if (wasOpen && _core->events.onClose) _core->events.onClose(shared_from_this());
  }

 private:
  // Of an IPv6 address the first 8 of 16 bytes stay and the rest become zero, so neighbours in one
  // network give the same text. IPv4 addresses, also those mapped into IPv6, stay whole.
  static std::string OriginOf(const asio::ip::tcp::socket& socket) {
    beast::error_code hasGone;
    const asio::ip::address address = socket.remote_endpoint(hasGone).address();
    if (!address.is_v6() || address.to_v6().is_v4_mapped()) return address.to_string();
    auto bytes = address.to_v6().to_bytes();
    std::fill(bytes.begin() + bytes.size() / 2, bytes.end(), 0);
    return asio::ip::address_v6(bytes).to_string();
  }

  size_t LongestMessage() const {
    const Settings& settings = _core->settings;
    return settings.admission && !_admitted ? settings.admission->longestMessage : settings.longestMessage;
  }

  void AwaitAdmission() {
    const std::optional<Admission>& admission = _core->settings.admission;
    if (!admission) return;
    // Drop takes the oldest out of the queue, so the length stays at the limit: with 512 waiting,
    // one goes and this one makes it 512 again.
    if (_core->waiting.size() >= admission->mostWaiting) _core->waiting.front()->Drop();
    _core->waiting.push_back(this);
    _deadline.expires_after(admission->time);
    _deadline.async_wait([self = shared_from_this()](beast::error_code cancelled) {
      // The timer may have run out just before Admit cancelled it. Its handler then arrives
      // without an error, and only _admitted tells.
      if (!cancelled && !self->_admitted) self->Drop();
    });
  }

  void StopWaiting() {
    std::erase(_core->waiting, this);
    _deadline.cancel();
  }

  asio::awaitable<void> RunSocket(const beast::http::request<beast::http::string_body>& upgrade) {
    const std::string_view host(upgrade[beast::http::field::host].data(),
                                upgrade[beast::http::field::host].size());
    _host = host.substr(0, host.rfind(':'));
    // The client sets this header when the look-up of the name gave nothing but IPv6 addresses.
    if (upgrade.count(onlyIPv6Header) > 0)
      _host =
          Format("[{0}]", beast::get_lowest_layer(_stream).socket().local_endpoint().address().to_string());
    // A line that is cut says nothing. Clients answer the pings that come after half of this time without a word.
    auto limits = beast::websocket::stream_base::timeout::suggested(beast::role_type::server);
    limits.idle_timeout = std::chrono::seconds(20);
    _stream.set_option(limits);
    co_await _stream.async_accept(upgrade, asio::use_awaitable);
    _stream.binary(true);
    _open = true;
    if (_core->events.onOpen) _core->events.onOpen(shared_from_this());
    for (;;) {
      // Lets the replies to the last message reach the queue before its length is looked at.
      co_await asio::post(_core->io, asio::use_awaitable);
      // After a Drop nobody would cancel the timer any more and the wait would never end. With the
      // socket closed, the read below fails instead.
      if (_backlog > backlogThatPauses && beast::get_lowest_layer(_stream).socket().is_open()) {
        beast::error_code woken;
        // The timer serves as a signal: it never runs out, and OnAllWritten or Drop wakes it by
        // cancelling. Reading thus resumes when the whole queue is written, not as soon as it
        // falls below 256 KiB.
        _backlogWritten.expires_at(asio::steady_timer::time_point::max());
        co_await _backlogWritten.async_wait(asio::redirect_error(asio::use_awaitable, woken));
      }
      // Set anew for each message, since Admit may have raised the limit in the meantime.
      _stream.read_message_max(LongestMessage());
      std::string message;
      auto buffer = asio::dynamic_buffer(message);
      co_await _stream.async_read(buffer, asio::use_awaitable);
      if (_core->events.onMessage)
        _core->events.onMessage(shared_from_this(), std::move(message), _stream.got_binary());
    }
  }

  void Write() {
    _stream.async_write(asio::buffer(_outgoing.front()),
                        [self = shared_from_this()](beast::error_code error, size_t) {
                          self->_backlog -= self->_outgoing.front().size();
                          self->_outgoing.pop_front();
                          if (error)
                            self->Drop();
                          else if (!self->_outgoing.empty())
                            self->Write();
                          else
                            self->OnAllWritten();
                        });
  }

  void OnAllWritten() {
    _backlogWritten.cancel();
    if (_closing) SayFarewell();
  }

  // Whatever is written after it gets lost.
  void SayFarewell() {
    _stream.async_close(beast::websocket::close_code::normal,
                        [self = shared_from_this()](beast::error_code) {});
  }

  const std::shared_ptr<Core> _core;
  // Must stay declared before _stream: members are initialized in this order, and the address has
  // to be read before the socket is moved away.
  const std::string _origin;
  beast::websocket::stream<WebStream> _stream;
  std::string _host;
  bool _open = false;                 // as a WebSocket
  bool _closing = false;              // after the last message
  std::deque<std::string> _outgoing;  // the first one is being written
  size_t _backlog = 0;                // their bytes
  bool _admitted = false;
  asio::steady_timer _deadline{_core->io}, _backlogWritten{_core->io};
};

static asio::awaitable<void> Accept(std::shared_ptr<WebServer::Core> core) {
  for (;;) {
    beast::error_code failure;
    asio::ip::tcp::socket socket =
        co_await core->acceptor.async_accept(asio::redirect_error(asio::use_awaitable, failure));
    // Comes before the look at the failure, because closing the acceptor on shutdown also fails
    // the accept, and the loop would otherwise pause and try again.
    if (!core->running) break;
    if (failure) {  // no free file descriptor, as a rule: others will end
      asio::steady_timer pause(core->io, std::chrono::milliseconds(100));
      co_await pause.async_wait(asio::use_awaitable);
      continue;
    }
    auto session = std::make_shared<WebServer::Session>(std::move(socket), core);
    asio::co_spawn(
        core->io, [session] { return session->Run(); },
        [session](std::exception_ptr error) {
          session->End();
          try {
            // Exceptions thrown by onRequest, onOpen or onMessage also arrive here, so they cost
            // one connection and not the server.
            if (error) std::rethrow_exception(error);
          } catch (const boost::system::system_error&) {
            // the other side has gone, or sent what is no web request
          } catch (const std::exception& exception) {
            LogError("Connection ended: {0}", exception.what());
          }
        });
  }
  core->accepting = false;
  core->StopWhenDone();
}

// Takes a reference, unlike Accept: the timer may still be waiting when the io context stops, and
// a coroutine that owned Core would then keep it alive for ever.
static asio::awaitable<void> Tick(WebServer::Core& core) {
  for (asio::steady_timer timer(core.io);;) {
    // Counted from the end of the last onTick, so slow ticks come later but don't pile up.
    timer.expires_after(core.settings.tickInterval);
    co_await timer.async_wait(asio::use_awaitable);
    if (!core.running) break;
    core.events.onTick();
  }
}

WebServer::WebServer(Settings settings) : _core(std::make_shared<Core>(std::move(settings))) {
  if (!_core->settings.certificateFile.empty()) {
    _core->tls.emplace(asio::ssl::context::tls_server);
    SSL_CTX_set_min_proto_version(_core->tls->native_handle(), TLS1_2_VERSION);
    try {
      _core->tls->use_certificate_chain_file(_core->settings.certificateFile);
      _core->tls->use_private_key_file(_core->settings.keyFile, asio::ssl::context::pem);
    } catch (const std::exception& error) {
      throw std::runtime_error("The certificate " + _core->settings.certificateFile + " and its key " +
                               _core->settings.keyFile + " can't be used: " + error.what());
    }
  }
  asio::ip::tcp::endpoint endpoint(asio::ip::make_address(_core->settings.address), _core->settings.port);
  _core->acceptor.open(endpoint.protocol());
  // On POSIX systems this lets a restarted server take the port while old connections still
  // linger.
  _core->acceptor.set_option(asio::socket_base::reuse_address(true));
  beast::error_code failure;
  _core->acceptor.bind(endpoint, failure);
  if (!failure) _core->acceptor.listen(asio::socket_base::max_listen_connections, failure);
  const std::string port = _core->settings.address + ":" + std::to_string(_core->settings.port);
  if (failure == asio::error::address_in_use) throw PortTaken("Port " + port + " is taken");
  if (failure) throw std::runtime_error("Can't listen on " + port + ": " + failure.message());
  // With port 0 in the settings, the system has chosen one by now.
  _port = _core->acceptor.local_endpoint().port();
}

// The events are stored before the thread begins, which is why it reads them without a lock. The
// coroutines spawned here don't run until then.
void WebServer::Start(Events events) {
  _core->events = std::move(events);
  asio::co_spawn(_core->io, Accept(_core), [](std::exception_ptr) {});
  if (_core->events.onTick) asio::co_spawn(_core->io, Tick(*_core), [](std::exception_ptr) {});
  _core->thread = std::thread([this] { _core->io.run(); });
}

// Without Start there is no thread to end. Otherwise the shutdown runs on the server's thread, and
// the join waits until the last session has ended, so this must not be called from an event. Drop
// leaves the set of sessions as it is, which keeps the loop valid; End removes them later.
WebServer::~WebServer() {
  if (!_core->thread.joinable()) return;
  _core->Post([core = _core] {
    core->running = false;
    core->acceptor.close();
    for (Session* session : core->sessions) session->Drop();
  });
  _core->thread.join();
}

void WebServer::Post(std::function<void()> action) { _core->Post(std::move(action)); }

}  // namespace zr
