/*
 * Runs coroutines on behalf of a host component. Start resumes a routine at once up to its first
 * wait; await_transform puts that wait into the shared state, and Advance hands it to Resume,
 * which notes from when it may go on. Run then resumes whatever IsDue reports for its phase. A
 * routine that awaits another is chained to it and resumed when that one ends.
 */
#include "platform/scene/routine.h"

#include <utility>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/object.h"
#include "platform/scene/object_tree.h"
#include "platform/scene/routine_runner.h"

namespace zr {

// The condition is tested by IsDue, at the earliest in the next frame; the routine goes on once it
// returns false.
Wait While(std::function<bool()> condition) {
  struct Condition : WaitObject {
    explicit Condition(std::function<bool()> test) : test(std::move(test)) {}
    bool KeepWaiting() override { return test(); }
    std::function<bool()> test;
  };
  return For(std::make_shared<Condition>(std::move(condition)));
}

Routine Routine::promise_type::get_return_object() {
  auto created = std::make_shared<RoutineState>(std::coroutine_handle<promise_type>::from_promise(*this));
  // A plain pointer, because a shared one would make the coroutine frame and its state hold each
  // other.
  state = created.get();
  return Routine(std::move(created));
}

void Routine::promise_type::unhandled_exception() { state->error = std::current_exception(); }

std::suspend_always Routine::promise_type::await_transform(Wait wait) {
  state->wait = std::move(wait);
  return {};
}

std::suspend_always Routine::promise_type::await_transform(Routine other) {
  state->wait = {};
  if (other) {
    state->wait.kind = Wait::Kind::Routine;
    state->wait.routine = std::move(other._state);
  }
  return {};
}

void RoutineState::CleanUp() {
  // The handle is cleared before destroy, since destructors of the routine's locals may lead back
  // here.
  if (auto old = std::exchange(handle, {})) old.destroy();
}

bool Routine::IsRunning() const { return _state && _state->running; }
bool Routine::HasEnded() const { return _state && _state->ended; }

void Routine::Stop() {
  if (!_state || _state->ended || _state->stopped) return;
  auto state = _state;  // the clean-up may drop this very handle
  state->stopped = true;
  state->running = false;
  // Routines that wait for a stopped one are let go without being resumed.
  state->firstWaiter = nullptr;
  // A frame can't be destroyed while its code runs; Advance cleans up once resume returns.
  if (!state->stepping) state->CleanUp();
}

std::optional<Wait> Routine::Advance() {
  auto state = _state;
  if (!state || state->ended || state->stopped) return {};
  if (state->stepping) throw std::logic_error("a routine can't advance itself");
  state->stepping = true;
  state->handle.resume();
  state->stepping = false;
  if (!state->handle.done() && !state->stopped) return std::exchange(state->wait, {});
  // A failure counts as stopped, not ended, so Resume doesn't wake the waiters.
  if (state->error) state->stopped = true;
  if (!state->stopped) state->ended = true;
  state->running = false;
  state->CleanUp();
  if (state->error) std::rethrow_exception(std::exchange(state->error, nullptr));
  return {};
}

void RoutineRunner::Start(Component& host, Routine routine) {
  auto state = routine._state;
  if (!state || state->running || state->ended || state->stopped) return;
  state->host = &host;
  state->running = true;
  // A routine that finishes at once still gets in; the next Run removes it.
  _running.push_back(state);
  Resume(std::move(state));
}

Routine RoutineRunner::NewlyAwaited(const Wait& wait) {
  const auto& state = wait.routine;
  return state && !state->running && !state->ended && !state->stopped ? Routine(state) : Routine();
}

void RoutineRunner::Resume(std::shared_ptr<RoutineState> state) {
  for (;;) {
    std::optional<Wait> wait;
    try {
      wait = Routine(state).Advance();
    } catch (...) {
      LogHookError(*state->host, "routine");
      return;
    }
    if (!wait) break;
    if (wait->kind != Wait::Kind::Routine) {
      // Frame and pass are noted so that the wait can't be over in the very pass that began it.
      state->frame = Time::Frame();
      state->pass = _pass;
      state->until = wait->kind == Wait::Kind::RealSeconds ? Time::RealNow() + wait->seconds
                                                           : Time::Now() + wait->seconds;
      state->wait = std::move(*wait);
      return;
    }
    auto other = std::move(wait->routine);
    Start(*state->host, Routine(other));
    // The awaited routine has just run and may have stopped this one.
    if (state->stopped) return;
    if (other->ended) continue;
    state->wait.kind = Wait::Kind::Routine;
    if (other->stopped) return;
    // Goes to the end of the chain, so waiters resume in the order in which they came.
    auto* last = &other->firstWaiter;
    while (*last) last = &(*last)->nextWaiter;
    *last = std::move(state);
    return;
  }
  if (!state->ended) return;
  for (auto waiter = std::move(state->firstWaiter); waiter;) {
    // Taken off first, because Resume may chain the waiter to another routine, and the rest would
    // go along.
    auto next = std::move(waiter->nextWaiter);
    if (waiter->running) Resume(std::move(waiter));
    waiter = std::move(next);
  }
}

bool RoutineRunner::IsDue(const RoutineState& state, Wait::Kind phase) const {
  if (!state.running || state.stepping) return false;
  using Kind = Wait::Kind;
  // A wait begun in pass 7 is due from pass 8 on.
  if (state.wait.kind == Kind::EndOfFrame || state.wait.kind == Kind::EndOfStep)
    return state.wait.kind == phase && state.pass != _pass;
  if (phase != Kind::NextFrame || state.frame == Time::Frame()) return false;
  switch (state.wait.kind) {
    // Put this way, a time that is not a number ends the wait instead of never being reached.
    case Kind::Seconds: return !(state.until > Time::Now());
    case Kind::RealSeconds: return !(state.until > Time::RealNow());
    case Kind::Object: return !state.wait.object || !state.wait.object->KeepWaiting();
    case Kind::Routine: return false;
    default: return true;
  }
}

void RoutineRunner::Run(Wait::Kind phase) {
  ++_pass;
  bool anyGone = false;
  // Routines started during the pass lie beyond count; Start has resumed them already.
  for (size_t i = 0, count = _running.size(); i < count; ++i) {
    bool due = false;
    try {
      due = IsDue(*_running[i], phase);
    } catch (...) {
      LogHookError(*_running[i]->host, "wait of a routine");
      Routine(_running[i]).Stop();
    }
    if (due) Resume(_running[i]);
    anyGone |= !_running[i]->running;
  }
  // Erased only after the loop, which goes by index. This also removes what StopAll has stopped.
  if (anyGone) std::erase_if(_running, [](const auto& state) { return !state->running; });
}

void RoutineRunner::StopAll(const Component& host) {
  for (size_t i = 0; i < _running.size(); ++i)
    if (_running[i]->host == &host) Routine(_running[i]).Stop();
}

}  // namespace zr
