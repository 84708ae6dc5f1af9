#pragma once

#include <array>
#include <span>
#include <string_view>

#include "platform/content/fields.h"

namespace zr {

// What a player's collections add to the car. Sums are neutral at 0 and factors at 1; a new record holds
// zeros until Reset or SetValues.
struct CollectionBonuses {
  static constexpr size_t count = 22;

  float topSpeed = 0;     // sum, km/h
  float respawnTime = 0;  // sum, seconds
  float speedAfterRespawn = 0;
  float acceleration = 0;  // sum
  float driftDeceleration = 0;
  float driftReduceRedTime = 0;
  float driftReduceYellowTime = 0;
  float nitroRecoveryOnNitro = 0;
  float frictionSpeedLoss = 0;
  float launchAcceleration = 0;
  float nitroRestoreTime = 0;
  float acceleratorsEffect = 0;
  float accelerationAfterLanding = 0;
  float airPocketAcceleration = 0;  // sum
  float launchReduceWhiteZone = 0;
  float launchReduceYellowZone = 0;
  float nitroTime = 0;
  float driftEffectTime = 0;
  float turningDeceleration = 0;
  float liftingDeceleration = 0;
  float surfaceFlotation = 0;  // sum, as a share of the highest flotation
  float slopeAcceleration = 0;

  struct Entry {
    std::string_view name;
    float CollectionBonuses::*member;
    int type;  // of the collection bonus that fills it
    float neutral;
  };
  static const std::array<Entry, count> entries;

  void Reset();
  void SetValues(std::span<const float> values);  // what is missing becomes neutral
  std::array<float, count> GetValues() const;
  static void Describe(FieldTable& table);
};

}  // namespace zr
