#pragma once

#include <cstdint>
#include <string>

#include "platform/core/notification.h"
#include "schema/types/analytics.h"

namespace zr {

// Counts down a duration on the server's clock and tells its listeners after every step. TimerManager advances it.
// Moments are ticks of 100 nanoseconds since the year 1, durations are seconds. Timers live in memory only.
class TimerAbstract : public Living {
 public:
  Notification<TimerAbstract&> onStart, onTimeElapsed, onFinish;

  static int64_t NowTicks();

  void Init(float stepSeconds, float durationSeconds);  // from now
  bool Load(const schema::TimerData& data);  // false, with an error, for the record of another kind
  void Save() { _timerData.additionalData = Serialize(); }
  const schema::TimerData& Data() const { return _timerData; }

  bool IsStarting() const { return !_wasStarted && _timeLastUpdate == _timerData.startedTime; }
  bool IsFinished() const { return _timeLastUpdate >= _timeFinished; }
  float TimeLeft() const { return ToSeconds(_timeFinished - _timeLastUpdate); }
  float TimePassed() const { return ToSeconds(_timeLastUpdate - _timerData.startedTime); }
  int64_t TimeLastUpdate() const { return _timeLastUpdate; }
  int64_t TimeFinished() const { return _timeFinished; }

  void Start();
  void Finish();
  void TimeElapsed();
  // Makes at most one step. A frame that is a little late keeps the rhythm; after a longer gap it starts anew.
  void AdvanceTo(int64_t ticks);

 protected:
  explicit TimerAbstract(schema::TimerType type) { _timerData.type = type; }

  virtual void InternalStart() {}
  virtual void InternalFinsih() {}
  virtual void InternalTimeElapsed() {}
  // The kind's own part of the record.
  virtual schema::Bytes Serialize() { return {}; }
  virtual void Deserialize(const schema::Bytes& /*bytes*/) {}

 private:
  static float ToSeconds(int64_t ticks);

  schema::TimerData _timerData;
  int64_t _timeLastUpdate = 0;  // up to which it has been advanced
  int64_t _timeFinished = 0;
  bool _wasStarted = false;
};

}  // namespace zr
