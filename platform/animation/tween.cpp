/*
 * Advances value animations once per frame and drops those that are over. A handle and the list
 * share one state, so settings made after the start still apply, and killing only marks the state
 * for the next pass to remove. Callbacks run inside Guard, where a standard exception ends just
 * the animation it came from.
 */
#include "platform/animation/tween.h"

#include <utility>
#include <vector>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/frame.h"

namespace zr {

struct Tween::State {
  LifeId owner;
  float seconds;
  std::function<void(float way)> apply;

  Ease ease = Ease::OutQuad;
  bool realTime = false, backwards = false;
  int loops = 1;
  std::function<void()> onStart, onComplete;

  float time = 0;  // of the current run, negative during the delay
  int runs = 0;    // that are over
  int64_t frame = Time::Frame();
  bool running = true, started = false;

  // Odd runs are mirrored before easing, so they retrace the forward curve in reverse.
  void Show(float way) { apply(Evaluate(ease, backwards && runs % 2 ? 1 - way : way)); }

  void Advance(float step) {
    time += step;
    if (time < 0) return;
    // Marked as started before the call, so the action cannot run twice. It may kill the
    // animation, which is why running is tested again below.
    if (!std::exchange(started, true) && onStart) onStart();
    // Carries surplus time into the next run: with 1 s and endless loops, 5.6 s end five runs and
    // show 0.6 of the sixth. The last run is left to Finish. For counts below 1 the comparison is
    // with a negative number, which runs never reaches.
    while (running && time >= seconds && runs != loops - 1) {
      ++runs;
      time -= seconds;
      // Subtracting 0 would never end the loop, so one run is counted per frame.
      if (seconds <= 0) return Show(1);  // an endless one without a length
    }
    if (running && time < seconds) return Show(time / seconds);
    Finish();
  }

  void Finish() {
    if (!running) return;
    Show(1);
    // The last value's callback may have killed the animation; then onComplete is not called.
    // Otherwise running is already false when it is, so calling Complete from there does nothing.
    if (!std::exchange(running, false)) return;
    if (onComplete) onComplete();
  }

  template <class Step>
  void Guard(Step step) {
    try {
      step();
    } catch (const std::exception& error) {
      running = false;
      LogError("value animation: {0}", error.what());
    }
  }
};

// Those of the current world, in the order in which they were started.
class Tweens {
 public:
  static void Run(World&) {
    bool anyOver = false;
    // Callbacks may start animations, which can move the list's storage. Hence the index, the
    // copied pointer and the count taken beforehand, which leaves new ones to a later pass.
    for (size_t i = 0, count = all.size(); i < count; ++i) {
      std::shared_ptr<Tween::State> state = all[i];
      if (!IsAlive(state->owner)) state->running = false;
      if (state->running)
        state->Guard([&] {
          float passed = state->realTime ? Time::RealDelta() : Time::Delta();
          // One started in this frame gets a step of 0, so it does not skip time that passed
          // before it existed.
          state->Advance(state->frame == Time::Frame() ? 0 : passed);
        });
      anyOver |= !state->running;
    }
    // Erased only after the loop, so that the indexes stay valid.
    if (anyOver) std::erase_if(all, [](const auto& state) { return !state->running; });
  }
  static void Forget(World&) { all.clear(); }

  static std::vector<std::shared_ptr<Tween::State>> all;
};
std::vector<std::shared_ptr<Tween::State>> Tweens::all;

namespace {
// Initialising this constant is what hooks the list into the frame.
const bool tweensJoined =
    JoinFrame(FramePhase::ValueAnimations, &Tweens::Run) && JoinFrame(FramePhase::WorldEnd, &Tweens::Forget);
}

Tween Tween::Start(LifeId owner, float seconds, std::function<void(float way)> apply) {
  Tween tween;
  // Relies on owner, seconds and apply being the first members, in this order.
  tween._state = std::make_shared<State>(State{owner, seconds, std::move(apply)});
  Tweens::all.push_back(tween._state);
  return tween;
}

Tween& Tween::SetEase(Ease ease) {
  _state->ease = ease;
  return *this;
}
Tween& Tween::SetDelay(float seconds) {
  // The delay is time below 0, and setting it overwrites what has already been played.
  _state->time = -seconds;
  return *this;
}
Tween& Tween::UseRealTime(bool real) {
  _state->realTime = real;
  return *this;
}
Tween& Tween::SetLoops(int count, bool backwards) {
  _state->loops = count;
  _state->backwards = backwards;
  return *this;
}
Tween& Tween::OnStart(std::function<void()> action) {
  _state->onStart = std::move(action);
  return *this;
}
Tween& Tween::OnComplete(std::function<void()> action) {
  _state->onComplete = std::move(action);
  return *this;
}

bool Tween::IsRunning() const { return _state && _state->running && IsAlive(_state->owner); }

void Tween::Kill() {
  if (_state) _state->running = false;
}

void Tween::Complete() {
  if (!IsRunning()) return;
  // Keeps the state alive if a callback overwrites this handle.
  auto state = _state;
  // The last run decides the final value: with two loops and backwards it is run 1, which ends at
  // the start value. An endless animation finishes its current run.
  if (state->loops > 0) state->runs = state->loops - 1;
  state->Guard([&] { state->Finish(); });
}

Wait Tween::End() const {
  // Captures a copy, so the wait does not depend on this handle.
  return While([tween = *this] { return tween.IsRunning(); });
}

}  // namespace zr
