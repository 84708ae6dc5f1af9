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

// Asked every frame whether a routine has to wait on.
class WaitObject {
 public:
  virtual ~WaitObject() = default;
  virtual bool KeepWaiting() = 0;
};

// What a routine hands over at the end of a step: when its next step runs.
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
// `co_await` takes a Wait or another routine, which is started on the same component unless it runs already. Copies
// of a Routine stand for the same run. An error ends only the routine in which it is thrown, and is logged; nothing
// else is told. So a routine that was stopped or failed never ends, and who waits for it waits until stopped too.
// A routine outlives the expression that makes it: it takes its arguments by value (a reference only to what outlives
// its object), and a lambda with captures must not be a routine, for its captures would be gone.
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
  Component* host = nullptr;  // runs on it, and is stopped before it goes
  bool running = false;       // started and neither ended nor stopped
  bool stepping = false;      // inside a step now
  bool stopped = false;       // or failed
  bool ended = false;

  // Of the current wait: where it began and, for seconds, when it is over.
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
