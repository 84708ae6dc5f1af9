/*
 * Runs a routine that waits for a stored end time and then calls back once. Starting and clearing
 * stop the running routine first, so a new wait replaces the old one. The timestamps outlive the
 * callback, which lets WaitAgain use them again.
 */
#include "meta/registry/backend_activity_end_checker.h"

#include "foundation/time/unbiased_time.h"
#include "platform/core/log.h"

namespace zr {

template struct Registered<BackendActivityEndChecker>;

void BackendActivityEndChecker::Describe(FieldTable& table) {
  table.Field("label", &BackendActivityEndChecker::label);
}

void BackendActivityEndChecker::StartWaitingForActivityEnd(int startTimestamp, int endTimestamp,
                                                           std::function<void()> requestStatusUpdate) {
  StopAllRoutines();
  _startTimestamp = startTimestamp;
  _endTimestamp = endTimestamp;
  StartRoutine(WaitForEnd(std::move(requestStatusUpdate)));
}

void BackendActivityEndChecker::WaitAgain(std::function<void()> requestStatusUpdate) {
  StartWaitingForActivityEnd(_startTimestamp, _endTimestamp, std::move(requestStatusUpdate));
}

void BackendActivityEndChecker::Clear() {
  StopAllRoutines();
  // A WaitAgain after this finds an end in 1970 and calls back after two minutes.
  _startTimestamp = _endTimestamp = 0;
}

int BackendActivityEndChecker::GetSecondsToActivityEnd() const {
  return _endTimestamp - UnbiasedTime::ToUnixSeconds();
}

Routine BackendActivityEndChecker::WaitForEnd(std::function<void()> requestStatusUpdate) {
  constexpr float secondsAfterPastEnd = 120;
  if (GetSecondsToActivityEnd() < 1) {
    co_await RealSeconds(secondsAfterPastEnd);
  } else {
    // The clock is read again every second instead of once for the whole span, so the wait follows
    // a clock that is corrected meanwhile.
    LogInfo("[{0}] CheckActivityEndRoutine started. Seconds to end: {1}", label, GetSecondsToActivityEnd());
    while (GetSecondsToActivityEnd() >= 1) co_await RealSeconds(1);
    LogInfo("[{0}] CheckActivityEndRoutine: waiting completed", label);
  }
  if (requestStatusUpdate) requestStatusUpdate();
}

}  // namespace zr
