#pragma once

#include <concepts>
#include <exception>
#include <functional>
#include <memory>
#include <stdexcept>
#include <vector>

#include "platform/core/life.h"
#include "server/rpc/rpc_errors.h"

namespace zr {

// Thrown by a step of a call whose reply says no: the caller's error handlers run, and nothing more is logged.
class ReplyRefused : public std::runtime_error {
 public:
  ReplyRefused() : std::runtime_error("The server said no") {}
};

// Thrown by a step of a call whose outcome nobody is to learn of any more.
struct CallDropped {};

// The server's own reason for a failed call; none when the failure was on this side, like a time-out.
inline const schema::TRpcException* RefusalOf(const std::exception& error) {
  auto refusal = dynamic_cast<const ServerRefusal*>(&error);
  return refusal ? &refusal->refusal : nullptr;
}

// A server call on its way. Whoever made it says what comes of it; that runs later, inside the connection's update, in
// the order in which it was added. What belongs to an owner is skipped once that has died.
//
//   server::LevelUpCar({.carId = car})
//       .OnResult(this, [this](const schema::TCarLevelUpResponse& reply) { Show(reply); })
//       .OnError(this, [this] { HideWaiting(); });
//
// An error in a result handler makes the call a failed one. While the network is switched off nothing runs at all.
template <class Response>
class ServerCall {
 public:
  // The handler takes the reply or nothing.
  template <class Handler>
  const ServerCall& OnResult(const Living* owner, Handler handler) const {
    return AddResult(LifeOf(owner), std::move(handler));
  }
  template <class Handler>
  const ServerCall& OnResult(Handler handler) const {
    return AddResult(LifeId::Forever(), std::move(handler));
  }

  // The handler takes a const std::exception& (see RefusalOf) or nothing.
  template <class Handler>
  const ServerCall& OnError(const Living* owner, Handler handler) const {
    return AddError(LifeOf(owner), std::move(handler));
  }
  template <class Handler>
  const ServerCall& OnError(Handler handler) const {
    return AddError(LifeId::Forever(), std::move(handler));
  }

  // After all of them, whatever the outcome.
  template <class Handler>
  const ServerCall& OnComplete(const Living* owner, Handler handler) const {
    return OnComplete([life = LifeOf(owner), handler = std::move(handler)] {
      if (IsAlive(life)) handler();
    });
  }

  template <class Handler>
  const ServerCall& OnComplete(Handler handler) const {
    _state->completions.push_back(std::move(handler));
    if (_state->isOver) Complete();
    return *this;
  }

  // After the result handlers, if all went well.
  const ServerCall& Afterwards(std::function<void(const Response&)> handler) const {
    _state->afterwards.push_back(std::move(handler));
    return *this;
  }

  // Run by the connection, or at once by a function that knows the answer: then handlers run as they are added.
  void Succeed(Response reply) const {
    try {
      _state->reply = std::make_shared<Response>(std::move(reply));
      for (size_t i = 0; i < _state->results.size(); i++) _state->results[i](*_state->reply);
    } catch (const CallDropped&) {
      return;
    }
    for (const auto& handler : _state->afterwards) handler(*_state->reply);
    Complete();
  }
  void Fail(const std::exception& error) const {
    for (size_t i = 0; i < _state->errors.size(); i++) _state->errors[i](error);
    Complete();
  }

  // For a function that refuses before anything is sent: error handlers then run as they are added.
  void FailNow() const { _state->isOver = _state->isRefused = true; }

 private:
  struct State {
    std::shared_ptr<Response> reply;
    std::vector<std::function<void(Response&)>> results;
    std::vector<std::function<void(const Response&)>> afterwards;
    std::vector<std::function<void(const std::exception&)>> errors;
    std::vector<std::function<void()>> completions;
    bool isOver = false;
    bool isRefused = false;
  };

  template <class Handler>
  const ServerCall& AddResult(LifeId owner, Handler handler) const {
    _state->results.push_back([owner, handler = std::move(handler)](Response& reply) mutable {
      if (!IsAlive(owner)) return;
      if constexpr (std::invocable<Handler, Response&>)
        handler(reply);
      else
        handler();
    });
    if (_state->reply) _state->results.back()(*_state->reply);
    return *this;
  }

  template <class Handler>
  const ServerCall& AddError(LifeId owner, Handler handler) const {
    _state->errors.push_back([owner, handler = std::move(handler)](const std::exception& error) mutable {
      if (!IsAlive(owner)) return;
      if constexpr (std::invocable<Handler, const std::exception&>)
        handler(error);
      else
        handler();
    });
    if (_state->isRefused) _state->errors.back()(ReplyRefused());
    return *this;
  }

  void Complete() const {
    _state->isOver = true;
    for (const auto& handler : std::exchange(_state->completions, {})) handler();
  }

  std::shared_ptr<State> _state = std::make_shared<State>();
};

}  // namespace zr
