/*
 * Moves the needle of a rev gauge and judges it at the start. OnCreated takes the bands from the
 * curve, Activate sets the needle to its minimum, OnFrame moves and rates it, and ProcessStart
 * fixes the result and stops it.
 */
#include "race/car/controller/car_start_controller.h"

#include "platform/core/log.h"
#include "platform/core/time.h"

namespace zr {

void CarStartController::OnCreated() {
  const std::vector<CurveKey>& keys = _boostTimeByRpm.Keys();
  if (keys.size() != 7)
    LogError("Boost time by rpm curve required 7 keys 2 - for start and other for launch params");
  _launchRpmInfo.penaltyRpm = _rpmPenalty;
  // The bands are the times of keys 1 to 5, so six keys still do, though logged. With fewer the
  // bands stay at 0.
  if (keys.size() < 6) return;
  _launchRpmInfo = {keys[1].time, keys[2].time, keys[3].time, keys[4].time, keys[5].time, _rpmPenalty};
}

void CarStartController::Activate() {
  _isActive = true;
  _rpm = _minRpm;
}

void CarStartController::OnFrame() {
  if (!_isActive) return;
  _rpm = std::fmax(_rpm + (_isAccelerating ? _rpmUpSpeed : _rpmDownSpeed) * Time::Delta(), _minRpm);
  // With the accelerator held, the needle swings between the cut-off and the maximum.
  if (_rpm > _maxRpm) _rpm = _cutOffRpm;
  _launchStat = StatAt(_rpm);
}

// With bands at 3000, 4000 and 5000, 3500 gives {0.5, 0} and 4250 gives {0.75, 0.25}. A share is
// taken only between two different limits, so it never divides by zero.
CarStartController::LauncStat CarStartController::StatAt(float rpm) const {
  const LauncRpmInfo& bands = _launchRpmInfo;
  auto share = [rpm](float from, float to) { return (rpm - from) / (to - from); };
  if (rpm < bands.goodRpmStart) return {0, 0};
  if (rpm < bands.goodRpm) return {share(bands.goodRpmStart, bands.goodRpm), 0};
  if (rpm < bands.perfectRpmFrom) {
    const float perfect = share(bands.goodRpm, bands.perfectRpmFrom);
    return {1 - perfect, perfect};
  }
  if (rpm < bands.perfectRpmTo) return {1, 1};
  if (rpm < bands.perfectRpmEnd) return {0, 1 - share(bands.perfectRpmTo, bands.perfectRpmEnd)};
  return {0, 0};
}

void CarStartController::ProcessStart() {
  // Tested first, so the penalty wins even where it overlaps the bands.
  if (_rpm > _rpmPenalty)
    _launchResult = LaunchResult::EngineExploded;
  else if (_rpm >= _launchRpmInfo.goodRpmStart && _rpm < _launchRpmInfo.perfectRpmEnd)
    _launchResult = LaunchResult::Perfect;
  else
    _launchResult = LaunchResult::Normal;
  _isActive = false;
}

void CarStartController::Describe(FieldTable& table) {
  table.Field("minRpm", &CarStartController::_minRpm).Field("maxRpm", &CarStartController::_maxRpm);
  table.Field("cutOffRpm", &CarStartController::_cutOffRpm);
  table.Field("rpmUpSpeed", &CarStartController::_rpmUpSpeed);
  table.Field("rpmDownSpeed", &CarStartController::_rpmDownSpeed);
  table.Field("rpmPenalty", &CarStartController::_rpmPenalty);
  table.Field("penaltyTime", &CarStartController::_penaltyTime);
  table.Field("boostTimeByRpm", &CarStartController::_boostTimeByRpm);
}
template struct Registered<CarStartController>;

}  // namespace zr
