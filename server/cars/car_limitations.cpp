/*
 * Tests cars against limitation rules and finds a car with which the player can meet them. The
 * checks end in the one for a single rule and an OwnedCar, which hands the car's traits to the
 * rule. FindAllowedCar and SelectAllowedCar need a loaded profile.
 */
#include "server/cars/car_limitations.h"

#include "foundation/containers/lists.h"
#include "schema/types/cars.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {

bool IsCarAllowed(const InternalCarLimitation& rule, const OwnedCar& car) {
  const bool needsRank = rule.carLimitation == schema::TCarLimitation::RankMoreOrEquals;
  // The rank is worked out only for the rule that compares it; for others it is passed as 0.
  return rule.IsCarAllowed(CarTraits{.model = car.ModelId(),
                                     .rarity = car.Rarity(),
                                     .carClass = car.data->carClass,
                                     .tier = car.data->tier,
                                     .rank = needsRank ? car.Rank() : 0});
}

bool IsCarAllowed(const std::vector<InternalCarLimitation>& rules, const OwnedCar& car) {
  // All rules must admit the car, so an empty list admits every car.
  return std::ranges::all_of(rules,
                             [&](const InternalCarLimitation& rule) { return IsCarAllowed(rule, car); });
}

bool IsCarAllowed(const InternalCarLimitation& rule, schema::CarBaseId baseId) {
  Profile::CarPtr car = Profile::GetCarById(ToText(baseId));
  if (!car) car = OwnedCar::CreateServerCar(Profile::Server(), baseId);
  // If no car can be made for the id either, only a rule without limitations lets it pass.
  return car ? IsCarAllowed(rule, *car) : !rule.IsHaveLimitations();
}

std::shared_ptr<OwnedCar> FindAllowedCar(const InternalCarLimitation& rule) {
  const Profile& profile = *Profile::Instance();
  Profile::CarPtr best = profile.GetPlayerSelectedCar();
  if (best && IsCarAllowed(rule, *best)) return best;
  // The refused current car must be dropped, or its rank would compete below.
  best = nullptr;
  for (const Profile::CarPtr& car : profile.CarList())
    if (profile.HasCar(CarInfo::GetBaseIdBySkin(car->BaseId())) && IsCarAllowed(rule, *car) &&
        (!best || car->Rank() > best->Rank()))
      best = car;
  return best;
}

bool SelectAllowedCar(const InternalCarLimitation& rule) {
  const Profile::CarPtr car = FindAllowedCar(rule);
  return car && Profile::Instance()->Fleets().CurrentFleet().SelectCurrentModel(car->ModelId());
}

std::string DescriptionCarAllowed(const InternalCarLimitation& rule) {
  if (rule.carLimitation != schema::TCarLimitation::CarModel) return rule.AllowedValueName();
  std::vector<std::string> titles;
  for (schema::CarModel model : rule.allowedCarModels)
    if (model != schema::CarModel::None) titles.push_back(CarInfo::Instance().GetTitleByCarModel(model));
  return Join(titles, ", ");
}

}  // namespace zr
