/*
 * Moves a light round a ring of cells and brings it to rest on the cell of the first reward.
 * Process feeds two timers: one moves the state from Initial through Main and Final to Finished,
 * and the other lights a cell and gives the time to the next step. The state timer runs first, so
 * the first cell lights in the same call that enters Main.
 */
#include "ui/screens/global_events/roulette/roulette_animation.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "ui/screens/global_events/roulette/roulette_cells.h"

namespace zr {

using SingleRewardAnimation = GlobalEventRouletteAnimation::SingleRewardAnimation;

// The overshoot counts towards the next interval: a call 0.03 s late with an interval of 0.1 s
// leaves 0.07 s.
void GlobalEventRouletteAnimation::Timer::Process(float seconds) {
  _timeToTrigger -= seconds;
  if (_timeToTrigger >= 0) return;
  const float interval = _onTimer();
  _timeToTrigger = interval > 0 ? _timeToTrigger + interval : 0;
}

GlobalEventRouletteAnimation::RewardAnimation::RewardAnimation(Ring cells, std::vector<std::string> rewards,
                                                               Glow glow)
    : _cells(std::move(cells)), _glow(std::move(glow)), _rewards(std::move(rewards)) {}

void GlobalEventRouletteAnimation::RewardAnimation::Process(float seconds) {
  _stateTimer.Process(seconds);
  _timer.Process(seconds);
}

SingleRewardAnimation::SingleRewardAnimation(Ring cells, std::vector<std::string> rewards, Glow glow,
                                             Settings settings)
    : RewardAnimation(std::move(cells), std::move(rewards), std::move(glow)), _settings(settings) {
  // A missing reward gives the index one past the end, which the modulo in LightAndAdvance turns
  // into cell 0.
  _prizeCellIndex = int(std::ranges::find(_cells, At(_rewards, 0), &CellData::reward) - _cells.begin());
  if (_cells.empty()) _state = State::Finished;
}

float SingleRewardAnimation::OnStateTimerImpl() {
  if (_state == State::Initial) {
    _state = State::Main;
    return _settings.mainCycleTime * float(_settings.mainCyclesCount);
  }
  if (_state == State::Main) {
    _state = State::Final;
    // Slow frames lose steps of the fast laps, so the rest is counted from where the light stands.
    const int lap = int(_cells.size()), way = _prizeCellIndex - _currentCellIndex;
    // The 1 lights the prize itself. With 8 cells, the light at 5 and the prize at 2, way is -3,
    // which gives 5 + 8 + 1 = 14 steps, the last on cell 2.
    _finalIterationCount = (way < 0 ? way + lap : way) + lap + 1;
  } else if (_finalIterationIndex > _finalIterationCount) {
    _state = State::Finished;
  }
  return 0;
}

float SingleRewardAnimation::OnTimerImpl() {
  if (_state != State::Main && _state != State::Final) return 0;
  const float fastStep = _settings.mainCycleTime / float(_cells.size());
  if (_state == State::Main) {
    LightAndAdvance();
    return fastStep;
  }
  // One more call after the last light takes the index above the count, so the light rests on the
  // prize for a slow step before the state timer finishes.
  if (_finalIterationIndex++ < _finalIterationCount) LightAndAdvance();
  return Lerp(fastStep, _settings.finalIterTime, float(_finalIterationIndex) / float(_finalIterationCount));
}

void SingleRewardAnimation::LightAndAdvance() {
  if (const auto glow = _cells[size_t(_currentCellIndex)].glow) glow->SparkAnim();
  _currentCellIndex = (_currentCellIndex + 1) % int(_cells.size());
}

void SingleRewardAnimation::Settings::Describe(FieldTable& table) {
  table.Field("mainCyclesCount", &Settings::mainCyclesCount).Field("mainCycleTime", &Settings::mainCycleTime);
  table.Field("finalIterTime", &Settings::finalIterTime);
}

}  // namespace zr
