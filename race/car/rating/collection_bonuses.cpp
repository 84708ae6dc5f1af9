/*
 * Runs each operation on the bonuses over a single table that ties a name, a member, a bonus type
 * and a neutral value together. SetValues and GetValues use the position in that table as the
 * index of a value, so both ends of a transfer must have the same order. A new bonus needs a
 * member, an entry and a higher count; if only the count grows, the last entry holds a null member
 * pointer that these loops would follow.
 */
#include "race/car/rating/collection_bonuses.h"

namespace zr {

// In the order in which the values travel.
const std::array<CollectionBonuses::Entry, CollectionBonuses::count> CollectionBonuses::entries{{
    {"topSpeed", &CollectionBonuses::topSpeed, 1, 0},
    {"respawnTime", &CollectionBonuses::respawnTime, 2, 0},
    {"speedAfterRespawn", &CollectionBonuses::speedAfterRespawn, 3, 1},
    {"acceleration", &CollectionBonuses::acceleration, 11, 0},
    {"driftDeceleration", &CollectionBonuses::driftDeceleration, 12, 1},
    {"driftReduceRedTime", &CollectionBonuses::driftReduceRedTime, 13, 1},
    {"driftReduceYellowTime", &CollectionBonuses::driftReduceYellowTime, 14, 1},
    {"nitroRecoveryOnNitro", &CollectionBonuses::nitroRecoveryOnNitro, 15, 1},
    {"frictionSpeedLoss", &CollectionBonuses::frictionSpeedLoss, 16, 1},
    {"launchAcceleration", &CollectionBonuses::launchAcceleration, 17, 1},
    {"nitroRestoreTime", &CollectionBonuses::nitroRestoreTime, 18, 1},
    {"acceleratorsEffect", &CollectionBonuses::acceleratorsEffect, 19, 1},
    {"accelerationAfterLanding", &CollectionBonuses::accelerationAfterLanding, 20, 1},
    {"airPocketAcceleration", &CollectionBonuses::airPocketAcceleration, 21, 0},
    {"launchReduceWhiteZone", &CollectionBonuses::launchReduceWhiteZone, 22, 1},
    {"launchReduceYellowZone", &CollectionBonuses::launchReduceYellowZone, 23, 1},
    {"nitroTime", &CollectionBonuses::nitroTime, 24, 1},
    {"driftEffectTime", &CollectionBonuses::driftEffectTime, 25, 1},
    {"turningDeceleration", &CollectionBonuses::turningDeceleration, 26, 1},
    {"liftingDeceleration", &CollectionBonuses::liftingDeceleration, 27, 1},
    {"surfaceFlotation", &CollectionBonuses::surfaceFlotation, 28, 0},
    {"slopeAcceleration", &CollectionBonuses::slopeAcceleration, 29, 1},
}};

void CollectionBonuses::Reset() {
  // A factor left at 0 would wipe out whatever it multiplies, so clearing the record to zeros is
  // not enough.
  for (const Entry& entry : entries) this->*entry.member = entry.neutral;
}

void CollectionBonuses::SetValues(std::span<const float> values) {
  // The loop follows the table and not the input, so surplus values are ignored. With 20 values
  // the last two entries fall back: surfaceFlotation to 0 and slopeAcceleration to 1.
  for (size_t i = 0; i < count; ++i)
    this->*entries[i].member = i < values.size() ? values[i] : entries[i].neutral;
}

std::array<float, CollectionBonuses::count> CollectionBonuses::GetValues() const {
  // Starts uninitialised; the loop writes every slot.
  std::array<float, count> values;
  for (size_t i = 0; i < count; ++i) values[i] = this->*entries[i].member;
  return values;
}

void CollectionBonuses::Describe(FieldTable& table) {
  for (const Entry& entry : entries) table.Field(entry.name, entry.member);
}

}  // namespace zr
