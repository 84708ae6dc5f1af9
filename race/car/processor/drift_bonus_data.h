#pragma once

#include <string>

#include "platform/maths/curve.h"
#include "sound/sound_event.h"

namespace zr {

// One of the three stages that the bonus of a long drift reaches.
struct DriftBonusData {
  struct DriftBonusEffectData {
    float startTime = 0;                                // seconds of bonus time
    float accelerationFactor = 0;                       // share of the car's largest bonus acceleration
    float accelerationTime = 0;                         // seconds that it lasts
    Curve factorByTime = Curve::Linear(0, 1, 1, 0.5f);  // of the acceleration, over the time since the start
    Curve scoreByTime;

    float GetFactor(float bonusTime) const { return factorByTime.Evaluate(bonusTime - startTime); }
    int GetScore(float bonusTime) const { return ToInt(scoreByTime.Evaluate(bonusTime - startTime)); }
    std::string ToString() const;  // for the log
    static void Describe(FieldTable& table);
  };
  struct DriftBonusPresentationData {
    Vec3 wheelVfxOffset;
    Color wheelColor;
    // Every car has its own copy of the stages, and so its own playing instances.
    mutable CarSoundEvent accumulationSound{"car_charge"}, boostSound{"car_charge_launch"};
    std::string notificationText;  // text key
    static void Describe(FieldTable& table);
  };

  DriftBonusEffectData effectData;
  DriftBonusPresentationData presentationData;
  int stage = 0;  // 1, 2 or 3
  bool isLastStage = false;
  static void Describe(FieldTable& table);
};

// What a finished drift was worth.
struct DriftApplyData {
  int score = 0;
  float time = 0;                             // seconds
  bool isByInput = false;                     // the driver's own
  const DriftBonusData* bonusData = nullptr;  // stage reached, owned by the car's bonus manager
};

}  // namespace zr
