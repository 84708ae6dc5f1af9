#pragma once

namespace zr {

// The race clock, in seconds of game time. The race time is negative during the countdown. Readers get it as const.
class RaceTimer {
 public:
  float RaceTime() const;
  float TimeLeft() const;
  float GetCountdownTime() const;  // on a client by the race server's start tick
  bool IsTimeOver() const { return _timeLimit <= RaceTime(); }
  float TimeLimit() const { return _timeLimit; }
  double StartTime() const { return _startTime; }
  float StoppedTime() const { return _stoppedTime; }  // follows the race time for as long as the race is on

  void SetStartTime(double time) { _startTime = time; }
  void SetLimit(float seconds) { _timeLimit = seconds; }
  void AddToTimeLimit(float seconds) { _timeLimit += seconds; }
  void SetTimeLeft(float raceTime);  // moves the start, so that this much of the race has passed
  void StopTime() { _stoppedTime = RaceTime(); }

 private:
  double _startTime = 0;
  float _stoppedTime = 0;
  float _timeLimit = 180;
};

}  // namespace zr
