/*
 * Turns configuration rows into rules on cars and tests cars against them. The factory methods
 * copy the limits into an InternalCarLimitation; an event can give several rules, and the free
 * IsCarAllowed wants a car to pass every one. The member that takes CarTraits picks the trait by
 * the rule's kind and hands it to the overload for that type.
 */
#include "server/rules/car_limitation.h"

#include "foundation/containers/lists.h"
#include "schema/types/campaign.h"
#include "schema/types/cars.h"
#include "schema/types/events.h"
#include "schema/types/prefabs.h"

namespace zr {

using schema::TCarLimitation;

InternalCarLimitation InternalCarLimitation::FromSettings(const schema::TCarLimitationSettings& settings) {
  InternalCarLimitation rule{.carLimitation = settings.carLimitation,
                             .allowedCarTier = settings.allowedCarTier,
                             .allowedCarRarity = settings.allowedCarRarity,
                             .allowedCarClass = settings.allowedCarClass,
                             .allowedCarRank = settings.allowedCarRank};
  // An empty list leaves the default None in place, which also admits every model.
  if (!settings.allowedCarModels.empty()) rule.allowedCarModels = settings.allowedCarModels;
  return rule;
}

InternalCarLimitation InternalCarLimitation::ForClass(schema::CarClass carClass) {
  return {.carLimitation = TCarLimitation::CarClass, .allowedCarClass = carClass};
}

InternalCarLimitation InternalCarLimitation::ForTricksGoal(const schema::TCampaignRacePrefab& race) {
  return {.carLimitation = race.tricksCarLimitation,
          .allowedCarTier = race.tricksAllowedCarTier,
          .allowedCarRarity = race.tricksAllowedCarRarity,
          .allowedCarClass = race.tricksAllowedCarClass,
          .allowedCarModels = race.tricksAllowedCarModels};
}

std::vector<InternalCarLimitation> InternalCarLimitation::CreateLimitationsFromEventPrefab(
    const schema::TGameEventPrefab& event, const schema::Prefabs& prefabs) {
  InternalCarLimitation own{.carLimitation = event.carLimitation,
                            .allowedCarTier = event.allowedCarTier,
                            .allowedCarRarity = event.allowedCarRarity,
                            .allowedCarClass = event.allowedCarClass,
                            .allowedCarModels = {*event.allowedCarModel},
                            .allowedCarRank = event.allowedCarRank};
  // The single model stays in front, where ToString takes its name. If it is None, the rule admits
  // every model whatever the list adds.
  std::ranges::copy(event.allowedCarModels, std::back_inserter(own.allowedCarModels));

  // The own rule goes in even when its kind is None, so the result is never empty. Each extra row
  // with the event's id can only narrow the choice.
  std::vector<InternalCarLimitation> rules{own};
  for (const auto& extra : prefabs.additionalGameEventCarLimitations)
    if (extra->id == event.id) rules.push_back(FromSettings(*extra));
  return rules;
}

// A kind missing from the switch refuses the car here, although the overloads for single traits
// would each let it through.
bool InternalCarLimitation::IsCarAllowed(const CarTraits& car) const {
  switch (carLimitation) {
    case TCarLimitation::None: return true;
    case TCarLimitation::CarModel: return IsCarAllowed(car.model);
    case TCarLimitation::CarRarity: return IsCarAllowed(car.rarity);
    case TCarLimitation::CarClass: return IsCarAllowed(car.carClass);
    case TCarLimitation::CarTierEquality:
    // The tier overload tells the two kinds apart itself.
    case TCarLimitation::CarTierMoreOrEquals: return IsCarAllowed(car.tier);
    case TCarLimitation::RankMoreOrEquals: return car.rank >= allowedCarRank;
  }
  return false;  // a kind that a newer server knows
}

bool InternalCarLimitation::IsCarAllowed(schema::CarModel model) const {
  return carLimitation != TCarLimitation::CarModel || allowedCarModels.empty() ||
         Contains(allowedCarModels, schema::CarModel::None) || Contains(allowedCarModels, model);
}

bool InternalCarLimitation::IsCarAllowed(schema::CarClass carClass) const {
  return carLimitation != TCarLimitation::CarClass || carClass == allowedCarClass;
}

bool InternalCarLimitation::IsCarAllowed(schema::CarRarity rarity) const {
  return carLimitation != TCarLimitation::CarRarity || rarity == allowedCarRarity;
}

// Relies on the tiers being numbered upwards: a car one tier above the allowed one passes
// CarTierMoreOrEquals and fails CarTierEquality.
bool InternalCarLimitation::IsCarAllowed(schema::CarTier tier) const {
  if (carLimitation == TCarLimitation::CarTierMoreOrEquals) return tier >= allowedCarTier;
  return carLimitation != TCarLimitation::CarTierEquality || tier == allowedCarTier;
}

std::string InternalCarLimitation::AllowedValueName() const {
  switch (carLimitation) {
    case TCarLimitation::CarRarity: return ToText(allowedCarRarity);
    case TCarLimitation::CarClass: return ToText(allowedCarClass);
    case TCarLimitation::CarTierEquality:
    case TCarLimitation::CarTierMoreOrEquals: return ToText(allowedCarTier);
    default: return {};
  }
}

// AllowedValueName is empty for models and ranks, so both are filled in here. Three models give
// the first one's name and "+2".
std::string InternalCarLimitation::ToString() const {
  std::string detail = AllowedValueName();
  if (carLimitation == TCarLimitation::RankMoreOrEquals) detail = std::to_string(allowedCarRank);
  if (carLimitation == TCarLimitation::CarModel && !allowedCarModels.empty()) {
    detail = ToText(allowedCarModels.front());
    if (allowedCarModels.size() > 1) detail += Format(" +{0}", allowedCarModels.size() - 1);
  }
  return Format("[{0}:   {1}]", carLimitation, detail);
}

bool IsCarAllowed(const std::vector<InternalCarLimitation>& rules, const CarTraits& car) {
  // Without rules every car passes, as all_of is true for an empty range.
  return std::ranges::all_of(rules,
                             [&](const InternalCarLimitation& rule) { return rule.IsCarAllowed(car); });
}

}  // namespace zr
