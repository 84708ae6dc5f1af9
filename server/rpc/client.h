#pragma once

#include <atomic>
#include <cstdint>
#include <deque>
#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/core/log.h"
#include "platform/core/promise.h"
#include "schema/types/calls.h"
#include "server/rpc/rpc_method_call.h"

namespace zr {

class WebSocket;

// Sends the one call that authenticates a new connection.
class IAuthenticatingClient {
 public:
  virtual ~IAuthenticatingClient() = default;

  template <schema::TRpcMethod method>
  auto Authenticate(typename schema::RecordsOf<method>::Request request) {
    using Response = typename schema::RecordsOf<method>::Response;
    Promise<Response> reply;   // settled by the connection, which takes note first,
    Promise<Response> result;  // and then lets the caller know
    reply
        .Then([this, result](const Response& response) {
          OnSuccess();
          result.Resolve(response);
        })
        .Catch([this, result](std::exception_ptr error) {
          OnFailed(error);
          result.Reject(error);
        });
    using Call = RpcMethodCall<typename schema::RecordsOf<method>::Request, Response>;
    Setup(std::make_unique<Call>(method, 0, std::move(request), reply));
    return result;
  }

 protected:
  virtual void Setup(std::unique_ptr<IRpcMethodCall> call) = 0;
  virtual void OnSuccess() = 0;
  virtual void OnFailed(std::exception_ptr error) = 0;
};

class IAuthenticator {
 public:
  virtual ~IAuthenticator() = default;
  // Authenticates a connection that is being made, with one call. It may ask others first; the connection waits for the
  // result and closes when it is a failure.
  virtual Promise<> Authenticate(IAuthenticatingClient& client) = 0;
};

// The game's one connection to its game server. It authenticates every new connection with one call before any other
// goes out, times calls out, sends them again after a lost connection and hands the server's pushes to their listeners.
//
// Update does the work and runs every handler. Send may be called from any thread; a handler that is to be added there
// has to be on the promise beforehand.
class Client final : public Living, private IAuthenticatingClient {
 public:
  enum class State {
    Closed,
    Connecting,
    ConnectedAuthenticating,
    ConnectedWaitingAuthenticationResult,
    ConnectedAuthenticated,
    ConnectionFailed,
    AuthenticationFailed,
    Close,
  };

  struct Settings {
    std::string host;  // "wss://..."
    int connectionTimeoutSeconds = 30;
    int callTimeoutSeconds = 30;
    bool logTracing = false;
    bool lz4TrafficCompression = false;
    bool serverNetworkStatistic = false;
  };

  static constexpr int MaxRetries = 3;  // the last resending, counted from 0: a call is sent five times

  // `authenticator` may be none: then a connection counts as authenticated once it is open.
  Client(Settings settings, IAuthenticator* authenticator);
  ~Client();

  template <schema::TRpcMethod method, class Request = typename schema::RecordsOf<method>::Request,
            class Response = typename schema::RecordsOf<method>::Response>
  Promise<Response> Send(Request request, Promise<Response> promise = {}) {
    auto sequence = static_cast<uint16_t>(++_sequence);
    Enqueue(
        std::make_unique<RpcMethodCall<Request, Response>>(method, sequence, std::move(request), promise));
    return promise;
  }

  // One listener for each type; a second one is refused.
  template <schema::TEventType type>
  void RegisterEvent(std::function<void(typename schema::RecordsOf<type>::Record&)> onEvent) {
    AddListener(type, [onEvent = std::move(onEvent)](std::string_view body) {
      auto record = schema::Decode<typename schema::RecordsOf<type>::Record>(body);
      onEvent(record);
    });
  }

  // Requests, carried out by the next Update.
  void Connect() { _requestConnect = true; }
  void Close();

  void ForceReconnect();  // drops the connection now; the next update makes a new one
  void AbortAllCalls();
  void Update(float seconds);

  State GetState() const { return _state; }
  bool IsConnected() const { return _state == State::ConnectedAuthenticated; }
  bool IsAwaitingServer();  // a connection is being made, or a call has no reply yet
  // The last connection ended with the server's certificate.
  bool IsServerUntrusted() const { return _isServerUntrusted; }

  std::function<void()> onDisconnect;          // on any thread, whenever the connection goes down
  std::atomic<bool> disableReconnect = false;  // connect only when asked to, not because calls wait

 private:
  using Calls = std::list<std::unique_ptr<IRpcMethodCall>>;
  using Code = ClientException::Code;

  void Enqueue(std::unique_ptr<IRpcMethodCall> call);
  void AddListener(schema::TEventType type, std::function<void(std::string_view)> listener);

  void Setup(std::unique_ptr<IRpcMethodCall> call) override;
  void OnSuccess() override;
  void OnFailed(std::exception_ptr error) override;
  void EndAuthentication();

  void UpdateClosed();
  void UpdateAuthenticating(float seconds);
  void UpdateWaitingAuthenticationResult(float seconds);
  void UpdateAuthenticated(float seconds);

  void CreateWebSocketAndConnect();
  void OnSocketClosed(int code, bool clean);  // on the network's thread
  void CloseWebSocket();
  void CloseSequence();
  void Fail(Code code);                // aborts, cools down and closes
  bool Advance(State from, State to);  // false when the socket's thread was faster

  void ReceiveFrames();
  void ReceiveMessage(std::string_view frame);
  void SendMessage(const IRpcMethodCall& call);

  void SchedulePendingCalls();
  void ResendWaitingCalls();
  void AbortScheduledCalls(Code code);
  void AbortAuthenticationCall(std::exception_ptr error);
  void AbortWaitingCalls(Code code, const std::function<bool(IRpcMethodCall&)>& condition = {});  // or all
  void SetupCooldown();

  template <class... Values>
  void Trace(std::string_view pattern, const Values&... values) const {
    if (_settings.logTracing) LogInfo(pattern, values...);
  }

  const Settings _settings;
  IAuthenticator* const _authenticator;
  std::unordered_map<schema::TEventType, std::function<void(std::string_view)>> _eventListeners;

  // shared with other threads
  std::mutex _pendingMutex;
  Calls _pending;  // not yet seen by the update
  std::mutex _receivedMutex;
  std::deque<std::string> _receivedFrames;
  std::string _closeReason;  // of the socket, where it gave one; also under _receivedMutex
  std::atomic<bool> _requestConnect = false;
  std::atomic<bool> _requestClose = false;
  std::atomic<uint32_t> _sequence = 0;  // the last one given out
  std::atomic<State> _state = State::Closed;
  std::atomic<bool> _isServerUntrusted = false;

  // main thread
  Calls _scheduled;              // to be sent for the first time
  Calls _waiting;                // for their replies
  bool _hasResentCalls = false;  // those that waited when this connection began
  std::unique_ptr<IRpcMethodCall> _authenticationCall;
  std::optional<Promise<>> _authentication;  // in progress
  float _connectionTimer = 0;                // seconds spent connecting
  float _cooldownTimer = 0;                  // seconds left
  ScratchBuffer _scratchBuffer;
  std::unique_ptr<WebSocket> _webSocket;
  int _connection = 0;  // counts up when one ends
};

}  // namespace zr
