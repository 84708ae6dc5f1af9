#ifndef ZR_PLATFORM_ROUTINE_H
#define ZR_PLATFORM_ROUTINE_H

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>

#include "platform/core/life.h"

namespace zr {

class Component;
class Routine;

// Something that a routine can wait for. It is polled once a frame.
class WaitObject {
 public:
  virtual ~WaitObject() = default;
  virtual bool KeepWaiting() = 0;
};

// What a routine awaits: it tells the runner when to resume the routine.
struct Wait {
  enum class Kind { NextFrame, Seconds, RealSeconds, EndOfFrame, EndOfStep, Object, Routine };
  Kind kind = Kind::NextFrame;
  float seconds = 0;
  std::shared_ptr<WaitObject> object;
  std::shared_ptr<class RoutineState> routine;
};

inline Wait NextFrame() { return {}; }
inline Wait Seconds(float scaled) { return {Wait::Kind::Seconds, scaled, {}, {}}; }  // 0 still lasts a frame
inline Wait RealSeconds(float real) { return {Wait::Kind::RealSeconds, real, {}, {}}; }
inline Wait EndOfFrame() { return {Wait::Kind::EndOfFrame, 0, {}, {}}; }  // after drawing
inline Wait EndOfStep() { return {Wait::Kind::EndOfStep, 0, {}, {}}; }    // after the next physics step
inline Wait For(std::shared_ptr<WaitObject> object) { return {Wait::Kind::Object, 0, std::move(object), {}}; }
Wait While(std::function<bool()> condition);

// Work on the main thread that goes on over many frames, written as one function:
//
//   Routine Blink() {
//     for (;;) {
//       lamp->SetActive(!lamp->IsActive());
//       co_await Seconds(0.5f);
//     }
//   }
//   component.StartRoutine(Blink());
//
// `co_await` takes a Wait or another routine, which is started on the same component unless it is running already.
// Copies of a Routine refer to the same run. An exception is logged and ends only the routine that throws it. A routine
// that was stopped or has failed never completes, so a routine that awaits it waits until it is stopped too. A routine
// outlives the expression that creates it: it must take its arguments by value (or by reference to something that
// outlives its object), and a lambda with captures must not be a routine, because its captures would be gone.
class Routine {
 public:
  struct promise_type;

  Routine() = default;

  // Started, and neither ended nor stopped.
  bool IsRunning() const;
  bool HasEnded() const;
  // Its locals are cleaned up; a routine that stops itself finishes its current step first. Harmless otherwise.
  void Stop();

  // Runs one step by hand, for a routine that drives another. None once it has ended; errors reach the caller.
  std::optional<Wait> Advance();

  explicit operator bool() const { return _state != nullptr; }
  bool operator==(const Routine&) const = default;

 private:
  friend class RoutineState;
  friend class RoutineRunner;
  explicit Routine(std::shared_ptr<RoutineState> state) : _state(std::move(state)) {}

  std::shared_ptr<RoutineState> _state;
};

// One run: the suspended function and what it waits for. Owned by its Routines and, while it runs, by the runner.
class RoutineState {
 public:
  explicit RoutineState(std::coroutine_handle<Routine::promise_type> handle) : handle(handle) {}
  RoutineState(const RoutineState&) = delete;
  ~RoutineState() { CleanUp(); }
  void CleanUp();  // destroys the function's locals

  std::coroutine_handle<Routine::promise_type> handle;
  Wait wait;
  std::exception_ptr error;
  // The component that it runs on; the routine is stopped before that is destroyed.
  Component* host = nullptr;
  bool running = false;   // started and neither ended nor stopped
  bool stepping = false;  // inside a step now
  bool stopped = false;   // or failed
  bool ended = false;

  // The frame and pass in which the current wait began and, for a timed wait, when it ends.
  int64_t frame = 0, pass = 0;
  double until = 0;
  // Routines that wait for this one form a list.
  std::shared_ptr<RoutineState> firstWaiter, nextWaiter;
};

struct Routine::promise_type {
  RoutineState* state = nullptr;

  Routine get_return_object();
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception();
  std::suspend_always await_transform(Wait wait);
  std::suspend_always await_transform(Routine other);
};

}  // namespace zr

#endif  // ZR_PLATFORM_ROUTINE_H
