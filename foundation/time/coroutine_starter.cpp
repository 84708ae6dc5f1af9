/*
 * Runs delayed, polled and guarded work as routines on one shared component. Delays and polling
 * are local routines that go through StartCoroutine to the host, which Behaviour creates on
 * demand. Overloads with an owner wrap the action in a LateCallback, so the wait itself still runs
 * its course when the owner dies. ThrowingCoroutine only returns its routine; the caller has to
 * start it.
 */
#include "foundation/time/coroutine_starter.h"

#include <algorithm>

#include "foundation/time/late_callback.h"
#include "platform/core/log.h"
#include "platform/scene/routine_runner.h"

namespace zr {

namespace {

Routine RunAfterDelay(float seconds, std::function<void()> action) {
  // A delay of 0 or less, such as -1, becomes the smallest positive float, so that there is still
  // something to wait for and the action doesn't run inside the call.
  co_await Seconds(std::max(seconds, std::numeric_limits<float>::denorm_min()));
  if (action) action();
}

Routine RunAfterFrames(int frames, std::function<void()> action) {
  // Counts below 1 are raised to 1, so at least one frame passes; 3 waits for three.
  for (frames = std::max(frames, 1); frames > 0; frames--) co_await NextFrame();
  if (action) action();
}

Routine RunThenComplete(Routine routine, std::function<void()> onComplete) {
  co_await routine;
  if (onComplete) onComplete();
}

Routine PollCondition(std::function<bool()> condition, std::function<void()> onCondition, float timeout,
                      std::function<void()> onTimeout) {
  // The first check comes before any wait, so a condition that already holds wins even with a
  // timeout of 0. After each frame the time is compared first: with timeout 0 and a false
  // condition, the time-out comes after one frame.
  for (float elapsed = 0; !condition();) {
    co_await NextFrame();
    elapsed += Time::RealDelta();
    if (elapsed < timeout) continue;
    LogInfo("Coroutine finished by timeout");
    if (onTimeout) onTimeout();
    co_return;
  }
  onCondition();
}

Routine RunGuarded(Routine routine, std::function<void(const std::exception&)> onException,
                   std::function<void()> onComplete) {
  // Those that it waits for are stepped here too: run by the engine, they would keep their errors to themselves.
  std::vector<Routine> steps{std::move(routine)};
  // The last element is the innermost routine, and only that one is advanced. When it ends, its
  // parent goes on at once, without an extra frame. If a routine awaits one that throws, the stack
  // holds two, and the exception leaves the loop without resuming the outer one.
  while (!steps.empty()) {
    std::optional<Wait> wait;
    try {
      wait = steps.back().Advance();
    } catch (const std::exception& error) {
      if (onException) onException(error);
      co_return;
    }
    if (!wait)
      steps.pop_back();
    else if (Routine awaited = RoutineRunner::NewlyAwaited(*wait))
      steps.push_back(std::move(awaited));
    else
      co_await *wait;
  }
  if (onComplete) onComplete();
}

}  // namespace

Ref<CoroutineStarter> CoroutineStarter::_instance;

CoroutineStarter& CoroutineStarter::Behaviour() {
  if (!_instance) {
    SceneObject& host = SceneObject::Create("CoroutineStarter");
    _instance = host.Add<CoroutineStarter>();
    host.SurviveSceneLoads();
  }
  return *_instance;
}

Routine CoroutineStarter::StartCoroutine(Routine routine) {
  // The host is inactive only while the world ends. What is disabled then may still ask, but no frame follows.
  CoroutineStarter& host = Behaviour();
  return host.Object().IsActiveInHierarchy() ? host.StartRoutine(std::move(routine)) : routine;
}

Routine CoroutineStarter::StartCoroutine(Routine routine, std::function<void()> onComplete) {
  // Two routines are started: the inner one runs by itself, and the outer one, whose handle is
  // returned, only waits for it and then completes.
  return StartCoroutine(RunThenComplete(StartCoroutine(std::move(routine)), std::move(onComplete)));
}

Routine CoroutineStarter::StartOn(Ref<Component> host, Routine routine) {
  return host ? host->StartRoutine(std::move(routine)) : StartCoroutine(std::move(routine));
}

Routine CoroutineStarter::InvokeAfterDelay(float seconds, std::function<void()> action) {
  return StartCoroutine(RunAfterDelay(seconds, std::move(action)));
}

Routine CoroutineStarter::InvokeAfterDelay(const Living* owner, float seconds, std::function<void()> action) {
  return InvokeAfterDelay(seconds, LateCallback<>(owner, std::move(action)));
}

Routine CoroutineStarter::InvokeAfterFrames(int frames, std::function<void()> action) {
  return StartCoroutine(RunAfterFrames(frames, std::move(action)));
}

Routine CoroutineStarter::InvokeAfterFrames(const Living* owner, int frames, std::function<void()> action) {
  return InvokeAfterFrames(frames, LateCallback<>(owner, std::move(action)));
}

void CoroutineStarter::InvokeOnUpdate(const Living* owner, std::function<void()> action) {
  Behaviour()._onUpdate.Add(owner, std::move(action));
}

Routine CoroutineStarter::WaitForCondition(std::function<bool()> condition, std::function<void()> onCondition,
                                           float timeoutRealSeconds, std::function<void()> onTimeout) {
  return StartCoroutine(
      PollCondition(std::move(condition), std::move(onCondition), timeoutRealSeconds, std::move(onTimeout)));
}

Routine CoroutineStarter::ThrowingCoroutine(Routine routine,
                                            std::function<void(const std::exception&)> onException,
                                            std::function<void()> onComplete) {
  return RunGuarded(std::move(routine), std::move(onException), std::move(onComplete));
}

Wait WaitForCallback(const std::function<void(std::function<void()> done)>& operation) {
  // Shared, because the operation may call back when nobody waits any more. If it calls back
  // before it returns, the flag is already set at the first check.
  auto called = std::make_shared<bool>(false);
  operation([called] { *called = true; });
  return While([called] { return !*called; });
}

namespace {

Routine ActivateThenDisable(Ref<ActivateOnEndOfFrame> owner) {
  co_await EndOfFrame();
  if (owner->toActivate) owner->toActivate->SetActive(true);
  // Without this the next OnFrame would start the routine again.
  owner->SetEnabled(false);
}

}  // namespace

void ActivateOnEndOfFrame::OnFrame() {
  if (toActivate)
    StartRoutine(ActivateThenDisable(this));
  else
    SetEnabled(false);
}

void ActivateOnEndOfFrame::Describe(FieldTable& table) {
  table.Field("toActivate", &ActivateOnEndOfFrame::toActivate);
}
template struct Registered<ActivateOnEndOfFrame>;

}  // namespace zr
