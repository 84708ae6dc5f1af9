#pragma once

#include <string>
#include <vector>

#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct Prefabs;
struct TCampaignRacePrefab;
struct TCarLimitationSettings;
struct TGameEventPrefab;
}  // namespace zr::schema

namespace zr {

// What a limitation looks at in a car.
struct CarTraits {
  schema::CarModel model = schema::CarModel::None;
  schema::CarRarity rarity = schema::CarRarity::None;
  schema::CarClass carClass = schema::CarClass::None;
  schema::CarTier tier = schema::CarTier::None;
  int rank = 0;
};

// One rule on the cars that a race or a goal admits. Only the field that `carLimitation` names counts; a new rule
// admits every car. server/cars/car_limitations.h applies rules to the player's cars.
struct InternalCarLimitation {
  schema::TCarLimitation carLimitation = schema::TCarLimitation::None;
  schema::CarTier allowedCarTier = schema::CarTier::None;
  schema::CarRarity allowedCarRarity = schema::CarRarity::None;
  schema::CarClass allowedCarClass = schema::CarClass::None;
  // None among them admits every model, and so does an empty list.
  std::vector<schema::CarModel> allowedCarModels{schema::CarModel::None};
  int allowedCarRank = 0;

  static InternalCarLimitation FromSettings(const schema::TCarLimitationSettings& settings);
  static InternalCarLimitation ForClass(schema::CarClass carClass);
  static InternalCarLimitation ForTricksGoal(const schema::TCampaignRacePrefab& race);
  // The event's own rule, then the extra ones that the configuration lists under its id.
  static std::vector<InternalCarLimitation> CreateLimitationsFromEventPrefab(
      const schema::TGameEventPrefab& event, const schema::Prefabs& prefabs);

  bool IsHaveLimitations() const { return carLimitation != schema::TCarLimitation::None; }
  bool IsCarAllowed(const CarTraits& car) const;
  // Each of these is true when the rule is about something else.
  bool IsCarAllowed(schema::CarModel model) const;
  bool IsCarAllowed(schema::CarClass carClass) const;
  bool IsCarAllowed(schema::CarRarity rarity) const;
  bool IsCarAllowed(schema::CarTier tier) const;

  std::string AllowedValueName() const;  // of the rarity, class or tier; empty for the other kinds
  std::string ToString() const;          // for the log: "[CarModel:   Slugward +2]"
};

bool IsCarAllowed(const std::vector<InternalCarLimitation>& rules, const CarTraits& car);

}  // namespace zr
