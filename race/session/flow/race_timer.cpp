/*
 * Derives the clock from a stored start time at each call, so moving the start shifts the race
 * time and the time left together.
 */
#include "race/session/flow/race_timer.h"

#include "platform/core/time.h"
#include "race/net/u_network.h"

namespace zr {

float RaceTimer::RaceTime() const { return static_cast<float>(Time::Now() - _startTime); }

float RaceTimer::TimeLeft() const { return std::max(0.0f, _timeLimit - RaceTime()); }

// Positive before the start, the reverse of RaceTime: 100 ticks of 0.02 seconds to go give 2.
float RaceTimer::GetCountdownTime() const {
  if (!UNetwork::IsConnected() || !UNetwork::IsPureClient()) return -RaceTime();
  return static_cast<float>(UNetwork::Ticks().startGameTick - UNetwork::Ticks().fixedTicks) * Time::Step();
}

void RaceTimer::SetTimeLeft(float raceTime) { _startTime = Time::Now() - raceTime; }

}  // namespace zr
