/*
 * Collects samples of frame rate and ping and writes their maximum, average and median into an
 * event. StartMeter clears the data and activates the object, OnFrame adds samples, and the
 * subclass's stop method works out the average before StopAndFill writes, deactivates and clears.
 */
#include "analytics/race/meters.h"

#include "platform/core/time.h"
#include "race/net/u_network.h"
#include "services/analytics/analytics.h"
#include "services/upward/online_race_facts.h"

namespace zr {

void AnalyticsMeter::StartMeter() {
  Reset();
  Object().SetActive(true);
}

void AnalyticsMeter::Reset() {
  _frames = 0;
  _sum = _max = 0;
  // The constructor leaves the table empty, so this has to run before AddSample, whose clamp needs
  // at least one slot.
  _table.assign(static_cast<size_t>(std::max(_tableLength, 1)), 0);
}

bool AnalyticsMeter::IsFullSpeed() {
  constexpr float slowestScale = 0.9f;
  return Time::Scale() >= slowestScale;
}

void AnalyticsMeter::AddSample(float value) {
  _max = std::max(_max, value);
  // With 120 slots, a sample of 250 lands in slot 119, while _max keeps 250.
  _table.at(static_cast<size_t>(std::clamp(ToInt(value), 0, static_cast<int>(_table.size()) - 1)))++;
}

void AnalyticsMeter::StopAndFill(Json& event, const std::string& name, float average) {
  Object().SetActive(false);
  event.Set(name + "_max", Analytics::Float(_max));
  event.Set(name + "_avg", Analytics::Float(average));
  event.Set(name + "_median", Analytics::GetMedian(_table));
  Reset();
}

void AnalyticsMeter::Describe(FieldTable& table) {
  table.Field("tableLength", &AnalyticsMeter::_tableLength);
}

void AnalyticsFPSMeter::OnFrame() {
  if (!IsFullSpeed()) return;
  _frames++;
  _sum += Time::RealDelta();
  // 30 frames that took 0.5 seconds give a sample of 60.
  if (_sum > 0) AddSample(static_cast<float>(_frames) / _sum);
}

void AnalyticsFPSMeter::StopMeterAndFillFPS(Json& event) {
  StopAndFill(event, "fps", _sum > 0 ? static_cast<float>(_frames) / _sum : 0);
}

void AnalyticsPingMeter::OnFrame() {
  if (!IsFullSpeed() || !UNetwork::IsConnected()) return;
  const auto ping = static_cast<float>(Upward<OnlineRaceFacts>::Get().RTT());
  _frames++;
  _sum += ping;
  AddSample(ping);
}

void AnalyticsPingMeter::StopMeterAndFillPing(Json& event) {
  StopAndFill(event, "ping", _frames > 0 ? _sum / static_cast<float>(_frames) : 0);
}

template struct Registered<AnalyticsFPSMeter>;
template struct Registered<AnalyticsPingMeter>;

}  // namespace zr
