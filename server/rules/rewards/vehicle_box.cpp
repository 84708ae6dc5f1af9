/*
 * Works out which cars a vehicle box can give a player and how likely a new one is.
 * GetVehicleBoxPick sorts the box's cars of one tier into owned, fresh and featured, then sets the
 * rates from the box's config and the player's earlier openings. ChanceOfNewCar later combines
 * these lists and rates into one number.
 */
#include "server/rules/rewards/vehicle_box.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "schema/find_record.h"
#include "schema/types/cars.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"

namespace zr {
namespace {

using schema::CarBaseId;

// The last rate holds for all further steps.
double RateAt(const std::vector<double>& rates, size_t step) {
  // With three rates, step 7 reads the third. The check for an empty list also keeps size() - 1
  // from wrapping around.
  return rates.empty() ? 0 : rates[std::min(step, rates.size() - 1)];
}

// A player with few cars has a rate of their own.
double RateOfNewCars(const schema::Prefabs& prefabs, const schema::ServerProfile& player,
                     const schema::TVehicleBoxConfig& config, schema::CarTier tier, size_t ownedOfTier) {
  using Config = schema::TVehicleBoxConfig;
  // Indexed by the tier's numeric value, so the order must follow CarTier, and no other tier may
  // be passed in.
  constexpr schema::Field<std::vector<double>> Config::*byTier[] = {
      &Config::tier1NewCarProbabilityByCarsCount, &Config::tier2NewCarProbabilityByCarsCount,
      &Config::tier3NewCarProbabilityByCarsCount, &Config::tier4NewCarProbabilityByCarsCount,
      &Config::tier5NewCarProbabilityByCarsCount};
  // Only cars whose base id is in carsDefault count towards being a beginner.
  const auto baseCars = std::ranges::count_if(*player.cars, [&](const auto& car) {
    return FindRecord(prefabs.carsDefault, &schema::TDefaultCar::carBaseId, *car->baseId) != nullptr;
  });
  const auto beginner = FindRecord(prefabs.newPlayerVehicleBoxDropSettings,
                                   &schema::VehicleBoxDropSettings::carsCount, int(baseCars));
  // A beginner's entry for exactly this number of cars replaces the tier's rate, whatever the
  // tier.
  return beginner ? *beginner->probabilityOfNewCarModel : RateAt(config.*byTier[size_t(tier)], ownedOfTier);
}

}  // namespace

double VehicleBoxPick::ChanceOfNewCar() const {
  const auto isFresh = [this](CarBaseId car) { return Contains(fresh, car); };
  // The share of featured cars that the player lacks. With one of two fresh, a featuredRate of 0.4
  // and a newCarRate of 0.25, the chance is 0.4 * 0.5 + 0.6 * 0.25 = 0.35.
  const double ofFeatured =
      featured.empty() ? 0 : double(std::ranges::count_if(featured, isFresh)) / double(featured.size());
  return featuredRate * ofFeatured + (1 - featuredRate) * newCarRate;
}

VehicleBoxPick GetVehicleBoxPick(const schema::Prefabs& prefabs, const schema::ServerProfile& player,
                                 const schema::LootboxWithUnifiedDrop& box, schema::CarTier tier) {
  VehicleBoxPick pick;
  for (const CarBaseId car : box.cars) {
    const auto info = FindRecord(prefabs.carInfoList, &schema::TCarInfo::carBaseId, car);
    if (!info || info->carTier != tier) continue;
    // A featured car also goes into owned or fresh below; ChanceOfNewCar needs that to tell which
    // featured cars are new.
    if (Contains(*box.uniqueItems, ToText(car))) pick.featured.push_back(car);
    (FindRecord(player.cars, &schema::TPlayerCar::baseId, car) ? pick.owned : pick.fresh).push_back(car);
  }
  const auto config =
      FindRecord(prefabs.vehicleBoxConfigs, &schema::TVehicleBoxConfig::configId, *box.configId);
  if (!config) return pick;

  const auto& opened = player.vehicleBoxOpensInfo[*config->configId];
  // A player with no record for this config starts at the first rate.
  const int sinceFeatured = opened ? *opened->promotedOpensCount : 0;
  if (!pick.featured.empty())
    pick.featuredRate = RateAt(config->promotedVehicleProbabilityByOpensCount, size_t(sinceFeatured));
  // With nothing owned in the tier, a car outside the featured ones is certain to be new, so the
  // rate is 1.
  if (!pick.fresh.empty())
    pick.newCarRate =
        pick.owned.empty() ? 1 : RateOfNewCars(prefabs, player, *config, tier, pick.owned.size());
  return pick;
}

}  // namespace zr
