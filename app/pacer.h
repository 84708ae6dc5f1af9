#pragma once

#include <algorithm>
#include <chrono>
#include <thread>

namespace zr {

// Keeps the frames of an online race in step with the wall clock, which is all that its processes have in common.
// Time that is lost in a stall is made up afterwards.
class Pacer {
 public:
  explicit Pacer(double speed) : _speed(speed) {}  // seconds of the world in one of the wall clock

  void ForgetLostTime() { _shown = Clock::now(); }

  // Waits until a frame is due, and gives its length in seconds of the world.
  double NextFrame(double shortest, double longest) {
    std::this_thread::sleep_until(_shown + OnWallClock(shortest));
    const double due = std::chrono::duration<double>(Clock::now() - _shown).count() * _speed;
    const double length = std::clamp(due, shortest, longest);
    _shown += OnWallClock(length);
    return length;
  }

 private:
  using Clock = std::chrono::steady_clock;

  Clock::duration OnWallClock(double seconds) const {
    return std::chrono::round<Clock::duration>(std::chrono::duration<double>(seconds / _speed));
  }

  double _speed;
  Clock::time_point _shown = Clock::now();  // the moment that the world has reached
};

}  // namespace zr
