#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "race/car/processor/drift_bonus_data.h"

namespace zr {

class CarController;

// What drifts cost and earn (content/race/drifts.json), and the notifications about them. When a car drifts, and how far
// it turns, stands in CarDriftSettings.
class CarDriftManager : public SingletonDestructible<CarDriftManager> {
 public:
  // How far ahead the road's bend is looked for.
  struct DriftRoadView {
    float distanceStart = 10, distanceStep = 5;  // metres along the lane
    float maxDistanceFactor = 1.5f;              // seconds at the car's speed
    static void Describe(FieldTable& table);
  };

  Curve angleOverTime;  // over the drift's time times the curve's own duration
  DriftRoadView viewDriftData;
  Curve effectByAngle;  // strength of the tyres' effect over 0..90 degrees
  Curve deaccelByByMaxCarAccel, deaccelFactorByAngle, deaccelFactorByTime;
  float maxWeightTransferAccel = 50;  // m/s²
  float maxDriftTime = 8;             // seconds; an older drift fails
  Curve failAngleEndDrift;            // degrees over the seconds since then
  float disableAutoSteeringTime = 1;  // seconds after a drift
  Curve maxBonusAccelByMaxCarAccel;
  std::vector<DriftBonusData> allBaseBonusData;  // stages 1 to 3

  static Notification<CarController&> onStartDrift;
  static Notification<CarController&, const DriftApplyData&> onStopDrift;
  static Notification<CarController&> onFailCarDrift;

  float GetDeacceleration(const CarController& car, float angle, float time) const;
  float GetFailEndDriftTime() const;  // seconds that a failed drift lasts at most
  void DriftStart(CarController& car) { onStartDrift.SafetyInvoke(car); }
  void DriftStop(CarController& car, const DriftApplyData& result);
  void DriftFail(CarController& car);

  static void Describe(FieldTable& table);
};

// The bonus stages of one car, with its collection bonuses worked in.
class CarDriftBonusManager {
 public:
  Notification<const DriftBonusData*, int> onPlayerDriftStop;  // stage, null for none, and score
  Notification<> onPlayerTooLongDrift;

  void Setup(CarController& car);  // with the car's stats
  void SetupBonuses();             // after every change of the collection bonuses

  const DriftBonusData* GetData(float bonusTime) const;  // the stage reached, null below the first
  float GetAcceleration(const DriftBonusData& stage, float bonusTime) const;  // m/s²
  float GetStartTimeForStage(int stage) const;                                // 0 when there is no such stage
  void OnStopDrift(const DriftApplyData& result);
  void OnFailDrift();

 private:
  Ref<CarController> _carController;
  Ref<CarDriftManager> _carDriftManager;
  std::vector<DriftBonusData> _allBonusData;
};

}  // namespace zr
