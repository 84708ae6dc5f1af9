/*
 * Runs web requests and web sockets against real servers on the loopback address. Handlers turn
 * what happens into lines of a SocketLog, and a test takes these out in order with Next, so one
 * comparison checks both the event and its place in the sequence. Plain requests go through Fetch,
 * which waits for the call to end. Each test asks its server for the port. The tests for TLS and
 * time-outs use BareServer, a bare socket that can stay silent or present a certificate no client
 * trusts at first.
 */
#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>

#include <arpa/inet.h>
#include <unistd.h>
#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <future>
#include <mutex>
#include <thread>

#include "platform/core/format.h"
#include "platform/network/http.h"
#include "platform/network/web_server.h"
#include "platform/network/web_socket.h"

namespace zr {
namespace {

using namespace std::chrono_literals;

// What a socket or a server reported, in order, for a test that waits for it.
class SocketLog {
 public:
  // The handlers keep a pointer to this log, so it must outlive the socket that gets them. The
  // prefix records the kind of a message: a binary "one" becomes "bytes one".
  WebSocket::Events Events() {
    return {.onOpen = [this] { Add("open"); },
            .onMessage = [this](std::string message,
                                bool binary) { Add((binary ? "bytes " : "text ") + message); },
            .onClose = [this](int code, bool clean) { Add(Format("close {0} {1}", code, clean)); }};
  }
  // Takes out the oldest line. After five seconds without one it returns "nothing", so a missing
  // event fails a comparison instead of hanging the test.
  std::string Next() {
    std::unique_lock lock(_mutex);
    if (!_changed.wait_for(lock, 5s, [this] { return !_lines.empty(); })) return "nothing";
    std::string line = std::move(_lines.front());
    _lines.erase(_lines.begin());
    return line;
  }
  void Add(std::string line) {
    std::lock_guard lock(_mutex);
    _lines.push_back(std::move(line));
    _changed.notify_all();
  }

 private:
  std::mutex _mutex;
  std::condition_variable _changed;
  std::vector<std::string> _lines;
};

// No routine runs here that could await the call, so it is polled every millisecond. After 5000
// rounds, at least five seconds, the wait ends, which is sooner than the default request timeout
// of 30.
HttpResponse Fetch(HttpRequest request) {
  auto call = SendHttp(std::move(request));
  for (int i = 0; i < 5000 && !call->IsDone(); ++i) std::this_thread::sleep_for(1ms);
  return call->IsDone() ? call->Response() : HttpResponse{.error = "never ended"};
}

TEST(Network, SocketsAndWebRequestsShareOnePort) {
  WebServer server({.socketPath = "/api", .longestMessage = 1000},
                   {.onRequest =
                        [](const HttpRequest& request) {
                          // The answer repeats method and body, so a POST with "!" must come back
                          // as "POST!".
                          return HttpResponse{.status = request.url == "/status?a=1" ? 200 : 404,
                                              .body = request.method + request.body};
                        },
                    .onMessage =
                        [](const WebServer::ConnectionPtr& connection, std::string message, bool) {
                          message == "end" ? connection->Close() : connection->Send("re: " + message);
                        }});
  std::string address = Format("127.0.0.1:{0}", server.Port());

  EXPECT_EQ(Fetch({.url = "http://" + address + "/status?a=1", .method = "POST", .body = "!"}).body, "POST!");
  EXPECT_EQ(Fetch({.url = "http://" + address + "/other"}).status, 404);
  EXPECT_FALSE(Fetch({.url = "http://127.0.0.1:1/"}).error.empty());
  EXPECT_FALSE(Fetch({.url = "file:///etc/passwd"}).error.empty());

  SocketLog log;
  WebSocket socket("ws://" + address + "/api", log.Events());
  // Sending before Connect is an error that the caller sees, not a message kept for later.
  EXPECT_THROW(socket.Send("early"), std::runtime_error);
  socket.Connect();
  EXPECT_EQ(log.Next(), "open");
  for (const char* text : {"one", "two", "three"}) socket.Send(text);
  // The server answers with a plain Send, which arrives as binary data, hence "bytes re: one".
  for (const char* text : {"one", "two", "three"}) EXPECT_EQ(log.Next(), std::string("bytes re: ") + text);
  socket.Send("end");
  EXPECT_EQ(log.Next(), "close 1000 True");

  // The log can be used again because the first socket's closing line has already been taken out.
  WebSocket oversized("ws://" + address + "/api", log.Events());
  oversized.Connect();
  EXPECT_EQ(log.Next(), "open");
  // One byte more than longestMessage allows; 1009 is the protocol's code for a message that is
  // too big.
  oversized.Send(std::string(1001, 'x'));
  EXPECT_EQ(log.Next(), "close 1009 True");

  WebSocket refused("ws://" + address + "/elsewhere", log.Events());
  refused.Connect();
  // Only "/api" takes sockets, so no "open" comes first. Code 1006 stands for an end without a
  // closing handshake.
  EXPECT_EQ(log.Next(), "close 1006 False");
}

// This server sees an IPv4 address, also of a client that knows only an IPv6 one.
TEST(Network, AServerIsToldThatItsNameHasNoIPv4Address) {
  const int ipv6 = ::socket(AF_INET6, SOCK_STREAM, 0);
  if (ipv6 < 0) GTEST_SKIP() << "this system has no IPv6";
  close(ipv6);
  SocketLog atServer;
  WebServer server({.socketPath = "/api"}, {.onOpen = [&](const WebServer::ConnectionPtr& connection) {
                     atServer.Add(connection->Host());
                   }});
  // The second address is IPv4 written in IPv6 form. The server must report it without the
  // "::ffff:" prefix but with its brackets.
  for (const auto& [typed, host] :
       {std::pair("127.0.0.1", "127.0.0.1"), {"[::ffff:127.0.0.1]", "[127.0.0.1]"}}) {
    WebSocket socket(Format("ws://{0}:{1}/api", typed, server.Port()), {});
    socket.Connect();
    EXPECT_EQ(atServer.Next(), host);
  }
}

TEST(Network, FarewellsFollowTheLastMessage) {
  const std::vector<std::string> messages{"one", "two", "end"};
  SocketLog atServer, atClient;
  WebServer server({.socketPath = "/api"},
                   {.onMessage = [&](const WebServer::ConnectionPtr& connection, std::string message, bool) {
                     atServer.Add(message);
                     if (message != "end") return;
                     for (const std::string& answer : messages) connection->Send(answer);
                     connection->Close();
                   }});
  for (const bool leavesFirst : {true, false}) {
    // In the first round the client leaves right after sending, so only the server's log is
    // checked. In the second it stays for the answers and the close.
    WebSocket::Events events = leavesFirst ? WebSocket::Events() : atClient.Events();
    // A promise can be fulfilled only once, so each round has its own. It is declared before the
    // socket and so outlives the handler that refers to it.
    std::promise<void> open;
    events.onOpen = [&] { open.set_value(); };
    auto socket = std::make_unique<WebSocket>(Format("ws://127.0.0.1:{0}/api", server.Port()), events);
    socket->Connect();
    open.get_future().wait();
    for (const std::string& message : messages) socket->Send(message);
    // Destroying the socket must not discard the three messages just sent.
    if (leavesFirst) socket.reset();
    for (const std::string& message : messages) EXPECT_EQ(atServer.Next(), message);
    if (leavesFirst) continue;
    for (const std::string& message : messages) EXPECT_EQ(atClient.Next(), "bytes " + message);
    EXPECT_EQ(atClient.Next(), "close 1000 True");
  }
}

TEST(Network, TheProgramEndsOnceItsLastMessagesHaveLeft) {
  // In this style the child process starts the program afresh instead of continuing a fork, which
  // would lack the threads of the server.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  SocketLog atServer;
  WebServer server({}, {.onMessage = [&](const WebServer::ConnectionPtr&, std::string message, bool) {
                     atServer.Add(message);
                   }});
  // The other program begins this test anew, with a server of its own.
  setenv("ZR_TEST_PORT", std::to_string(server.Port()).c_str(), false);
  // Runs in the child. It inherited the variable, and setenv there doesn't overwrite it, so the
  // messages go to the parent's server, whose log is checked below.
  const auto sendAndEnd = [] {
    std::promise<void> open;
    {
      WebSocket socket(Format("ws://127.0.0.1:{0}/", std::getenv("ZR_TEST_PORT")),
                       {.onOpen = [&] { open.set_value(); }});
      socket.Connect();
      open.get_future().wait();
      for (const char* message : {"one", "two", "three"}) socket.Send(message);
    }
    // The program ends as soon as the socket is gone, so nothing but its destructor and the work
    // done at exit can still deliver the messages.
    std::exit(0);
  };
  EXPECT_EXIT(sendAndEnd(), testing::ExitedWithCode(0), "");
  // Otherwise a repeated run would keep this port, as setenv leaves an existing value alone.
  unsetenv("ZR_TEST_PORT");
  for (const char* message : {"one", "two", "three"}) EXPECT_EQ(atServer.Next(), message);
}

// Certificates are looked up here by name when they are needed, so a test can begin to trust one.
const std::filesystem::path trusted = [] {
  // Set before main, and thus before a test makes its first request. The process id keeps
  // simultaneous runs apart.
  std::filesystem::path folder = std::filesystem::temp_directory_path() / Format("trusted{0}", getpid());
  setenv("SSL_CERT_DIR", folder.c_str(), 1);
  return folder;
}();

// Accepts connections, says nothing, or speaks TLS with a certificate for "localhost" that it made itself.
class BareServer {
 public:
  explicit BareServer(bool secure) {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    // Port 0 lets the system choose a free one, which getsockname then reads back.
    bind(_socket, reinterpret_cast<sockaddr*>(&address), size);
    listen(_socket, 8);
    getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    // Without a thread nobody accepts, yet the system completes connections from the backlog. A
    // client gets connected and then waits in vain.
    if (!secure) return;
    EVP_PKEY* key = EVP_EC_gen("P-256");
    certificate = X509_new();
    // The field counts from zero: 2 means version 3, which extensions need.
    X509_set_version(certificate, 2);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    // The client remembers by name each certificate that it has trusted, so a repeated run needs another name.
    static int made = 0;
    const std::string subject = Format("test {0}", made++);
    X509_NAME* name = X509_NAME_new();
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC,
                               reinterpret_cast<const unsigned char*>(subject.c_str()), -1, -1, 0);
    X509_set_subject_name(certificate, name);
    // Subject and issuer are the same, which makes the certificate self-signed.
    X509_set_issuer_name(certificate, name);
    X509_NAME_free(name);
    X509_EXTENSION* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost");
    X509_add_ext(certificate, names, -1);
    X509_EXTENSION_free(names);
    // The signature covers all fields, so it comes after the last change.
    X509_sign(certificate, key, EVP_sha256());
    _context = SSL_CTX_new(TLS_server_method());
    SSL_CTX_use_certificate(_context, certificate);
    SSL_CTX_use_PrivateKey(_context, key);
    // The context holds its own reference to the key.
    EVP_PKEY_free(key);
    _thread = std::thread([this] { Serve(); });
  }
  // The shutdown makes the waiting accept fail, which ends the thread's loop. The socket is closed
  // only after the join, so that the thread can't meet a reused descriptor. A silent server has
  // null pointers here, which both free functions accept.
  ~BareServer() {
    shutdown(_socket, SHUT_RDWR);
    if (_thread.joinable()) _thread.join();
    close(_socket);
    SSL_CTX_free(_context);
    X509_free(certificate);
  }
  uint16_t port = 0;
  X509* certificate = nullptr;

 private:
  // Serves one client at a time. One that rejects the certificate gets no answer, and the loop
  // goes on to the next. SSL_free leaves the descriptor open, so the loop closes it.
  void Serve() {
    for (int client; (client = accept(_socket, nullptr, nullptr)) >= 0; close(client)) {
      SSL* tls = SSL_new(_context);
      SSL_set_fd(tls, client);
      char request[4096];
      // The request is read but not examined. The answer's 44 bytes are 17 for the status line, 19
      // for the length header, 2 for the empty line and 6 for the body.
      if (SSL_accept(tls) == 1 && SSL_read(tls, request, sizeof request) > 0)
        SSL_write(tls, "HTTP/1.1 200 OK\r\nContent-Length: 6\r\n\r\nsecret", 44);
      SSL_free(tls);
    }
  }
  int _socket = socket(AF_INET, SOCK_STREAM, 0);
  SSL_CTX* _context = nullptr;
  std::thread _thread;
};

TEST(Network, RefusesServersWithoutATrustedCertificate) {
  std::filesystem::create_directories(trusted);
  BareServer server(true);
  HttpResponse response = Fetch({.url = Format("https://localhost:{0}/", server.port)});
  EXPECT_EQ(response.body, "");
  EXPECT_EQ(response.error, "certificate verify failed: self-signed certificate");

  SocketLog log;
  WebSocket socket(Format("wss://localhost:{0}/api", server.port), log.Events());
  socket.Connect();
  // 1015 is the code reserved for a failed TLS handshake.
  EXPECT_EQ(log.Next(), "close 1015 False");

  char name[32];
  // OpenSSL looks in its folder for a file named after the subject's hash, eight hexadecimal
  // digits, and a counter that starts at 0 for names with equal hashes.
  snprintf(name, sizeof name, "%08lx.0", X509_subject_name_hash(server.certificate));
  FILE* file = fopen((trusted / name).c_str(), "w");
  PEM_write_X509(file, server.certificate);
  fclose(file);
  EXPECT_EQ(Fetch({.url = Format("https://localhost:{0}/", server.port)}).body, "secret");
  // The certificate is trusted by now but names only "localhost", so the same server fails under
  // its number for a different reason.
  EXPECT_EQ(Fetch({.url = Format("https://127.0.0.1:{0}/", server.port)}).error,
            "certificate verify failed: IP address mismatch");
  std::filesystem::remove_all(trusted);
}

TEST(Network, RequestsEndAfterTheirTimeOut) {
  BareServer server(false);
  auto start = std::chrono::steady_clock::now();
  EXPECT_EQ(Fetch({.url = Format("http://127.0.0.1:{0}/", server.port), .timeout = 0.1f}).error, "timed out");
  // The limit lies far above the 0.1 s asked for and below the five seconds after which Fetch
  // itself would give up.
  EXPECT_LT(std::chrono::steady_clock::now() - start, 2s);
}

}  // namespace
}  // namespace zr
