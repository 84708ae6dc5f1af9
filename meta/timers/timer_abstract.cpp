/*
 * Keeps a timer's place between its start and its end in ticks, and at each change calls the
 * kind's hook before the listeners. Init or Load has to set both moments first; after that Start,
 * AdvanceTo and Finish move the place.
 */
#include "meta/timers/timer_abstract.h"

#include <algorithm>

#include "foundation/text/text.h"
#include "foundation/time/calendar.h"
#include "platform/core/log.h"

namespace zr {

int64_t TimerAbstract::NowTicks() { return ToCalendarTicks(UnbiasedTime::Now()); }

float TimerAbstract::ToSeconds(int64_t ticks) { return float(TotalSeconds(TimeSpan(ticks))); }

void TimerAbstract::Init(float stepSeconds, float durationSeconds) {
  _timerData.id = NewGuid();
  _timerData.deltaSec = stepSeconds;
  _timerData.durationSec = durationSeconds;
  _timerData.startedTime = _timeLastUpdate = NowTicks();
  _timeFinished = _timeLastUpdate + FromSeconds(durationSeconds).count();
  _wasStarted = false;
}

bool TimerAbstract::Load(const schema::TimerData& data) {
  if (data.type != *_timerData.type) {
    LogError("Can't load another data of timer, type {0} from {1}!", *_timerData.type, *data.type);
    return false;
  }
  _timerData = data;
  _timeFinished = data.startedTime + FromSeconds(data.durationSec).count();
  // Capped at the end, so a timer that ran out while it was stored shows no time left instead of a
  // negative one.
  _timeLastUpdate = std::min(_timeFinished, NowTicks());
  Deserialize(data.additionalData);
  return true;
}

void TimerAbstract::Start() {
  _wasStarted = true;
  _timeLastUpdate = NowTicks();
  InternalStart();
  onStart.SafetyInvoke(*this);
  Save();
}

void TimerAbstract::Finish() {
  // Set before the hook, which may look for running timers and must not find this one.
  _timeLastUpdate = _timeFinished;
  InternalFinsih();
  onFinish.SafetyInvoke(*this);
}

void TimerAbstract::TimeElapsed() {
  InternalTimeElapsed();
  onTimeElapsed.SafetyInvoke(*this);
}

void TimerAbstract::AdvanceTo(int64_t ticks) {
  const int64_t step = FromSeconds(_timerData.deltaSec).count();
  const int64_t excess = ticks - _timeLastUpdate - step;
  if (_timeLastUpdate >= ticks || excess <= 0) return;
  // With a step of 1 s and the last update at 10 s, 11.3 s gives an excess of 0.3 and moves to 11;
  // 13.5 s gives 2.5 and moves to 13.5.
  _timeLastUpdate = excess < step ? ticks - excess : ticks;
  TimeElapsed();
}

}  // namespace zr
