#pragma once

#include <functional>
#include <limits>

#include "platform/core/notification.h"
#include "platform/core/time.h"
#include "platform/scene/object.h"

namespace zr {

// The process-wide host for routines of objects that can't run their own, or that may be gone before the routine ends.
// It is created on first use and survives scene loads. A delayed action is passed with its owner and skipped once the
// owner is gone; an action without an owner must not refer to any object.
class CoroutineStarter : public Component {
 public:
  static Routine StartCoroutine(Routine routine);
  // Stopping what this returns drops only `onComplete`; the routine itself goes on.
  static Routine StartCoroutine(Routine routine, std::function<void()> onComplete);
  // On `host`, or on the shared one when it is gone.
  static Routine StartOn(Ref<Component> host, Routine routine);

  // Runs the action after a delay in scaled seconds or in frames, and never inside this call.
  static Routine InvokeAfterDelay(float seconds, std::function<void()> action);
  static Routine InvokeAfterDelay(const Living* owner, float seconds, std::function<void()> action);
  static Routine InvokeAfterFrames(int frames, std::function<void()> action);
  static Routine InvokeAfterFrames(const Living* owner, int frames, std::function<void()> action);

  // Every frame for as long as the owner lives.
  static void InvokeOnUpdate(const Living* owner, std::function<void()> action);

  // Checks the condition inside this call and then in every frame. If both are due in the same frame, the time-out
  // wins.
  static Routine WaitForCondition(std::function<bool()> condition, std::function<void()> onCondition,
                                  float timeoutRealSeconds, std::function<void()> onTimeout = {});

  // Runs `routine` and the routines that it awaits. An exception in any of them ends them all and is passed to
  // `onException`.
  static Routine ThrowingCoroutine(Routine routine, std::function<void(const std::exception&)> onException,
                                   std::function<void()> onComplete = {});

  void OnFrame() override { _onUpdate.SafetyInvoke(); }

 private:
  static CoroutineStarter& Behaviour();

  static Ref<CoroutineStarter> _instance;
  Notification<> _onUpdate;
};

// co_await WaitForCallback([&](auto done) { server.Ask(question, done); });
// Starts the operation at once and waits until it has called back.
Wait WaitForCallback(const std::function<void(std::function<void()> done)>& operation);

// The same for an operation that ends with a result or an error.
template <class Result, class Error>
class WaitForCallbackWithException : public WaitObject {
 public:
  using Operation = std::function<void(std::function<void(Result)>, std::function<void(Error)>)>;
  static std::shared_ptr<WaitForCallbackWithException> Start(const Operation& operation) {
    auto wait = std::make_shared<WaitForCallbackWithException>();
    operation(
        [wait](Result result) { wait->result = std::move(result), wait->_done = true; },
        [wait](Error error) { wait->exception = std::move(error), wait->isException = wait->_done = true; });
    return wait;
  }
  bool KeepWaiting() override { return !_done; }

  Result result{};
  Error exception{};
  bool isException = false;

 private:
  bool _done = false;
};

// A value whose changes take effect after a delay. A pending change is applied when the value is read.
template <class T>
class DelayedValue {
 public:
  explicit DelayedValue(float delaySeconds, bool unscaled = false)
      : _delay(delaySeconds), _unscaled(unscaled) {}

  void Set(const T& value) {
    if (value == _desired) return;
    _applyTime = value == _current ? never : Now() + _delay;  // back to the current value: nothing is pending
    _desired = value;
  }
  void ForceSet(const T& value) {
    _desired = _current = value;
    _applyTime = never;
  }
  const T& Get() {
    IsChanged();
    return _current;
  }
  // True once for each change that took effect.
  bool IsChanged() {
    if (_applyTime >= Now()) return false;
    _current = _desired;
    _applyTime = never;
    return true;
  }

 private:
  static constexpr double never = std::numeric_limits<double>::infinity();
  double Now() const { return _unscaled ? Time::RealNow() : Time::Now(); }

  double _delay;
  bool _unscaled;
  double _applyTime = 0;  // so the first read counts as a change
  T _desired{};
  T _current{};
};

// Shows an object at the end of the frame, then switches itself off.
class ActivateOnEndOfFrame : public Component {
 public:
  Ref<SceneObject> toActivate;

  void OnFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
