/*
 * Works out what a drift costs a car and what it earns, from curves and base stages that all cars
 * share. Each car's CarDriftBonusManager copies the stages in Setup, and SetupBonuses then adapts
 * their times to the collection bonuses, so Setup must run before the queries. GetData picks the
 * stage for a bonus time, and GetAcceleration turns that stage into a push. DriftStop and
 * DriftFail tell the shared listeners first and then the car's own bonus manager, which informs
 * its listeners and counts stats.
 */
#include "race/car/processor/car_drift_manager.h"

#include "foundation/maths/curve_extensions.h"
#include "foundation/settings/race_stats_type.h"
#include "platform/core/format.h"
#include "race/car/controller/car_controller.h"
#include "race/car/state/car_persistent_state.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"

namespace zr {
namespace {

void ScaleTime(Curve& curve, float factor) {
  std::vector<CurveKey> keys = curve.Keys();
  for (CurveKey& key : keys) key.time *= factor;
  curve.SetKeys(std::move(keys));
}

// Shortens a stage. The next one begins earlier and ends where it ended.
void Shorten(DriftBonusData::DriftBonusEffectData& stage, DriftBonusData::DriftBonusEffectData& next,
             float factor, float nextLength) {
  // Stages that start at 1, 3 and 5 s, with a factor of 0.5, give a shift of 2 * -0.5 = -1: the
  // second starts at 2 s, and its curves stretch by (2 + 1) / 2 = 1.5 to end at 5 s as before.
  float shift = (next.startTime - stage.startTime) * (factor - 1);
  for (Curve* curve : {&stage.factorByTime, &stage.scoreByTime}) ScaleTime(*curve, factor);
  next.startTime += shift;
  // Without a length there is nothing to divide by, so just the start moves.
  if (nextLength <= 0) return;
  for (Curve* curve : {&next.factorByTime, &next.scoreByTime})
    ScaleTime(*curve, (nextLength - shift) / nextLength);
}

}  // namespace

Notification<CarController&> CarDriftManager::onStartDrift;
Notification<CarController&, const DriftApplyData&> CarDriftManager::onStopDrift;
Notification<CarController&> CarDriftManager::onFailCarDrift;

float CarDriftManager::GetDeacceleration(const CarController& car, float angle, float time) const {
  // The absolute angle makes drifts to the left and to the right cost the same.
  return deaccelByByMaxCarAccel.Evaluate(car.InitialAcceleration()) *
         deaccelFactorByAngle.Evaluate(std::fabs(angle)) * deaccelFactorByTime.Evaluate(time);
}

float CarDriftManager::GetFailEndDriftTime() const {
  // Half as long again as the curve: a last key at 2 s gives 3 s. An empty curve has no last key
  // to read.
  return failAngleEndDrift.Keys().empty() ? 0 : failAngleEndDrift.Keys().back().time * 1.5f;
}

void CarDriftManager::DriftStop(CarController& car, const DriftApplyData& result) {
  onStopDrift.SafetyInvoke(car, result);
  car.DriftBonusManager().OnStopDrift(result);
}

void CarDriftManager::DriftFail(CarController& car) {
  onFailCarDrift.SafetyInvoke(car);
  car.DriftBonusManager().OnFailDrift();
}

void CarDriftBonusManager::Setup(CarController& car) {
  _carController = car;
  _carDriftManager = CarDriftManager::Instance();
  // Ends the pointers that GetData has handed out. SetupBonuses changes the stages in place and so
  // keeps them valid.
  _allBonusData.clear();
  if (!_carDriftManager) return;
  for (const DriftBonusData& base : _carDriftManager->allBaseBonusData) {
    DriftBonusData& stage = _allBonusData.emplace_back();
    stage.presentationData = base.presentationData;
    // Read after the element is added, so stages count from 1.
    stage.stage = static_cast<int>(_allBonusData.size());
  }
  if (!_allBonusData.empty()) _allBonusData.back().isLastStage = true;
  SetupBonuses();
}

void CarDriftBonusManager::SetupBonuses() {
  if (!_carDriftManager) return;
  // Starts from the base values each time; otherwise repeated calls would shorten the stages
  // further and further.
  for (size_t i = 0; i < _allBonusData.size(); ++i)
    _allBonusData[i].effectData = _carDriftManager->allBaseBonusData[i].effectData;
  const CollectionBonuses& bonuses = _carController->PersistentState().bonuses;
  // A factor of 1 or more, or a negative one, leaves the stage as it is.
  auto shortens = [](float factor) { return factor >= 0 && factor < 1; };
  if (_allBonusData.size() >= 3) {
    auto &first = _allBonusData[0].effectData, &second = _allBonusData[1].effectData,
         &third = _allBonusData[2].effectData;
    if (shortens(bonuses.driftReduceRedTime))
      Shorten(first, second, bonuses.driftReduceRedTime, third.startTime - second.startTime);
    // Must follow the first call, since it measures the second stage from its moved start. The
    // third stage ends at maxDriftTime.
    if (shortens(bonuses.driftReduceYellowTime))
      Shorten(second, third, bonuses.driftReduceYellowTime, _carDriftManager->maxDriftTime - third.startTime);
  }
  if (bonuses.driftEffectTime > 1)
    for (DriftBonusData& stage : _allBonusData) stage.effectData.accelerationTime *= bonuses.driftEffectTime;
}

const DriftBonusData* CarDriftBonusManager::GetData(float bonusTime) const {
  // Goes from the last stage down, which needs ascending start times: with 1, 2 and 3.5 s, a time
  // of 2.4 finds the second. If a factor of 0 has made two starts equal, the later stage wins.
  for (size_t i = _allBonusData.size(); i-- > 0;)
    if (_allBonusData[i].effectData.startTime <= bonusTime) return &_allBonusData[i];
  return nullptr;
}

float CarDriftBonusManager::GetAcceleration(const DriftBonusData& stage, float bonusTime) const {
  // For instance, a factor of 0.8 at this time, 10 m/s² for this car and a stage share of 0.5 give
  // 4 m/s². Needs a Setup that found the manager, which isn't checked here.
  return stage.effectData.GetFactor(bonusTime) *
         (_carDriftManager->maxBonusAccelByMaxCarAccel.Evaluate(_carController->InitialAcceleration()) *
          stage.effectData.accelerationFactor);
}

float CarDriftBonusManager::GetStartTimeForStage(int stage) const {
  for (const DriftBonusData& data : _allBonusData)
    if (data.stage == stage) return data.effectData.startTime;
  return 0;
}

void CarDriftBonusManager::OnStopDrift(const DriftApplyData& result) {
  onPlayerDriftStop.SafetyInvoke(result.bonusData, result.score);
  constexpr std::array stats{RaceStatsType::DriftNice, RaceStatsType::DriftGreat,
                             RaceStatsType::DriftPerfect};
  // Stage 1 counts as DriftNice, at index 0. A stage past the third or a car without a player adds
  // no stat, though the listeners have been told.
  if (result.bonusData && result.bonusData->stage <= static_cast<int>(stats.size()) &&
      _carController->Player())
    _carController->Player()->AddRaceStats(stats[static_cast<size_t>(result.bonusData->stage - 1)]);
}

void CarDriftBonusManager::OnFailDrift() {
  if (!UNetwork::IsServer() && _carController->IsPlayer()) onPlayerTooLongDrift.SafetyInvoke();
}

std::string DriftBonusData::DriftBonusEffectData::ToString() const {
  return Format(
      "{{StartTime={0} AccelerationFactor={1} AccelerationTime={2} FactorByTime={3} ScoreByTime={4}}}",
      startTime, accelerationFactor, accelerationTime, ToCustomString(factorByTime),
      ToCustomString(scoreByTime));
}

void DriftBonusData::DriftBonusEffectData::Describe(FieldTable& table) {
  table.Field("startTime", &DriftBonusEffectData::startTime);
  table.Field("accelerationFactor", &DriftBonusEffectData::accelerationFactor);
  table.Field("accelerationTime", &DriftBonusEffectData::accelerationTime);
  table.Field("factorByTime", &DriftBonusEffectData::factorByTime);
  table.Field("scoreByTime", &DriftBonusEffectData::scoreByTime);
}
void DriftBonusData::DriftBonusPresentationData::Describe(FieldTable& table) {
  table.Field("wheelVfxOffset", &DriftBonusPresentationData::wheelVfxOffset);
  table.Field("wheelColor", &DriftBonusPresentationData::wheelColor);
  table.Field("accumulationSound", &DriftBonusPresentationData::accumulationSound);
  table.Field("boostSound", &DriftBonusPresentationData::boostSound);
  table.Field("notificationText", &DriftBonusPresentationData::notificationText);
}
// stage and isLastStage are left out because Setup derives them from the order of the list.
void DriftBonusData::Describe(FieldTable& table) {
  table.Field("effectData", &DriftBonusData::effectData);
  table.Field("presentationData", &DriftBonusData::presentationData);
}
void CarDriftManager::DriftRoadView::Describe(FieldTable& table) {
  table.Field("distanceStart", &DriftRoadView::distanceStart)
      .Field("distanceStep", &DriftRoadView::distanceStep);
  table.Field("maxDistanceFactor", &DriftRoadView::maxDistanceFactor);
}
void CarDriftManager::Describe(FieldTable& table) {
  table.Field("angleOverTime", &CarDriftManager::angleOverTime);
  table.Field("viewDriftData", &CarDriftManager::viewDriftData);
  table.Field("effectByAngle", &CarDriftManager::effectByAngle);
  table.Field("deaccelByByMaxCarAccel", &CarDriftManager::deaccelByByMaxCarAccel);
  table.Field("deaccelFactorByAngle", &CarDriftManager::deaccelFactorByAngle);
  table.Field("deaccelFactorByTime", &CarDriftManager::deaccelFactorByTime);
  table.Field("maxWeightTransferAccel", &CarDriftManager::maxWeightTransferAccel);
  table.Field("maxDriftTime", &CarDriftManager::maxDriftTime);
  table.Field("failAngleEndDrift", &CarDriftManager::failAngleEndDrift);
  table.Field("disableAutoSteeringTime", &CarDriftManager::disableAutoSteeringTime);
  table.Field("maxBonusAccelByMaxCarAccel", &CarDriftManager::maxBonusAccelByMaxCarAccel);
  table.Field("allBaseBonusData", &CarDriftManager::allBaseBonusData);
}
template struct Registered<CarDriftManager>;

}  // namespace zr
