/*
 * Keeps one connection to the game server and carries calls over it, as a state machine that
 * Update moves on. A call goes from _pending, which Enqueue fills under a lock, to _scheduled and,
 * once sent, to _waiting until a reply with its sequence and method arrives. The socket's
 * callbacks leave frames, an error text and a new state behind, and Update acts on them. When a
 * connection is lost, waiting calls stay and are sent again after the next login, while a
 * requested close aborts them.
 */
#include "server/rpc/client.h"

#include <algorithm>

#include "platform/core/log.h"
#include "platform/maths/random.h"
#include "platform/network/web_socket.h"
#include "server/rpc/network_statistic.h"

namespace zr {

Client::Client(Settings settings, IAuthenticator* authenticator)
    : _settings(std::move(settings)), _authenticator(authenticator) {}

Client::~Client() = default;

// Nothing is sent here. Update collects the call when the client is closed or logged in; during a
// login it stays in _pending.
void Client::Enqueue(std::unique_ptr<IRpcMethodCall> call) {
  std::lock_guard lock(_pendingMutex);
  Trace("Enqueuing call {0} (sequence={1})", call->Method(), call->Sequence());
  _pending.push_back(std::move(call));
}

// The first listener of a type stays; a second is logged and dropped.
void Client::AddListener(schema::TEventType type, std::function<void(std::string_view)> listener) {
  if (!_eventListeners.try_emplace(type, std::move(listener)).second)
    LogError("Duplicate server event handlers for {0}!", type);
}

// The states are compared by their order, so those between Connecting and ConnectedAuthenticated
// have to remain the steps of a login. Once logged in, any call that is unsent or unanswered
// counts as waiting for the server.
bool Client::IsAwaitingServer() {
  const State state = _state;
  if (state >= State::Connecting && state < State::ConnectedAuthenticated) return true;
  std::lock_guard lock(_pendingMutex);
  return IsConnected() && !(_pending.empty() && _scheduled.empty() && _waiting.empty());
}

// Sets flags for Update to act on, and withdraws a request to connect that hasn't been carried out
// yet.
void Client::Close() {
  _requestConnect = false;
  _requestClose = true;
}

// A requested close also drops the calls on their way, which may belong to an account that is being left.
void Client::ForceReconnect() {
  if (!_requestClose) CloseWebSocket();
}

void Client::AbortAllCalls() {
  // The lists are emptied before the first Abort and the lock is released by then. A handler can
  // thus enqueue a new call without meeting a held mutex, and that call isn't aborted with the old
  // ones.
  Calls calls;
  {
    std::lock_guard lock(_pendingMutex);
    calls.swap(_pending);
  }
  calls.splice(calls.end(), _scheduled);
  calls.splice(calls.end(), _waiting);
  for (auto& call : calls) call->Abort(std::make_exception_ptr(ClientException(Code::ConnectionFailed)));
}

void Client::Update(float seconds) {
  ReceiveFrames();
  // Frames are still received during a cooldown, but the state stands still: failures, requests to
  // close and new connections wait until it has run out.
  if (_cooldownTimer > 0) {
    _cooldownTimer -= seconds;
    return;
  }
  switch (_state.load()) {
    case State::Closed: return UpdateClosed();
    case State::Connecting:
      _connectionTimer += seconds;
      if (_connectionTimer <= float(_settings.connectionTimeoutSeconds)) return;
      Trace("Connection timed out");
      AbortScheduledCalls(Code::ConnectionTimeout);
      return CloseSequence();
    case State::ConnectedAuthenticating: return UpdateAuthenticating(seconds);
    case State::ConnectedWaitingAuthenticationResult: return UpdateWaitingAuthenticationResult(seconds);
    case State::ConnectedAuthenticated: return UpdateAuthenticated(seconds);
    case State::ConnectionFailed: return Fail(Code::ConnectionFailed);
    case State::AuthenticationFailed: return Fail(Code::AuthenticationFailed);
    case State::Close: return CloseSequence();
  }
}

void Client::UpdateClosed() {
  // The exchange clears the request, so that it is carried out once.
  if (_requestClose.exchange(false)) AbortWaitingCalls(Code::Close);
  AbortWaitingCalls(Code::TooManyRetries,
                    [](const IRpcMethodCall& call) { return call.Retries() > MaxRetries; });
  SchedulePendingCalls();
  bool callsWait = !_scheduled.empty() || !_waiting.empty();
  // Unanswered or unsent calls are reason enough to connect, unless disableReconnect is set; then
  // it takes an explicit request.
  if (!_requestConnect && (disableReconnect || !callsWait)) return;
  CreateWebSocketAndConnect();
}

void Client::UpdateAuthenticating(float seconds) {
  if (_requestClose) {
    AbortWaitingCalls(Code::Close);
    return Fail(Code::AuthenticationFailed);
  }
  if (_authenticationCall) {
    try {
      SendMessage(*_authenticationCall);
    } catch (const std::exception& error) {
      LogError("Sending the authentication failed: {0}", error.what());
      return Fail(Code::AuthenticationFailed);
    }
    // If the socket was closed in the meantime, the state is no longer the expected one and the
    // failure that was set stands. Without an authenticator, the branch below goes straight to the
    // logged-in state; one that hasn't delivered its call yet keeps the client here.
    Advance(State::ConnectedAuthenticating, State::ConnectedWaitingAuthenticationResult);
  } else if (!_authentication && Advance(State::ConnectedAuthenticating, State::ConnectedAuthenticated)) {
    UpdateAuthenticated(seconds);
  }
}

void Client::UpdateWaitingAuthenticationResult(float seconds) {
  if (_requestClose) {
    Trace("Connection close requested during {0}", _state.load());
    AbortWaitingCalls(Code::Close);
    AbortScheduledCalls(Code::Close);
    CloseSequence();
  } else if (_authenticationCall &&
             _authenticationCall->Time(seconds) > float(_settings.callTimeoutSeconds)) {
    AbortAuthenticationCall(std::make_exception_ptr(ClientException(Code::AuthenticationTimeout)));
    Fail(Code::AuthenticationFailed);
  }
}

void Client::UpdateAuthenticated(float seconds) {
  SchedulePendingCalls();
  if (_requestClose) {
    Trace("Connection close requested during {0}", _state.load());
    AbortWaitingCalls(Code::Close);
    AbortScheduledCalls(Code::Close);
    return CloseSequence();
  }
  try {
    // Old calls go out before new ones, once for each connection. CloseWebSocket resets the flag.
    if (!std::exchange(_hasResentCalls, true)) ResendWaitingCalls();
    while (!_scheduled.empty()) {
      // The call changes lists after it has been sent, so one whose sending throws is still
      // scheduled for the next connection.
      SendMessage(*_scheduled.front());
      _waiting.splice(_waiting.end(), _scheduled, _scheduled.begin());
    }
  } catch (const std::exception& error) {  // what wasn't sent goes out on the next connection
    LogError("Sending a call failed: {0}", error.what());
    return CloseSequence();
  }
  AbortWaitingCalls(Code::Timeout, [&](IRpcMethodCall& call) {
    return call.Time(seconds) > float(_settings.callTimeoutSeconds);
  });
}

void Client::CreateWebSocketAndConnect() {
  _state = State::Connecting;
  _connectionTimer = 0;
  _requestConnect = false;
  _requestClose = false;
  _closeReason.clear();
  // None of these runs any more once the socket has been destroyed.
  WebSocket::Events events;
  events.onOpen = [this] {
    Trace("OnOpen (State={0})", _state.load());
    Advance(State::Connecting, State::ConnectedAuthenticating);
  };
  events.onMessage = [this](std::string message, bool binary) {
    // ReceiveMessage reads the first byte without a check of its own and relies on this one.
    if (!binary || message.size() < 4) return LogWarning("Unexpected WebSocket frame received");
    std::lock_guard lock(_receivedMutex);
    _receivedFrames.push_back(std::move(message));
  };
  events.onError = [this](std::string_view error) {
    if (_settings.logTracing) LogError("OnError: {0}", error);
    std::lock_guard lock(_receivedMutex);
    _closeReason = error;
  };
  events.onClose = [this](int code, bool clean) { OnSocketClosed(code, clean); };
  _webSocket = std::make_unique<WebSocket>(_settings.host, std::move(events));
  if (_authenticator) {
    // The number of the connection is captured because a failure may arrive after that connection
    // has been closed. The counter has then moved on, and the failure doesn't touch the new
    // connection.
    _authentication = _authenticator->Authenticate(*this);
    _authentication->Catch(this, [this, connection = _connection](std::exception_ptr) {
      if (connection == _connection) _state = State::AuthenticationFailed;
    });
  }
  // Authentication begins before the socket is opened. If it has failed already, the state has
  // changed and there is nothing to connect for.
  if (_state == State::Connecting) _webSocket->Connect();
}

void Client::OnSocketClosed(int code, bool clean) {
  State state = _state;
  Trace("OnClose: state={0} code={1} clean={2}", state, code, clean);
  _isServerUntrusted = code == WebSocket::untrustedServer;
  // The failure depends on how far the login had come: a socket lost while connecting leads to
  // ConnectionFailed, one lost during the login to AuthenticationFailed, one lost afterwards to
  // Close.
  auto next = [](State from) {
    if (from == State::Connecting) return State::ConnectionFailed;
    bool authenticating =
        from == State::ConnectedAuthenticating || from == State::ConnectedWaitingAuthenticationResult;
    return authenticating ? State::AuthenticationFailed : State::Close;
  };
  // A failed exchange loads the current state, so the next attempt derives the outcome from that
  // and not from the old one.
  while (!_state.compare_exchange_weak(state, next(state))) {
  }
  // CloseWebSocket calls the handler again when Update takes up the new state, so the handler must
  // bear being called twice for one loss.
  if (onDisconnect) onDisconnect();
}

// An authenticator that took its time may come after the connection has gone.
void Client::Setup(std::unique_ptr<IRpcMethodCall> call) {
  if (_state != State::Closed) _authenticationCall = std::move(call);
}

void Client::OnSuccess() {
  EndAuthentication();
  Advance(State::ConnectedWaitingAuthenticationResult, State::ConnectedAuthenticated);
}

void Client::OnFailed(std::exception_ptr error) {
  // Rethrown to get at its type. A refusal by the server drops the waiting calls; after other
  // failures they stay for the next login.
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& exception) {
    LogError("Authentication failed: {0}", exception.what());
    // The next login may be another account's, which must not pay for them.
    if (dynamic_cast<const ServerRefusal*>(&exception)) AbortWaitingCalls(Code::AuthenticationFailed);
  }
  EndAuthentication();
  _state = State::AuthenticationFailed;
}

void Client::EndAuthentication() {
  _authenticationCall = nullptr;
  _authentication.reset();
}

// The socket goes first, since its callbacks could otherwise still change the state after it
// became Closed. The request to close is forgotten here, so whoever serves one has to abort the
// calls before. Scheduled and waiting calls are left alone.
void Client::CloseWebSocket() {
  _webSocket = nullptr;
  _connection++;
  _hasResentCalls = false;
  EndAuthentication();
  _state = State::Closed;
  _requestClose = false;
  if (onDisconnect) onDisconnect();
}

void Client::CloseSequence() {
  CloseWebSocket();
  // Remaining calls would make UpdateClosed reconnect at once, so they have to wait a while.
  if (!_scheduled.empty() || !_waiting.empty()) SetupCooldown();
}

// Waiting calls survive. The cooldown is set even if no call is left, so a connection requested
// right after a failure waits too.
void Client::Fail(Code code) {
  AbortScheduledCalls(code);
  SetupCooldown();
  CloseSequence();
}

// Changes the state just when it is still `from`, so a change made by the socket in between isn't
// overwritten.
bool Client::Advance(State from, State to) { return _state.compare_exchange_strong(from, to); }

void Client::SendMessage(const IRpcMethodCall& call) {
  std::string frame = call.Send(_settings.lz4TrafficCompression);
  if (_settings.serverNetworkStatistic)
    NetworkStatistic::HandleSendingRequest(call.Method(), int64_t(frame.size()));
  _webSocket->Send(std::move(frame));
}

void Client::ReceiveFrames() {
  for (;;) {
    std::string frame;
    {
      // The lock is held while one frame is taken out and not while it is handled, so handlers
      // don't block the socket. A frame that throws is logged and the next one follows.
      std::lock_guard lock(_receivedMutex);
      if (_receivedFrames.empty()) return;
      frame = std::move(_receivedFrames.front());
      _receivedFrames.pop_front();
    }
    try {
      ReceiveMessage(frame);
    } catch (const std::exception& error) {
      LogError("An exception occurred during ReceiveMessage(...):\n{0}\n", error.what());
    }
  }
}

void Client::ReceiveMessage(std::string_view bytes) {
  if (!(bytes[0] & ServerFrame::RpcAnyResponse)) return LogWarning("ReceiveFrame(): unknown frame");
  ServerFrame frame = ServerFrame::Read(bytes);
  if (frame.IsPush()) {
    Trace("ReceiveFrame(): flags = {0}, length = {1} bytes", frame.flags, bytes.size());
    if (_settings.serverNetworkStatistic)
      NetworkStatistic::HandleReceivingEvent(frame.Event(), int64_t(bytes.size()));
    if (auto listener = _eventListeners.find(frame.Event()); listener != _eventListeners.end())
      listener->second(frame.body);
    return;
  }
  Trace("ReceiveFrame(): flags = {0}, sequence = {1}, length = {2} bytes", frame.flags, frame.sequence,
        bytes.size());
  Trace("ReceiveFrame(): RPC method = {0}, success = {1}", frame.Method(),
        (frame.flags & ServerFrame::Success) != 0);
  if (_settings.serverNetworkStatistic)
    NetworkStatistic::HandleReceivingResponse(frame.Method(), int64_t(bytes.size()));
  // During a login every response goes to the authentication call, without a comparison of
  // sequence or method. It is taken out of the member first, because OnSuccess and OnFailed clear
  // that member.
  if (_authenticationCall) {
    auto call = std::move(_authenticationCall);
    return call->Receive(frame, _scratchBuffer);
  }
  auto call = std::ranges::find_if(
      _waiting, [&](const auto& waiting) { return waiting->Matches(frame.sequence, frame.Method()); });
  if (call == _waiting.end()) return LogWarning("ReceiveFrame(): unexpected RPC response");
  // Taken out first: its handlers may abort what waits.
  Calls answered;
  answered.splice(answered.end(), _waiting, call);
  answered.front()->Receive(frame, _scratchBuffer);
}

void Client::SchedulePendingCalls() {
  std::lock_guard lock(_pendingMutex);
  for (const auto& call : _pending)
    Trace("Scheduling call {0} (sequence={1})", call->Method(), call->Sequence());
  _scheduled.splice(_scheduled.end(), _pending);
}

// The server may have carried out a call whose reply got lost, so that whoever was told of a failure would pay twice. Such
// calls therefore wait until somebody is logged in again, however many connections fail before that.
//
// The server knows a call that comes again by what is sent after it, up to the question for the time that follows each
// login. So calls come again in their old order and ahead of new ones, with earlier questions for the time behind them.
void Client::ResendWaitingCalls() {
  // From A, get_time, B this makes A, B, get_time: each group keeps its own order.
  std::ranges::stable_partition(
      _waiting, [](const auto& call) { return call->Method() != schema::TRpcMethod::get_time; });
  for (const auto& call : _waiting) {
    Trace("Retrying waiting call {0} (sequence={1}, retry={2}/{3})", call->Method(), call->Sequence(),
          call->Retries(), MaxRetries);
    // Retries are counted here, and UpdateClosed gives up a call that has more than MaxRetries.
    // The call stays in _waiting while it is sent again.
    call->Retry();
    SendMessage(*call);
  }
}

void Client::AbortAuthenticationCall(std::exception_ptr error) {
  // Moving the call out empties the member, so the call can't be aborted a second time from within
  // its own Abort.
  if (auto call = std::move(_authenticationCall)) call->Abort(std::move(error));
}

// A failed connection also fails its authentication.
void Client::AbortScheduledCalls(Code code) {
  std::string reason;
  {
    std::lock_guard lock(_receivedMutex);
    reason = _closeReason;
  }
  const std::exception_ptr error = std::make_exception_ptr(ClientException(code, reason));
  AbortAuthenticationCall(error);
  if (_scheduled.empty()) return;
  Trace("Aborting scheduled calls (to sent) {0} calls", _scheduled.size());
  // The list is emptied first, so handlers can't change it while it is walked.
  for (auto& call : std::exchange(_scheduled, {})) call->Abort(error);
}

void Client::AbortWaitingCalls(Code code, const std::function<bool(IRpcMethodCall&)>& condition) {
  Calls aborted;
  for (auto next = _waiting.begin(); next != _waiting.end();) {
    // The iterator moves on before the splice, which carries its element into the other list,
    // where stepping on would continue. Without a condition all calls are taken. They are aborted
    // after the walk, since their handlers may change _waiting.
    const auto call = next++;
    if (!condition || condition(**call)) aborted.splice(aborted.end(), _waiting, call);
  }
  if (aborted.empty()) return;
  Trace("Aborting waiting calls (for response) {0} calls", aborted.size());
  const std::exception_ptr error = std::make_exception_ptr(ClientException(code));
  for (auto& call : aborted) call->Abort(error);
}

void Client::SetupCooldown() {
  // A random length spreads out the return of clients that lost the server at the same moment.
  _cooldownTimer = float(Random::Shared().Range(5, 11));
  Trace("Cooldown for {0} seconds", _cooldownTimer);
}

}  // namespace zr
