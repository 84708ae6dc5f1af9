#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "platform/core/life.h"

namespace zr {

template <class T>
class Promise;

namespace detail {

void LogLostError(const std::exception_ptr& error) noexcept;

template <class T>
struct PromiseState {
  std::optional<std::conditional_t<std::is_void_v<T>, std::monostate, T>> value;
  std::exception_ptr error;
  bool thrown = false;  // the error was thrown by a handler, so it is logged if no Catch takes it
  std::vector<std::function<void()>> waiting;

  ~PromiseState() {
    if (thrown) LogLostError(error);
  }
};

// Maps a handler's return type to the type of the next promise. A returned promise is unwrapped.
template <class R>
struct Following {
  using Type = R;
};
template <class R>
struct Following<Promise<R>> {
  using Type = R;
};

template <class T, class Handler>
struct ResultOf : std::invoke_result<Handler, const T&> {};
template <class Handler>
struct ResultOf<void, Handler> : std::invoke_result<Handler> {};

}  // namespace detail

// A result that comes later, or the error that came in its place. Settled once; settling it again changes nothing.
// Copies stand for the same result. Main thread only.
//
//   client.Send(request)
//       .Then(this, [this](const Reply& reply) { Show(reply); })   // skipped once this has died
//       .Catch([](const std::exception& error) { LogWarning("{0}", error.what()); });
//
// Handlers run inside the settling call, in the order in which they were added, or at once when it is settled already.
// An error that a handler throws rejects the promise which Then or Catch returned, so a following Catch gets it; an
// error that reaches none is logged.
template <class T = void>
class Promise {
 public:
  Promise() : _state(std::make_shared<detail::PromiseState<T>>()) {}

  template <class... Value>
  static Promise Resolved(Value&&... value) {
    Promise promise;
    promise.Resolve(std::forward<Value>(value)...);
    return promise;
  }
  template <class Error>
  static Promise Rejected(Error error) {
    Promise promise;
    promise.Reject(std::move(error));
    return promise;
  }

  bool IsSettled() const { return IsResolved() || IsRejected(); }
  bool IsResolved() const { return _state->value.has_value(); }
  bool IsRejected() const { return _state->error != nullptr; }

  // The value, unless T is void.
  template <class... Value>
  void Resolve(Value&&... value) const {
    if (IsSettled()) return;
    _state->value.emplace(std::forward<Value>(value)...);
    Tell();
  }

  // An exception object or an exception_ptr.
  template <class Error>
  void Reject(Error error) const {
    if (IsSettled()) return;
    if constexpr (std::is_same_v<Error, std::exception_ptr>)
      _state->error = std::move(error);
    else
      _state->error = std::make_exception_ptr(std::move(error));
    Tell();
  }

  // The handler takes the value, and its own result goes to the returned promise.
  template <class Handler>
  auto Then(Handler handler) const {
    return ThenFor(LifeId::Forever(), std::move(handler));
  }
  template <class Owner, class Handler>
  auto Then(const Owner* owner, Handler handler) const {
    return ThenFor(LifeOf(owner), std::move(handler));
  }

  // The handler takes a const std::exception& or a std::exception_ptr.
  template <class Handler>
  Promise<void> Catch(Handler handler) const {
    return CatchFor(LifeId::Forever(), std::move(handler));
  }
  template <class Owner, class Handler>
  Promise<void> Catch(const Owner* owner, Handler handler) const {
    return CatchFor(LifeOf(owner), std::move(handler));
  }

 private:
  template <class U>
  friend class Promise;

  template <class Action>
  void Listen(LifeId owner, Action action) const {
    _state->thrown = false;
    auto guarded = [owner, state = _state.get(), action = std::move(action)] {
      if (IsAlive(owner)) action(*state);
    };
    if (IsSettled()) {
      auto keep = _state;
      guarded();
    } else {
      _state->waiting.push_back(std::move(guarded));
    }
  }

  void Tell() const {
    auto keep = _state;
    for (auto& action : std::exchange(keep->waiting, {})) action();
  }

  // Runs the action; its error rejects this promise.
  template <class Action>
  void Guard(Action action) const {
    try {
      action();
    } catch (...) {
      if (IsSettled()) return;
      _state->thrown = _state->waiting.empty();
      Reject(std::current_exception());
    }
  }

  template <class Handler>
  auto ThenFor(LifeId owner, Handler handler) const {
    using Result = typename detail::ResultOf<T, Handler>::type;
    Promise<typename detail::Following<Result>::Type> next;
    Listen(owner, [next, handler = std::move(handler)](const detail::PromiseState<T>& state) {
      if (state.error) return next.Reject(state.error);
      next.Guard([&] {
        auto call = [&]() -> Result {
          if constexpr (std::is_void_v<T>)
            return handler();
          else
            return handler(*state.value);
        };
        if constexpr (!std::is_same_v<typename detail::Following<Result>::Type, Result>)
          next.Follow(call());
        else if constexpr (std::is_void_v<Result>)
          call(), next.Resolve();
        else
          next.Resolve(call());
      });
    });
    return next;
  }

  template <class Handler>
  Promise<void> CatchFor(LifeId owner, Handler handler) const {
    Promise<void> next;
    Listen(owner, [next, handler = std::move(handler)](const detail::PromiseState<T>& state) {
      next.Guard([&] {
        if constexpr (std::is_invocable_v<Handler, std::exception_ptr>) {
          if (state.error) handler(state.error);
        } else if (state.error) {
          try {
            std::rethrow_exception(state.error);
          } catch (const std::exception& error) {
            handler(error);
          }
        }
        next.Resolve();
      });
    });
    return next;
  }

  void Follow(const Promise& other) const {
    other.Listen(LifeId::Forever(), [self = *this](const detail::PromiseState<T>& state) {
      if (state.error)
        self.Reject(state.error);
      else if constexpr (std::is_void_v<T>)
        self.Resolve();
      else
        self.Resolve(*state.value);
    });
  }

  std::shared_ptr<detail::PromiseState<T>> _state;
};

}  // namespace zr
